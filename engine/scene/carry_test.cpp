// How a room's props use the notices about parents and children: a placeholder stands for each prop, follows it when it
// is carried elsewhere, and is saved in its place.
#include <gtest/gtest.h>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "scene/component.h"
#include "scene/scenes.h"

namespace {
class Placeholder;
std::vector<Ref<Placeholder>> s_layer;  // those that stand on no other prop

class Placeholder : public Component {
 public:
  Ref<SceneObject> Prop;
  Ref<Placeholder> Below;  // what it stands on

  std::string Save() const {
    std::string saved = OwnObject().Name() + "(";
    for (const Ref<Placeholder>& other : Scenes::FindAll<Placeholder>())
      if (other->Below == Ref(*this)) saved += other->Save();
    return saved + ")";
  }

 private:
  void OnChildrenChanged() override {
    if (!Prop || Prop->IsBelow(OwnObject())) return;
    OwnObject().SetParent(Prop->Parent(), Keep::World);
    OwnObject().SetWorldPose(Prop->WorldPose());
    Prop->SetParent(OwnObject(), Keep::World);
  }
  void OnParentChanged() override {
    const Ref<SceneObject> parent = OwnObject().Parent();
    Below = parent ? parent->GetAbove<Placeholder>() : Ref<Placeholder>();
  }
};

// On the prop: keeps its placeholder listed in the layer while that stands on nothing.
class Listing : public Component {
  void OnWake() override { OnParentChanged(); }
  void OnParentChanged() override {
    const Ref<SceneObject> parent = OwnObject().Parent();
    if (parent == std::exchange(_lastParent, parent) || !parent) return;
    const Ref<Placeholder> own = parent->GetComponent<Placeholder>();
    if (!own) return;
    std::erase(s_layer, own);
    if (!own->Below) s_layer.push_back(own);
  }
  Ref<SceneObject> _lastParent;
};

SceneObject& Load(const char*& saved, Ref<SceneObject> parent) {
  std::string name;
  while (*saved != '(') name += *saved++;
  SceneObject& place = SceneObject::Create(name, parent);
  Placeholder& placeholder = place.AddComponent<Placeholder>();
  if (parent) placeholder.Below = parent->GetAbove<Placeholder>();
  SceneObject& prop = SceneObject::Create(name + " prop", place);
  placeholder.Prop = prop;
  prop.AddComponent<Listing>();
  for (++saved; *saved != ')';) Load(saved, prop);
  ++saved;
  return prop;
}
}  // namespace

TEST(Carrying, ACupOntoATrayAndOffAgainLeavesOneCup) {
  std::string saved = "tray()cup()";
  for (int turn = 0; turn < 4; ++turn) {
    Session session;
    s_layer.clear();
    for (const char* rest = saved.c_str(); *rest;) Load(rest, {});
    const Ref<SceneObject> cup = Scenes::FindActive("cup prop"), tray = Scenes::FindActive("tray prop");
    cup->SetPosition({1, 2, 3});
    cup->SetParent(turn % 2 == 0 ? tray : Ref<SceneObject>(), Keep::World);
    FrameLoop::RunFrame(1 / 60.0f);
    saved.clear();
    for (const Ref<Placeholder>& placeholder : s_layer) saved += placeholder->Save();
    EXPECT_EQ(saved, turn % 2 == 0 ? "tray(cup())" : "tray()cup()");
    EXPECT_EQ(cup->Parent()->Name(), "cup");
    EXPECT_EQ(cup->Position(), Vec3(1, 2, 3));
  }
}
