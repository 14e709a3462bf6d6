#include "game/dashboard/content_elements.h"

#include "assets/assets.h"
#include "assets/template.h"
#include "canvas/label.h"
#include "canvas/text_field.h"
#include "object/log.h"

void ContentElement::LoadElement(SceneObject& parent) {
  const Handle<Template> known = Packaged::Find<Template>(PrefabUri());
  if (!known) return Log::Error(std::string("The dashboard has no template ") + PrefabUri());
  _instance = Copy(known->Root(), {.Parent = parent});
  if (!OnContentInstantiated(*_instance)) UnloadElement();
}

void ContentElement::UnloadElement() {
  if (_instance) DestroyNow(std::exchange(_instance, nullptr));
}

namespace {
std::string Shown(const Ref<Label>& label, const std::string& cached) { return label ? label->Text() : cached; }
void Show(const Ref<Label>& label, std::string& cached, std::string text) {
  if (label) return label->SetText(std::move(text));
  cached = std::move(text);
}
}  // namespace

std::string TextContentElement::Text() const { return Shown(_targetField, _cachedText); }
void TextContentElement::SetText(std::string text) { Show(_targetField, _cachedText, std::move(text)); }
bool TextContentElement::OnContentInstantiated(SceneObject& content) {
  _targetField = content.GetBelow<Label>(Inactive::Include);
  if (_targetField) _targetField->SetText(_cachedText);
  return bool(_targetField);
}

std::string InputContentElement::PlaceholderText() const { return Shown(_placeholderText, _cachedPlaceholderText); }
void InputContentElement::SetPlaceholderText(std::string text) {
  Show(_placeholderText, _cachedPlaceholderText, std::move(text));
}
bool InputContentElement::OnContentInstantiated(SceneObject& content) {
  const Ref<TextField> field = content.GetBelow<TextField>(Inactive::Include);
  if (!field) return false;
  _placeholderText = field->Placeholder.As<Label>();
  if (_placeholderText) _placeholderText->SetText(_cachedPlaceholderText);
  field->ValueChanged.Add(this, [this](const std::string& text) { UpdateStatus(text); });
  return true;
}
void InputContentElement::UnloadElement() {
  ContentElement::UnloadElement();
  UpdateStatus.Clear();
}

void ButtonContentElement::UnloadElement() {
  ContentElement::UnloadElement();
  OnClick.Clear();
}

std::string ButtonContentElement::Text() const { return Shown(_textField, _cachedText); }
void ButtonContentElement::SetText(std::string text) { Show(_textField, _cachedText, std::move(text)); }
bool ButtonContentElement::OnContentInstantiated(SceneObject& content) {
  const Ref<Button> button = content.GetBelow<Button>(Inactive::Include);
  if (!button) return false;
  _textField = button->GetBelow<Label>(Inactive::Include);
  if (_textField) _textField->SetText(_cachedText);
  button->Clicked.Add(this, [this] { OnClick(); });
  return true;
}
