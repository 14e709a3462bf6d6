// Two ways to make a tab of ready-made elements: inside a page of its own, and straight into the empty one. Neither is
// in the list to choose from; a device may see them if the settings "DebuggingDashboard" name them.
#include <array>

#include "game/dashboard/content_elements.h"
#include "game/dashboard/dashboard.h"
#include "object/type.h"

struct ExampleElements {
  InputContentElement Input;
  TextContentElement Text;
  ButtonContentElement Button;

  ExampleElements() {
    Input.SetPlaceholderText("This is an example of InputContentElement...");
    Text.SetText("This is an example of TextContentElement");
    Button.SetText("This is an example of ButtonContentElement");
  }
  void Load(SceneObject& parent) {
    for (ContentElement* element : All()) element->LoadElement(parent);
  }
  void Unload() {
    for (ContentElement* element : All()) element->UnloadElement();
  }

 private:
  std::array<ContentElement*, 3> All() { return {&Input, &Text, &Button}; }
};

class ExampleContentLayout : public Component {
  DESCRIBED;

 public:
  Ref<SceneObject> ContentParent;
};

class ExampleContentTab : public ContentTab {
 public:
  void LoadElements(SceneObject& parent) override {
    ContentTab::LoadElements(parent);
    const auto layout = Content() ? Content()->GetComponent<ExampleContentLayout>() : nullptr;
    if (layout && layout->ContentParent) _elements.Load(*layout->ContentParent);
  }
  void UnloadElements() override {
    _elements.Unload();
    ContentTab::UnloadElements();
  }

 private:
  ExampleElements _elements;
};

class ExampleElementTab : public ContentTab {
 public:
  // Nothing is saved: its button is there whenever the dashboard opens.
  void Load() override {
    if (TabIndex() < 0) SetTabIndex(0);
  }
  void Save() override {}

  void LoadElements(SceneObject& parent) override {
    ContentTab::LoadElements(parent);
    if (Content()) _elements.Load(*Content());
    _elements.Button.OnClick.Add(this, [] { Dashboard::Current()->LoadContent("Example Content"); });
  }
  void UnloadElements() override {
    _elements.Unload();
    ContentTab::UnloadElements();
  }

 private:
  ExampleElements _elements;
};

TYPE(ExampleContentLayout, "Vantor.Debugging.Dashboard.ExampleContentLayout") {
  type.Base<Component>();
  type.Field("ContentParent", &ExampleContentLayout::ContentParent);
}
TYPE(ExampleContentTab, "Vantor.Debugging.Dashboard.ExampleContentTab") { type.Base<ContentTab>(); }
TYPE(ExampleElementTab, "Vantor.Debugging.Dashboard.ExampleElementTab") { type.Base<ContentTab>(); }
