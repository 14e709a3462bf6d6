/*
 * Checks what a copy of an object tree takes over, where it lands, and that equal seeds give equal
 * runs. A tree with references, a list and a wired event becomes a template and is copied; its
 * callbacks append to one shared string, whose text proves which ran and in what order. The last
 * test lets a component multiply and die over a thousand frames and compares two diaries.
 */
#include "assets/template.h"

#include <gtest/gtest.h>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/random.h"
#include "object/type.h"
#include "scene/component.h"
#include "scene/object_tree.h"
#include "scene/scenes.h"

namespace {
constexpr float Step = 1 / 60.0f;
std::string s_heard;

class Lid : public Component {
 public:
  Lid() { ++s_count; }
  ~Lid() override { --s_count; }
  void Lift() { ++Lifted; }
  int Lifted = 0;
  static inline int s_count = 0;
};

class Jar : public Component {
 public:
  Event<> Opened;
  Ref<Lid> Top;
  Ref<SceneObject> Label, Room;
  std::vector<Ref<Lid>> Spares;
  std::string Taste = "none";
  std::string Bag;  // handed over after the copy
  // Not listed in TYPE below, so a copy starts with 0 although the original holds 1.
  int Undescribed = 0;
  void AfterLoad() { s_heard += "loaded:" + Taste + " "; }

 private:
  void OnWake() override { s_heard += "woke:" + OwnObject().Name() + ":" + Bag + " "; }
};

// The root refers to its own child in several ways; a copy must refer to its own child instead.
struct Jam {
  std::unique_ptr<SceneObject> Tree = ObjectTree::Make("jam");
  Jam() {
    SceneObject& lid = SceneObject::Create("lid", Tree);
    Jar& jar = Tree->AddComponent<Jar>();
    jar.Top = lid.AddComponent<Lid>();
    jar.Spares = {jar.Top, nullptr};
    jar.Label = lid;
    jar.Taste = "plum";
    jar.Undescribed = 1;
    const TypeInfo& type = Types::Of(jar);
    // Wired through the type description, as data, so that a copy can aim the call at its own Lid.
    type.FindField("Opened")->Kind->As<EventKind>()->Wire(&jar.Opened, {jar.Top, Types::Of<Lid>().FindMethod("Lift")});
    lid.SetLocalPosition({0, 1, 0});
    lid.SetLayer(4);
  }
};
}  // namespace

TYPE(Lid, "Test.Lid") {
  type.Base<Component>();
  type.Method("Lift", &Lid::Lift);
}

TYPE(Jar, "Test.Jar") {
  type.Base<Component>();
  type.Field("Top", &Jar::Top);
  type.Field("Label", &Jar::Label);
  type.Field("Room", &Jar::Room);
  type.Field("Spares", &Jar::Spares);
  type.Field("Taste", &Jar::Taste);
  type.Event("Opened", &Jar::Opened);
  type.AfterLoad(&Jar::AfterLoad);
}

TEST(Template, CopiedInactiveWakesWithWhatItWasHanded) {
  Session session;
  SceneObject& room = SceneObject::Create("room");
  room.SetPosition({3, 0, 0});
  Jam jam;
  // Inactive, so that copying runs AfterLoad but not OnWake, which leaves time to hand over Bag
  // before SetActive.
  jam.Tree->SetActive(false);
  Jar& original = *jam.Tree->GetComponent<Jar>();
  // Lies outside the copied tree, so the copy must keep this very reference.
  original.Room = room;
  Handle<Template> made = MakeAsset<Template>("jam");
  made->SetRoot(std::move(jam.Tree));
  s_heard.clear();

  SceneObject& copy = Copy(made->Root(), {.Parent = room});
  EXPECT_EQ(s_heard, "loaded:plum ");
  Jar& jar = *copy.GetComponent<Jar>();
  jar.Bag = "bag";
  copy.SetActive(true);
  EXPECT_EQ(s_heard, "loaded:plum woke:jam:bag ");

  const Ref<SceneObject> lid = copy.Find("lid");
  EXPECT_EQ(jar.Label, lid);
  EXPECT_EQ(jar.Top, lid->GetComponent<Lid>());
  EXPECT_EQ(jar.Spares, (std::vector<Ref<Lid>>{jar.Top, nullptr}));
  EXPECT_EQ(jar.Room, Ref(room));
  EXPECT_EQ(jar.Undescribed, 0);
  // The room's (3, 0, 0) plus the lid's local (0, 1, 0).
  EXPECT_EQ(lid->Position(), Vec3(3, 1, 0));
  EXPECT_EQ(lid->Layer(), 4);
  jar.Opened();
  EXPECT_EQ(jar.Top->Lifted, 1);
  EXPECT_EQ(original.Top->Lifted, 0);
  EXPECT_FALSE(made->Root().IsActive());
  EXPECT_EQ(original.Label->Name(), "lid");
}

// By default the local pose is kept: x is 1 without a parent and 10 + 1 = 11 under the room.
// Keep::World keeps 11 under whatever parent, and an explicit position counts in world space.
TEST(Template, CopiesStandWhereTheyArePlaced) {
  Session session;
  SceneObject& room = SceneObject::Create("room");
  room.SetPosition({10, 0, 0});
  SceneObject& mug = SceneObject::Create("mug", room);
  mug.SetLocalPosition({1, 0, 0});
  const Quat turned = FromAngles({0, 90, 0});
  EXPECT_EQ(Copy(mug).Position(), Vec3(1, 0, 0));
  EXPECT_EQ(Copy(mug, {.Parent = room}).Position(), Vec3(11, 0, 0));
  EXPECT_EQ(Copy(mug, {.Pose = Keep::World}).Position(), Vec3(11, 0, 0));
  EXPECT_EQ(Copy(mug, {.Parent = mug, .Pose = Keep::World}).Position(), Vec3(11, 0, 0));
  SceneObject& placed = Copy(mug, {.Parent = room, .Position = Vec3(1, 2, 3), .Rotation = turned});
  EXPECT_EQ(placed.Position(), Vec3(1, 2, 3));
  EXPECT_TRUE(Same(placed.Rotation(), turned));
}

namespace {
// A little world that wanders, copies itself, waits and dies.
class Hen : public Component {
 public:
  std::string* Diary = nullptr;

 private:
  void OnUpdate() override {
    OwnObject().SetPosition(OwnObject().Position() + Vec3(Random::Range(-1.0f, 1.0f), 0, Time::Delta()));
    // Each hen tries this when the frame number is 1, 51, 101 and so on; the limit stops the
    // doubling.
    if (Time::Frame() % 50 == 1 && Scenes::FindAll<Hen>().size() < 20) {
      Ref<Hen> chick = Copy(OwnObject()).GetComponent<Hen>();
      // Diary is no described field, so the chick needs it before its routine writes through it.
      chick->Diary = Diary;
      chick->StartRoutine(chick->Live());
    }
  }
  // Only chicks run this; the first hen lives on, so the flock cannot die out.
  Routine Live() {
    co_await Seconds(Random::Range(0.5f, 5.0f));
    *Diary += std::to_string(Time::Frame()) + ":" + std::to_string(OwnObject().Position().x) + " ";
    DestroyLater(OwnObject(), 0.1f);
  }
};
}  // namespace

TEST(SceneSession, WithEqualSeedsRunsTheSame) {
  std::string diaries[2];
  for (std::string& diary : diaries) {
    Session session;
    SceneObject::Create("hen").AddComponent<Hen>().Diary = &diary;
    for (int i = 0; i < 1000; ++i) FrameLoop::RunFrame(Step);
  }
  // Two empty diaries would be equal too.
  EXPECT_GT(diaries[0].size(), 500u);
  EXPECT_EQ(diaries[0], diaries[1]);
}
