// GarmentSample: sews the stickers of a tray onto a garment, whose texture hangs beside it with a mark on each place
// that is still free.
//
//   "GarmentSample": {
//     "Cut": "clothes/designs/dress", "Decals": [{ "ID": "Star", "Texture": "screens/stickers/star" }],
//     "Carousel": "Canvas/Tray", "Sewn": "Sewn", "Worn": "Dress", "Sheet": "Sheet", "ValidationMaterial": "..." }
#include <algorithm>

#include "game/designer/records.h"
#include "game/designer/rendering/unwrap_renderer.h"
#include "game/designer/widgets/carousel.h"
#include "object/type.h"
#include "render/renderer.h"

class GarmentSample : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  void OnCellClicked(ClothingDesignerCarousel::Cell cell);
  void Draw();

  Handle<ClothingDesignerTemplate> _cut;
  std::vector<ClothingDesignerDecal> _decals;
  Ref<ClothingDesignerCarousel> _carousel;
  Ref<MeshRenderer> _sewn;      // unseen: bears cloth and stickers as materials
  Ref<Renderer> _worn, _sheet;  // show what comes of it
  Handle<Material> _validationMaterial;
  Handle<RenderTexture> _texture;
  std::vector<Handle<Material>> _stickers;  // in the order of the places
};

TYPE(GarmentSample, "Vantor.Workbench.GarmentSample") {
  type.Base<Component>();
  type.Field("Cut", &GarmentSample::_cut);
  type.Field("Decals", &GarmentSample::_decals);
  type.Field("Carousel", &GarmentSample::_carousel);
  type.Field("Sewn", &GarmentSample::_sewn);
  type.Field("Worn", &GarmentSample::_worn);
  type.Field("Sheet", &GarmentSample::_sheet);
  type.Field("ValidationMaterial", &GarmentSample::_validationMaterial);
}

void GarmentSample::OnWake() {
  _texture = RenderTexture::Make({.Width = 1024, .Height = 1024, .Mips = true});
  _worn->OwnMaterials()[0]->Set("_MainTex", _texture);
  _sheet->OwnMaterials()[0]->Set("_MainTex", _texture);
  _carousel->CellClicked.Add(this, &GarmentSample::OnCellClicked);
  Draw();
}

// What is none of the stickers takes all of them off, and so does one for which no place is left.
void GarmentSample::OnCellClicked(ClothingDesignerCarousel::Cell cell) {
  if (_stickers.size() == _cut->DecalSettings.size()) _stickers.clear();
  const auto decal = std::ranges::find_if(_decals, [&](const auto& one) { return cell->Is(one.ID); });
  if (decal == _decals.end())
    _stickers.clear();
  else
    _stickers.push_back(decal->MaterialAt(_cut->DecalSettings[_stickers.size()]));
  Draw();
}

void GarmentSample::Draw() {
  std::vector<Handle<Material>> materials{_cut->ClothIn(_cut->Colors)};
  materials.insert(materials.end(), _stickers.begin(), _stickers.end());
  _sewn->SetMaterials(std::move(materials));
  ClothingDesignerUnwrapRenderer::Render(_texture, {_sewn}, _sewn->OwnObject());

  std::vector<Handle<Material>> shown{_sheet->Materials().front()};
  const ClothingDesignerDecal mark{.Material = _validationMaterial};
  for (size_t i = _stickers.size(); i < _cut->DecalSettings.size(); ++i)
    shown.push_back(mark.MaterialAt(_cut->DecalSettings[i]));
  _sheet->SetMaterials(std::move(shown));
}
