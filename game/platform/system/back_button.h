#pragma once
// The device's back key (Escape on a PC) as a button that code can press too.
//
//   IButton& back = BackButton::Create();
//   back.Released.Add(this, &BackHandler::OnBack);
#include "object/event.h"
#include "scene/component.h"

class IButton {
 public:
  Event<> Pressed, Released;

  virtual ~IButton() = default;
  virtual bool IsEnabled() const = 0;  // while it is not, nothing is raised
  virtual void SetEnabled(bool enabled) = 0;
  virtual void Press() = 0;
  virtual void Release() = 0;
};

class BackButton : public Component, public IButton {
  DESCRIBED;

 public:
  static BackButton& Create();  // on an object of its own in the active scene

  bool IsEnabled() const override { return Component::IsEnabled(); }
  void SetEnabled(bool enabled) override { Component::SetEnabled(enabled); }
  void Press() override;
  void Release() override;

 protected:
  void OnUpdate() override;
};
