#include "game/dashboard/content_tab.h"

#include <algorithm>
#include <sstream>

#include "assets/assets.h"
#include "data/preferences.h"
#include "game/core/values/texts.h"
#include "game/persistence/saves/save_manager.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/scene_object.h"

TYPE(ContentTab, "Vantor.Debugging.Dashboard.ContentTab") {
  type.Field("ContentName", &ContentTab::_contentName);
  type.Field("Page", &ContentTab::_page);
  type.Field("DisplayInDashboard", &ContentTab::_displayInDashboard);
}
TYPE(ContentTabs, "Vantor.Debugging.Dashboard.ContentTabs") {
  type.Base<Asset>();
  type.Field("Tabs", &ContentTabs::_tabs);
}

namespace {
constexpr const char* PrewarmSaveKey = "TabsToPrewarm";
}

void ContentTab::LoadElements(SceneObject& parent) {
  const Handle<Template> page = Packaged::Find<Template>(_page ? *_page.Text() : "UI/Dashboard/Page");
  if (!page) return Log::Error("The dashboard's tab \"" + _contentName + "\" has no page", this);
  _content = Copy(page->Root(), {.Parent = parent});
}

void ContentTab::UnloadElements() {
  if (_content) DestroyNow(std::exchange(_content, nullptr));
}

void ContentTab::Load() { _tabIndex = std::max(SaveManager::Instance().Load(TabIndexSaveKey(), -1), -1); }

void ContentTab::Save() {
  if (std::exchange(_isDirty, false)) SaveManager::Instance().Save(TabIndexSaveKey(), _tabIndex);
}

void ContentTab::SetTabIndex(int index) {
  _tabIndex = index;
  _isDirty = true;
}

std::vector<std::string> ContentTab::TabsToPrewarm() {
  std::vector<std::string> names;
  std::istringstream list(Preferences::Get(PrewarmSaveKey, ""));
  for (std::string name; std::getline(list, name, ',');)
    if (!name.empty()) names.push_back(name);
  return names;
}

bool ContentTab::GetPrewarmState() const { return std::ranges::count(TabsToPrewarm(), _contentName) > 0; }

void ContentTab::UpdatePrewarmState(bool enablePrewarm) {
  std::vector<std::string> names = TabsToPrewarm();
  if (!enablePrewarm) std::erase(names, _contentName);
  if (enablePrewarm && !std::ranges::count(names, _contentName)) names.push_back(_contentName);
  const std::string list = Joined(names, ",");
  list.empty() ? Preferences::Delete(PrewarmSaveKey) : Preferences::Set(PrewarmSaveKey, list);
  Preferences::Save();
}
