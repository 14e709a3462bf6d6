#include "canvas/text_field.h"

#include <algorithm>

#include "data/text.h"
#include "device/window.h"
#include "input/input.h"
#include "object/type.h"

TYPE(TextField, "Vantor.Engine.TextField") {
  type.Base<Selectable>();
  type.Field("Shown", &TextField::Shown);
  type.Field("Placeholder", &TextField::Placeholder);
  type.Field("Limit", &TextField::Limit);
  type.Field("Text", &TextField::Text, &TextField::SetQuietly);
  type.Event("ValueChanged", &TextField::ValueChanged);
  type.Event("EditEnded", &TextField::EditEnded);
  type.Method("SetText", &TextField::SetText);
  type.Method("SetQuietly", &TextField::SetQuietly);
}

namespace {
bool BeginsLetter(char byte) { return (uint8_t(byte) & 0xC0) != 0x80; }
int Count(std::string_view text) { return int(std::count_if(text.begin(), text.end(), BeginsLetter)); }

size_t ByteOf(std::string_view text, int letter) {
  for (size_t i = 0; i < text.size(); ++i)
    if (BeginsLetter(text[i]) && letter-- == 0) return i;
  return text.size();
}

void WriteWithKeyboard(bool on) {
  if (Window* window = Window::Current()) window->SetTextInput(on);
}
}  // namespace

void TextField::SetQuietly(std::string text) {
  _text = RepairUtf8(text);
  if (Limit > 0) _text.resize(ByteOf(_text, Limit));
  _caret = std::min(_caret, Count(_text));
  if (IsActiveAndEnabled()) Show();
}

void TextField::SetText(std::string text) {
  std::string before = _text;
  SetQuietly(std::move(text));
  if (_text != before) ValueChanged(_text);
}

void TextField::Edit(std::string text, int caret) {
  if (Limit > 0 && Count(text) > Limit && Count(_text) >= Limit) return;  // full: nothing is pushed out at its end
  _caret = caret;
  SetText(std::move(text));
  ShowCaret();
}

void TextField::Show() {
  if (Shown) Shown->SetText(_text);
  if (Placeholder) Placeholder->SetEnabled(_text.empty());
}

void TextField::ShowCaret() {
  constexpr float width = 2;
  if (!Shown || !_isEditing) {
    if (_caretImage) _caretImage->OwnObject().SetActive(false);
    return;
  }
  if (!_caretImage) {
    _caretImage = SceneObject::Create("Caret", Shown->OwnObject()).AddComponent<Image>();
    _caretImage->RaycastTarget = false;
  }
  _caretImage->OwnObject().SetActive(true);
  _caretImage->SetOwnColor(Shown->OwnColor());
  Vec2 at = Shown->Arranged().CaretAt(_caret);
  CanvasRect& caret = _caretImage->Rectangle();
  caret.PlaceInside(Axis::X, at.x, width);
  caret.PlaceInside(Axis::Y, -at.y, Shown->Style().Size * 1.2f);
}

void TextField::OnPointerDown(const PointerPtr& event) {
  Selectable::OnPointerDown(event);
  if (Links.Mode != NavigationMode::None) Begin();  // after Enter it is still selected
  if (!_isEditing || !Shown) return;
  CanvasRect& rect = Shown->Rectangle();
  if (std::optional<Vec2> at = rect.ToLocal(event->Position, event->PressCamera()))
    _caret = Shown->Arranged().LetterAt(*at - Vec2(rect.Local().X, rect.Local().Top()));
  ShowCaret();
}

void TextField::OnSelect(const BasePtr& event) {
  Selectable::OnSelect(event);
  Begin();
}

void TextField::Begin() {
  if (_isEditing || !IsInteractable()) return;
  _isEditing = true;
  _caret = Count(_text);
  WriteWithKeyboard(true);
  ShowCaret();
}

void TextField::End() {
  if (!_isEditing) return;
  _isEditing = false;
  WriteWithKeyboard(false);
  ShowCaret();
  EditEnded(_text);
}

void TextField::OnDeselect(const BasePtr& event) {
  Selectable::OnDeselect(event);
  End();
}
void TextField::OnSubmit(const BasePtr&) { End(); }

void TextField::OnUpdateSelected(const BasePtr&) {
  if (!IsInteractable()) End();
  if (!_isEditing) return;
  std::string typed(Input::Typed());
  std::erase_if(typed, [](char c) { return uint8_t(c) < 0x20; });
  size_t at = ByteOf(_text, _caret);
  if (!typed.empty()) Edit(_text.substr(0, at) + typed + _text.substr(at), _caret + Count(typed));
  int count = Count(_text);
  auto without = [&](int letter) {
    return _text.substr(0, ByteOf(_text, letter)) + _text.substr(ByteOf(_text, letter + 1));
  };
  if (Input::WentDown(Key::Erase) && _caret > 0) return Edit(without(_caret - 1), _caret - 1);
  if (Input::WentDown(Key::Delete) && _caret < count) return Edit(without(_caret), _caret);
  int caret = _caret;
  if (Input::WentDown(Key::Left)) --caret;
  if (Input::WentDown(Key::Right)) ++caret;
  if (Input::WentDown(Key::Home)) caret = 0;
  if (Input::WentDown(Key::End)) caret = count;
  caret = std::clamp(caret, 0, count);
  if (caret != std::exchange(_caret, caret)) ShowCaret();
}

void TextField::OnEnabled() {
  Selectable::OnEnabled();
  if (Shown) {  // what is written is never taken for tags
    TextStyle style = Shown->Style();
    style.Rich = style.Wrap = false;
    Shown->SetStyle(std::move(style));
  }
  Show();
}

void TextField::OnDisabled() {
  End();
  Selectable::OnDisabled();
}
