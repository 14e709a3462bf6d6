// The kinds of files that are written by hand: templates, scenes, settings, and data of the game's own.
#include "tools/asset_compiler/text_kinds.h"

#include <map>

#include "assets/data_asset.h"
#include "authored/node_text.h"
#include "data/json.h"
#include "tools/asset_compiler/checked_reader.h"

namespace {
void CheckObject(SourceFile& file, const Node& object, bool isPlaced) {
  for (const ObjectCheck::Run check : ObjectCheck::All()) check(file, object, isPlaced);
  if (const Node* children = object.Find("children"))
    for (const Node::Entry& child : children->Entries()) CheckObject(file, child.Value, false);
}
}  // namespace

void CompileTemplate(SourceFile& file) {
  std::optional<Node> node = file.Authored();
  if (!node) return;
  CheckObject(file, *node, true);
  CheckedReader reader(file);
  reader.BuildAuthored(*node, file.Key().substr(file.Key().rfind('/') + 1));
  file.Add(TemplateType, node->Pack(), std::move(reader.Held));
}

void CompileDescribed(SourceFile& file, const std::string& type) {
  std::optional<Node> node = file.Authored();
  if (!node) return;
  CheckedReader reader(file);
  reader.ReadAuthoredAsset(*node, *Types::Find(type)->Make<Asset>());
  file.Add(type, node->Pack(), std::move(reader.Held));
}

namespace {
const SourceKind s_templates(
    {.Suffix = ".template.json", .Types = {TemplateType}, .Compile = &CompileTemplate, .StatesId = true});

const SourceKind s_partsOfTexts({.Suffix = ".part.json", .Types = {}});  // nothing by themselves

void CompileScene(SourceFile& file) {
  std::optional<Node> node = file.Authored();
  if (!node) return;
  if (const Node* objects = node->Find("objects"))
    for (const Node& object : objects->Items()) CheckObject(file, object, false);
  CheckedReader reader(file);
  reader.BuildSceneAuthored(*node);
  file.Add("Vantor.Engine.SceneSource", node->Pack(), std::move(reader.Held));
}

const SourceKind s_scenes(
    {.Suffix = ".scene.json", .Types = {"Vantor.Engine.SceneSource"}, .Compile = &CompileScene, .StatesId = true});

// { "type": "FlowSettings", ... }; the type may be inherited.
std::vector<DeclaredAsset> DeclareSettings(SourceFile& file) {
  const std::optional<Node> node = file.Authored();
  if (!node) return {};
  const Node* name = node->Find("type");
  const TypeInfo* type = name ? Types::Find(name->Text()) : nullptr;
  if (!type || !type->IsConcrete() || !type->Is<Asset>()) {
    const std::string ambiguity = Types::Ambiguity(name ? name->Text() : "");
    file.Mistake(name ? *name : *node,
                 "type: " + (ambiguity.empty() ? "expected a kind of asset, got " + (name ? *name : Node()).Shown()
                                               : ambiguity));
    return {};
  }
  for (const SourceKindInfo& kind : SourceKind::All())
    if (!kind.Types.empty() && type->FullName() == kind.Types[0]) {
      file.Mistake(*name, "type: a " + std::string(type->Name()) + " comes from a file of its own kind");
      return {};
    }
  return {{std::string(type->FullName()), ""}};
}

void CompileSettings(SourceFile& file) {
  for (const DeclaredAsset& asset : DeclareSettings(file)) CompileDescribed(file, asset.Type);
}

const SourceKind s_settings(
    {.Suffix = ".asset.json", .Types = {}, .Declare = &DeclareSettings, .Compile = &CompileSettings, .StatesId = true});

// "props/mug/mug", or "Template:props/mug/mug" when that path has assets with different identities.
std::string Identify(const Node& where, std::string_view key, SourceFile& file) {
  const size_t colon = key.find(':');
  const std::string type(key.substr(0, colon == key.npos ? 0 : colon));
  const std::string_view path = key.substr(colon == key.npos ? 0 : colon + 1);
  std::map<std::string, std::string> found;  // by identity
  for (const AssetIdentity& asset : file.FindAll(path))
    if (const std::string name(Types::Find(asset.Type)->Name()); type.empty() || name == type)
      found.emplace(asset.Id.Digits(), name);
  if (found.size() == 1) return found.begin()->first;
  std::string types;
  for (const auto& [id, name] : found) types += (types.empty() ? "a " : " and a ") + name;
  file.Mistake(where, found.empty() ? "there is no " + (type.empty() ? "asset" : type) + " \"" + std::string(path) + '"'
                                    : '"' + std::string(path) + "\" is " + types +
                                          ": write \"asset:" + found.begin()->second + ':' + std::string(path) + '"');
  return {};
}

// Plain JSON of the game: "asset:props/mug/mug" becomes a GUID, and comments vanish.
void Resolve(Node& node, SourceFile& file) {
  constexpr std::string_view Mark = "asset:";
  if (node.Text().starts_with(Mark)) *node.As<std::string>() = Identify(node, node.Text().substr(Mark.size()), file);
  if (Node::List* items = node.As<Node::List>())
    for (Node& item : *items) Resolve(item, file);
  if (Node::Map* entries = node.As<Node::Map>())
    for (Node::Entry& entry : *entries) Resolve(entry.Value, file);
}

Bytes ToBytes(const std::string& text) { return {text.begin(), text.end()}; }

const SourceKind s_json({.Suffix = ".json", .Types = {"Vantor.Engine.DataAsset"}, .Compile = [](SourceFile& file) {
                           Mistakes mistakes;
                           std::optional<Node> node = ParseAuthored(file.Text(), file.Path(), mistakes);
                           file.Mistake(mistakes);
                           if (!node) return;
                           Resolve(*node, file);
                           file.Add("Vantor.Engine.DataAsset", ToBytes(WriteJson(ToValue(*node))));
                         }});

const SourceKind s_data({.Suffix = "",
                         .Types = {"Vantor.Engine.DataAsset"},
                         .Compile =
                             [](SourceFile& file) {
                               file.Add("Vantor.Engine.DataAsset", {file.Data().begin(), file.Data().end()});
                             },
                         .OnWorkers = true});
}  // namespace
