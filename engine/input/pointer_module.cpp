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
  if (mouse.WasCanceled) touch.Phase = TouchPhase::Canceled;
  return touch;
}

PointerHit HitOf(const PointerPtr& event) {
  static std::vector<PointerHit> s_hits;  // kept, so that a finger that rests allocates nothing
  s_hits.clear();
  if (Ref<EventSystem> system = EventSystem::Current()) system->Raycast(event, s_hits);
  const PointerHit first = s_hits.empty() ? PointerHit() : s_hits.front();
  s_hits.clear();
  return first;
}

bool IsHovered(const PointerEvent& event, Ref<SceneObject> top) {
  size_t place = 0;
  for (Ref<SceneObject> object = top; object; object = object->Parent())
    if (place == event.Hovered.size() || event.Hovered[place++] != object) return false;
  return place == event.Hovered.size();
}

// Exits for all that the finger has left, then enters for what it newly covers. Hovered follows step by step: a handler
// may end the press, and then exactly those that were entered are left.
void Hover(const PointerPtr& event, Ref<SceneObject> top) {
  event->Entered = top;
  if (IsHovered(*event, top)) return;
  std::vector<Ref<SceneObject>> covered;
  for (Ref<SceneObject> object = top; object; object = object->Parent()) covered.push_back(object);
  const auto has = [](const auto& list, const auto& object) {
    return std::find(list.begin(), list.end(), object) != list.end();
  };
  const std::vector<Ref<SceneObject>> before = event->Hovered;
  for (const Ref<SceneObject>& object : before)
    if (!has(covered, object) && std::erase(event->Hovered, object) && object) Send<IPointerExit>(object, event);
  for (const Ref<SceneObject>& object : covered) {
    if (!event->Entered) return;
    if (!object || has(before, object)) continue;
    event->Hovered.push_back(object);
    Send<IPointerEnter>(object, event);
  }
  if (event->Entered) event->Hovered = std::move(covered);
}

// Whoever has kept the event must not take it for a drag that goes on.
void EndPress(const PointerPtr& event) {
  event->Dragging = false;
  event->Dragged = nullptr;
  event->LastPressed = std::exchange(event->Pressed, nullptr);
  Hover(event, {});
}
}  // namespace

int TouchSource::Count() const { return DeviceTouchCount(); }
Touch TouchSource::Get(int index) const { return DeviceTouch(index); }

void PointerModule::Activate() { _isActive = true; }

void PointerModule::OnEnabled() {
  Ref<EventSystem> system = GetComponent<EventSystem>();
  if (!_isActive && system && system == EventSystem::Current()) Activate();
}

void PointerModule::OnDisabled() {
  if (_isActive) Deactivate();
}

void PointerModule::Deactivate() {
  if (!_isActive) return;
  _isActive = false;
  for (const PointerPtr& event : std::exchange(_pointers, {})) {
    event->CanClick = false;
    event->WasCanceled = true;
    if (event->Pressed) Send<IPressLost>(event->Pressed, event);
    if (event->Dragged && event->Dragged != event->Pressed) Send<IPressLost>(event->Dragged, event);
    EndPress(event);
  }
  if (Ref<EventSystem> system = GetComponent<EventSystem>()) system->Select({});
}

bool PointerModule::IsTracked(const PointerPtr& event) const {
  return std::find(_pointers.begin(), _pointers.end(), event) != _pointers.end();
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
    if (!_isActive) return;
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
  event->Hit = HitOf(event);
  Hover(event, event->Hit.Object);
  if (event->Delta != Vec2()) Move(event);
  const bool isLifted = touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled;
  if (isLifted && IsTracked(event)) Lift(event, touch.Phase == TouchPhase::Canceled);
}

void PointerModule::Press(const PointerPtr& event) {
  event->Hit = event->PressHit = HitOf(event);
  event->PressTime = Time::RealTime();
  Ref<SceneObject> target = event->Hit.Object;
  Hover(event, target);
  Ref<EventSystem> system = EventSystem::Current();
  if (system && system->Selected() != HandlerOf<ISelect>(target)) system->Select({});
  if (!IsTracked(event)) return;
  event->ClickTarget = HandlerOf<IPointerClick>(target);
  event->Pressed = HandlerOf<IPointerDown>(target);
  if (event->Pressed) {
    Send<IPointerDown>(event->Pressed, event);
  } else {
    event->Pressed = event->ClickTarget;
  }
  if (!IsTracked(event)) return;
  event->Dragged = HandlerOf<IDrag>(target);
  if (event->Dragged) Send<IPotentialDrag>(event->Dragged, event);
}

// A press that ends on the way has no Dragged any more.
void PointerModule::Move(const PointerPtr& event) {
  Ref<EventSystem> system = EventSystem::Current();
  if (!event->Dragged || !system) return;
  const float way = glm::distance(event->Position, event->PressPosition);
  if (!event->Dragging && (!event->UseThreshold || way >= float(system->DragThreshold))) {
    event->Dragging = true;  // before the call: what begins inside it finds the drag running
    event->CanClick = false;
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
  event->WasCanceled |= isCanceled;
  if (isCanceled) event->CanClick = false;
  if (event->Pressed) Send<IPointerUp>(event->Pressed, event);
  Ref<SceneObject> under = event->Hit.Object;
  bool isClick = event->CanClick && !event->Dragging && event->ClickTarget &&
                 HandlerOf<IPointerClick>(under) == event->ClickTarget;
  if (isClick) Send<IPointerClick>(event->ClickTarget, event);
  if (!isCanceled && event->Dragging && event->Dragged) SendUp<IDrop>(under, event);
  if (event->Dragging && event->Dragged) Send<IEndDrag>(event->Dragged, event);
  EndPress(event);
}

void PointerModule::ProcessSelection() {
  static const struct {
    Key Pressed;
    MoveDirection Direction;
    Vec2 Vector;
  } s_arrows[] = {{Key::Left, MoveDirection::Left, {-1, 0}},
                  {Key::Right, MoveDirection::Right, {1, 0}},
                  {Key::Up, MoveDirection::Up, {0, 1}},
                  {Key::Down, MoveDirection::Down, {0, -1}}};
  const auto selected = [system = EventSystem::Current()] { return system ? system->Selected() : nullptr; };
  if (!selected()) return;
  auto event = std::make_shared<BaseEvent>();
  Send<IUpdateSelected>(selected(), event);
  for (const auto& arrow : s_arrows) {
    if (!Input::WentDown(arrow.Pressed) || !selected()) continue;
    auto move = std::make_shared<MoveEvent>();
    move->Direction = arrow.Direction;
    move->Vector = arrow.Vector;
    Send<IMove>(selected(), move);
  }
  if (Input::WentDown(Key::Enter) && selected()) Send<ISubmit>(selected(), event);
  if (!Input::WentDown(Key::Back) || !selected()) return;
  event->Used = false;
  Send<ICancel>(selected(), event);
  if (event->Used) Input::Claim(Key::Back);  // what it has closed must not close the screen, too
}

void PointerModule::ProcessWheel() {
  if (Input::Wheel() == Vec2()) return;
  auto event = std::make_shared<PointerEvent>();
  event->Position = event->PressPosition = Input::Mouse().Position;
  event->Scroll = Input::Wheel();
  event->Hit = event->PressHit = HitOf(event);
  SendUp<IScroll>(event->Hit.Object, event);
}
