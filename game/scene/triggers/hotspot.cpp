/*
 * Follows the walk of tagged objects with a state machine of three states. In each update the
 * current HotspotState asks its lambda for the next state, by testing the objects against the two
 * volumes around the hotspot's own position. The events are raised from the Entered and Exited of
 * the states. OnWake must come first, as it checks the fields, builds the states and sets the
 * first one.
 */
#include "game/scene/triggers/hotspot.h"

#include "authored/authoring.h"
#include "game/scene/tags/tagged_locator.h"
#include "object/type.h"

namespace {
const TaggedSceneObjectLocator s_locator;

constexpr const char *Idle = "IdleState", *Near = "EnteredState", *Inside = "StartedState";

// Asks in each frame where to go from here.
class HotspotState : public State {
 public:
  HotspotState(std::string name, std::function<const char*()> next) : State(std::move(name)), _next(std::move(next)) {}
  std::string Update() override {
    State::Update();
    return _next();
  }

 private:
  std::function<const char*()> _next;
};
}  // namespace

void Hotspot::OnWake() {
  if (_playerTag == Tag()) throw NullArgumentError("playerTag");
  if (!_enterVolume) throw NullArgumentError("enterVolume");
  if (!_startVolume) throw NullArgumentError("startVolume");
  const auto idle = std::make_shared<HotspotState>(Idle, [this] { return IsNearestInside() ? Near : Idle; });
  // The inner volume is tested without an offset, as coming in has to be strict, but the outer one
  // with _exitOffset, as this is about leaving. Inside in turn falls back to Near and not to Idle,
  // so Ended comes before Exited.
  const auto near = std::make_shared<HotspotState>(Near, [this] {
    if (IsAnyInside(*_startVolume, 0)) return Inside;
    return IsAnyInside(*_enterVolume, _exitOffset) ? Near : Idle;
  });
  const auto inside = std::make_shared<HotspotState>(
      Inside, [this] { return IsAnyInside(*_startVolume, _exitOffset) ? Inside : Near; });
  // These must be added before SetState, because entering Idle there already raises Exited.
  idle->Entered.Add(this, [this] { Exited(); });
  near->Entered.Add(this, [this] { Entered(); });
  inside->Entered.Add(this, [this] { Started(); });
  inside->Exited.Add(this, [this] { Ended(); });
  for (const std::shared_ptr<HotspotState>& state : {idle, near, inside}) _stateMachine.Add(state);
  _stateMachine.SetName(OwnObject().Name());
  _stateMachine.SetState(Idle);
  _stateMachine.SetAutoUpdateEnabled(true);
}

// Coming in is judged by the nearest object alone and without an offset. If nobody bears the tag,
// the answer is false.
bool Hotspot::IsNearestInside() const {
  const Vec3 here = OwnObject().Position();
  const Ref<SceneObject> nearest = s_locator.GetNearest(_playerTag, here);
  return nearest && _enterVolume->Contains(here, nearest->Position());
}

bool Hotspot::IsAnyInside(const BoundingVolume& volume, float offset) const {
  bool isAny = false;
  const Vec3 here = OwnObject().Position();
  // If nobody bears the tag, isAny stays false, so a visitor who is destroyed counts as having
  // left.
  s_locator.ForEach(
      _playerTag, [&](Ref<SceneObject> player) { isAny = isAny || volume.Contains(here, player->Position(), offset); });
  return isAny;
}

void Hotspot::Author(Authoring& authoring) {
  if (_playerTag == Tag()) authoring.Mistake("PlayerTag", "it needs one");
  if (_startVolume && _enterVolume && _startVolume->Range() > _enterVolume->Range())
    authoring.Mistake("StartVolume", "it reaches farther than the EnterVolume");
}

TYPE(Hotspot, "Vantor.Hotspots.Hotspot") {
  type.Base<Component>();
  type.Field("PlayerTag", &Hotspot::_playerTag);
  type.Field("StartVolume", &Hotspot::_startVolume);
  type.Field("EnterVolume", &Hotspot::_enterVolume);
  type.Field("ExitOffset", &Hotspot::_exitOffset);
  type.Event("Ended", &Hotspot::Ended);
  type.Event("Entered", &Hotspot::Entered);
  type.Event("Exited", &Hotspot::Exited);
  type.Event("Started", &Hotspot::Started);
  type.Authoring(&Hotspot::Author);
}
