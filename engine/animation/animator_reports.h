#pragma once
// What has happened in an animator and is still to be told, in order.
#include "animation/controller_graph.h"
#include "animation/state_behaviour.h"

class AnimatorReports {
 public:
  enum Kind : uint8_t { Entered, Updated, Exited, MachineEntered, MachineExited, ClipPassed };
  // The current and the next state of a layer at one point.
  struct Standing {
    int Layer = 0;
    double After = 0;  // seconds since the step began
    StateInfo Current, Next;
  };

  // Copies of the graph's behaviours. The former ones hear OnDestroyed, and what was still to be told them is dropped.
  void SetGraph(Controller::Graph graph);  // or none
  const std::vector<std::unique_ptr<StateBehaviour>>& Behaviours() const { return _behaviours; }

  void Add(Kind kind, const std::vector<int>& behaviours, const StateInfo& state, const Standing& standing);
  void AddMachine(Kind kind, const std::vector<int>& behaviours, NameHash path, const Standing& standing);
  std::vector<ClipEvent>& Passed() { return _passed; }  // to be appended to; then:
  void AddPassed(const Standing& standing);

  // Layers take a long step one after the other; what they report is told in the order in which it happened.
  size_t Count() const { return _reports.size(); }
  void SortFrom(size_t first);

  // While one lives, behaviours that are replaced keep their memory: one of their functions is running.
  struct Calling {
    explicit Calling(AnimatorReports& reports) : Reports(reports) { ++Reports._calls; }
    ~Calling() {
      if (--Reports._calls == 0) Reports._former.clear();
    }
    AnimatorReports& Reports;
  };

  // Whatever is told may tell the rest first, by advancing the animator, or replace all of it.
  void Tell(Animator& animator);
  const Standing* Told() const { return _told; }  // while something is told
  void ForgetTold() { _told = nullptr; }          // the animator has gone on meanwhile

 private:
  struct Report {
    Kind What;
    const std::vector<int>* Behaviours;
    StateInfo State;
    NameHash Machine;
    Standing Then;
    int Event = 0;
  };
  void Tell(Animator& animator, const Report& report);

  Controller::Graph _graph;
  std::vector<std::unique_ptr<StateBehaviour>> _behaviours, _former;
  std::vector<Report> _reports;
  std::vector<ClipEvent> _passed;
  size_t _next = 0, _passedKnown = 0;
  const Standing* _told = nullptr;
  int _depth = 0, _calls = 0, _toldInARow = 0;
};
