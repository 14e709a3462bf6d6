#pragma once
// ClothingDesignerCarousel: cells with pictures that scroll. A cell is there as soon as it has been added.
//
//   "ClothingDesignerCarousel": { "CellTemplate": "designer/Cell", "CellParent": "Window/Cells" }
//
//   carousel->Clear();
//   carousel->Add({.ID = "E98B6FFF", .Picture = swatch, .Dye = colour});
//   carousel->CellClicked.Add(this, &Tray::OnCellClicked);
#include <string>
#include <string_view>
#include <vector>

#include "object/event.h"
#include "render/texture.h"
#include "scene/component.h"

class CanvasRect;
class Image;
class Template;
class VUIButton;

struct ClothingDesignerCarouselCell {
  std::string ID;          // told apart without regard to letter case
  Handle<Sprite> Picture;  // none: that of the template
  Color Dye;
  float Width = 0;  // none: that of the template
  Vec2 Offset;      // of what is seen in it

  static std::string IdOf(Color dye);  // "E98B6FFF"
};

// A cell as it is seen.
class ClothingDesignerCarouselCellBehaviour : public Component {
  DESCRIBED;

 public:
  Event<Ref<ClothingDesignerCarouselCellBehaviour>> Clicked;

  const std::string& ID() const { return _data.ID; }
  bool Is(std::string_view id) const;
  const ClothingDesignerCarouselCell& Data() const { return _data; }
  void SetData(ClothingDesignerCarouselCell data);
  void SetDye(Color dye);
  void SetPicture(Handle<Sprite> picture);
  void SetOutline(Handle<Sprite> outline);  // seen behind the picture
  void SetSelected(bool isSelected);

 protected:
  void OnWake() override;

 private:
  void OnReleased() { Clicked(this); }

  ClothingDesignerCarouselCell _data;
  Ref<Image> _image, _outlineImage;
  Ref<Image> _background, _emptyBackground;  // the latter for what takes something off
  Ref<VUIButton> _button;
  Ref<SceneObject> _selectionBadge;
  Ref<CanvasRect> _visualContainer;  // moves by the offset
};

class ClothingDesignerCarousel : public Component {
  DESCRIBED;

 public:
  using Cell = Ref<ClothingDesignerCarouselCellBehaviour>;
  Event<Cell> CellClicked, CellAdded, CellRemoved;

  Cell Add(ClothingDesignerCarouselCell cell);
  void Remove(Cell cell);
  void Clear();
  const std::vector<Cell>& Cells() const { return _cells; }
  Cell Find(std::string_view id) const;
  void Select(std::string_view id);  // empty: none

 private:
  void OnClicked(Cell cell) { CellClicked(cell); }

  Handle<Template> _cellTemplate;
  Ref<SceneObject> _cellParent;
  std::vector<Cell> _cells;
};
