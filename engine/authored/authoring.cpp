/*
 * Lets classes have their say over objects that are already filled, and carries what they changed
 * back into the node tree. Assets and scene objects take the same path: the fields are taken as a
 * Value, RunAuthoring calls the hook, the fields are taken again, and WriteChanges patches the
 * node where the two differ. Both takes must name references alike, or an untouched one would
 * count as changed.
 */
#include "authored/authoring.h"

#include <algorithm>
#include <map>

#include "authored/object_builder.h"
#include "object/field_value.h"
#include "scene/component.h"

// The field is known by its address within the object, so Default must be given the member itself:
// a copy lies at none of the described places and ends in the throw.
bool Authoring::IsLeftOut(const void* field) const {
  for (const FieldInfo& info : _type.Fields())
    if (info.Place(_object) == field) return !_data.Find(info.Name);
  throw ArgumentError("field", std::string(_type.Name()) + " does not describe it");
}

void Authoring::Mistake(std::string_view field, const std::string& what) {
  const Node* value = _data.Find(field);
  _tell(value ? *value : _data, field, what);
}

namespace {

Node ToNode(const Value& value, int levelsToRoot) {
  return value.Visit([&]<class T>(const T& held) -> Node {
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, int64_t> || std::is_same_v<T, double>) {
      return held;
    } else if constexpr (std::is_same_v<T, std::string>) {
      Node text(held);
      if (held.starts_with('/')) text.SetLevelsToRoot(levelsToRoot);
      return text;
    } else if constexpr (std::is_same_v<T, ValueList>) {
      Node::List list;
      for (const Value& item : held) list.push_back(ToNode(item, levelsToRoot));
      return list;
    } else if constexpr (std::is_same_v<T, ValueMap>) {
      const bool hasTexts =
          std::all_of(held.begin(), held.end(), [](auto& entry) { return entry.first.template Get<std::string>(); });
      // The keys of a node's map are texts, so a single other key turns the whole map into pairs,
      // which ReadDictionary takes as well: {1: "a"} becomes [[1, "a"]].
      if (hasTexts) {
        Node map = Node::Map();
        for (const auto& [key, entry] : held) map.Set(*key.template Get<std::string>(), ToNode(entry, levelsToRoot));
        return map;
      }
      Node::List pairs;
      for (const auto& [key, entry] : held)
        pairs.push_back(Node::List{ToNode(key, levelsToRoot), ToNode(entry, levelsToRoot)});
      return pairs;
    } else {
      return {};
    }
  });
}

// Only what differs, so that the rest stays as it was written: calls, short forms, assets.
void WriteChanges(Node& node, const Value& before, const Value& after, int levelsToRoot) {
  if (before == after) return;
  const ValueMap* oldMap = before.Get<ValueMap>();
  const ValueMap* newMap = after.Get<ValueMap>();
  // A null node counts as an empty map, so a record that the data does not mention gets the
  // changed entries alone: {A: 1, B: 2} turned to {A: 1, B: 3} writes {B: 3}.
  if (oldMap && newMap && (node.As<Node::Map>() || node.IsNull())) {
    for (const auto& [key, value] : *newMap) {
      const std::string* name = key.Get<std::string>();
      const Value* old = name ? oldMap->Find(*name) : nullptr;
      // A new key, or one that is no text, cannot be patched by name; the whole map is written
      // anew.
      if (!old) return void(node = ToNode(after, levelsToRoot));
      if (*old == value) continue;
      Node entry = node.Find(*name) ? *node.Find(*name) : Node();
      WriteChanges(entry, *old, value, levelsToRoot);
      node.Set(*name, std::move(entry));
    }
    return;
  }
  const ValueList* oldList = before.Get<ValueList>();
  const ValueList* newList = after.Get<ValueList>();
  Node::List* items = node.As<Node::List>();
  if (items && oldList && newList && oldList->size() == newList->size() && items->size() == newList->size()) {
    for (size_t i = 0; i < items->size(); ++i) WriteChanges((*items)[i], (*oldList)[i], (*newList)[i], levelsToRoot);
    return;
  }
  node = ToNode(after, levelsToRoot);
}

}  // namespace

void FieldReader::RunAuthoring(const Node& data, Object& object) {
  const TypeInfo& type = Types::Of(object);
  void* const whole = dynamic_cast<void*>(&object);
  const Inside inside(*this, type.Name());
  Authoring authoring(data, type, whole, [&](const Node& where, std::string_view field, const std::string& what) {
    const Inside insideField(*this, field);
    Complain(where, what);
  });
  Try(data, [&] { type.Author(whole, authoring); });
}

namespace {
using Naming = std::function<Value(const Object&)>;
Value FieldsOf(const Object& object, const Naming& path) {
  return ToValue(*Types::Of(object).Kind(), dynamic_cast<const void*>(&object), path);
}
}  // namespace

void FieldReader::ReadAuthoredAsset(Node& node, Object& asset) {
  ReadAsset(node, asset);
  const auto noPath = [](const Object&) { return Value(); };
  // ReadAsset has run AfterLoad before this first take, so what AfterLoad changes is not taken for
  // the hook's work and stays out of the node.
  const Value before = FieldsOf(asset, noPath);
  RunAuthoring(node, asset);
  WriteChanges(node, before, FieldsOf(asset, noPath), 0);
}

void ObjectBuilder::Author(const Made& top) {
  std::map<const Object*, std::string> paths;
  struct Known {
    const Made* Owner;
    const Made::Part* Part;
    Value Fields;
  };
  std::vector<Known> all;
  top.ForEach([&](const Made& made) {
    if (made.Object) paths[made.Object] = made.Parent ? made.Path() : "/";
    for (const Made::Part& part : made.Parts) {
      paths[part.Object] = made.Path() + "/" + part.Source->Key;
      all.push_back({&made, &part, {}});
    }
  });
  const auto path = [&](const Object& target) {
    const auto known = paths.find(&target);
    return known == paths.end() ? Value() : Value(known->second);
  };
  // The parts are taken before the first hook runs. A hook may change other parts than its own,
  // and a later take would hold that change on both sides and lose it.
  for (Known& known : all) known.Fields = FieldsOf(*known.Part->Object, path);
  for (const Known& known : all) RunAuthoring(known.Part->Source->Value, *known.Part->Object);
  for (const Known& known : all) {
    auto& node = const_cast<Node&>(known.Part->Source->Value);  // the caller gave it to be written to
    WriteChanges(node, known.Fields, FieldsOf(*known.Part->Object, path), known.Owner->Depth());
  }
}
