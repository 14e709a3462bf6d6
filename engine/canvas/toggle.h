#pragma once
// Toggle: a switch that shows a mark while it is on. In a group only one is.
#include "canvas/selectable.h"

class ToggleGroup;

class Toggle : public Selectable, public IPointerClick, public ISubmit {
  DESCRIBED;

 public:
  bool IsOn() const { return _isOn; }
  void SetOn(bool on);       // ValueChanged only for a different value
  void SetQuietly(bool on);  // without an event; others of its group still go off
  Ref<ToggleGroup> Group() const { return _group; }
  void SetGroup(Ref<ToggleGroup> group);

  Ref<Graphic> Mark;
  Event<bool> ValueChanged;

  void OnPointerClick(const PointerPtr& event) override;
  void OnSubmit(const BasePtr& event) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Set(bool on, bool tell);
  void Show(bool instant);
  bool _isOn = true;
  Ref<ToggleGroup> _group;
};

// One of its toggles is on. The new one already reads as on while the old one reports that it went off.
class ToggleGroup : public Component {
  DESCRIBED;

 public:
  bool AllowNone = false;
  Ref<Toggle> Chosen() const;
  std::vector<Ref<Toggle>> Toggles() const;  // enabled ones
  void AllOff();

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> _toggles;
};
