#pragma once
// DropDown: one of several texts, chosen from a list that opens above everything. A tap beside the list closes it.
//
// The list is authored below it, switched off, with one item: an object with a Label somewhere. Each option gets a
// copy.
#include "canvas/label.h"
#include "canvas/selectable.h"

class DropDown : public Selectable, public IPointerClick, public ISubmit, public ICancel {
  DESCRIBED;

 public:
  const std::vector<std::string>& Options() const { return _options; }
  void SetOptions(std::vector<std::string> options);
  int Value() const { return _value; }
  void SetValue(int value);    // ValueChanged only for a different one
  void SetQuietly(int value);  // without an event
  bool IsOpen() const { return bool(_beside); }
  void Open();
  void Close();

  Ref<Label> Caption;
  Ref<SceneObject> List, Item;
  Event<int> ValueChanged;

  void OnPointerClick(const PointerPtr& event) override;
  void OnSubmit(const BasePtr& event) override;
  void OnCancel(const BasePtr& event) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Show();
  std::vector<std::string> _options;
  int _value = 0;
  Ref<SceneObject> _beside;  // covers all else while the list is open
  std::vector<Ref<SceneObject>> _items;
};
