// Screens are packed as they are written; what cannot work is found while the assets are compiled.
#include <algorithm>
#include <set>

#include "authored/node_text.h"
#include "game/ui/flow/flow_definitions.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr std::string_view Folder = "XML/Flow/";
constexpr const char* ForAll = "XML/Flow/Start.xml";  // its actions are known to every file

int LineOf(std::string_view text, const std::string& key) {
  const size_t place = std::min(text.find("key=\"" + key + '"'), text.size());
  return 1 + int(std::count(text.begin(), text.begin() + ptrdiff_t(place), '\n'));
}

// The flow finds a screen by the name of its scene, and of an object there.
bool HasViewObject(SourceFile& file, const std::string& name) {
  const std::string path = "scenes/" + name + ".scene.json";
  const std::optional<std::string_view> text = file.TextOf(path);
  Mistakes toldElsewhere;
  const std::optional<Node> scene = text ? ParseAuthored(*text, path, toldElsewhere) : std::nullopt;
  const Node* objects = scene ? scene->Find("objects") : nullptr;
  if (!objects) return false;
  return std::any_of(objects->Items().begin(), objects->Items().end(), [&](const Node& object) {
    const Node* own = object.Find("name");
    return own && own->Text() == name && !object.Find("active");
  });
}

void Check(SourceFile& file) {
  FlowDefinitions own, common;
  try {
    own.Add(file.Text());
    if (const auto text = file.TextOf(ForAll)) common.Add(*text);
  } catch (const Error& error) {
    return file.Mistake(1, error.what());
  }
  const auto check = [&](const ActionNode& action) {
    if (!action.View.empty() && !own.FindView(action.View))
      file.Mistake(LineOf(file.Text(), action.Key), "there is no view \"" + action.View + "\" in this file");
  };
  for (const auto& [key, action] : own.Actions) check(*action);
  for (const std::shared_ptr<const ViewNode>& view : own.Views) {
    const int line = LineOf(file.Text(), view->Key);
    for (const auto& [key, action] : view->Actions) check(*action);
    const std::string& back = view->DefaultAction;
    if (!back.empty() && !view->GetAction(back) && !own.FindAction(back) && !common.FindAction(back))
      file.Mistake(line, "there is no action \"" + back + '"');
    if (!HasViewObject(file, view->Name))
      file.Mistake(line, "there is no scenes/" + view->Name + ".scene.json with an active object of that name");
  }
}

// Buttons that lead to a screen, wherever they are written.
void CheckButtons(const Node& node, const std::set<std::string, std::less<>>& actions, Mistakes& mistakes) {
  for (const Node& item : node.Items()) CheckButtons(item, actions, mistakes);
  for (const Node::Entry& entry : node.Entries()) {
    const bool isEffect = entry.Key == "FlowButtonEffect" || entry.Key.starts_with("FlowButtonEffect:");
    const Node* action = isEffect ? entry.Value.Find("Action") : nullptr;
    if (action && !action->Text().empty() && !actions.count(action->Text()))
      mistakes.Add(*action, "there is no action " + action->Shown() + " in " + std::string(Folder));
    CheckButtons(entry.Value, actions, mistakes);
  }
}

const SourceCheck s_buttons([](const SourceFiles& files, Mistakes& mistakes) {
  std::set<std::string, std::less<>> actions;
  for (const auto& file : files) {
    if (!file->Path().starts_with(Folder) || !file->Path().ends_with(".xml")) continue;
    FlowDefinitions definitions;
    try {
      definitions.Add(file->Text());
    } catch (const Error&) {
      continue;  // told when the file is compiled
    }
    for (const auto& [key, action] : definitions.Actions) actions.insert(key);
    for (const auto& view : definitions.Views)
      for (const auto& [key, action] : view->Actions) actions.insert(key);
  }
  for (const auto& file : files) {
    if (!file->Path().ends_with(".json") || file->Text().find("FlowButtonEffect") == std::string_view::npos) continue;
    Mistakes toldElsewhere;
    if (const auto node = ParseAuthored(file->Text(), file->Path(), toldElsewhere))
      CheckButtons(*node, actions, mistakes);
  }
});

const SourceKind s_flow({.Suffix = ".xml", .Types = {"Vantor.Engine.DataAsset"}, .Compile = [](SourceFile& file) {
                           if (file.Path().starts_with(Folder)) Check(file);
                           file.Add("Vantor.Engine.DataAsset", {file.Data().begin(), file.Data().end()});
                         }});
}  // namespace
