#include "game/dashboard/content_tab.h"

#include <algorithm>
#include <sstream>

#include "data/preferences.h"
#include "game/persistence/saves/save_manager.h"
#include "object/type.h"

TYPE(ContentTab, "Vantor.Debugging.Dashboard.ContentTab") {
  type.Field("ContentName", &ContentTab::_contentName);
  type.Field("Page", &ContentTab::_page);
}
TYPE(ContentTabs, "Vantor.Debugging.Dashboard.ContentTabs") {
  type.Base<Asset>();
  type.Field("Tabs", &ContentTabs::_tabs);
}

namespace {
constexpr const char* PrewarmSaveKey = "TabsToPrewarm";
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
  std::string list;
  for (const std::string& name : names) list += (list.empty() ? "" : ",") + name;
  list.empty() ? Preferences::Delete(PrewarmSaveKey) : Preferences::Set(PrewarmSaveKey, list);
  Preferences::Save();
}
