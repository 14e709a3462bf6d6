// DollhousePanels: the trays make room for what a finger holds, and come back after it. A tap beside all things closes
// them.
#include <algorithm>
#include <optional>

#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "game/ui/panels/panel.h"
#include "game/ui/panels/state_panel.h"
#include "loop/time.h"
#include "object/type.h"

class DollhousePanels : public Component, public IPointerClick {
  DESCRIBED;

 public:
  void OnPointerClick(const PointerPtr& event) override {
    constexpr double Tap = 0.5;  // seconds, at most: a finger that has rested there knocks at nothing
    _roomTapped();
    if (!_isTrayOpen && Time::RealTime() - event->PressTime < Tap) _bareRoomTapped();
    CloseTrays();
  }
  void CloseTrays();

 protected:
  void OnWake() override;
  void OnLateUpdate() override;
  void OnDestroyed() override;

 private:
  struct Dragged {
    Ref<SceneObject> Object;
    bool IsCharacter, IsCreatedFromTray;
  };

  void OnDragAndDropGameEvent(const DragAndDropGameEvent& event);
  void OnCharacterDragBegun();
  void OnCharacterDragEnded();
  void OnPropDragBegun(bool isCreatedFromTray);
  void OnPropDragEnded();
  void CloseCharacterTray();
  void CloseStageEditTray();
  void ShowTrayButtons();
  void HideTrayButtons();

  void TellOfTrays();
  bool IsCharacterTrayOpen() const { return _characterTray && _characterTray->CurrentTransitionID() == "Shown"; }
  bool IsStageEditTrayOpen() const { return _stageEditTray && _stageEditTray->IsShownOrShowing(); }

  Event<> _roomTapped, _bareRoomTapped, _onClosingTray, _trayOpened, _trayClosed, _stageEditTrayClosed;
  Ref<StatePanel> _characterTray;
  Ref<Panel> _characterTrayButton, _stageEditTray, _stageEditTrayButton;

  std::vector<Dragged> _dragged;
  bool _isCharacterDragged = false, _isPropDragged = false;  // as the trays know it
  bool _shouldReshowCharacterTray = false, _shouldReshowStageEditTray = false;
  bool _isTrayOpen = false, _isStageEditTrayOpen = false;  // as others know it
  std::optional<float> _buttonsComeAt;
};

TYPE(DollhousePanels, "Vantor.VIX.DollhousePanels") {
  type.Base<Component>();
  type.Field("CharacterTray", &DollhousePanels::_characterTray);
  type.Field("CharacterTrayButton", &DollhousePanels::_characterTrayButton);
  type.Field("StageEditTray", &DollhousePanels::_stageEditTray);
  type.Field("StageEditTrayButton", &DollhousePanels::_stageEditTrayButton);
  type.Event("RoomTapped", &DollhousePanels::_roomTapped);
  type.Event("BareRoomTapped", &DollhousePanels::_bareRoomTapped);  // and no tray was open
  type.Event("ClosingTray", &DollhousePanels::_onClosingTray);
  type.Event("TrayOpened", &DollhousePanels::_trayOpened);
  type.Event("TrayClosed", &DollhousePanels::_trayClosed);
  type.Event("StageEditTrayClosed", &DollhousePanels::_stageEditTrayClosed);
  type.Method("CloseTrays", &DollhousePanels::CloseTrays);
}

void DollhousePanels::OnWake() {
  GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &DollhousePanels::OnDragAndDropGameEvent);
}

void DollhousePanels::OnDestroyed() {
  GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this, &DollhousePanels::OnDragAndDropGameEvent);
}

void DollhousePanels::OnDragAndDropGameEvent(const DragAndDropGameEvent& event) {
  if (event.SimulatedStartTouch || !event.SceneObjectDragged) return;
  const bool hasBegun = event.Status == DragAndDropStatus::DragStart;
  if (!hasBegun && event.Status != DragAndDropStatus::DragEnd) return;
  std::erase_if(_dragged, [&](const Dragged& one) { return one.Object == event.SceneObjectDragged; });
  if (!hasBegun) return;
  const bool isCharacter = HasTag(*event.SceneObjectDragged, CharacterTags::Character);
  _dragged.push_back({event.SceneObjectDragged, isCharacter, event.CreatedFromTray});
}

// A tapped tile drags and drops its thing within one call, which is no reason to move a tray.
void DollhousePanels::OnLateUpdate() {
  std::erase_if(_dragged, [](const Dragged& one) { return !one.Object; });
  const auto find = [this](bool isCharacter) {
    return std::find_if(_dragged.begin(), _dragged.end(), [=](auto& one) { return one.IsCharacter == isCharacter; });
  };
  const auto character = find(true), prop = find(false);
  const bool wasCharacterDragged = std::exchange(_isCharacterDragged, character != _dragged.end());
  const bool wasPropDragged = std::exchange(_isPropDragged, prop != _dragged.end());
  if (_isCharacterDragged && !wasCharacterDragged) OnCharacterDragBegun();
  if (_isPropDragged && !wasPropDragged) OnPropDragBegun(prop->IsCreatedFromTray);
  if (!_isCharacterDragged && wasCharacterDragged) OnCharacterDragEnded();
  if (!_isPropDragged && wasPropDragged) OnPropDragEnded();
  if (_buttonsComeAt && Time::Now() >= *_buttonsComeAt) ShowTrayButtons();
  TellOfTrays();
}

// One that only makes room for what was taken out of it counts as open: the view must not move on beneath a finger that
// aims at a table.
void DollhousePanels::TellOfTrays() {
  const bool isStageEditTrayOpen = _shouldReshowStageEditTray || IsStageEditTrayOpen();
  const bool isOpen = isStageEditTrayOpen || _shouldReshowCharacterTray || IsCharacterTrayOpen();
  if (std::exchange(_isStageEditTrayOpen, isStageEditTrayOpen) && !isStageEditTrayOpen) _stageEditTrayClosed();
  if (std::exchange(_isTrayOpen, isOpen) != isOpen) (isOpen ? _trayOpened : _trayClosed)();
}

void DollhousePanels::OnCharacterDragBegun() {
  CloseStageEditTray();
  HideTrayButtons();
  if (!_characterTray) return;
  _shouldReshowCharacterTray = _characterTray->CurrentTransitionID() != "Hidden";
  _characterTray->TransitionTo("SemiShown");
}

void DollhousePanels::OnCharacterDragEnded() {
  if (_characterTray) _characterTray->TransitionTo(_shouldReshowCharacterTray ? "Shown" : "Hidden");
  ShowTrayButtons();
  _shouldReshowCharacterTray = false;
}

void DollhousePanels::OnPropDragBegun(bool isCreatedFromTray) {
  CloseCharacterTray();
  HideTrayButtons();
  CloseStageEditTray();
  _shouldReshowStageEditTray = isCreatedFromTray;
}

void DollhousePanels::OnPropDragEnded() {
  if (_shouldReshowStageEditTray && _stageEditTray) _stageEditTray->Show();
  ShowTrayButtons();
  _shouldReshowStageEditTray = false;
}

// A tray's button would pop up before its tiles: it waits until they have sunk.
void DollhousePanels::CloseTrays() {
  constexpr float Sinking = 0.13f;  // seconds
  const bool isOpen = IsCharacterTrayOpen() || IsStageEditTrayOpen();
  CloseCharacterTray();
  CloseStageEditTray();
  if (!isOpen) return ShowTrayButtons();
  _buttonsComeAt = Time::Now() + Sinking;
}

void DollhousePanels::CloseCharacterTray() {
  _onClosingTray();
  if (_characterTray) _characterTray->TransitionTo("Hidden");
  _shouldReshowCharacterTray = false;
}

void DollhousePanels::CloseStageEditTray() {
  if (_stageEditTray && _stageEditTray->IsShownOrShowing()) _stageEditTray->Hide();
  _shouldReshowStageEditTray = false;
}

// Of an open tray the button stays away.
void DollhousePanels::ShowTrayButtons() {
  _buttonsComeAt.reset();
  if (_isCharacterDragged || _isPropDragged) return;
  const auto show = [](const Ref<Panel>& button, bool isTrayOpen) {
    if (button && !isTrayOpen && !button->IsShownOrShowing()) button->Show();
  };
  show(_characterTrayButton, IsCharacterTrayOpen());
  show(_stageEditTrayButton, IsStageEditTrayOpen());
}

void DollhousePanels::HideTrayButtons() {
  for (const Ref<Panel>& button : {_characterTrayButton, _stageEditTrayButton})
    if (button && button->IsShownOrShowing()) button->Hide();
}
