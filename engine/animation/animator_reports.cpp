/*
 * Queues what an animator's layers report during a step and tells it afterwards, one report at a
 * time, to the animator's own copies of the graph's behaviours; clip events go to the animator
 * instead. A report carries the standing of its layer, which Told offers while the report is told.
 * Callbacks may come back in through Tell or SetGraph, so the position, the depth and the count
 * are members shared by nested calls.
 */
#include "animation/animator_reports.h"

#include <algorithm>

#include "object/field_copy.h"
#include "object/guard.h"
#include "object/type_info.h"

void AnimatorReports::SetGraph(Controller::Graph graph) {
  // Only clip events not yet told remain, as they need no behaviour; their index into _passed
  // stays good because that list is left alone. With _next at 2, an entry, two passed events and
  // an update shrink to the second event.
  std::erase_if(_reports, [&, i = size_t(0)](const Report& report) mutable {
    const bool isTold = i++ < _next;
    return isTold || report.What != ClipPassed;
  });
  _next = 0;
  for (auto& behaviour : _behaviours) {
    Guarded(behaviour, [&] { behaviour->OnDestroyed(); });
    _former.push_back(std::move(behaviour));  // one of its functions may still be running
  }
  _behaviours.clear();
  if (_calls == 0) _former.clear();
  _graph = graph;
  if (!graph) return;
  FieldCopy copy;
  // All models are paired before the first field is copied, and all fields are done before the
  // first OnWake.
  for (const auto& model : graph->Behaviours) {
    _behaviours.push_back(Types::Of(*model).Make<StateBehaviour>());
    copy.Pair(*model, *_behaviours.back());
  }
  for (size_t i = 0; i < _behaviours.size(); ++i) copy.Fields(*graph->Behaviours[i], *_behaviours[i]);
  copy.Finish();
  for (size_t i = 0; i < _behaviours.size(); ++i) Guarded(_behaviours[i], [&] { _behaviours[i]->OnWake(); });
}

void AnimatorReports::Add(Kind kind, const std::vector<int>& behaviours, const StateInfo& state,
                          const Standing& standing) {
  // The list is kept by its address and must live as long as the report.
  if (!behaviours.empty()) _reports.push_back({kind, &behaviours, state, {}, standing});
}
void AnimatorReports::AddMachine(Kind kind, const std::vector<int>& behaviours, NameHash path,
                                 const Standing& standing) {
  if (!behaviours.empty()) _reports.push_back({kind, &behaviours, {}, path, standing});
}
void AnimatorReports::AddPassed(const Standing& standing) {
  for (; _passedKnown < _passed.size(); ++_passedKnown)
    _reports.push_back({ClipPassed, nullptr, {}, {}, standing, int(_passedKnown)});
}

void AnimatorReports::SortFrom(size_t first) {
  const auto isEarlier = [](const Report& a, const Report& b) { return a.Then.After < b.Then.After; };
  const auto begin = _reports.begin() + ptrdiff_t(first);
  // Stable, so that reports of the same moment stay in the order in which they were added.
  if (!std::is_sorted(begin, _reports.end(), isEarlier)) std::stable_sort(begin, _reports.end(), isEarlier);
}

void AnimatorReports::Tell(Animator& animator) {
  constexpr int Endless = 10000;
  const Ref<Animator> alive = animator;
  const Calling calling(*this);
  ++_depth;
  while (_next < _reports.size() && alive && ++_toldInARow < Endless) {
    // A copy, with _next already moved on: the callback may add reports, and a nested Tell goes on
    // with the following one.
    const Report report = _reports[_next++];
    const Standing* const outer = std::exchange(_told, &report.Then);
    Tell(animator, report);
    // If ForgetTold was called meanwhile, the outer report is out of date too and is not brought
    // back.
    _told = _told ? outer : nullptr;
  }
  if (--_depth > 0) return;
  if (_toldInARow >= Endless) Log::Error("Its callbacks advance this animator without end", animator);
  _told = nullptr;
  _reports.clear();
  _passed.clear();
  _next = _passedKnown = 0;
  _toldInARow = 0;
}

void AnimatorReports::Tell(Animator& animator, const Report& report) {
  if (report.What == ClipPassed) {
    const ClipEvent event = _passed[size_t(report.Event)];  // a copy: the list may grow meanwhile
    return animator.TellEvent(event);
  }
  const Controller::Graph graph = _graph;  // a callback may replace it
  for (const int index : *report.Behaviours) {
    if (_graph != graph) return;
    StateBehaviour& behaviour = *_behaviours[size_t(index)];
    Guarded(behaviour, [&] {
      switch (report.What) {
        case Entered: return behaviour.OnEntered(animator, report.State, report.Then.Layer);
        case Updated: return behaviour.OnUpdated(animator, report.State, report.Then.Layer);
        case Exited: return behaviour.OnExited(animator, report.State, report.Then.Layer);
        case MachineEntered: return behaviour.OnMachineEntered(animator, report.Machine);
        case MachineExited: return behaviour.OnMachineExited(animator, report.Machine);
        case ClipPassed: return;
      }
    });
  }
}
