#include <malloc.h>

#include "assets/template.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/type.h"
#include "scene/component.h"
#include "tools/bench/bench.h"

namespace {
class Rest : public Component {};  // no frame calls

struct INamed {
  virtual ~INamed() = default;
};
class NamedPart : public Component, public INamed {};

class Prop : public Component {
 public:
  float Weight = 1;
  int Kind = 0;
  bool IsFragile = false;
  Vec3 Grip;
  Ref<SceneObject> Target;
  Ref<Component> Neighbour;
  std::string Tag = "prop";
};

size_t HeapBytes() {
  const struct mallinfo2 info = mallinfo2();
  return info.uordblks + info.hblkhd;
}

// The same data as the copied tree, copied by constructors.
struct BareProp : Object {
  explicit BareProp(void* owner) : Owner(owner) {}
  BareProp(const BareProp& other, void* owner)
      : Owner(owner),
        Weight(other.Weight),
        Kind(other.Kind),
        IsFragile(other.IsFragile),
        Grip(other.Grip),
        Tag(other.Tag) {}
  void* Owner;
  float Weight = 1;
  int Kind = 0;
  bool IsFragile = false;
  Vec3 Grip;
  void *Target = nullptr, *Neighbour = nullptr;
  std::string Tag = "prop";
};
struct BareNode : Object {
  BareNode() {
    for (int i = 0; i < 3; ++i) Props.push_back(std::make_unique<BareProp>(this));
  }
  BareNode(const BareNode& other) : Object(), Name(other.Name), Local(other.Local) {
    Props.reserve(other.Props.size());
    for (const auto& prop : other.Props) Props.push_back(std::make_unique<BareProp>(*prop, this));
    Children.reserve(other.Children.size());
    for (const auto& child : other.Children) Children.push_back(std::make_unique<BareNode>(*child));
  }
  std::string Name = "node";
  Pose Local, World;
  std::vector<std::unique_ptr<BareProp>> Props;
  std::vector<std::unique_ptr<BareNode>> Children;
};
}  // namespace

TYPE(Prop, "Bench.Prop") {
  type.Base<Component>();
  type.Field("Weight", &Prop::Weight);
  type.Field("Kind", &Prop::Kind);
  type.Field("IsFragile", &Prop::IsFragile);
  type.Field("Grip", &Prop::Grip);
  type.Field("Target", &Prop::Target);
  type.Field("Neighbour", &Prop::Neighbour);
  type.Field("Tag", &Prop::Tag);
}

BENCH("600 bones set and read in world space") {
  Session session;
  constexpr int Characters = 8, Bones = 75;
  struct BareBone {
    int Parent;
    Pose Local, World;
  };
  std::vector<BareBone> bare;
  std::vector<SceneObject*> bones;
  for (int c = 0; c < Characters; ++c) {
    for (int b = 0; b < Bones; ++b) {
      const int parent = b == 0 ? -1 : c * Bones + (b - 1) / 2;
      bones.push_back(&SceneObject::Create("bone", parent < 0 ? Ref<SceneObject>() : bones[size_t(parent)]));
      bare.push_back({parent, {}, {}});
    }
  }
  float angle = 0;
  const auto turn = [&] {
    angle += 0.01f;
    return Quat(std::cos(angle), 0, std::sin(angle), 0);
  };
  Vec3 sum;
  const auto set = [&] {
    const Quat rotation = turn();
    for (SceneObject* bone : bones) bone->SetLocalPose({{0, 0.1f, 0}, rotation, {1, 1, 1}});
    for (SceneObject* bone : bones) sum += bone->Position();
  };
  const auto bareSet = [&] {
    const Quat rotation = turn();
    for (BareBone& bone : bare) bone.Local = {{0, 0.1f, 0}, rotation, {1, 1, 1}};
    for (BareBone& bone : bare) {
      bone.World = bone.Parent < 0 ? bone.Local : bare[size_t(bone.Parent)].World * bone.Local;
      sum += bone.World.Position;
    }
  };
  bench.Ratio(2, set, bareSet);
  KeepResult(sum);
}

BENCH("interface found on an object against dynamic_cast") {
  Session session;
  SceneObject& object = SceneObject::Create("object");
  object.AddComponent<Rest>();
  Component& named = object.AddComponent<NamedPart>();
  KeepResult(object);
  const auto find = [&] { KeepResult(object.GetComponent<INamed>()); };
  bench.Ratio(1, find, [&] { KeepResult(dynamic_cast<INamed*>(&named)); });
}

BENCH("copy of 20 objects with 60 components") {
  Session session;
  SceneObject& source = SceneObject::Create("node");
  BareNode bare;
  for (int i = 0; i < 20; ++i) {
    SceneObject& node =
        i == 0 ? source : SceneObject::Create("node", i % 4 == 1 ? source : source.Child(source.ChildCount() - 1));
    for (int k = 0; k < 3; ++k) node.AddComponent<Prop>().Target = source;
    if (i > 0) (i % 4 == 1 ? bare : *bare.Children.back()).Children.push_back(std::make_unique<BareNode>());
  }
  source.SetActive(false);
  constexpr int AtOnce = 4;  // both free what they made every so often
  const auto free = [] {
    for (const LoopEntry& entry : FrameLoop::Find(typeid(Phases::Destruction))->Entries) entry.Run();
  };
  int copies = 0;
  const auto copy = [&] {
    DestroyNow(Copy(source));
    if (++copies % AtOnce == 0) free();
  };
  std::vector<std::unique_ptr<BareNode>> bareCopies;
  const auto copyBare = [&] {
    bareCopies.push_back(std::make_unique<BareNode>(bare));
    if (bareCopies.size() == AtOnce) bareCopies.clear();
  };
  bench.Ratio(3, copy, copyBare);
  bench.Microseconds(20, copy);
}

BENCH("frame with 5,000 resting objects and 10,000 components") {
  Session session;
  for (int i = 0; i < 5000; ++i) {
    SceneObject& object = SceneObject::Create("rest");
    object.AddComponent<Rest>();
    object.AddComponent<Rest>();
  }
  FrameLoop::RunFrame(0.01f);
  bench.Microseconds(20, [] { FrameLoop::RunFrame(1 / 60.0f); });
}

BENCH("memory") {
  Session session;
  constexpr int Count = 10000;
  SceneObject& root = SceneObject::Create("root");
  root.AddComponent<Rest>();  // the first of all brings the descriptions of the program's types
  const size_t before = HeapBytes();
  for (int i = 0; i < Count; ++i) SceneObject::Create("object", i % 10 ? root.Child(root.ChildCount() - 1) : root);
  const size_t withObjects = HeapBytes();
  for (int i = 0; i < root.ChildCount(); ++i)
    for (int k = 0; k < 10; ++k) root.Child(i).AddComponent<Rest>();
  const size_t withComponents = HeapBytes();
  bench.Amount(250, "bytes an object", double(withObjects - before) / Count);
  bench.Amount(64, "bytes a component", double(withComponents - withObjects) / Count);

  FrameLoop::RunFrame(0);
  for (int i = 0; i < 100; ++i) DestroyLater(Copy(root.Child(0)));
  FrameLoop::RunFrame(0);
  const size_t settled = HeapBytes();
  for (int i = 0; i < Count; ++i) {
    DestroyLater(Copy(root.Child(0)));
    if (i % 100 == 99) FrameLoop::RunFrame(0);
  }
  bench.Amount(1, "bytes left by a dead copy", (double(HeapBytes()) - double(settled)) / Count);
}
