#pragma once
// ContentTab: a page of the dashboard, as assets/UI/Dashboard/Tabs lists them:
//
//   { "type": "ContentTab", "ContentName": "Marketing Tools", "Page": "UI/Dashboard/Marketing" }
//
// That is all for a page that only works while it is shown; its controls call its own component. What works on behind a
// closed dashboard, or from the game's launch on, is a class derived from this one, which its page finds by
// Dashboard::GetContent. Without a "Page" it gets an empty one, and fills that in LoadElements (content_elements.h).
#include <memory>
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "assets/template.h"
#include "object/described.h"

class SceneObject;

class ContentTab : public Object {
  DESCRIBED;

 public:
  const std::string& ContentName() const { return _contentName; }
  bool DisplayInDashboard() const { return _displayInDashboard; }  // in the list to choose from

  virtual void LoadElements(SceneObject& parent);  // makes its page there
  virtual void UnloadElements();
  Ref<SceneObject> Content() const { return _content; }  // the page, while it is shown

  virtual void Load();  // when the dashboard opens, when the tab does, and at the launch if it is to work from then on
  virtual void Save();

  // Its place among the buttons of the tabs that were opened; -1: it has none.
  int TabIndex() const { return _tabIndex; }
  void SetTabIndex(int index);

  // Whether it works from the launch on.
  bool GetPrewarmState() const;
  void UpdatePrewarmState(bool enablePrewarm);
  static std::vector<std::string> TabsToPrewarm();

 private:
  std::string TabIndexSaveKey() const { return "ZezozedaDashboard.Index." + _contentName; }

  std::string _contentName;
  AssetRef<Template> _page;
  bool _displayInDashboard = true;
  Ref<SceneObject> _content;
  int _tabIndex = -1;
  bool _isDirty = false;
};

// All tabs that there are, in the order of the list to choose from.
class ContentTabs : public Asset {
  DESCRIBED;

 public:
  const std::vector<std::unique_ptr<ContentTab>>& Tabs() const { return _tabs; }

 private:
  std::vector<std::unique_ptr<ContentTab>> _tabs;
};
