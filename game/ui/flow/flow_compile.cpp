// Screens are packed as they are written; what cannot work is found while the assets are compiled.
#include <algorithm>
#include <map>
#include <set>

#include "authored/node_text.h"
#include "game/ui/flow/flow_definitions.h"
#include "game/ui/flow/view.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
// "XML/FlowOverrides.xml" too.
bool IsFlowFile(const SourceFile& file) { return file.Path().starts_with("XML/Flow") && file.Path().ends_with(".xml"); }
// A file beside the folder, such as "XML/FlowOverrides.xml", may repeat a key, since LoadOverrides
// replaces what is there. Within "XML/Flow/" a repeated key is a mistake.
bool MayDefineAnew(const SourceFile& file) { return !file.Path().starts_with("XML/Flow/"); }

// All files together: an action of one may lead to a view of another.
class FlowCheck {
 public:
  FlowCheck(const SourceFiles& files, Mistakes& mistakes) : _files(files), _mistakes(mistakes) {}

  // First every flow file is read, so that all keys are known, and then the references are
  // checked. Checking while reading would report views that a later file defines.
  void Run() {
    for (const auto& file : _files)
      if (IsFlowFile(*file)) Read(*file);
    for (const auto& [file, definitions] : _flows) {
      for (const auto& [key, action] : definitions.Actions) CheckAction(*file, *action);
      for (const auto& view : definitions.Views) CheckView(*file, *view);
    }
    for (const auto& file : _files) {
      // The search in the raw text spares parsing the JSON files that cannot hold such a button.
      if (!file->Path().ends_with(".json") || file->Text().find("ButtonEffect") == std::string_view::npos) continue;
      // Mistakes in the JSON itself are collected here and dropped; this check reports just the
      // unknown actions.
      Mistakes toldElsewhere;
      if (const auto node = ParseAuthored(file->Text(), file->Path(), toldElsewhere)) CheckButtons(*node);
    }
  }

 private:
  using Homes = std::map<std::string, std::string, std::less<>>;

  void Read(SourceFile& file) {
    FlowDefinitions definitions;
    try {
      definitions.Add(file.Text());
    } catch (const Error& error) {
      return Tell(file, {}, error.what());
    }
    for (const FlowDefinitions::Fault& fault : definitions.Faults) Tell(file, size_t(fault.Place), fault.What);
    for (const auto& [key, action] : definitions.Actions) {
      Define(file, "action", key, _globalActions);
      _actions.insert(key);
    }
    for (const auto& view : definitions.Views) {
      Define(file, "view", view->Key, _views);
      // Actions of single views go into _actions for the buttons, but not into _globalActions: a
      // default action may not come from another view.
      for (const auto& [key, action] : view->Actions) _actions.insert(key);
    }
    // Moved last, because the loops above still read the definitions.
    _flows.emplace_back(&file, std::move(definitions));
  }

  // The game would take the first, whichever that is.
  void Define(const SourceFile& file, const std::string& kind, const std::string& key, Homes& known) {
    // emplace keeps the first home of a key, so each later file is told about the same one.
    const auto [home, isNew] = known.emplace(key, file.Path());
    if (!isNew && !MayDefineAnew(file))
      Tell(file, key, home->second + " defines the " + kind + " \"" + key + "\" already");
  }

  void CheckAction(const SourceFile& file, const ActionNode& action) {
    // An empty view is right: such an action closes the top one.
    if (!action.View.empty() && !_views.contains(action.View))
      Tell(file, action.Key, "there is no view \"" + action.View + '"');
  }

  void CheckView(const SourceFile& file, const ViewNode& view) {
    for (const auto& [key, action] : view.Actions) CheckAction(file, *action);
    const std::string& back = view.DefaultAction;
    // Looks in the view's own actions first and then in the global ones. An action that belongs to
    // another view does not count.
    if (!back.empty() && !view.GetAction(back) && !_globalActions.contains(back))
      Tell(file, view.Key, "there is no action \"" + back + '"');
    if (!HasViewObject(view.Name))
      Tell(file, view.Key, "there is no scene \"" + view.Name + "\" with an active root of that name that is a View");
  }

  bool HasViewObject(const std::string& name) const {
    for (const auto& file : _files) {
      // The slash in front makes the whole file name match: "Menu" finds "UI/Menu.scene.json" but
      // not "UI/MainMenu.scene.json".
      if (!('/' + file->Path()).ends_with('/' + name + ".scene.json")) continue;
      const std::optional<Node> scene = file->Authored();
      const Node* objects = scene ? scene->Find("objects") : nullptr;
      // A scene that reads well but has no objects counts as lacking the view.
      if (!objects) return !scene;  // what cannot be read has been told
      return std::any_of(objects->Items().begin(), objects->Items().end(),
                         [&](const Node& object) { return IsViewObject(object, name); });
    }
    return false;
  }

  static bool IsViewObject(const Node& object, const std::string& name) {
    const Node *own = object.Find("name"), *active = object.Find("active"), *components = object.Find("components");
    if (!own || own->Text() != name || !components) return false;
    // An object without "active" counts as active; it has to say false to be passed over.
    if (active && active->As<bool>() && !*active->As<bool>()) return false;
    return std::any_of(components->Entries().begin(), components->Entries().end(), [](const Node::Entry& entry) {
      // A component's key may carry a suffix after a colon, which is cut off before the type is
      // looked up. Without a colon find gives npos and the whole key stays.
      const TypeInfo* type = Types::Find(entry.Key.substr(0, entry.Key.find(':')));
      return type && type->Is<View>();
    });
  }

  // Every effect of a button that has an "Action" means one of the flow.
  void CheckButtons(const Node& node) {
    for (const Node& item : node.Items()) CheckButtons(item);
    for (const Node::Entry& entry : node.Entries()) {
      const bool isEffect = entry.Key.substr(0, entry.Key.find(':')).ends_with("ButtonEffect");
      const Node* action = isEffect ? entry.Value.Find("Action") : nullptr;
      // It is enough that some view or the global list has the action, since the file does not
      // tell which view will be open when the button is pressed.
      if (action && !action->Text().empty() && !_actions.contains(action->Text()))
        _mistakes.Add(*action, "there is no action " + action->Shown() + " in XML/Flow");
      // Goes on below the entry whether or not it is an effect, so buttons are found at any depth.
      CheckButtons(entry.Value);
    }
  }

  // At the line that defines the key.
  void Tell(const SourceFile& file, const std::string& key, std::string mistake) {
    // Takes the first place where the key is written, or the start of the file if it is not
    // written in just this way.
    const size_t found = file.Text().find("key=\"" + key + '"');
    Tell(file, found == std::string_view::npos ? 0 : found, std::move(mistake));
  }
  void Tell(const SourceFile& file, size_t place, std::string mistake) {
    const std::string_view before = file.Text().substr(0, place);
    _mistakes.Add(file.Path(), 1 + int(std::count(before.begin(), before.end(), '\n')), std::move(mistake));
  }

  const SourceFiles& _files;
  Mistakes& _mistakes;
  std::vector<std::pair<const SourceFile*, FlowDefinitions>> _flows;
  Homes _views, _globalActions;                 // key -> the first file that defines it
  // Filled by Read and used by CheckButtons, which therefore has to come after all flow files.
  std::set<std::string, std::less<>> _actions;  // also those of single views
};

const SourceCheck s_flow([](const SourceFiles& files, Mistakes& mistakes) { FlowCheck(files, mistakes).Run(); });

// The text is packed byte for byte; the game parses it again through FlowDefinitions.
const SourceKind s_xml({.Suffix = ".xml", .Types = {"Vantor.Engine.DataAsset"}, .Compile = [](SourceFile& file) {
                          file.Add("Vantor.Engine.DataAsset", {file.Data().begin(), file.Data().end()});
                        }});
}  // namespace
