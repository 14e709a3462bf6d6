#include <gtest/gtest.h>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/component.h"
#include "scene/scenes.h"

namespace {
constexpr float Step = 1 / 60.0f;

std::string s_heard;                                    // "table.Wake table.Enabled ..."
std::map<std::string, std::function<void()>> s_tricks;  // what happens inside a call, once

void Hear(Component& who, const std::string& call) {
  EXPECT_TRUE(Ref<Component>(who)) << call << " reached the dead " << who.OwnObject().Name();
  const std::string line = who.OwnObject().Name() + "." + call;
  s_heard += line + " ";
  if (auto trick = s_tricks.extract(line)) trick.mapped()();
}

std::string Heard() { return std::exchange(s_heard, {}); }

class Witness : public Component {
 protected:
  void OnWake() override { Hear(*this, "Wake"); }
  void OnEnabled() override { Hear(*this, "Enabled"); }
  void OnStart() override { Hear(*this, "Start"); }
  void OnPhysicsStep() override { Hear(*this, "Step"); }
  void OnUpdate() override { Hear(*this, "Update"); }
  void OnLateUpdate() override { Hear(*this, "Late"); }
  void OnDisabled() override { Hear(*this, "Disabled"); }
  void OnDestroyed() override { Hear(*this, "Destroyed"); }
  void OnParentChanged() override { Hear(*this, "Parent"); }
  void OnChildrenChanged() override { Hear(*this, "Children"); }
};
const std::vector<std::string> Calls = {"Wake", "Enabled",  "Start",     "Step",   "Update",
                                        "Late", "Disabled", "Destroyed", "Parent", "Children"};

class LateRiser : public Component {  // hears little, and late
 private:
  void OnWake() override { Hear(*this, "Wake2"); }
  void OnUpdate() override { Hear(*this, "Update2"); }
};

struct Life : testing::Test {
  Life() {
    s_heard.clear();
    s_tricks.clear();
  }
  SceneObject& Add(const char* name, Ref<SceneObject> parent) {
    SceneObject& added = SceneObject::Create(name, parent);
    added.AddComponent<Witness>();
    return added;
  }
  Session Run;
};
}  // namespace

TYPE(LateRiser, "Test.LateRiser") {
  type.Base<Component>();
  type.Order(5);
}

TEST_F(Life, OfATreeFollowsOneOrder) {
  SceneObject& room = SceneObject::Create("room");
  room.SetActive(false);
  SceneObject& table = Add("table", room);
  Add("lamp", table);
  Add("bulb", *table.Find("lamp"));
  SceneObject& plate = Add("plate", table);
  Add("cake", plate);
  table.AddComponent<LateRiser>();
  s_tricks["table.Wake"] = [&] { table.Find("lamp")->SetActive(false); };
  s_tricks["plate.Enabled"] = [&] { table.AddComponent<LateRiser>(); };
  EXPECT_EQ(Heard(), "table.Children lamp.Children table.Children plate.Children ");

  room.SetActive(true);
  EXPECT_EQ(Heard(),
            "table.Wake table.Enabled table.Wake2 plate.Wake plate.Enabled table.Wake2 cake.Wake cake.Enabled ");
  FrameLoop::RunFrame(Step);
  EXPECT_EQ(Heard(),
            "table.Start plate.Start cake.Start table.Step plate.Step cake.Step "
            "table.Update plate.Update cake.Update table.Update2 table.Update2 table.Late plate.Late cake.Late ");
  table.Find("lamp")->SetActive(true);
  EXPECT_EQ(Heard(), "lamp.Wake lamp.Enabled bulb.Wake bulb.Enabled ");

  DestroyLater(plate);
  s_tricks["cake.Destroyed"] = [&] { DestroyLater(table.Find("lamp")); };
  FrameLoop::RunFrame(0);
  EXPECT_EQ(Heard(),
            "lamp.Start bulb.Start table.Update plate.Update cake.Update lamp.Update bulb.Update table.Update2 "
            "table.Update2 table.Late plate.Late cake.Late lamp.Late bulb.Late "
            "plate.Disabled cake.Disabled plate.Destroyed cake.Destroyed table.Children "
            "lamp.Disabled bulb.Disabled lamp.Destroyed bulb.Destroyed table.Children ");
}

TEST_F(Life, OfASwitchedOffComponentBeginsWithItsWaking) {
  SceneObject& lamp = SceneObject::Create("lamp");
  lamp.SetActive(false);
  Witness& witness = lamp.AddComponent<Witness>();
  witness.SetEnabled(false);
  lamp.SetActive(true);
  EXPECT_EQ(Heard(), "lamp.Wake ");
  witness.SetEnabled(true);
  witness.SetEnabled(true);
  s_tricks["lamp.Update"] = [&] { witness.SetEnabled(false); };
  FrameLoop::RunFrame(0);
  EXPECT_EQ(Heard(), "lamp.Enabled lamp.Start lamp.Update lamp.Disabled ");
  witness.SetEnabled(true);
  s_tricks["lamp.Update"] = [&] { Add("new", {}); };  // joins the next pass, after its start
  FrameLoop::RunFrame(0);
  EXPECT_EQ(Heard(), "lamp.Enabled lamp.Update new.Wake new.Enabled new.Start lamp.Late new.Late ");
}

TEST_F(Life, EndsInTheFrameOfItsDelay) {
  SceneObject& lamp = SceneObject::Create("lamp");
  Ref<SceneObject> kept = lamp;
  DestroyLater(lamp, 0.25f);
  FrameLoop::RunFrame(0.2f);
  EXPECT_TRUE(kept);
  FrameLoop::RunFrame(0.1f);
  EXPECT_FALSE(kept);
}

// Whatever dies, moves or is switched inside whichever call: nobody dead is called, and all that woke hear of their
// end, once.
TEST_F(Life, BearsEveryChangeInsideEveryCallback) {
  struct Family {
    Ref<SceneObject> Shelf, Mug, Tea, Cup;
  };
  struct Case {
    const char* Name;
    std::function<void(const Family&)> Do;
  } cases[] = {
      {"the caller dies", [](const Family& all) { DestroyNow(all.Mug); }},
      {"the caller's component dies", [](const Family& all) { DestroyNow(all.Mug->GetComponent<Witness>()); }},
      {"the parent dies", [](const Family& all) { DestroyNow(all.Shelf); }},
      {"the next dies", [](const Family& all) { DestroyNow(all.Cup); }},
      {"one dies after another",
       [](const Family& all) {
         for (const Ref<SceneObject>& one : {all.Tea, all.Cup, all.Mug, all.Shelf}) DestroyNow(one);
       }},
      {"the parent is switched", [](const Family& all) { all.Shelf->SetActive(!all.Shelf->IsActiveItself()); }},
      {"the parent is switched twice",
       [](const Family& all) {
         all.Shelf->SetActive(!all.Shelf->IsActiveItself());
         all.Shelf->SetActive(!all.Shelf->IsActiveItself());
       }},
      {"the caller's component is switched twice",
       [](const Family& all) {
         all.Mug->GetComponent<Witness>()->SetEnabled(false);
         all.Mug->GetComponent<Witness>()->SetEnabled(true);
       }},
      {"the caller leaves", [](const Family& all) { all.Mug->SetParent({}, Keep::World); }},
      {"the next joins the caller", [](const Family& all) { all.Cup->SetParent(all.Mug, Keep::World); }},
  };
  for (const std::string& call : Calls) {
    for (const Case& tried : cases) {
      SCOPED_TRACE(std::string(tried.Name) + " in " + call);
      SceneObject& room = SceneObject::Create("room");
      SceneObject& corner = SceneObject::Create("corner", room);
      corner.SetActive(false);
      Family all;
      all.Shelf = Add("shelf", corner);
      all.Mug = Add("mug", all.Shelf);
      all.Tea = Add("tea", all.Mug);
      all.Cup = Add("cup", all.Shelf);
      Heard();
      s_tricks["mug." + call] = [&] { tried.Do(all); };
      corner.SetActive(true);
      FrameLoop::RunFrame(Step);
      DestroyNow(all.Tea);
      if (all.Mug) all.Mug->SetParent(room, Keep::World);
      for (const Ref<SceneObject>& one : {all.Mug, all.Cup, all.Shelf}) DestroyNow(one);
      EXPECT_TRUE(s_tricks.empty());
      const std::string heard = Heard();
      for (const char* name : {"shelf", "mug", "tea", "cup"}) {
        const auto count = [&](const char* what) {
          const std::string line = std::string(name) + "." + what + " ";
          int found = 0;
          for (size_t at = heard.find(line); at != std::string::npos; at = heard.find(line, at + 1)) ++found;
          return found;
        };
        EXPECT_EQ(count("Wake"), count("Destroyed")) << heard;
        EXPECT_EQ(count("Enabled"), count("Disabled")) << heard;
        EXPECT_LE(count("Wake"), 1) << heard;
      }
      DestroyNow(room);
      FrameLoop::RunFrame(0);
    }
  }
}

TEST_F(Life, AnErrorInACallbackIsLoggedOnceAndTheRestGoesOn) {
  Log::Print = Log::Printing::Nothing;
  Object listener;
  std::vector<std::string> logged;
  Log::Written.Add(&listener, [&](const LogLine& line) {
    logged.push_back(line.About.As<const Component>()->OwnObject().Name() + ": " + line.Text);
  });
  for (const std::string& call : Calls) {
    SceneObject& lamp = Add("lamp", {});
    lamp.SetActive(false);
    SceneObject& shelf = Add("shelf", {});
    SceneObject& mug = Add("mug", shelf);
    DestroyNow(mug.GetComponent<Witness>());
    Heard();
    s_tricks["mug." + call] = [&] { throw FormatError(call); };
    mug.AddComponent<Witness>();
    Add("cup", shelf);
    SceneObject::Create("spoon", mug);
    mug.SetIndex(1);
    mug.SetParent({}, Keep::World);
    FrameLoop::RunFrame(Step);
    DestroyNow(mug);
    DestroyNow(shelf);
    EXPECT_EQ(logged, std::vector{"mug: " + call});
    const std::string heard = Heard();
    for (const std::string& other : Calls)
      EXPECT_NE(heard.find("mug." + other), std::string::npos) << other << " after an error in " << call;
    EXPECT_NE(heard.find("cup.Late"), std::string::npos);
    logged.clear();
  }
  Log::Print = Log::Printing::All;
}

TEST(SceneSession, EndsWithoutCallbacks) {
  Ref<Component> seen;
  {
    Session session;
    seen = SceneObject::Create("lamp").AddComponent<Witness>();
    SceneObject& dead = SceneObject::Create("dead");
    DestroyNow(dead);
    Heard();
  }
  EXPECT_FALSE(seen);
  EXPECT_EQ(Heard(), "");
}

namespace {
class Clock : public Component {
 public:
  Routine Tick() {
    for (;;) {
      ++Ticks;
      co_await NextFrame();
    }
  }
  int Ticks = 0;
};
}  // namespace

TEST_F(Life, OfARoutineIsThatOfItsObject) {
  SceneObject& wall = SceneObject::Create("wall");
  SceneObject& object = SceneObject::Create("clock", wall);
  Clock& clock = object.AddComponent<Clock>();
  const RunningRoutine ticking = clock.StartRoutine(clock.Tick());
  clock.SetEnabled(false);
  FrameLoop::RunFrame(Step);
  EXPECT_EQ(clock.Ticks, 2);
  wall.SetActive(false);
  EXPECT_FALSE(ticking);
  EXPECT_FALSE(clock.StartRoutine(clock.Tick()));
  wall.SetActive(true);
  FrameLoop::RunFrame(Step);
  EXPECT_EQ(clock.Ticks, 2);
  const RunningRoutine last = clock.StartRoutine(clock.Tick());
  DestroyNow(clock);
  EXPECT_FALSE(last);
  EXPECT_FALSE(clock.StartRoutine(clock.Tick()));
}
