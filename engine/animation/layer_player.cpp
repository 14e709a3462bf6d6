/*
 * Moves one layer of an animator through its states and mixes the clips they show. Walk::Step
 * repeatedly looks for the transition that comes first, advances time exactly to it and takes it,
 * until the seconds of the step are spent. Advancing collects the clip events on the way, and
 * changes of state are told to the reports. A transition with a fade fills `_next`, and EndFade
 * moves it into `_current`. A Walk lives for one call and works on the player's own fields, so
 * MixInto and StandingOf see what the last step left.
 */
#include "animation/layer_player.h"

#include <algorithm>
#include <cmath>

#include "object/random.h"

namespace {
constexpr int MostTransitions = 8;  // in one step

// A blend shows the two clips around its parameter.
struct BlendPart {
  int Clip = -1;
  float Weight = 0;
};
std::array<BlendPart, 2> PartsOf(const ControllerGraph::State& state, const AnimatorValues& values) {
  const auto& clips = state.Clips;
  // Without a blend parameter, or with fewer than two clips, the first clip has the full weight.
  // The unused second part keeps clip -1 and weight 0, so callers can loop over both.
  if (state.Blend < 0 || clips.size() < 2) return {{{clips.empty() ? -1 : clips[0].Clip, 1}, {}}};
  const auto at = float(values.Get(state.Blend));
  size_t next = 0;
  while (next < clips.size() && clips[next].At <= at) ++next;
  // Below the first clip or from the last one on, the clip at that end plays alone.
  if (next == 0 || next == clips.size()) return {{{clips[next ? next - 1 : 0].Clip, 1}, {}}};
  // The loop stopped at the first clip beyond `at`, so the divisor is above zero. With clips at 0
  // and 2 and a parameter of 0.5 the share is 0.25: weights 0.75 and 0.25.
  const float share = (at - clips[next - 1].At) / (clips[next].At - clips[next - 1].At);
  return {{{clips[next - 1].Clip, 1 - share}, {clips[next].Clip, share}}};
}
}  // namespace

// A layer together with what it needs for a step.
class LayerPlayer::Walk {
 public:
  Walk(LayerPlayer& player, const Shared& shared, int index)
      : _player(player), _shared(shared), _index(index), _layer(shared.Graph.Layers[size_t(index)]) {}

  void Step(double seconds) {
    _shared.Values.BeginLayer();
    if (_player._current.State < 0) Start();
    // A layer whose entries lead to no state stands still, and Start is tried again in the next
    // step.
    if (_player._current.State < 0) return;
    // The order is taken out before it is carried out, so it counts for one step. If Start has
    // already used it, nothing is left here.
    if (_player._order) Obey(*std::exchange(_player._order, std::nullopt));

    for (int taken = 0;;) {
      // The search must not look past the end of the fade, because another state is current then
      // and other transitions count. With 0.5 seconds to go and 0.2 of the fade left, it covers
      // 0.2.
      const double fadeLeft = IsFading() ? std::max(_player._fade - _player._faded, 0.0) : double(Unlimited);
      // Transitions that need no time could follow each other for ever. After the eighth no more
      // are looked for, and the rest of the step only lets time pass.
      const Due due = taken < MostTransitions ? FirstDue(std::min(seconds, fadeLeft)) : Due();
      if (due.Way) {
        Pass(due.After, due.Time);
        seconds -= due.After;
        Take(*due.Way);
        ++taken;
      } else if (fadeLeft <= seconds) {
        Pass(fadeLeft);
        seconds -= fadeLeft;
        EndFade();
        Tell(AnimatorReports::Updated, _player._current);
      } else {
        break;
      }
    }
    Pass(seconds);
    Tell(AnimatorReports::Updated, _player._current);
    if (IsFading()) Tell(AnimatorReports::Updated, _player._next);
  }

  StateInfo InfoOf(const Playing& playing) const {
    if (playing.State < 0) return {};
    const Graph::State& state = StateOf(playing);
    // The first part of a blend speaks for the state: without its clip the length is told as 0,
    // and it alone decides whether the state loops.
    const Handle<AnimationClip> clip = ClipOf(PartsOf(state, _shared.Values)[0].Clip);
    StateInfo info{state.Name, state.Path, state.Tag, playing.Time, clip ? LengthOf(state) : 0, SpeedOf(state)};
    info.Loops = clip && clip->Loops();
    return info;
  }

  void Mix(LayerMix& mix, const Playing& playing, float weight) const {
    // Time counts loops, so each clip is asked at the same fraction of its own length: at 0.5 a
    // clip of one second stands at 0.5 seconds and one of two seconds at 1.
    for (const BlendPart& part : PartsOf(StateOf(playing), _shared.Values))
      if (const Handle<AnimationClip> clip = ClipOf(part.Clip))
        mix.Add(_shared.Clips, size_t(part.Clip), clip->PlaceOf(playing.Time * clip->Length()), part.Weight * weight,
                _layer.IsAdditive);
  }

 private:
  const Graph::State& StateOf(const Playing& playing) const { return _layer.States[size_t(playing.State)]; }
  Handle<AnimationClip> ClipOf(int clip) const {
    return clip < 0 ? Handle<AnimationClip>() : _shared.Clips.Clips[size_t(clip)];
  }
  bool IsFading() const { return _player._next.State >= 0; }

  // Clips that are blended keep step, so the state lasts as long as their mean.
  float LengthOf(const Graph::State& state) const {
    float length = 0;
    for (const BlendPart& part : PartsOf(state, _shared.Values)) {
      const Handle<AnimationClip> clip = ClipOf(part.Clip);
      // A missing or empty clip counts as one second. The weights add up to 1, so the length stays
      // above zero and RateOf can divide by it. One and two seconds at weights 0.75 and 0.25 make
      // 1.25.
      length += part.Weight * (clip && clip->Length() > 0 ? clip->Length() : 1);
    }
    return length;
  }
  float SpeedOf(const Graph::State& state) const {
    return state.Speed * float(_shared.Values.GetOr(state.SpeedParameter, 1));
  }
  double RateOf(const Playing& playing) const {  // loops a second
    return SpeedOf(StateOf(playing)) / LengthOf(StateOf(playing));
  }

  // `arrival`: where the state that is about to be left stands then. Worked out from the seconds it might lie a hair
  // short of its clip's end, and of the event there.
  void Pass(double seconds, std::optional<double> arrival = {}) {
    // Standing hands this on, so reports made after this point carry the later moment within the
    // step.
    _after += seconds;
    const auto later = [&](const Playing& playing) { return playing.Time + seconds * RateOf(playing); };
    if (!IsFading()) return MoveTo(_player._current, arrival.value_or(later(_player._current)));
    MoveTo(_player._current, later(_player._current));
    // During a fade FirstDue looks for ways out of the next state, so the arrival belongs to that
    // one and the current state moves by its rate alone.
    MoveTo(_player._next, arrival.value_or(later(_player._next)));
    _player._faded += seconds;
  }
  void MoveTo(Playing& playing, double time) {
    const double from = std::exchange(playing.Time, time);
    // Cleared before the weight is looked at, so a layer that gains weight later does not catch up
    // on the first moment.
    const bool isNew = std::exchange(playing.IsNew, false);
    // A layer without weight still moves through its states, but its clips report no events.
    if (_player.Weight <= 0) return;
    for (const BlendPart& part : PartsOf(StateOf(playing), _shared.Values)) {
      const Handle<AnimationClip> clip = ClipOf(part.Clip);
      if (!clip || part.Weight <= 0 || clip->Events().empty()) continue;
      clip->PassedEvents(from * clip->Length(), playing.Time * clip->Length(), isNew, _shared.Reports.Passed());
      _shared.Reports.AddPassed(Standing());
    }
  }

  // The transition that comes first within that time. While one is under way only those count that may break it off.
  Due FirstDue(double within) const {
    // Only a strictly earlier transition replaces the one found. Among equals the first asked
    // wins: those from anywhere, then those of the state, in their listed order.
    Due first;
    const Playing& playing = IsFading() ? _player._next : _player._current;
    const auto consider = [&](const Graph::Transition& way) {
      if (IsFading() && !way.Interrupts) return;
      if (!_shared.Values.Holds(way.When)) return;
      // A transition without a set time is due at once, with the state where it stands now.
      Due due{&way, 0, playing.Time};
      if (way.At) {
        const double rate = RateOf(playing);
        // Backwards, the distance counts down from where the state began. Begun at 1 with a way at
        // 0.75, the goal is 0.25; from 0.5 at a rate of -0.5 that is 0.5 seconds away. A goal
        // already passed is due at once.
        const double goal = rate >= 0 ? *way.At : playing.Start - *way.At;
        const double left = rate >= 0 ? goal - playing.Time : playing.Time - goal;
        // A state that stands still never reaches a goal ahead of it, and the division below needs
        // a rate.
        if (left > 0 && rate == 0) return;
        if (left > 0) due = {&way, left / std::abs(rate), goal};
      }
      if (due.After <= within && (!first.Way || due.After < first.After)) first = due;
    };
    // Otherwise a condition that stays true would enter the same state again and again.
    for (const Graph::Transition& way : _layer.FromAnywhere)
      if (!LeadsBack(way.To, playing.State)) consider(way);
    for (const Graph::Transition& way : StateOf(playing).Transitions) consider(way);
    return first;
  }

  // A way to a machine leads back if the state lies anywhere inside it, however deep.
  bool LeadsBack(const Graph::Target& to, int state) const {
    if (to.What == Graph::Target::State) return to.Index == state;
    return to.What == Graph::Target::Machine && IsInside(_layer.States[size_t(state)].Machine, to.Index);
  }
  // A machine counts as inside itself. EnterMachines and ExitMachines rely on this to leave out
  // the machines that both states share.
  bool IsInside(int machine, int outer) const {
    while (machine != outer && machine >= 0) machine = _layer.Machines[size_t(machine)].Parent;
    return machine == outer;
  }

  void Take(const Graph::Transition& way) {
    // Comes before StateAt, whose entries and exits ask their own conditions after this one has
    // been used. That holds even if the way ends nowhere and no state begins.
    _shared.Values.Use(way.When);
    const int from = (IsFading() ? _player._next : _player._current).State;
    float fade = way.Fade;
    const int to = StateAt(way.To, _layer.States[size_t(from)].Machine, fade, 0);
    if (to >= 0) Begin({to, way.Offset, fade});
  }

  // Into machines by their entries, out of them by their exits. A way out without a fade takes that of the exit.
  int StateAt(const Graph::Target& to, int machine, float& fade, int depth) {
    if (to.What == Graph::Target::State) return to.Index;
    // The depth ends circles of entries and exits that lead into each other; -1 means that no
    // state begins.
    if (to.What == Graph::Target::Nowhere || depth > 16) return -1;
    if (to.What == Graph::Target::Machine) {
      const Graph::Machine& entered = _layer.Machines[size_t(to.Index)];
      // The first entry whose conditions hold decides; the machine's start is taken only if none
      // does.
      for (const Graph::Transition& entry : entered.Entries) {
        if (!_shared.Values.Holds(entry.When)) continue;
        _shared.Values.Use(entry.When);
        return StateAt(entry.To, to.Index, fade, depth + 1);
      }
      return StateAt(entered.Start, to.Index, fade, depth + 1);
    }
    const Graph::Machine& left = _layer.Machines[size_t(machine)];
    for (const Graph::Transition& exit : left.Exits) {
      if (!_shared.Values.Holds(exit.When)) continue;
      _shared.Values.Use(exit.When);
      if (fade <= 0) fade = exit.Fade;
      return StateAt(exit.To, left.Parent, fade, depth + 1);
    }
    // With no exit open the machine around this one is entered anew. The outermost has no parent,
    // so -1 becomes 0 and it starts over itself.
    return StateAt({Graph::Target::Machine, std::max(left.Parent, 0)}, 0, fade, depth + 1);
  }

  // A clip that plays once, and backwards, begins at its end.
  Playing Entering(int state, float time) const {
    // A passing Playing at time 0 is enough to learn the speed and whether the state loops.
    const StateInfo info = InfoOf({state});
    const double start = time == 0 && info.Speed < 0 && !info.Loops ? 1 : time;
    return {state, start, start};
  }

  void Start() {
    float fade = 0;
    // An order takes the place of the entries. Its fade is not used, as there is no state yet to
    // fade from.
    const int state = _player._order ? _player._order->State : StateAt({Graph::Target::Machine, 0}, 0, fade, 0);
    if (state < 0) return;
    const float first = _layer.States[size_t(state)].StartsAnywhere ? Random::Unit() : 0;
    // Taking the order out here keeps Step from obeying it a second time.
    const float time = _player._order ? std::exchange(_player._order, std::nullopt)->Time : first;
    _player._current = Entering(state, time);
    EnterMachines(StateOf(_player._current).Machine, -1);
    Tell(AnimatorReports::Entered, _player._current);
  }

  void Obey(const Order& order) {
    // An order without a fade first completes the one under way, so Begin then leaves the state it
    // was leading to.
    if (IsFading() && order.Fade <= 0) EndFade();
    Begin(order);
  }

  void Begin(const Order& order) {
    if (IsFading()) BreakOff(order.Fade > 0);
    // Read after BreakOff, which makes the state that the broken fade led to the current one.
    const int from = StateOf(_player._current).Machine, to = _layer.States[size_t(order.State)].Machine;
    const Playing entered = Entering(order.State, order.Time);
    if (order.Fade > 0) {
      _player._next = entered;
      _player._fade = order.Fade;
      _player._faded = 0;
      // The machines that are left hear of it only in EndFade, since the old state goes on until
      // then.
      EnterMachines(to, from);
      Tell(AnimatorReports::Entered, _player._next);
      return;
    }
    // Without a fade the old state gets its last update and its exit before the new one is
    // entered, with the machines told in between: exits first, then entries.
    Tell(AnimatorReports::Updated, _player._current);
    const Playing left = std::exchange(_player._current, entered);
    Tell(AnimatorReports::Exited, left);
    ExitMachines(from, to);
    EnterMachines(to, from);
    Tell(AnimatorReports::Entered, _player._current);
  }

  void BreakOff(bool keepsPicture) {
    std::optional<LayerMix> picture;
    if (keepsPicture) {
      picture.emplace();
      picture->Clear(_shared.Clips);
      // Has to happen before EndFade, which drops the old picture and the state that is fading
      // out. An older picture goes into the new one, so repeated interruptions add up.
      _player.MixInto(*picture, _shared, _index);
    }
    EndFade();
    // Stored only now, because EndFade resets the picture.
    _player._picture = std::move(picture);
  }

  void EndFade() {
    Tell(AnimatorReports::Updated, _player._current);
    const Playing left = std::exchange(_player._current, _player._next);
    // State -1 is what IsFading asks for, so this is what ends the fade.
    _player._next = {};
    _player._picture.reset();
    Tell(AnimatorReports::Exited, left);
    ExitMachines(StateOf(left).Machine, StateOf(_player._current).Machine);
  }

  void EnterMachines(int machine, int from) {  // the outermost first
    // Stops at the first machine that also holds the state left behind. From A/B to A/C only C is
    // entered; from -1 all are.
    if (machine < 0 || (from >= 0 && IsInside(from, machine))) return;
    EnterMachines(_layer.Machines[size_t(machine)].Parent, from);
    TellMachine(AnimatorReports::MachineEntered, machine);
  }
  void ExitMachines(int machine, int to) {
    // Goes from the innermost outwards and stops at the first machine that also holds the new
    // state.
    for (; machine >= 0 && !IsInside(to, machine); machine = _layer.Machines[size_t(machine)].Parent)
      TellMachine(AnimatorReports::MachineExited, machine);
  }

  AnimatorReports::Standing Standing() const {
    return {_index, _after, InfoOf(_player._current), InfoOf(_player._next)};
  }
  void Tell(AnimatorReports::Kind what, const Playing& playing) {
    const std::vector<int>& behaviours = StateOf(playing).Behaviours;
    if (!behaviours.empty()) _shared.Reports.Add(what, behaviours, InfoOf(playing), Standing());
  }
  void TellMachine(AnimatorReports::Kind what, int machine) {
    const Graph::Machine& told = _layer.Machines[size_t(machine)];
    if (!told.Behaviours.empty()) _shared.Reports.AddMachine(what, told.Behaviours, told.Path, Standing());
  }

  LayerPlayer& _player;
  const Shared& _shared;
  const int _index;
  const Graph::Layer& _layer;
  double _after = 0;  // seconds since the step began
};

void LayerPlayer::Step(const Shared& shared, int layer, float seconds) { Walk(*this, shared, layer).Step(seconds); }

bool LayerPlayer::HasClip(const ControllerGraph& graph, int layer) const {
  bool has = _picture.has_value();
  ForEachPlaying([&](int state) {
    for (const Graph::PlayedClip& clip : graph.Layers[size_t(layer)].States[size_t(state)].Clips) has |= clip.Clip >= 0;
  });
  return has;
}

void LayerPlayer::MixInto(LayerMix& mix, const Shared& shared, int layer) const {
  if (_current.State < 0) return;
  // Walk needs a player it may change, but Mix only reads, so the cast changes nothing.
  const Walk walk(const_cast<LayerPlayer&>(*this), shared, layer);
  // With 0.1 of 0.4 seconds faded the next state has a share of 0.25. Capped at 1, and a fade of
  // no length shows the next state alone.
  const float share = _next.State < 0 ? 0 : _fade > 0 ? float(std::min(_faded / _fade, 1.0)) : 1;
  if (_picture) {
    mix.Add(*_picture, 1 - share);
  } else {
    walk.Mix(mix, _current, 1 - share);
  }
  if (share > 0) walk.Mix(mix, _next, share);
}

AnimatorReports::Standing LayerPlayer::StandingOf(const Shared& shared, int layer) const {
  const Walk walk(const_cast<LayerPlayer&>(*this), shared, layer);
  return {layer, 0, walk.InfoOf(_current), walk.InfoOf(_next)};
}
