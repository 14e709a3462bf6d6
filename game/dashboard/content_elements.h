#pragma once
// Content elements: a tab's page without a template of its own.
//
//   auto button = std::make_unique<ButtonContentElement>();
//   button->SetText("Again");
//   button->OnClick.Add(this, &Tab::Again);
//   button->LoadElement(*Content());                     // below what is there already
//
// What is set before an element is loaded is kept, and shown then.
#include <string>

#include "object/event.h"
#include "scene/scene_object.h"

class Button;
class Label;
class TextField;

class ContentElement : public Object {
 public:
  void LoadElement(SceneObject& parent);
  virtual void UnloadElement();

 protected:
  virtual const char* PrefabUri() const = 0;
  virtual bool OnContentInstantiated(SceneObject& content) = 0;  // false: it is not what it should be, and goes

 private:
  Ref<SceneObject> _instance;
};

class TextContentElement : public ContentElement {
 public:
  std::string Text() const;
  void SetText(std::string text);

 protected:
  const char* PrefabUri() const override { return "UI/Dashboard/Note"; }
  bool OnContentInstantiated(SceneObject& content) override;

 private:
  std::string _cachedText;
  Ref<Label> _targetField;
};

class InputContentElement : public ContentElement {
 public:
  Event<const std::string&> UpdateStatus;  // what is written now; nobody hears it any more once it is unloaded

  std::string PlaceholderText() const;
  void SetPlaceholderText(std::string text);
  void UnloadElement() override;

 protected:
  const char* PrefabUri() const override { return "UI/Dashboard/Field"; }
  bool OnContentInstantiated(SceneObject& content) override;

 private:
  std::string _cachedPlaceholderText;
  Ref<Label> _placeholderText;
};

class ButtonContentElement : public ContentElement {
 public:
  Event<> OnClick;  // forgets everybody once it is unloaded

  std::string Text() const;
  void SetText(std::string text);
  void UnloadElement() override;

 protected:
  const char* PrefabUri() const override { return "UI/Dashboard/Button"; }
  bool OnContentInstantiated(SceneObject& content) override;

 private:
  std::string _cachedText;
  Ref<Label> _textField;
};
