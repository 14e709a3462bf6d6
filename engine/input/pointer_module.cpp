#include <algorithm>

#include "input/event_system.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(PointerModule, "Vantor.Engine.PointerModule") {
  type.Base<Component>();
  type.Field("Source", &PointerModule::Source);
}
TYPE(TouchSource, "Vantor.Engine.TouchSource") { type.Base<Component>(); }

Ref<Camera> PointerEvent::PressCamera() const { return PressHit.Source ? PressHit.Source->EventCamera() : nullptr; }
Ref<Camera> PointerEvent::HitCamera() const { return Hit.Source ? Hit.Source->EventCamera() : nullptr; }

void PointerEvent::CopyFrom(const PointerEvent& other) {
  auto pressed = Pressed, lastPressed = LastPressed;
  auto hovered = std::move(Hovered);
  bool used = Used;
  *this = other;
  Pressed = pressed;
  LastPressed = lastPressed;
  Hovered = std::move(hovered);
  Used = used;
}

namespace {
bool IsMouseActive() {
  const PointerButton& mouse = Input::Mouse();
  return mouse.Held || mouse.WentUp;
}

int DeviceTouchCount() {
  int count = int(Input::Touches().size());
  return count > 0 ? count : int(IsMouseActive());
}

Touch DeviceTouch(int index) {
  if (!Input::Touches().empty()) return Input::Touches()[size_t(index)];
  const PointerButton& mouse = Input::Mouse();
  Touch touch;
  touch.Position = mouse.Position;
  touch.Phase = mouse.WentDown ? TouchPhase::Began : mouse.WentUp ? TouchPhase::Ended : TouchPhase::Moved;
  return touch;
}
}  // namespace

int TouchSource::Count() const { return DeviceTouchCount(); }
Touch TouchSource::Get(int index) const { return DeviceTouch(index); }

void PointerModule::Activate() { _isActive = true; }

void PointerModule::OnDisabled() { Deactivate(); }

void PointerModule::Deactivate() {
  if (!_isActive) return;
  _isActive = false;
  for (const PointerPtr& pointer : std::exchange(_pointers, {})) Hover(pointer, {});
  if (Ref<EventSystem> system = GetComponent<EventSystem>()) system->Select({});
}

void PointerModule::Process() {
  ProcessSelection();
  int count = Source ? Source->Count() : DeviceTouchCount();
  for (int i = 0; i < count && _isActive; ++i) {
    Touch touch = Source ? Source->Get(i) : DeviceTouch(i);
    if (!touch.Indirect) ProcessTouch(touch);
  }
  if (_isActive) ProcessWheel();
}

void PointerModule::ProcessTouch(const Touch& touch) {
  auto known = std::find_if(_pointers.begin(), _pointers.end(), [&](auto& event) { return event->Id == touch.Finger; });
  if (touch.Phase == TouchPhase::Began) {
    if (known != _pointers.end()) Lift(PointerPtr(*known), true);  // its end was never told
    auto event = std::make_shared<PointerEvent>();
    event->Id = touch.Finger;
    event->Position = event->PressPosition = touch.Position;
    _pointers.push_back(event);
    return Press(event);
  }
  if (known == _pointers.end()) return;  // went down before this module was active
  PointerPtr event = *known;
  event->Delta = touch.Position - event->Position;
  event->Position = touch.Position;
  std::vector<PointerHit> hits;
  EventSystem::Current()->Raycast(event, hits);
  event->Hit = hits.empty() ? PointerHit() : hits.front();
  Hover(event, event->Hit.Object);
  if (event->Delta != Vec2()) Move(event);
  if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled)
    Lift(event, touch.Phase == TouchPhase::Canceled);
}

void PointerModule::Press(const PointerPtr& event) {
  Ref<EventSystem> system = EventSystem::Current();
  std::vector<PointerHit> hits;
  system->Raycast(event, hits);
  event->Hit = event->PressHit = hits.empty() ? PointerHit() : hits.front();
  event->PressTime = Time::RealTime();
  Ref<SceneObject> target = event->Hit.Object;
  Hover(event, target);
  if (system->Selected() && HandlerOf<ISelect>(target) != system->Selected()) system->Select({});
  event->ClickTarget = HandlerOf<IPointerClick>(target);
  event->Pressed = HandlerOf<IPointerDown>(target);
  if (event->Pressed) {
    Send<IPointerDown>(event->Pressed, event);
  } else {
    event->Pressed = event->ClickTarget;
  }
  event->Dragged = HandlerOf<IDrag>(target);
  if (event->Dragged) Send<IPotentialDrag>(event->Dragged, event);
}

void PointerModule::Move(const PointerPtr& event) {
  if (!event->Dragged) return;
  float threshold = float(EventSystem::Current()->DragThreshold);
  bool isFar = !event->UseThreshold || glm::distance(event->Position, event->PressPosition) >= threshold;
  if (!event->Dragging && isFar) {
    event->Dragging = true;  // before the call: what begins inside it finds the drag running
    Send<IBeginDrag>(event->Dragged, event);
  }
  if (!event->Dragging || !event->Dragged) return;
  if (event->Pressed != event->Dragged) {
    event->CanClick = false;  // before the call: so it can be told from a lift
    if (event->Pressed) Send<IPointerUp>(event->Pressed, event);
    event->Pressed = nullptr;
  }
  if (event->Dragged) Send<IDrag>(event->Dragged, event);
}

void PointerModule::Lift(const PointerPtr& event, bool isCanceled) {
  std::erase(_pointers, event);  // first: a handler may end every press that is still tracked
  if (isCanceled) event->CanClick = false;
  if (event->Pressed) Send<IPointerUp>(event->Pressed, event);
  Ref<SceneObject> under = event->Hit.Object;
  bool isClick = event->CanClick && !event->Dragging && event->ClickTarget &&
                 HandlerOf<IPointerClick>(under) == event->ClickTarget;
  if (isClick) Send<IPointerClick>(event->ClickTarget, event);
  if (!isCanceled && event->Dragging && event->Dragged) SendUp<IDrop>(under, event);
  if (event->Dragging && event->Dragged) Send<IEndDrag>(event->Dragged, event);
  event->Dragging = false;
  event->Dragged = nullptr;
  event->LastPressed = std::exchange(event->Pressed, nullptr);
  Hover(event, {});
}

void PointerModule::Hover(const PointerPtr& event, Ref<SceneObject> top) {
  std::vector<Ref<SceneObject>> covered;
  for (Ref<SceneObject> object = top; object; object = object->Parent()) covered.push_back(object);
  auto before = std::exchange(event->Hovered, covered);
  event->Entered = top;
  auto has = [](const auto& list, const auto& object) {
    return std::find(list.begin(), list.end(), object) != list.end();
  };
  for (const auto& object : before)
    if (object && !has(covered, object)) Send<IPointerExit>(object, event);
  for (const auto& object : covered)
    if (object && !has(before, object)) Send<IPointerEnter>(object, event);
}

void PointerModule::ProcessSelection() {
  Ref<EventSystem> system = EventSystem::Current();
  if (!system || !system->Selected()) return;
  auto event = std::make_shared<BaseEvent>();
  Send<IUpdateSelected>(system->Selected(), event);
  auto send = [&]<class Role>(Role*, const typename Role::Message& sent) {
    if (system && system->Selected()) Send<Role>(system->Selected(), sent);
  };
  struct Arrow {
    Key Pressed;
    MoveDirection Direction;
    Vec2 Vector;
  };
  for (const Arrow& arrow :
       {Arrow{Key::Left, MoveDirection::Left, {-1, 0}}, Arrow{Key::Right, MoveDirection::Right, {1, 0}},
        Arrow{Key::Up, MoveDirection::Up, {0, 1}}, Arrow{Key::Down, MoveDirection::Down, {0, -1}}}) {
    if (!Input::WentDown(arrow.Pressed)) continue;
    auto move = std::make_shared<MoveEvent>();
    move->Direction = arrow.Direction;
    move->Vector = arrow.Vector;
    send(static_cast<IMove*>(nullptr), move);
  }
  if (Input::WentDown(Key::Enter)) send(static_cast<ISubmit*>(nullptr), event);
  if (Input::WentDown(Key::Back)) send(static_cast<ICancel*>(nullptr), event);
}

void PointerModule::ProcessWheel() {
  if (Input::Wheel() == Vec2()) return;
  auto event = std::make_shared<PointerEvent>();
  event->Position = event->PressPosition = Input::Mouse().Position;
  event->Scroll = Input::Wheel();
  std::vector<PointerHit> hits;
  EventSystem::Current()->Raycast(event, hits);
  if (hits.empty()) return;
  event->Hit = event->PressHit = hits.front();
  SendUp<IScroll>(event->Hit.Object, event);
}
