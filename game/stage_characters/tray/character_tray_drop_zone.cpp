// CharacterTrayDropZone: stands on the tray, beside its DestructionZone, which tells it who is held over it. There a
// doll is its picture again, which follows the finger; let go, it is back in the tray. A child aims at the button that
// the dolls came from: ButtonPlace, a part of the tray that nobody sees, lies there while that button makes way.
// Another one, OpenPlace, lies where the tray was open until she was lifted.
//
//   "wire": [{ "on": "DestructionZone.ZoneEntered", "call": "CharacterTrayDropZone.ZoneEntered" }, ... ]
#include <algorithm>

#include "animation/tween.h"
#include "canvas/selectable.h"
#include "game/characters/character_instance.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/registry/registry_service.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/tray/character_tray_layout.h"
#include "game/ui/panels/state_panel.h"
#include "game/ui/pointer/event_forwarder.h"
#include "loop/time.h"
#include "object/type.h"

class CharacterTrayDropZone : public Component, public IDrag, public IEndDrag {
  DESCRIBED;

 public:
  // Forwarded by the dolls that are held here.
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;

  void ZoneActivated(Ref<IDestructionZone> zone, Ref<SceneObject> object);
  void ZoneEntered(Ref<IDestructionZone> zone, Ref<SceneObject> object);
  void ZoneExited(Ref<IDestructionZone> zone, Ref<SceneObject> object);
  void ObjectDestroyed(Ref<IDestructionZone> zone, Ref<SceneObject> object);
  void ZoneDeactivated(Ref<IDestructionZone> zone, Ref<SceneObject> object);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override { SetCameraFollows(true); }

 private:
  Ref<CharacterTrayLayout> Layout() const { return GetBelow<CharacterTrayLayout>(); }
  static std::string CharacterIn(const Ref<SceneObject>& object);
  Ref<CharacterItem> ItemAt(const PointerPtr& finger) const;
  static void SetCameraFollows(bool follows);
  void KeepButtonPlace(bool isWaiting) {
    if (_buttonPlace) _buttonPlace->SetActive(isWaiting || !_draggedCharacterItems.empty());
  }
  void OnPanelTransitionStarted(Ref<StatePanel> panel, const std::string& state);
  void OnPanelTransitionComplete(Ref<StatePanel> panel, const std::string& state);

  Ref<StatePanel> _characterPanel;
  Ref<Selectable> _closeButton;
  Ref<SceneObject> _buttonPlace, _openPlace;
  bool _wasOpen = false;
  Vec2 _characterLayoutDragOffset;  // of the row while the tray is only half shown
  std::vector<Ref<CharacterItem>> _draggedCharacterItems;
  Tween _trayLayoutTweener;
  int _objectDestroyedFrame = 0;
};

TYPE(CharacterTrayDropZone, "Vantor.VIX.Trays.Characters.Behaviours.CharacterTrayDropZone") {
  type.Base<Component>();
  type.Field("CharacterPanel", &CharacterTrayDropZone::_characterPanel);
  type.Field("CloseButton", &CharacterTrayDropZone::_closeButton);
  type.Field("ButtonPlace", &CharacterTrayDropZone::_buttonPlace);
  type.Field("OpenPlace", &CharacterTrayDropZone::_openPlace);
  type.Field("CharacterLayoutDragOffset", &CharacterTrayDropZone::_characterLayoutDragOffset);
  type.Method("ZoneActivated", &CharacterTrayDropZone::ZoneActivated);
  type.Method("ZoneEntered", &CharacterTrayDropZone::ZoneEntered);
  type.Method("ZoneExited", &CharacterTrayDropZone::ZoneExited);
  type.Method("ObjectDestroyed", &CharacterTrayDropZone::ObjectDestroyed);
  type.Method("ZoneDeactivated", &CharacterTrayDropZone::ZoneDeactivated);
}

void CharacterTrayDropZone::OnEnabled() {
  if (!_characterPanel) return;
  _characterPanel->TransitionStarted.Add(this, &CharacterTrayDropZone::OnPanelTransitionStarted);
  _characterPanel->TransitionComplete.Add(this, &CharacterTrayDropZone::OnPanelTransitionComplete);
}

void CharacterTrayDropZone::OnDisabled() {
  if (!_characterPanel) return;
  _characterPanel->TransitionStarted.Remove(this, &CharacterTrayDropZone::OnPanelTransitionStarted);
  _characterPanel->TransitionComplete.Remove(this, &CharacterTrayDropZone::OnPanelTransitionComplete);
}

std::string CharacterTrayDropZone::CharacterIn(const Ref<SceneObject>& object) {
  const Ref<CharacterHandler> handler = object ? object->GetComponent<CharacterHandler>() : nullptr;
  return handler && handler->CharacterInstance() ? handler->CharacterInstance()->ID() : "";
}

// While it is off, the view stands still whatever is dragged to its edges.
void CharacterTrayDropZone::SetCameraFollows(bool follows) {
  const auto registry = CoreServices::Get<IRegistryService>();
  const Ref<SceneObject> follower = registry ? registry->Get<SceneObject>("DollyFollowHandler") : nullptr;
  if (follower) follower->SetActive(follows);
}

void CharacterTrayDropZone::ZoneActivated(Ref<IDestructionZone>, Ref<SceneObject>) {
  if (_characterPanel) _characterPanel->TransitionTo("Shown");
  SetCameraFollows(false);
}

void CharacterTrayDropZone::ZoneEntered(Ref<IDestructionZone>, Ref<SceneObject> object) {
  const std::string id = CharacterIn(object);
  const Ref<CharacterTrayLayout> layout = Layout();
  const Ref<CharacterItem> item = layout && !id.empty() ? layout->OnWorldCharacterDraggedIn(id) : nullptr;
  if (!item) return;
  _draggedCharacterItems.push_back(item);
  item->OnBeginDrag(nullptr);
  const auto held = object->GetComponent<DragAndDroppable>();
  if (held && held->EventData()) item->OnDrag(held->EventData());  // a finger that rests from now on tells nothing
  if (const auto forwarder = object->GetComponent<EventForwarder>()) forwarder->AddReceiver(OwnObject());
}

// Several fingers can hold a doll each.
Ref<CharacterItem> CharacterTrayDropZone::ItemAt(const PointerPtr& finger) const {
  const std::string id = CharacterIn(finger->Dragged);
  const auto found = std::ranges::find_if(_draggedCharacterItems, [&](auto& item) { return item && item->Id() == id; });
  return found == _draggedCharacterItems.end() ? nullptr : *found;
}

void CharacterTrayDropZone::OnDrag(const PointerPtr& event) {
  if (const Ref<CharacterItem> item = ItemAt(event)) item->OnDrag(event);
}

void CharacterTrayDropZone::OnEndDrag(const PointerPtr& event) {
  if (const Ref<CharacterItem> item = ItemAt(event)) item->OnEndDrag(event);
}

void CharacterTrayDropZone::ZoneExited(Ref<IDestructionZone>, Ref<SceneObject> object) {
  const std::string id = CharacterIn(object);
  const Ref<CharacterTrayLayout> layout = Layout();
  const Ref<CharacterItem> item = layout && !id.empty() ? layout->OnWorldCharacterDraggedOut(id) : nullptr;
  if (!item) return;
  item->OnEndDrag(nullptr);
  std::erase(_draggedCharacterItems, item);
  if (const auto forwarder = object->GetComponent<EventForwarder>()) forwarder->RemoveReceiver(OwnObject());
}

void CharacterTrayDropZone::ObjectDestroyed(Ref<IDestructionZone> zone, Ref<SceneObject> object) {
  _objectDestroyedFrame = Time::Frame();
  ZoneExited(zone, object);
  KeepButtonPlace(false);
}

void CharacterTrayDropZone::ZoneDeactivated(Ref<IDestructionZone>, Ref<SceneObject>) {
  if (_characterPanel && _objectDestroyedFrame != Time::Frame()) _characterPanel->TransitionTo("SemiShown");
  SetCameraFollows(true);
}

void CharacterTrayDropZone::OnPanelTransitionStarted(Ref<StatePanel>, const std::string& state) {
  constexpr float Duration = 0.3f;
  const bool isHalf = state == "SemiShown";
  if (_closeButton) _closeButton->SetInteractable(!isHalf);
  KeepButtonPlace(isHalf);
  if (!isHalf && _draggedCharacterItems.empty()) _wasOpen = state == "Shown";
  const Ref<CharacterTrayLayout> layout = Layout();
  if (!layout) return;
  const Ref<CanvasRect> row = CanvasRect::Of(layout->OwnObject());
  _trayLayoutTweener.Stop();
  _trayLayoutTweener = Tweens::Value(row->AnchoredPosition().y, isHalf ? _characterLayoutDragOffset.y : 0, Duration,
                                     {row.Get(), [row](float y) {
                                        row->SetAnchoredPosition({row->AnchoredPosition().x, y});
                                      }});
}

// While it sinks or rises, the place would move along.
void CharacterTrayDropZone::OnPanelTransitionComplete(Ref<StatePanel>, const std::string& state) {
  if (_openPlace) _openPlace->SetActive(_wasOpen && state == "SemiShown");
}
