#include "game/ui/flow/flow_definitions.h"

#include <algorithm>

#include "assets/assets.h"
#include "assets/data_asset.h"
#include "data/text.h"
#include "data/xml.h"
#include "object/log.h"

namespace {
constexpr const char* Folder = "XML/Flow";

void Read(pugi::xml_node element, const char* name, bool& value) {
  std::string_view text = element.attribute(name).value();
  const size_t first = text.find_first_not_of(" \t\r\n"), last = text.find_last_not_of(" \t\r\n");
  text = first == text.npos ? std::string_view() : text.substr(first, last + 1 - first);
  for (const bool meant : {true, false})
    if (Compare(text, meant ? "true" : "false", TextOrder::IgnoreCase) == 0) value = meant;
}

void Read(pugi::xml_node element, const char* name, float& value) {
  if (const auto number = ParseNumber(element.attribute(name).value(), NumberStyle::Any)) value = float(*number);
}

FlowParameters ReadParameters(pugi::xml_node element, FlowParameters parameters, const std::string& owner) {
  for (const pugi::xml_node child : element.children("parameter")) {
    const std::string key = child.attribute("key").value();
    if (!key.empty() && !parameters.Add(key, InnerText(child)))
      Log::Message("A parameter with the key " + key + " already exists in the " + owner);
  }
  return parameters;
}

std::shared_ptr<const ActionNode> ReadAction(pugi::xml_node element) {
  auto action = std::make_shared<ActionNode>();
  action->Key = element.attribute("key").value();
  action->View = element.attribute("view").value();
  Read(element, "loading", action->Loading);
  Read(element, "reload", action->Reload);
  Read(element, "popup", action->Popup);
  Read(element, "reposition", action->Reposition);
  Read(element, "overlay", action->Overlay);
  Read(element, "queue", action->Queue);
  Read(element, "unstackAllPopup", action->UnstackAllPopup);
  Read(element, "unstackPreviousPopup", action->UnstackPreviousPopup);
  action->Parameters = ReadParameters(element, {{ActionNode::ActionParam, action->Key}}, "action " + action->Key);
  return action;
}

std::shared_ptr<const ViewNode> ReadView(pugi::xml_node element) {
  auto view = std::make_shared<ViewNode>();
  view->Key = element.attribute("key").value();
  view->Name = element.attribute("name").value();
  view->DefaultAction = element.attribute("defaultAction").value();
  view->ContextName = element.attribute("contextName").value();
  Read(element, "exitsOnBack", view->ExitsOnBack);
  Read(element, "overlayOffset", view->OverlayOffset);
  Read(element, "trackTelemetry", view->TrackTelemetry);
  Read(element, "clearActionQueue", view->ClearActionQueue);
  view->Parameters = ReadParameters(element, {}, "view " + view->Key);
  for (const pugi::xml_node child : element.children("action")) {
    const auto action = ReadAction(child);
    if (!view->Actions.emplace(action->Key, action).second)
      Log::Message("An action with the key " + action->Key + " already exists in the view " + view->Key);
  }
  return view;
}

// Of views with one key the first counts.
void ReadViews(pugi::xml_node flow, std::vector<std::shared_ptr<const ViewNode>>& views) {
  for (const pugi::xml_node element : flow.children("view")) {
    const std::string_view key = element.attribute("key").value();
    const bool isKnown = std::any_of(views.begin(), views.end(), [&](auto& view) { return view->Key == key; });
    if (!key.empty() && !isKnown) views.push_back(ReadView(element));
  }
}
}  // namespace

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

void FlowDefinitions::Add(std::string_view xml) {
  const pugi::xml_document document = LoadXml(xml);
  const pugi::xml_node flow = document.child("flow");
  Read(flow, "clearActionQueue", ClearActionQueue);
  Read(flow, "loadingDepth", Depths.Loading);
  Read(flow, "overlayDepth", Depths.Overlay);
  Read(flow, "overlayOffset", Depths.OverlayOffset);
  Read(flow, "popupDepth", Depths.Popup);
  Read(flow, "popupDepthOffset", Depths.PopupOffset);
  for (const pugi::xml_node element : flow.children("action")) {
    const auto action = ReadAction(element);
    Actions.emplace(action->Key, action);
  }
  ReadViews(flow, Views);
}

FlowDefinitions FlowDefinitions::Load(const std::string& path) {
  FlowDefinitions definitions;
  try {
    for (const Handle<DataAsset>& file : Packaged::FindAll<DataAsset>(Folder)) definitions.Add(file->Text());
    if (path != Folder) {
      const Handle<DataAsset> file = Packaged::Find<DataAsset>(path);
      if (!file) throw FileNotFoundError("No flow definitions at " + path);
      definitions.Add(file->Text());
    }
  } catch (...) {
    Log::Exception(std::current_exception());
    definitions.Views.clear();
    definitions.Actions.clear();
  }
  return definitions;
}

void FlowDefinitions::LoadOverrides(const std::string& path) {
  const Handle<DataAsset> file = Packaged::Find<DataAsset>(path);
  if (!file || file->Text().empty()) return;
  const pugi::xml_document document = LoadXml(file->Text());
  const pugi::xml_node flow = document.child("flow");
  for (const pugi::xml_node element : flow.children("action")) {
    const auto action = ReadAction(element);
    Actions[action->Key] = action;
  }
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
