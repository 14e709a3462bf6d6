#pragma once
// ObjectProvider: has something for each state of a StateToggle, and tells everybody which one counts.
//
//   "ColorProvider": { "StateToggle": "StateToggle", "Entries": ["#FF6FB4", "#4FD8E0"] },
//   "wire": [{ "on": "ColorProvider.ObjectSet", "call": "/Lights/RendererColorer.SetColor" }]
#include <vector>

#include "game/scene/composites/state_toggle.h"
#include "object/maths.h"

template <class T>
class ObjectProvider : public Component {
 public:
  Event<const T&> ObjectSet;
  const T& Object() const { return _object; }

 protected:
  void OnWake() override {
    if (_stateToggle) _stateToggle->StateChanged.Add(this, [this] { Provide(); });
  }
  void OnStart() override { Provide(); }

  Ref<StateToggle> _stateToggle;
  std::vector<T> _entries;

 private:
  void Provide() {
    if (_entries.empty() || !_stateToggle) return;
    _object = _entries[size_t(std::max(_stateToggle->CurrentStateIndex(), 0)) % _entries.size()];
    ObjectSet(_object);
  }
  T _object{};
};

class ColorProvider : public ObjectProvider<Color> {
  DESCRIBED;
};
