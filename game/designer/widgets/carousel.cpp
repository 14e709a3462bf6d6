/*
 * Keeps a list of picture cells, each copied from one template and placed under one parent. Add
 * fills the copy with its data, listens for its taps and announces it, while Remove takes it off
 * the list before it is destroyed. A tap travels from the button through the cell's Clicked to the
 * carousel's CellClicked. Ids tie the parts together, since Find and Select look cells up by them
 * without regard to letter case. A provider component can fill a carousel from authored data when
 * it wakes.
 */
#include "game/designer/widgets/carousel.h"

#include <cmath>
#include <cstdio>

#include "assets/template.h"
#include "authored/authoring.h"
#include "canvas/graphic.h"
#include "data/text.h"
#include "game/ui/buttons/vui_button.h"
#include "object/type.h"

TYPE(ClothingDesignerCarouselCellBehaviour, "Vantor.VIX.ClothingDesigner.ClothingDesignerCarouselCellBehaviour") {
  type.Base<Component>();
  type.Field("Image", &ClothingDesignerCarouselCellBehaviour::_image);
  type.Field("OutlineImage", &ClothingDesignerCarouselCellBehaviour::_outlineImage);
  type.Field("Background", &ClothingDesignerCarouselCellBehaviour::_background);
  type.Field("EmptyBackground", &ClothingDesignerCarouselCellBehaviour::_emptyBackground);
  type.Field("Button", &ClothingDesignerCarouselCellBehaviour::_button);
  type.Field("VisualContainer", &ClothingDesignerCarouselCellBehaviour::_visualContainer);
  type.Field("SelectionBadge", &ClothingDesignerCarouselCellBehaviour::_selectionBadge);
}
TYPE(ClothingDesignerCarouselCell, "Vantor.VIX.ClothingDesigner.ClothingDesignerCarouselCell") {
  type.Field("ID", &ClothingDesignerCarouselCell::ID);
  type.Field("Picture", &ClothingDesignerCarouselCell::Picture);
  type.Field("Dye", &ClothingDesignerCarouselCell::Dye);
  type.Field("Width", &ClothingDesignerCarouselCell::Width).NonNegative();
  type.Field("Offset", &ClothingDesignerCarouselCell::Offset);
}
TYPE(ClothingDesignerCarousel, "Vantor.VIX.ClothingDesigner.ClothingDesignerCarousel") {
  type.Base<Component>();
  type.Field("CellTemplate", &ClothingDesignerCarousel::_cellTemplate);
  type.Field("CellParent", &ClothingDesignerCarousel::_cellParent);
}

// ---- A cell ----

std::string ClothingDesignerCarouselCell::IdOf(Color dye) {
  // Each channel becomes two hex digits, rounded to the nearest step: (1, 0.5, 0, 1) gives 255,
  // 128, 0, 255 and so "FF8000FF".
  std::string id;
  for (const float part : {dye.R, dye.G, dye.B, dye.A}) {
    char digits[3];
    // The mask keeps the number to two digits, which with the closing null is all that the buffer
    // holds.
    std::snprintf(digits, sizeof digits, "%02X", unsigned(std::lround(part * 255)) & 0xFF);
    id += digits;
  }
  return id;
}

void ClothingDesignerCarouselCellBehaviour::OnWake() {
  if (_button) _button->Released.Add(this, &ClothingDesignerCarouselCellBehaviour::OnReleased);
}

bool ClothingDesignerCarouselCellBehaviour::Is(std::string_view id) const {
  return Compare(_data.ID, id, TextOrder::IgnoreCase) == 0;
}

void ClothingDesignerCarouselCellBehaviour::SetData(ClothingDesignerCarouselCell data) {
  _data = std::move(data);
  OwnObject().SetName(_data.ID);
  // Without a picture the image keeps the one it already has, and the next line hides it only if
  // it has none at all.
  if (_data.Picture) SetPicture(_data.Picture);
  if (_image) _image->SetEnabled(bool(_image->Picture()));
  // The id alone makes a cell an empty one, and unlike in Is, letter case counts here: "Empty"
  // must be written just so.
  const bool isEmpty = _data.ID.find("Empty") != std::string::npos;
  if (_background) _background->SetEnabled(!isEmpty);
  if (_emptyBackground) _emptyBackground->SetEnabled(isEmpty);
  SetDye(_data.Dye);
  // Zero leaves the width as the template made it.
  if (_data.Width > 0) CanvasRect::Of(OwnObject()).SetSize(Axis::X, _data.Width);
  if (_visualContainer) _visualContainer->SetAnchoredPosition(_data.Offset);
}

void ClothingDesignerCarouselCellBehaviour::SetDye(Color dye) {
  _data.Dye = dye;
  // A dye with no alpha is remembered in the data but not painted, so the image keeps its own
  // colour.
  if (_image && dye.A > 0) _image->SetOwnColor(dye);
}

void ClothingDesignerCarouselCellBehaviour::SetPicture(Handle<Sprite> picture) {
  _data.Picture = picture;
  if (!_image) return;
  _image->SetPicture(std::move(picture));
  _image->SetEnabled(true);
}

void ClothingDesignerCarouselCellBehaviour::SetOutline(Handle<Sprite> outline) {
  if (!_outlineImage) return;
  _outlineImage->SetPicture(std::move(outline));
  _outlineImage->SetEnabled(bool(_outlineImage->Picture()));
}

void ClothingDesignerCarouselCellBehaviour::SetSelected(bool isSelected) {
  if (_selectionBadge) _selectionBadge->SetActive(isSelected);
}

// ---- All of them ----

ClothingDesignerCarousel::Cell ClothingDesignerCarousel::Add(ClothingDesignerCarouselCell data) {
  const Cell cell =
      Copy(_cellTemplate->Root(), {.Parent = _cellParent}).GetComponent<ClothingDesignerCarouselCellBehaviour>();
  // A template without the cell behaviour yields an empty reference, and no event is raised.
  if (!cell) return {};
  cell->SetData(std::move(data));
  cell->Clicked.Add(this, &ClothingDesignerCarousel::OnClicked);
  // The cell is filled and listed before it is announced, so a listener to CellAdded already meets
  // it in Cells and Find.
  _cells.push_back(cell);
  CellAdded(cell);
  return cell;
}

void ClothingDesignerCarousel::Remove(Cell cell) {
  // Erasing comes first, so a reference whose cell is already gone still leaves the list, though
  // without an event. Clear relies on this: its loop ends because each call shortens the list.
  if (std::erase(_cells, cell) == 0 || !cell) return;
  cell->OwnObject().SetActive(false);  // the others move up at once
  DestroyLater(cell->OwnObject());
  CellRemoved(cell);
}

void ClothingDesignerCarousel::Clear() {
  while (!_cells.empty()) Remove(_cells.back());
}

ClothingDesignerCarousel::Cell ClothingDesignerCarousel::Find(std::string_view id) const {
  // Where ids repeat, the first cell added is the one found, whereas Select marks each that
  // matches.
  for (const Cell& cell : _cells)
    if (cell && cell->Is(id)) return cell;
  return {};
}

void ClothingDesignerCarousel::Select(std::string_view id) {
  for (const Cell& cell : _cells)
    if (cell) cell->SetSelected(cell->Is(id));
}

// ---- Cells from data ----

class ClothingDesignerCarouselCellProvider : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    // The authored entries are copied into the carousel in their order and stay here unchanged.
    // Each raises CellAdded during waking, so a listener that joins later has to read Cells
    // instead.
    for (const ClothingDesignerCarouselCell& cell : _cells)
      if (_carousel) _carousel->Add(cell);
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_carousel, GetComponent<ClothingDesignerCarousel>()); }
  Ref<ClothingDesignerCarousel> _carousel;
  std::vector<ClothingDesignerCarouselCell> _cells;
};

TYPE(ClothingDesignerCarouselCellProvider, "Vantor.VIX.ClothingDesigner.ClothingDesignerCarouselCellProvider") {
  type.Base<Component>();
  type.Field("Carousel", &ClothingDesignerCarouselCellProvider::_carousel);
  type.Field("Cells", &ClothingDesignerCarouselCellProvider::_cells);
  type.Authoring(&ClothingDesignerCarouselCellProvider::Author);
}
