#pragma once
// TextField: one line that can be written into while the field is selected.
#include "canvas/label.h"
#include "canvas/selectable.h"

class TextField : public Selectable, public IUpdateSelected, public ISubmit {
  DESCRIBED;

 public:
  const std::string& Text() const { return _text; }
  void SetText(std::string text);     // ValueChanged only for a different one
  void SetQuietly(std::string text);  // without an event

  Ref<Label> Shown;
  Ref<Graphic> Placeholder;  // seen while there is no text
  int Limit = 0;             // of code points; 0: none
  Event<std::string> ValueChanged;
  Event<std::string> EditEnded;  // by Enter, or when something else is selected

  void OnPointerDown(const PointerPtr& event) override;
  void OnSelect(const BasePtr& event) override;
  void OnDeselect(const BasePtr& event) override;
  void OnUpdateSelected(const BasePtr& event) override;
  void OnSubmit(const BasePtr& event) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Edit(std::string text, int caret);
  void Begin();
  void End();
  void Show();
  void ShowCaret();
  std::string _text;
  int _caret = 0;  // code points before it
  bool _isEditing = false;
  Ref<Image> _caretImage;
};
