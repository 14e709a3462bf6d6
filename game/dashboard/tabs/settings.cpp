// The tab "Settings": the grown-ups' own page, taken out of its screen.
#include "canvas/canvas.h"
#include "canvas/layout.h"
#include "canvas/scroll_view.h"
#include "game/dashboard/content_elements.h"
#include "game/dashboard/production_availability.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/view.h"
#include "object/type.h"
#include "scene/scenes.h"

class SettingsTabLayout : public Component {
  DESCRIBED;

 protected:
  void OnStart() override;
  void OnDestroyed() override;

 private:
  Routine TakePage();

  TextContentElement _message;
  Request<Scene> _settingsScene;
};

TYPE(SettingsTabLayout, "Vantor.Settings.Debugging.SettingsTabLayout") { type.Base<Component>(); }

void SettingsTabLayout::OnStart() {
  const auto view = FlowManager::IsInstanceNull() ? nullptr : FlowManager::Instance().CurrentViewNode();
  if (view && view->Name == "Settings") {
    _message.SetText(
        "You cannot open this tab while already in the Settings view.\nPlease close the Settings view to continue.");
    return _message.LoadElement(OwnObject());
  }
  StartRoutine(TakePage());
}

Routine SettingsTabLayout::TakePage() {
  _settingsScene = Scenes::Load("Settings", SceneMode::Add);
  co_await _settingsScene;
  for (const Ref<SceneObject>& root : _settingsScene.Result().Roots()) {
    const Ref<View> view = root->GetComponent<View>();
    const Ref<ScrollView> page = root->GetBelow<ScrollView>(Inactive::Include);
    if (!view || !page) continue;
    view->OnViewLoaded({});
    root->GetBelow<Canvas>()->OwnObject().SetActive(false);
    page->OwnObject().AddComponent<ProductionAvailability>().AvailableRoots = {page->OwnObject()};
    page->OwnObject().AddComponent<LayoutElement>().SetIgnored(true);
    page->OwnObject().SetParent(OwnObject(), Keep::Local);
    CanvasRect& rect = *page->GetComponent<CanvasRect>();
    rect.SetAnchorMin({0, 0});
    rect.SetAnchorMax({1, 1});
    rect.SetSizeDelta({0, 0});
    rect.SetAnchoredPosition({0, 0});
    page->OwnObject().SetLocalScale({1, 1, 1});
  }
}

void SettingsTabLayout::OnDestroyed() {
  if (_settingsScene.IsValid()) _settingsScene.Release();
}
