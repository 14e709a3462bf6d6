#include "canvas/selectable.h"

#include "input/event_system.h"
#include "object/type.h"

TYPE(StateLook, "Vantor.Engine.StateLook") {
  type.Member("None", StateLook::None);
  type.Member("Tint", StateLook::Tint);
  type.Member("Sprites", StateLook::Sprites);
}
TYPE(ColorBlock, "Vantor.Engine.ColorBlock") {
  type.Field("Normal", &ColorBlock::Normal);
  type.Field("Highlighted", &ColorBlock::Highlighted);
  type.Field("Pressed", &ColorBlock::Pressed);
  type.Field("Selected", &ColorBlock::Selected);
  type.Field("Disabled", &ColorBlock::Disabled);
  type.Field("Multiplier", &ColorBlock::Multiplier);
  type.Field("FadeSeconds", &ColorBlock::FadeSeconds);
}
TYPE(SpriteBlock, "Vantor.Engine.SpriteBlock") {
  type.Field("Highlighted", &SpriteBlock::Highlighted);
  type.Field("Pressed", &SpriteBlock::Pressed);
  type.Field("Selected", &SpriteBlock::Selected);
  type.Field("Disabled", &SpriteBlock::Disabled);
}
TYPE(NavigationMode, "Vantor.Engine.NavigationMode") {
  type.Member("None", NavigationMode::None);
  type.Member("Horizontal", NavigationMode::Horizontal);
  type.Member("Vertical", NavigationMode::Vertical);
  type.Member("Automatic", NavigationMode::Automatic);
  type.Member("Explicit", NavigationMode::Explicit);
}
TYPE(Navigation, "Vantor.Engine.Navigation") {
  type.Field("Mode", &Navigation::Mode);
  type.Field("Wrap", &Navigation::Wrap);
  type.Field("Up", &Navigation::Up);
  type.Field("Down", &Navigation::Down);
  type.Field("Left", &Navigation::Left);
  type.Field("Right", &Navigation::Right);
}
TYPE(Selectable, "Vantor.Engine.Selectable") {
  type.Base<Component>();
  type.Field("Interactable", &Selectable::Interactable, &Selectable::SetInteractable);
  type.Field("Target", &Selectable::Target, &Selectable::SetTarget);
  type.Field("Look", &Selectable::Look, &Selectable::SetLook);
  type.Field("Colors", &Selectable::Colors, &Selectable::SetColors);
  type.Field("Sprites", &Selectable::Sprites);
  type.Field("Links", &Selectable::Links);
  type.Method("Select", &Selectable::Select);
  type.Method("SetInteractable", &Selectable::SetInteractable);
  type.Method("SetTarget", &Selectable::SetTarget);
  type.Method("SetColors", &Selectable::SetColors);
  type.Method("SetLook", &Selectable::SetLook);
}
TYPE(Button, "Vantor.Engine.Button") {
  type.Base<Selectable>();
  type.Event("Clicked", &Button::Clicked);
}

SelectableState Selectable::State() const {
  if (!IsInteractable()) return SelectableState::Disabled;
  if (_isPressed) return SelectableState::Pressed;
  if (_isSelected) return SelectableState::Selected;
  return _isTouched ? SelectableState::Highlighted : SelectableState::Normal;
}

void Selectable::ShowState(bool instant) {
  if (IsActiveAndEnabled()) OnState(State(), instant);
}

void Selectable::OnState(SelectableState state, bool instant) {
  Ref<Graphic> target = _target ? _target : GetComponent<Graphic>();
  if (!target || _look == StateLook::None) return;
  if (_look == StateLook::Sprites) {
    Ref<Image> image = target.As<Image>();
    if (!image) return;
    const Handle<Sprite> sprites[] = {{}, Sprites.Highlighted, Sprites.Pressed, Sprites.Selected, Sprites.Disabled};
    return image->ShowInstead(sprites[int(state)]);
  }
  const Color colors[] = {_colors.Normal, _colors.Highlighted, _colors.Pressed, _colors.Selected, _colors.Disabled};
  Color tint = colors[int(state)];
  tint = {tint.R * _colors.Multiplier, tint.G * _colors.Multiplier, tint.B * _colors.Multiplier, tint.A};
  target->CrossFade(tint, instant ? 0 : _colors.FadeSeconds, true);
}

void Selectable::SetInteractable(bool interactable) {
  if (_interactable == interactable) return;
  _interactable = interactable;
  ShowState(false);
}
void Selectable::SetTarget(Ref<Graphic> target) {
  _target = target;
  ShowState(true);
}
void Selectable::SetColors(ColorBlock colors) {
  if (_colors == colors) return;
  _colors = colors;
  ShowState(true);
}
void Selectable::SetLook(StateLook look) {
  _look = look;
  ShowState(true);
}

void Selectable::Select() {
  if (Ref<EventSystem> system = EventSystem::Current()) system->Select(OwnObject());
}

void Selectable::OnPointerDown(const PointerPtr&) {
  if (IsInteractable() && Links.Mode != NavigationMode::None) Select();
  _isPressed = true;
  ShowState(false);
}
void Selectable::OnPointerUp(const PointerPtr&) {
  _isPressed = false;
  ShowState(false);
}
void Selectable::OnPressLost(const PointerPtr& event) { Selectable::OnPointerUp(event); }
void Selectable::OnPointerEnter(const PointerPtr&) {
  _isTouched = true;
  ShowState(false);
}
void Selectable::OnPointerExit(const PointerPtr&) {
  _isTouched = false;
  ShowState(false);
}
void Selectable::OnSelect(const BasePtr&) {
  _isSelected = true;
  ShowState(false);
}
void Selectable::OnDeselect(const BasePtr&) {
  _isSelected = false;
  ShowState(false);
}

void Selectable::OnMove(const MovePtr& event) {
  if (Links.Mode != NavigationMode::Explicit) return;
  const Ref<Selectable> targets[] = {Links.Left, Links.Right, Links.Up, Links.Down};  // as MoveDirection
  const Ref<Selectable>& next = targets[int(event->Direction)];
  if (next && next->IsActiveAndEnabled()) next->Select();
}

void Selectable::OnGroupChanged() {
  bool allow = CanvasGroup::AllowsInteraction(OwnObject());
  if (allow == _groupsAllow) return;
  _groupsAllow = allow;
  ShowState(false);
}

void Selectable::OnEnabled() {
  _groupsAllow = CanvasGroup::AllowsInteraction(OwnObject());
  Ref<EventSystem> system = EventSystem::Current();
  _isSelected = system && system->Selected() == OwnObject();
  ShowState(true);
}

void Selectable::OnDisabled() {
  _isPressed = _isTouched = _isSelected = false;
  OnState(SelectableState::Normal, true);
}

void Button::OnPointerClick(const PointerPtr&) { Press(); }
void Button::OnSubmit(const BasePtr&) { Press(); }
void Button::Press() {
  if (IsActiveAndEnabled() && IsInteractable()) Clicked();
}
