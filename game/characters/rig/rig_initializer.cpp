#include "game/characters/rig/rig_initializer.h"

#include "animation/animator.h"
#include "animation/rig.h"
#include "game/core/scene/scene_objects.h"
#include "object/field_kind.h"
#include "object/log.h"
#include "object/type_info.h"

namespace {
// Walks through whatever a constraint describes.
class Mapping {
 public:
  Mapping(const SceneObject& stub, const BoneMap& bones) : _stub(stub), _bones(bones) {}

  void Map(RigConstraint& constraint) const {
    const TypeInfo& type = Types::Of(constraint);
    MapFields(type, dynamic_cast<void*>(&constraint),
              [&](const FieldInfo& field) { return std::string(type.Name()) + " " + field.Name; });
  }

 private:
  template <class Label>
  void MapFields(const TypeInfo& type, void* owner, const Label& label) const {
    for (const FieldInfo& field : type.Fields())
      field.Edit(owner, [&](void* value) { MapValue(*field.Kind, value, label(field)); });
  }

  void MapValue(const FieldKind& kind, void* value, const std::string& label) const {
    if (const ReferenceKind* reference = kind.As<ReferenceKind>()) return MapReference(*reference, value, label);
    if (const RecordKind* record = kind.As<RecordKind>())
      return MapFields(record->Info(), value, [&](const FieldInfo&) { return label; });
    const ListKind* list = kind.As<ListKind>();
    if (!list) return;
    const std::string one = label.ends_with('s') ? label.substr(0, label.size() - 1) : label;
    for (size_t i = 0; i < list->Count(value); ++i)
      MapValue(list->Element(), list->At(value, i), one + std::to_string(i));
  }

  void MapReference(const ReferenceKind& kind, void* value, const std::string& label) const {
    const SceneObject* bone = dynamic_cast<SceneObject*>(kind.Get(value));
    if (!bone || !bone->IsBelow(_stub)) return;
    const auto found = _bones.find(bone->Name());
    if (found == _bones.end() || !found->second) return Log::Warning("Could not re-map " + label + ": " + bone->Name());
    kind.Set(value, found->second.Get());
  }

  const SceneObject& _stub;
  const BoneMap& _bones;
};
}  // namespace

void RigInitializer::MapBones(SceneObject& rigRoot, const BoneMap& bonesMap, std::string_view stubName) {
  const Ref<SceneObject> stub = rigRoot.Find(stubName);
  if (!stub) {
    Log::Warning("Rig " + rigRoot.Name() + " does not contain a stub named " + std::string(stubName) +
                 ". Cannot map constraint bones");
    return;
  }
  const Mapping mapping(*stub, bonesMap);
  for (const Ref<RigConstraint>& constraint : rigRoot.GetAllBelow<RigConstraint>()) mapping.Map(*constraint);
}

void RigInitializer::InitializeRig(SceneObject& rigRoot, Animator& animator, const BoneMap& bonesMap,
                                   std::string_view stubName) {
  MapBones(rigRoot, bonesMap, stubName);
  SceneObject& body = animator.OwnObject();
  rigRoot.SetParent(body, Keep::Local);
  rigRoot.SetActive(true);
  RigStack& stack = GetOrAddComponent<RigStack>(body);
  for (const Ref<Rig>& rig : rigRoot.GetAllBelow<Rig>()) stack.Layers.push_back({rig});
  if (stack.IsActiveAndEnabled()) stack.Build();  // else it builds as soon as the doll is shown
}
