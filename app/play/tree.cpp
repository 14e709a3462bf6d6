#include "app/play/tree.h"

#include <cstdio>

#include "app/play/player.h"
#include "app/play/target.h"
#include "assets/asset.h"
#include "data/json.h"
#include "data/text.h"
#include "object/field_value.h"
#include "object/type.h"
#include "scene/component.h"
#include "scene/scenes.h"

namespace {
Value NameOf(const Object& target) {
  if (auto* object = dynamic_cast<const SceneObject*>(&target)) return Value(PathOf(*object));
  if (auto* component = dynamic_cast<const Component*>(&target))
    return Value(PathOf(component->OwnObject()) + "." + std::string(Types::Of(target).Name()));
  if (auto* asset = dynamic_cast<const Asset*>(&target)) return Value(asset->Name());
  return Value(std::string(Types::Of(target).Name()));
}

Value Read(const FieldInfo& field, const Object& owner) {
  Value value;
  field.Look(dynamic_cast<const void*>(&owner), [&](const void* held) { value = ToValue(*field.Kind, held, NameOf); });
  return value;
}

void AddTexts(const Value& value, std::vector<std::string>& texts) {
  if (auto* list = value.Get<ValueList>()) {
    for (const Value& part : *list) AddTexts(part, texts);
  } else if (auto* map = value.Get<ValueMap>()) {
    for (const auto& [key, part] : *map) AddTexts(part, texts);
  } else if (auto* text = value.Get<std::string>()) {
    texts.push_back(*text);
  } else {
    texts.push_back(value.IsNone() ? "none" : WriteJson(value));
  }
}

ValueList Parts(Vec3 v) { return {Value(v.x), Value(v.y), Value(v.z)}; }

// What every object has, though it is no component.
std::optional<Value> OwnField(const SceneObject& object, const std::string& name) {
  if (name == "Name") return Value(object.Name());
  if (name == "Layer") return Value(int32_t(object.Layer()));
  if (name == "Active") return Value(object.IsActive());
  if (name == "Position") return Value(Parts(object.Position()));
  if (name == "Angles") return Value(Parts(object.Angles()));
  if (name == "Scale") return Value(Parts(object.Scale()));
  if (name == "LocalPosition") return Value(Parts(object.LocalPosition()));
  return {};
}

void Print(const SceneObject& object, int depth) {
  std::string indent(size_t(depth) * 2, ' ');
  Vec3 at = object.Position();
  std::printf("%s%s%s  (%.2f %.2f %.2f)\n", indent.c_str(), object.Name().c_str(),
              object.IsActiveItself() ? "" : "  off", double(at.x), double(at.y), double(at.z));
  for (const Ref<Component>& component : object.GetComponents<Component>()) {
    const TypeInfo& type = Types::Of(*component);
    std::printf("%s  .%s%s\n", indent.c_str(), std::string(type.Name()).c_str(), component->IsEnabled() ? "" : "  off");
    for (const FieldInfo& field : type.Fields()) {
      Value value = Read(field, *component);
      if (!value.IsNone())
        std::printf("%s      %s: %s\n", indent.c_str(), field.Name.c_str(), WriteJson(value).c_str());
    }
  }
  for (int i = 0; i < object.ChildCount(); ++i) Print(object.Child(i), depth + 1);
}
}  // namespace

void PrintTree(Ref<SceneObject> top) {
  if (top) return Print(*top, 0);
  for (const Ref<SceneObject>& root : Scenes::Roots()) Print(*root, 0);
}

std::vector<std::string> FieldTexts(const SceneObject& object, const std::string& field) {
  size_t point = field.find('.');
  std::string type = field.substr(0, point), name = point == std::string::npos ? "" : field.substr(point + 1);
  std::vector<std::string> texts;
  if (type == "SceneObject") {
    if (auto value = OwnField(object, name)) {
      AddTexts(*value, texts);
      return texts;
    }
  }
  for (const Ref<Component>& component : object.GetComponents<Component>()) {
    const TypeInfo& info = Types::Of(*component);
    const FieldInfo* found = info.Name() == type ? info.FindField(name) : nullptr;
    if (!found) continue;
    AddTexts(Read(*found, *component), texts);
    return texts;
  }
  throw PlayFailure(PathOf(object) + " has no " + field);
}
