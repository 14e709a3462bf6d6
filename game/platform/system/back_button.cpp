/*
 * Turns the two edges of Key::Back into Pressed and Released by way of the methods that code calls
 * too, so a disabled button is silent for both.
 */
#include "game/platform/system/back_button.h"

#include "input/input.h"
#include "object/type.h"

TYPE(BackButton, "Vantor.Platforms.BackButton") {
  type.Base<Component>();
  type.Event("Pressed", &BackButton::Pressed);
  type.Event("Released", &BackButton::Released);
}

BackButton& BackButton::Create() { return SceneObject::Create("BackButton").AddComponent<BackButton>(); }

void BackButton::Press() {
  if (IsEnabled()) Pressed();
}

void BackButton::Release() {
  if (IsEnabled()) Released();
}

void BackButton::OnUpdate() {
  if (Input::WentDown(Key::Back))
    Press();
  else if (Input::WentUp(Key::Back))
    Release();
}
