#include "authored/object_builder.h"

#include <algorithm>

#include "object/field_kinds.h"
#include "object/log.h"
#include "scene/component.h"
#include "scene/object_tree.h"

std::unique_ptr<SceneObject> ObjectBuilder::Build(const Node& object, std::string_view name, bool isAuthored) {
  std::unique_ptr<SceneObject> root = ObjectTree::Make(std::string(name));
  Made made{.Key = name, .Source = &object, .Object = root.get()};
  MakeContent(made);
  Complete(made, isAuthored);
  return root;
}

ObjectBuilder::Roots ObjectBuilder::BuildScene(const Node& scene, bool isAuthored) {
  Roots roots;
  const Node* objects = scene.Find("objects");
  if (!objects || !objects->As<Node::List>())
    return Unfit(objects ? *objects : scene, "\"objects\": [ ... ]"), std::move(roots);
  Made all;
  for (const Node& object : objects->Items()) {
    const Node* name = object.Find("name");
    if (!name) Complain(object, "an object of a scene needs a \"name\"");
    roots.push_back(ObjectTree::Make(""));
    const std::string_view key = name ? name->Text() : "";
    all.Children.push_back(
        std::make_unique<Made>(Made{.Key = key, .Source = &object, .Parent = &all, .Object = roots.back().get()}));
    MakeContent(*all.Children.back());
  }
  Complete(all, isAuthored);
  return roots;
}

void ObjectBuilder::MakeContent(Made& made) {
  SceneObject& object = *made.Object;
  const Node* components = nullptr;
  const Node* children = nullptr;
  if (!made.Source->As<Node::Map>()) Unfit(*made.Source, "{ ... } with a scene object");
  for (const Node::Entry& entry : made.Source->Entries()) {
    const Inside inside(*this, entry.Key);
    const auto read = [&]<class M>(M value) {
      Read(entry.Value, KindOf<M>(), &value);
      return value;
    };
    if (entry.Key == "name") {
      object.SetName(read(object.Name()));
    } else if (entry.Key == "active") {
      object.SetActive(read(true));
    } else if (entry.Key == "position") {
      object.SetLocalPosition(read(Vec3()));
    } else if (entry.Key == "rotation") {
      object.SetLocalRotation(read(Quat()));
    } else if (entry.Key == "scale") {
      object.SetLocalScale(read(Vec3(1)));
    } else if (entry.Key == "layer") {
      const bool isName = entry.Value.As<std::string>();
      const int layer = isName ? Layers::Find(entry.Value.Text()) : read(0);
      if (layer < 0 || layer >= Layers::Count) {
        Unfit(entry.Value, "the name of a layer or a number from 0 to 31");
      } else {
        object.SetLayer(layer);
      }
    } else if (entry.Key == "components") {
      components = &entry.Value;
    } else if (entry.Key == "children") {
      children = &entry.Value;
    } else if (entry.Key != "id" && entry.Key != "wire") {
      Complain(entry.Value, "a scene object has no such key");
    }
  }
  if (components) AddComponents(*components, made);
  if (!children) return;
  const Inside inside(*this, "children");
  if (!children->As<Node::Map>()) Unfit(*children, "{ name: { ... }, ... }");
  for (const Node::Entry& entry : children->Entries()) {
    SceneObject& child = SceneObject::Create(entry.Key, object);
    made.Children.push_back(
        std::make_unique<Made>(Made{.Key = entry.Key, .Source = &entry.Value, .Parent = &made, .Object = &child}));
    MakeContent(*made.Children.back());
  }
}

void ObjectBuilder::AddComponents(const Node& components, Made& made) {
  const Inside inside(*this, "components");
  if (!components.As<Node::Map>()) Unfit(components, "{ type: { ... }, ... }");
  for (const Node::Entry& entry : components.Entries()) {
    const std::string_view name = std::string_view(entry.Key).substr(0, entry.Key.find(':'));
    const TypeInfo* type = Types::Find(name);
    if (!type || !type->IsConcrete() || !type->Is<Component>()) {
      UnknownType(entry.Value, "component", name);
      continue;
    }
    Component& component = made.Object->AddComponent(ComponentClass::Of(*type));
    made.Parts.push_back({&entry, &component});
  }
}

void ObjectBuilder::Complete(const Made& top, bool isAuthored) {
  top.ForEach([&](const Made& made) {
    _current = &made;
    for (const Made::Part& part : made.Parts) {
      const Inside inside(*this, part.Source->Key);
      ReadFields(part.Source->Value, Types::Of(*part.Object), dynamic_cast<void*>(part.Object), {"enabled"});
      if (const Node* enabled = part.Source->Value.Find("enabled")) {
        bool isEnabled = true;
        Read(*enabled, KindOf<bool>(), &isEnabled);
        part.Object->SetEnabled(isEnabled);
      }
    }
  });
  top.ForEach([&](const Made& made) {
    _current = &made;
    const Node* wire = made.Source ? made.Source->Find("wire") : nullptr;
    if (!wire) return;
    const Inside inside(*this, "wire");
    if (!wire->As<Node::List>()) Unfit(*wire, "[ { \"on\": ..., \"call\": ... }, ... ]");
    for (const Node& call : wire->Items()) Wire(call, made);
  });
  top.ForEach([&](const Made& made) {
    for (const Made::Part& part : made.Parts) {
      const Inside inside(*this, part.Source->Key);
      Try(part.Source->Value, [&] { Types::Of(*part.Object).AfterLoad(dynamic_cast<void*>(part.Object)); });
    }
  });
  if (isAuthored) Author(top);
  _current = nullptr;
}

void ObjectBuilder::Wire(const Node& call, const Made& made) {
  const Node* on = call.Find("on");
  const size_t dot = on ? on->Text().rfind('.') : std::string_view::npos;
  if (dot == std::string_view::npos) return Unfit(on ? *on : call, "\"on\": \"Component.Event\"");
  Object* owner = FindPart(made, on->Text().substr(0, dot));
  if (!owner) return Complain(*on, "there is no " + std::string(on->Text().substr(0, dot)) + " on this object");
  const std::string name(on->Text().substr(dot + 1));
  const TypeInfo& type = Types::Of(*owner);
  const FieldInfo* field = type.FindField(name);
  const EventKind* event = field ? field->Kind->As<EventKind>() : nullptr;
  if (!event) {
    std::vector<std::string_view> known;
    for (const FieldInfo& other : type.Fields())
      if (other.Kind->As<EventKind>()) known.push_back(other.Name);
    return Unknown(*on, "event of " + std::string(type.Name()), name, known);
  }
  field->Edit(dynamic_cast<void*>(owner), [&](void* value) { ReadCall(call, *event, value); });
}

Object* ObjectBuilder::FindPart(const Made& made, std::string_view key) {
  for (const Made::Part& part : made.Parts)
    if (part.Source->Key == key) return part.Object;
  return key == "SceneObject" ? made.Object : nullptr;
}

const ObjectBuilder::Made* ObjectBuilder::Walk(std::string_view path, int levelsToRoot) const {
  const Made* at = _current;
  if (path.starts_with('/'))
    for (; levelsToRoot > 0 && at; --levelsToRoot) at = at->Parent;
  while (at && !path.empty()) {
    const size_t end = std::min(path.find('/'), path.size());
    const std::string_view step = path.substr(0, end);
    path.remove_prefix(std::min(end + 1, path.size()));
    if (step.empty() || step == ".") continue;
    if (step == "..") {
      at = at->Parent;
      continue;
    }
    const auto isNext = [&](const auto& child) { return child->Key == step; };
    const auto next = std::find_if(at->Children.begin(), at->Children.end(), isNext);
    at = next == at->Children.end() ? nullptr : next->get();
  }
  return at;
}

Object* ObjectBuilder::FindObject(const Node& path, const ReferenceKind& wanted) {
  if (!_current) return FieldReader::FindObject(path, wanted);
  const auto isWanted = [&](const Object* object) { return object && wanted.Accepts(Types::Of(*object)); };
  const Made* object = Walk(path.Text(), path.LevelsToRoot());
  if (object) {
    if (isWanted(object->Object)) return object->Object;
    for (const Made::Part& part : object->Parts)
      if (isWanted(part.Object)) return part.Object;
  }
  const size_t slash = path.Text().rfind('/') + 1;
  const Made* owner = Walk(path.Text().substr(0, slash), path.LevelsToRoot());
  Object* part = owner ? FindPart(*owner, path.Text().substr(slash)) : nullptr;
  if (isWanted(part)) return part;
  if (part) {
    Complain(path,
             "expected " + wanted.Expected() + ", " + path.Shown() + " is a " + std::string(Types::Of(*part).Name()));
  } else {
    Complain(path,
             object ? path.Shown() + " has no " + std::string(wanted.Target().Name()) : "there is no " + path.Shown());
  }
  return nullptr;
}

Object* ObjectBuilder::FindCalled(const Node& call, std::string_view path) {
  if (!_current) return FieldReader::FindCalled(call, path);
  const size_t slash = path.rfind('/') + 1;
  const Made* owner = Walk(path.substr(0, slash), call.LevelsToRoot());
  Object* part = owner ? FindPart(*owner, path.substr(slash)) : nullptr;
  if (!part) Complain(call, "there is no \"" + std::string(path) + '"');
  return part;
}
