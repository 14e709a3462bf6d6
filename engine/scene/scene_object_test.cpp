#include <gtest/gtest.h>

#include <cmath>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/log.h"
#include "scene/component.h"
#include "scene/moved_list.h"
#include "scene/object_tree.h"
#include "scene/scenes.h"

namespace {
struct ILit {
  virtual ~ILit() = default;
  virtual std::string Say() = 0;
};
class Bulb : public Component, public ILit {
 public:
  std::string Say() override { return OwnObject().Name(); }
};
class Flame : public ILit, public Component {
 public:
  std::string Say() override { return OwnObject().Name() + "!"; }
};

std::string Names(const std::vector<Ref<SceneObject>>& objects) {
  std::string names;
  for (const Ref<SceneObject>& object : objects) names += object->Name() + " ";
  return names;
}

struct SceneObjectTest : testing::Test {
  Session Run;
  SceneObject& Root = SceneObject::Create("root");
};
}  // namespace

TEST_F(SceneObjectTest, PosesFollowTheirParents) {
  Root.SetPosition({1, 0, 0});
  Root.SetAngles({0, 90, 0});
  Root.SetLocalScale({2, 2, 2});
  SceneObject& child = SceneObject::Create("child", Root);
  SceneObject& leaf = SceneObject::Create("leaf", child);
  child.SetLocalPosition({0, 0, 1});
  leaf.SetLocalPosition({1, 0, 0});
  EXPECT_TRUE(Same(leaf.Position(), Vec3(3, 0, -2)));
  EXPECT_TRUE(Same(Vec3(leaf.ToWorld() * Vec4(0, 1, 0, 1)), Vec3(3, 2, -2)));
  EXPECT_TRUE(Same(leaf.WorldPose().ToLocal({3, 2, -2}), Vec3(0, 1, 0)));

  leaf.SetPosition({5, 5, 5});
  leaf.SetAngles({0, 45, 0});
  leaf.SetScale({1, 4, 1});
  EXPECT_TRUE(Same(leaf.Position(), Vec3(5, 5, 5)));
  EXPECT_TRUE(Same(leaf.LocalScale(), Vec3(0.5f, 2, 0.5f)));
  leaf.SetParent({}, Keep::World);
  EXPECT_TRUE(Same(leaf.LocalPosition(), Vec3(5, 5, 5)) && Same(leaf.LocalRotation(), FromAngles({0, 45, 0})));
  EXPECT_TRUE(Same(leaf.LocalScale(), Vec3(1, 4, 1)));
  leaf.SetParent(Root, Keep::Local);
  EXPECT_TRUE(Same(leaf.Position(), Vec3(11, 10, -10)));
}

TEST_F(SceneObjectTest, PosesThatMakeNoSenseChangeNothing) {
  Log::Print = Log::Printing::Nothing;
  int logged = 0;
  Log::Written.Add(&Root, [&] { ++logged; });
  SceneObject& child = SceneObject::Create("child", Root);
  child.SetLocalPosition({1, 2, 3});
  child.SetLocalPosition({NAN, 0, 0});
  child.SetLocalScale({1, INFINITY, 1});
  EXPECT_EQ(logged, 2);
  child.SetLocalRotation(Quat(0, 0, 0, 0));
  EXPECT_EQ(child.LocalRotation(), Quat());
  Root.SetLocalScale({0, 1, 2});
  child.SetPosition({7, 7, 8});
  child.SetScale({3, 3, 4});
  EXPECT_EQ(child.LocalPosition(), Vec3(1, 7, 4));
  EXPECT_EQ(child.LocalScale(), Vec3(1, 3, 2));
  EXPECT_EQ(logged, 2);
  Log::Print = Log::Printing::All;
}

TEST_F(SceneObjectTest, PoseVersionTellsEveryMoveOfAnAncestor) {
  SceneObject& tray = SceneObject::Create("tray", Root);
  SceneObject& volume = SceneObject::Create("volume", tray);
  uint32_t last = volume.PoseVersion();
  const auto hasMoved = [&] { return std::exchange(last, volume.PoseVersion()) != last; };
  EXPECT_FALSE(hasMoved());
  for (float x : {1.0f, 2.0f, 3.0f}) {  // the volume's own pose is never asked for in between
    Root.SetPosition({x, 0, 0});
    EXPECT_TRUE(hasMoved());
  }
  Root.SetPosition({3, 0, 0});
  EXPECT_FALSE(hasMoved());
  tray.SetParent({}, Keep::Local);
  EXPECT_TRUE(hasMoved());
}

TEST_F(SceneObjectTest, LookUpsKeepTheirOrder) {
  SceneObject& shelf = SceneObject::Create("shelf", Root);
  SceneObject& lamp = SceneObject::Create("lamp", shelf);
  SceneObject& candle = SceneObject::Create("candle", shelf);
  SceneObject& last = SceneObject::Create("last", Root);
  last.AddComponent<Bulb>();
  candle.AddComponent<Flame>();
  lamp.AddComponent<Bulb>();
  lamp.AddComponent<Flame>();
  const auto all = [&](const SceneObject& from, Inactive inactive = Inactive::Skip) {
    std::string said;
    for (const Ref<ILit>& lit : from.GetAllBelow<ILit>(inactive)) said += lit->Say() + " ";
    return said;
  };
  EXPECT_EQ(all(Root), "lamp lamp! candle! last ");
  shelf.SetActive(false);
  EXPECT_EQ(all(Root), "last ");
  EXPECT_EQ(all(Root, Inactive::Include), "lamp lamp! candle! last ");
  EXPECT_EQ(all(shelf), "lamp lamp! candle! ");  // whether the start is active does not matter
  EXPECT_EQ(Root.GetBelow<Flame>(), Ref<Flame>());
  EXPECT_EQ(lamp.GetComponents<Component>().size(), 2u);
  SceneObject& wick = SceneObject::Create("wick", candle);
  EXPECT_EQ(wick.GetAbove<ILit>()->Say(), "candle!");
  EXPECT_FALSE(wick.GetAbove<Bulb>());
}

TEST_F(SceneObjectTest, FindTakesNamesAsTheyAre) {
  SceneObject& a = SceneObject::Create("a", Root);
  SceneObject& twin = SceneObject::Create("a", Root);
  SceneObject& b = SceneObject::Create("b", twin);
  SceneObject& odd = SceneObject::Create("a/c", Root);
  EXPECT_EQ(Root.Find("a"), Ref(a));
  EXPECT_EQ(Root.Find("a/b"), Ref(b));
  EXPECT_EQ(Root.Find("a/c"), Ref(odd));
  EXPECT_FALSE(Root.Find("a/"));
  EXPECT_FALSE(Root.Find("A"));
}

TEST_F(SceneObjectTest, ChildrenStandWhereTheyArePut) {
  for (const char* name : {"0", "1", "2", "3"}) SceneObject::Create(name, Root);
  Root.Child(0).SetIndex(2);
  EXPECT_EQ(Names(Root.Children()), "1 2 0 3 ");
  Root.Child(3).SetIndex(0);
  EXPECT_EQ(Names(Root.Children()), "3 1 2 0 ");
  Root.Child(1).SetIndex(99);
  EXPECT_EQ(Names(Root.Children()), "3 2 0 1 ");
  EXPECT_EQ(Root.Child(2).Index(), 2);
  EXPECT_THROW(Root.SetParent(Root.Child(0), Keep::Local), ArgumentError);
}

TEST_F(SceneObjectTest, ListsOfMovedObjectsNameEachOnce) {
  MovedList physics, rendering;
  SceneObject& tray = SceneObject::Create("tray", Root);
  SceneObject& mug = SceneObject::Create("mug", tray);
  SceneObject& cup = SceneObject::Create("cup", tray);
  physics.Watch(mug);
  physics.Watch(cup);
  rendering.Watch(cup);
  EXPECT_EQ(Names(physics.Take()), "mug cup ");
  EXPECT_EQ(Names(physics.Take()), "");

  cup.SetLocalPosition({1, 0, 0});
  Root.SetPosition({1, 0, 0});
  tray.SetPosition({2, 0, 0});
  cup.SetLayer(3);
  EXPECT_EQ(Names(physics.Take()), "cup mug ");
  EXPECT_EQ(Names(rendering.Take()), "cup ");
  tray.SetActive(false);
  mug.SetParent({}, Keep::World);
  DestroyNow(cup);
  EXPECT_EQ(Names(physics.Take()), "mug ");
  SceneObject& other = SceneObject::Create("other");
  mug.SetParent(other, Keep::World);
  physics.Take();
  other.SetPosition({1, 1, 1});  // learned of the mug when that joined
  EXPECT_EQ(Names(physics.Take()), "mug ");
}

TEST_F(SceneObjectTest, ScenesKeepTheirRoots) {
  Scene kitchen = Scenes::Create("Kitchen");
  EXPECT_FALSE(kitchen == Scenes::Active());
  Scenes::SetActive(kitchen);
  SceneObject& table = SceneObject::Create("table");
  SceneObject& plate = SceneObject::Create("plate", table);
  SceneObject& music = SceneObject::Create("music");
  table.AddComponent<Bulb>();
  Root.AddComponent<Bulb>();
  music.AddComponent<Bulb>();
  Scenes::KeepAcrossLoads(music);
  EXPECT_EQ(Names(kitchen.Roots()), "table ");
  EXPECT_EQ(plate.GetScene(), kitchen);
  std::string found;
  for (const Ref<Bulb>& bulb : Scenes::FindAll<Bulb>()) found += bulb->Say() + " ";
  EXPECT_EQ(found, "music root table ");
  EXPECT_EQ(Scenes::FindActive("plate"), Ref(plate));
  table.SetActive(false);
  EXPECT_FALSE(Scenes::FindActive("plate"));
  plate.SetParent({}, Keep::World);
  EXPECT_EQ(Names(kitchen.Roots()), "table plate ");
  Scenes::MoveTo(Root.GetScene(), plate);
  EXPECT_EQ(Names(kitchen.Roots()), "table ");
  EXPECT_THROW(Scenes::MoveTo(Scene(), plate), ArgumentError);
}

TEST_F(SceneObjectTest, ALoadedSceneStandsBeforeItWakesAndGoesAsAWhole) {
  static Scene s_kitchen;
  static std::string s_heard;
  class Cook : public Component {
    void OnWake() override { s_heard += std::to_string(s_kitchen.Roots().size()) + s_kitchen.Roots()[0]->Name() + " "; }
    void OnDisabled() override { s_heard += OwnObject().Name() + "- "; }
    void OnDestroyed() override {
      s_heard += OwnObject().Name() + "! ";
      SceneObject::Create("ghost").AddComponent<Cook>();
    }
  };
  s_heard.clear();
  Scenes::Loaded.Add(&Root, [](Scene scene) { s_heard += "loaded:" + scene.Name() + " "; });
  s_kitchen = ObjectTree::Open("Kitchen", 2);
  EXPECT_FALSE(s_kitchen.IsLoaded());
  std::vector<std::unique_ptr<SceneObject>> roots;
  for (const char* name : {"a", "b"}) roots.emplace_back(ObjectTree::Make(name))->AddComponent<Cook>();
  ObjectTree::Plant(s_kitchen, std::move(roots));
  ObjectTree::Finish(s_kitchen);
  EXPECT_EQ(s_heard, "2a 2a loaded:Kitchen ");

  s_heard.clear();
  Scenes::SetActive(s_kitchen);
  ObjectTree::Close(s_kitchen);
  EXPECT_TRUE(s_heard.starts_with("a- b- a! ")) << s_heard;
  EXPECT_FALSE(s_kitchen);
  EXPECT_EQ(Scenes::Active(), Root.GetScene());
  FrameLoop::RunFrame(0);
}
