#include "game/stage_characters/tray/character_item.h"

#include "canvas/canvas.h"
#include "canvas/label.h"
#include "canvas/selectable.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/characters/icons/character_icon_utilities.h"
#include "game/core/scene/images.h"
#include "game/core/services/core_services.h"
#include "game/items/inventory/inventory_service.h"
#include "game/serialization/records/vix_inventory.h"
#include "game/stage_characters/tray/dynamic_rect_transform_by_character.h"
#include "game/stage_characters/tray/old_pictures.h"
#include "game/ui/pointer/drag_out.h"
#include "object/log.h"
#include "object/type.h"

TYPE(CharacterItem, "Vantor.VIX.Trays.Characters.Items.CharacterItem") {
  type.Base<CarouselElement>();
  type.Field("DragAreas", &CharacterItem::_dragAreas);
  type.Field("VisualOffsetAnchor", &CharacterItem::_visualOffsetAnchor);
  type.Field("DragOffsetFromStage", &CharacterItem::_dragOffsetFromStage);
  type.Field("Text", &CharacterItem::_text);
  type.Event("Initialized", &CharacterItem::Initialized);
  type.Method("ResizeDragArea", &CharacterItem::ResizeDragArea);
}

namespace {
constexpr Vec2 TrayOrCharacterDragThresholds{100, 20};  // pixels: sideways it scrolls, up it takes the doll out
}

void CharacterItem::Initialize(const std::string& id, const AssetRef<Sprite>& picture,
                               const std::shared_ptr<IItem>& item) {
  CarouselElement::Initialize(id, {}, item);
  if (DragOut()) DragOut()->DraggedOut.Add(this, &CharacterItem::OnDragOut);
  const CharacterItemData* data = GetItemRecord<CharacterItemData>(id);
  if (!data) return;

  _assetGuid = data->AssetGuid.value_or("");
  if (_assetGuid.empty()) {
    if (_button) _button->SetEnabled(false);
    if (DragOut()) DragOut()->SetEnabled(false);
    Log::Error(id + " AssetGUID missing.", this);
  }
  CanvasRect::Of(OwnObject()).SetSize(Axis::X, data->Width);
  if (_visualOffsetAnchor) _visualOffsetAnchor->SetAnchoredPosition({data->XOffset, data->YOffset});
  _firstIcon = AssetRef<Sprite>(data->IconGuid);
  if (!LoadCurrentIcon()) ShowPicture(_firstIcon);
  if (!_firstIcon.HasKey() && _text) {
    _text->SetText(id + " icon\nmissing");
    _text->OwnObject().SetActive(true);
  }
  if (const auto editor = CoreServices::Get<ICharacterEditorService>()) {
    editor->EditorClosing.Add(this, &CharacterItem::OnEditorClosing);
    editor->EditorClosed.Add(this, &CharacterItem::OnEditorClosed);
  }
  Initialized(this);
}

// The doll itself takes both back when it is in its room again. Its new picture is there at the end.
void CharacterItem::OnEditorClosing(Ref<ICharacterEditorService> editor) {
  _isDressedAnew = editor->HasChanges() && editor->CharacterID() == Id();
}
void CharacterItem::OnEditorClosed() {
  if (std::exchange(_isDressedAnew, false)) LoadCurrentIcon();
}

bool CharacterItem::LoadCurrentIcon() {
  if (!_image || !CharacterIconUtilities::IconExists(Id())) return false;
  CharacterIconUtilities::GetIconTexture(Id()).Completed().Add(this, &CharacterItem::OnIconLoaded);
  return true;
}

void CharacterItem::OnIconLoaded(const Request<>& load) {
  const Handle<Texture> icon = load.As<Handle<Texture>>().Result();
  ShowPicture(icon ? AssetRef<Sprite>() : _firstIcon);
  if (!icon) return;
  icon->SetName("CapturedIcon-" + Id());
  _image->SetPicture(ToSprite(icon));
  _image->SetEnabled(true);
  const Vec2 place = CanvasRect::Of(_image->OwnObject()).Size();
  const bool isOld = std::abs(place.x * float(icon->Height()) - place.y * float(icon->Width())) > place.y;
  if (const auto old = isOld ? GetAbove<OldDollPictures>() : nullptr) old->TakeAnew(*this);
}

void CharacterItem::ResizeDragArea() {
  for (const Ref<Graphic>& area : _dragAreas)
    if (const auto sizes = area->GetComponent<DynamicRectTransformByCharacter>()) sizes->SwitchPreset(Id());
}

void CharacterItem::OnEnabled() {
  SetCatchesFingers(true);
  _clickCancelled = false;
}

void CharacterItem::SetCatchesFingers(bool catches) {
  for (const Ref<Graphic>& area : _dragAreas)
    if (area) area->RaycastTarget = catches;
}

CanvasRect& CharacterItem::Visual() const { return CanvasRect::Of(*_image->OwnObject().Parent()); }

Vec3 CharacterItem::FingerInWorld() const {
  const Ref<Canvas> canvas = Canvas::Above(OwnObject());
  const Vec3 here = Visual().OwnObject().Position();
  return CanvasRect::Of(OwnObject()).ToWorld(_fingerPosition, canvas ? canvas->EventCamera() : nullptr).value_or(here);
}

bool CharacterItem::IsPressed() const { return _button && _button->State() == SelectableState::Pressed; }

void CharacterItem::OnClicked() {
  if (!_clickCancelled) Selected(this);
}

void CharacterItem::OnBeginDrag(const PointerPtr& event) {
  _isOut = event && event->PressTime == _outSince;  // one step may have done it all
  if (event) {
    _initialTouchPosition = _fingerPosition = event->PressPosition;
    _dragOffset = FingerInWorld() - Visual().OwnObject().Position();
  } else if (_dragOffsetFromStage) {
    _dragOffset = {0, _dragOffsetFromStage->AnchoredPosition().y * OwnObject().Scale().y, 0};
  }
}

void CharacterItem::OnDrag(const PointerPtr& event) {
  if (!event) return Log::Error("Null pointer data. Verify flow.", this);
  if (!_isOut) _clickCancelled = true;
  _fingerPosition = event->Position;
  if (IsDraggingCharacter) return SetCatchesFingers(false);
  if (_isDraggingTray || _isOut) return;
  // On a slow screen one step passes both thresholds. What counts is the one that the finger has come to first.
  const Vec2 way = (event->Position - _initialTouchPosition) / TrayOrCharacterDragThresholds;
  if (std::abs(way.x) > std::max(way.y, 1.0f)) {
    _isDraggingTray = true;
    if (DragOut()) DragOut()->ToggleDragOutBehaviour(false, false, false);
  } else if (way.y > 1) {
    IsDraggingCharacter = true;
    CharacterDragged(this);
  }
}

// At the end of the frame: the tray moves too.
void CharacterItem::OnLateUpdate() {
  if (!IsDraggingCharacter || !_image) return;
  SceneObject& visual = Visual().OwnObject();
  const Ref<SceneObject> row = OwnObject().Parent();
  if (!_home && row && row->Parent()) {
    _home = visual.Parent();
    visual.SetParent(row->Parent(), Keep::World);
  }
  visual.SetPosition(FingerInWorld() - _dragOffset);
}

void CharacterItem::OnEndDrag(const PointerPtr&) {
  IsDraggingCharacter = _isDraggingTray = _clickCancelled = false;
  SetCatchesFingers(true);
  if (_home) Visual().OwnObject().SetParent(std::exchange(_home, {}), Keep::World);
  if (_image) Visual().SetAnchoredPosition({});
  if (DragOut()) DragOut()->ToggleDragOutBehaviour(false, false, true);
  DragEnded(this);
}

void CharacterItem::OnDragOut(Ref<VUIDragOut>, const PointerPtr& event) {
  OnEndDrag(event);
  _isOut = true;
  _outSince = event->PressTime;
}
