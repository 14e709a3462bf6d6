#include "game/characters/designs/clothing_designer_clothing.h"

#include <map>

#include "game/characters/designs/clothing_designer_item.h"
#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"
#include "render/renderer.h"

TYPE(ClothingDesignerClothing, "Vantor.VIX.ClothingDesigner.ClothingDesignerClothing") {
  type.Base<CharacterCustomizationComponent>();
}

namespace {
// Those that are worn somewhere, by the ids of their designs, and those on their way.
std::map<Guid, Ref<Texture>> s_worn;
std::map<Guid, Request<Handle<Texture>>> s_coming;
const SessionReset s_reset([] { s_worn.clear(), s_coming.clear(); });
}  // namespace

void ClothingDesignerClothing::Copy(const CharacterCustomization& piece) {
  CharacterCustomizationComponent::Copy(piece);
  const std::string* id = CustomData.Find(ClothingDesignerItem::CustomDataKey);
  if (!id) return;
  const Guid design = Guid::Parse(*id).value_or(Guid());
  if (!design) return Log::Error("There is no design \"" + *id + '"', this);
  if (const Handle<Texture> worn = s_worn[design]) return SetDiffuseMap(worn);
  Request<Handle<Texture>>& coming = s_coming[design];
  if (!coming.IsValid()) coming = ClothingDesignerItem::LoadTexture(design);
  _design = coming;
  _design.Completed().Add(this, [this, design] {
    s_coming.erase(design);
    if (!_design.Result()) return;
    s_worn[design] = _design.Result();
    SetDiffuseMap(_design.Result());
  });
}

bool ClothingDesignerClothing::IsFinished() const { return CustomData.Find(ClothingDesignerItem::CustomDataKey); }

std::vector<Ref<Renderer>> ClothingDesignerClothing::Renderers() const {
  return GetAllBelow<Renderer>(Inactive::Include);
}

void ClothingDesignerClothing::SetDiffuseMap(const Handle<Texture>& texture) {
  for (const Ref<Renderer>& renderer : Renderers())
    for (const Handle<Material>& material : renderer->OwnMaterials()) material->Set("_MainTex", texture);
}
