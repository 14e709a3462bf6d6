/*
 * Turns flow XML into shared, unchangeable nodes for actions and views. Each XML element is
 * wrapped in an Element, which notes the names it is asked for and, when it ends, reports what
 * nobody asked for. Load adds the packaged files one after another, where the first definition of
 * a key counts; LoadOverrides runs on the result and replaces instead. Mistakes that still leave a
 * readable file gather in Faults, while broken XML throws.
 */
#include "game/ui/flow/flow_definitions.h"

#include <algorithm>
#include <functional>
#include <set>

#include "assets/assets.h"
#include "assets/data_asset.h"
#include "data/text.h"
#include "data/xml.h"
#include "object/log.h"

namespace {
// Also a value for Load's path that means the folder alone, with no further file.
constexpr const char* FlowFolder = "XML/Flow";

// Spaces around the word and its case do not matter: " True " gives true. Anything else, such as
// "1", returns false and leaves the value as it was, so the default in the node stays.
bool Parse(std::string_view text, bool& value) {
  const size_t first = text.find_first_not_of(" \t\r\n"), last = text.find_last_not_of(" \t\r\n");
  text = first == text.npos ? std::string_view() : text.substr(first, last + 1 - first);
  for (const bool meant : {true, false}) {
    if (Compare(text, meant ? "true" : "false", TextOrder::IgnoreCase) != 0) continue;
    value = meant;
    return true;
  }
  return false;
}

bool Parse(std::string_view text, float& value) {
  const auto number = ParseNumber(text, NumberStyle::Any);
  if (number) value = float(*number);
  return number.has_value();
}

bool Parse(std::string_view text, std::string& value) {
  value = text;
  return true;
}

// An element while it is read. What nobody asks for until its end is a fault.
class Element {
 public:
  Element(pugi::xml_node element, std::vector<FlowDefinitions::Fault>& faults) : _element(element), _faults(faults) {}
  // Runs when the element goes out of scope, so all reading has to be done by then. The document
  // must still be alive, which is why it is declared before the Element in Add and LoadOverrides.
  ~Element() {
    for (const pugi::xml_attribute attribute : _element.attributes())
      if (!_known.contains(attribute.name())) Fault(std::string("there is no attribute \"") + attribute.name() + '"');
    for (const pugi::xml_node child : _element.children())
      if (child.type() == pugi::node_element && !_known.contains(child.name()))
        Fault(std::string("there is no element \"") + child.name() + "\" in a " + _element.name(), child);
  }
  // A copy would report the same faults a second time from its own destructor.
  Element(const Element&) = delete;

  template <class T>
  void Read(const char* name, T& value) {
    // Noted even if the attribute is missing, since the name is what counts as known. A missing
    // attribute is no fault and leaves the default.
    _known.insert(name);
    const pugi::xml_attribute attribute = _element.attribute(name);
    if (attribute && !Parse(attribute.value(), value))
      Fault(std::string("this cannot be read: ") + name + "=\"" + attribute.value() + '"');
  }
  std::string Key() {
    std::string key;
    Read("key", key);
    // The fault is noted, but the empty key is still returned; callers have to decide what to do
    // with it.
    if (key.empty()) Fault(std::string("a ") + _element.name() + " needs a key");
    return key;
  }
  template <class F>
  void ForEach(const char* name, F&& read) {
    _known.insert(name);
    for (const pugi::xml_node child : _element.children(name)) {
      // Lives for one round of the loop, so the faults of a child are complete before the next one
      // is read.
      Element element(child, _faults);
      read(element);
    }
  }
  std::string Text() const { return InnerText(_element); }
  void Fault(std::string what) { Fault(std::move(what), _element); }

 private:
  // The offset counts from the start of the XML text; the asset compiler turns it into a line
  // number.
  void Fault(std::string what, pugi::xml_node place) { _faults.push_back({place.offset_debug(), std::move(what)}); }

  const pugi::xml_node _element;
  std::vector<FlowDefinitions::Fault>& _faults;
  // Holds views, not copies: names passed to Read and ForEach have to outlive the element, as
  // string literals do.
  std::set<std::string_view> _known;
};

// Starts from the parameters it is given, and a key that is there already is refused. An action
// brings its own "ACTION", so a parameter element with that key is a fault.
FlowParameters ReadParameters(Element& element, FlowParameters parameters, const std::string& owner) {
  element.ForEach("parameter", [&](Element& child) {
    const std::string key = child.Key();
    // An empty key has been reported by Key, so it is skipped without a second fault.
    if (key.empty() || parameters.Add(key, child.Text())) return;
    const std::string twice = "A parameter with the key " + key + " already exists in the " + owner;
    Log::Message(twice);
    child.Fault(twice);
  });
  return parameters;
}

std::shared_ptr<const ActionNode> ReadAction(Element& element) {
  auto action = std::make_shared<ActionNode>();
  action->Key = element.Key();
  element.Read("view", action->View);
  element.Read("loading", action->Loading);
  element.Read("reload", action->Reload);
  element.Read("popup", action->Popup);
  element.Read("reposition", action->Reposition);
  element.Read("overlay", action->Overlay);
  element.Read("queue", action->Queue);
  element.Read("unstackAllPopup", action->UnstackAllPopup);
  element.Read("unstackPreviousPopup", action->UnstackPreviousPopup);
  action->Parameters = ReadParameters(element, {{ActionNode::ActionParam, action->Key}}, "action " + action->Key);
  return action;
}

std::shared_ptr<const ViewNode> ReadView(Element& element) {
  auto view = std::make_shared<ViewNode>();
  view->Key = element.Key();
  element.Read("name", view->Name);
  element.Read("defaultAction", view->DefaultAction);
  element.Read("contextName", view->ContextName);
  element.Read("exitsOnBack", view->ExitsOnBack);
  element.Read("overlayOffset", view->OverlayOffset);
  element.Read("trackTelemetry", view->TrackTelemetry);
  element.Read("clearActionQueue", view->ClearActionQueue);
  view->Parameters = ReadParameters(element, {}, "view " + view->Key);
  element.ForEach("action", [&](Element& child) {
    const auto action = ReadAction(child);
    // emplace leaves the first action in place; the second is dropped and reported.
    if (view->Actions.emplace(action->Key, action).second) return;
    const std::string twice = "An action with the key " + action->Key + " already exists in the view " + view->Key;
    Log::Message(twice);
    child.Fault(twice);
  });
  return view;
}

// Of views with one key the first counts.
void ReadViews(Element& flow, std::vector<std::shared_ptr<const ViewNode>>& views) {
  flow.ForEach("view", [&](Element& element) {
    // The view is read in full even if it turns out to be a duplicate, so faults inside it are
    // found too.
    const auto view = ReadView(element);
    const bool isKnown = std::any_of(views.begin(), views.end(), [&](auto& other) { return other->Key == view->Key; });
    if (isKnown) element.Fault("there is already a view " + view->Key);
    // Views without a key are left out. FindView therefore gives null for an empty key, and an
    // action without a view has no target.
    if (!view->Key.empty() && !isKnown) views.push_back(view);
  });
}

// The callback decides what a repeated key means: it returns false to have the action reported as
// a duplicate.
void ReadActions(Element& flow, const std::function<bool(std::shared_ptr<const ActionNode> action)>& add) {
  flow.ForEach("action", [&](Element& element) {
    const auto action = ReadAction(element);
    if (!add(action)) element.Fault("there is already an action " + action->Key);
  });
}
}  // namespace

// Null means that the view itself has no such action; global ones are not searched here.
std::shared_ptr<const ActionNode> ViewNode::GetAction(std::string_view key) const {
  const auto found = Actions.find(key);
  return found == Actions.end() ? nullptr : found->second;
}

std::shared_ptr<const ViewNode> FlowDefinitions::FindView(std::string_view key) const {
  const auto found = std::find_if(Views.begin(), Views.end(), [&](auto& view) { return view->Key == key; });
  return found == Views.end() ? nullptr : *found;
}

std::shared_ptr<const ActionNode> FlowDefinitions::FindAction(std::string_view key) const {
  const auto found = Actions.find(key);
  return found == Actions.end() ? nullptr : found->second;
}

// May be called for several files in turn. Actions and views of earlier files stay, but the
// attributes of the flow element are overwritten: if two files set popupDepth, the later value
// counts.
void FlowDefinitions::Add(std::string_view xml) {
  const pugi::xml_document document = LoadXml(xml);
  // Reading goes on with an empty node, which has no attributes or children, so nothing is added.
  if (!document.child("flow")) Faults.push_back({0, "expected a <flow>"});
  Element flow(document.child("flow"), Faults);
  flow.Read("clearActionQueue", ClearActionQueue);
  flow.Read("loadingDepth", Depths.Loading);
  flow.Read("overlayDepth", Depths.Overlay);
  flow.Read("overlayOffset", Depths.OverlayOffset);
  flow.Read("popupDepth", Depths.Popup);
  flow.Read("popupDepthOffset", Depths.PopupOffset);
  ReadActions(flow, [&](auto action) { return Actions.emplace(action->Key, action).second; });
  ReadViews(flow, Views);
}

FlowDefinitions FlowDefinitions::Load(const std::string& path) {
  FlowDefinitions definitions;
  try {
    for (const Handle<DataAsset>& file : Packaged::FindAll<DataAsset>(FlowFolder)) definitions.Add(file->Text());
    if (path != FlowFolder) {
      const Handle<DataAsset> file = Packaged::Find<DataAsset>(path);
      // Caught a few lines below like any other mistake, so a wrong path also ends with no views
      // and no actions.
      if (!file) throw FileNotFoundError("No flow definitions at " + path);
      definitions.Add(file->Text());
    }
  } catch (...) {
    Log::Exception(std::current_exception());
    // Half a set could lead to views that are missing, so what earlier files added goes too.
    // Depths and ClearActionQueue keep what was read.
    definitions.Views.clear();
    definitions.Actions.clear();
  }
  return definitions;
}

void FlowDefinitions::LoadOverrides(const std::string& path) {
  const Handle<DataAsset> file = Packaged::Find<DataAsset>(path);
  if (!file || file->Text().empty()) return;
  // Parsed before anything is changed: if this throws, the definitions are as they were.
  const pugi::xml_document document = LoadXml(file->Text());
  Element flow(document.child("flow"), Faults);
  // The comma makes the callback return true, so replacing is not reported. Of two actions with
  // one key in this file the last counts, while of two views it is the first.
  ReadActions(flow, [&](auto action) { return Actions.insert_or_assign(action->Key, action), true; });
  std::vector<std::shared_ptr<const ViewNode>> views;
  ReadViews(flow, views);
  for (const auto& view : views) {
    const auto known = std::find_if(Views.begin(), Views.end(), [&](auto& old) { return old->Key == view->Key; });
    if (known == Views.end()) {
      Views.push_back(view);
    } else {
      *known = view;
    }
  }
}
