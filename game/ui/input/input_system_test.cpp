/*
 * Checks which input system listens as systems are registered, activated and removed, first with
 * plain recording objects and then with real event systems and their controllers. A last test
 * checks that the drag threshold follows the density of the screen. The recorders write a minus or
 * a plus with their name into a shared string, so the expected text shows the order of the
 * switches as well.
 */
#include <gtest/gtest.h>

#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/ui/input/input_system_handler.h"
#include "game/ui/input/vui_event_system.h"
#include "render/screen.h"

namespace {
std::string s_told;

struct TestSystem : Object, IInputSystemController {
  explicit TestSystem(std::string name) : Name(std::move(name)) {}
  std::string Id() const override { return Name; }
  void DisableInputSystem() override { s_told += " -" + Name; }
  void EnableInputSystem() override { s_told += " +" + Name; }
  std::string Name;
};
}  // namespace

// The steps build on each other, so a change to one shifts the stack that the later ones start
// from.
TEST(InputSystem, OfSeveralSystemsOnlyTheLatestListens) {
  using namespace InputSystemHandler;
  GameRun game;
  // The twin has the ID of the menu but is another object, which tests lookup by ID against lookup
  // by object.
  TestSystem home("Home"), menu("Menu"), tools("Tools"), twin("Menu");
  const auto told = [](auto call) {
    s_told.clear();
    call();
    return s_told;
  };
  EXPECT_EQ(told([&] { RegisterDefaultSystem(&home); }), " +Home");
  EXPECT_EQ(told([&] { RegisterSystem(&menu, true); }), " -Home +Menu");
  EXPECT_EQ(told([&] { RegisterSystem(&twin, true); }), "");
  EXPECT_EQ(told([&] { DeregisterSystem(&twin); }), "") << "the refused one takes nobody along";
  // The minus comes from the new system itself; Menu goes on listening.
  EXPECT_EQ(told([&] { RegisterSystem(&tools, false); }), " -Tools");
  EXPECT_EQ(told([&] { ActivateSystem("Tools"); }), " -Menu +Tools");
  EXPECT_EQ(told([&] { ActivateSystem("Tools"); }), "");
  EXPECT_EQ(told([&] { DeregisterSystem(&menu); }), "");
  // The stack was Home, Menu, Tools. Menu is no longer registered, so its ID is dropped and Home
  // comes next.
  EXPECT_EQ(told([&] { DeactivateCurrentSystem(); }), " -Tools +Home");  // the one between has gone
  // Home is the default, so with nothing below it, it is pushed straight back.
  EXPECT_EQ(told([&] { DeactivateCurrentSystem(); }), " -Home +Home");
  EXPECT_EQ(told([&] { ActivateSystem("Tools"); }), " -Home +Tools");
  EXPECT_EQ(told([&] { DeregisterSystem("Tools"); }), " -Tools +Home");
  EXPECT_EQ(CurrentSystemId(), "Home");
}

TEST(InputSystem, AControllerSwitchesItsEventSystem) {
  GameRun game;
  const auto make = [](std::string name) -> VUIEventSystem& {
    SceneObject& object = SceneObject::Create(std::move(name));
    // Inactive while it is put together, so the controller does not wake and register before its
    // EventSystem is set.
    object.SetActive(false);
    VUIEventSystem& system = object.AddComponent<VUIEventSystem>();
    object.AddComponent<VUIEventSystemController>().EventSystem = system;
    object.SetActive(true);
    return system;
  };
  VUIEventSystem& below = make("Screen");
  VUIEventSystem& above = make("Dashboard");
  // Both controllers register as active when they wake, so the later one takes over and the
  // earlier is disabled.
  EXPECT_EQ(EventSystem::Current(), Ref<EventSystem>(above));
  EXPECT_FALSE(below.IsEnabled());
  // Destroying the object deregisters its controller, which brings the one below back.
  DestroyNow(Ref<SceneObject>(above.OwnObject()));
  EXPECT_EQ(EventSystem::Current(), Ref<EventSystem>(below));
}

TEST(InputSystem, DragsBeginAfterTheSameWayOnEveryScreen) {
  GameRun game;
  const struct {
    int Height;
    float Dpi;
    int Pixels;
  } cases[] = {{720, 160, 10}, {1600, 160, 10}, {1600, 320, 20}, {1440, 400, 25}};
  for (const auto& [height, dpi, pixels] : cases) {
    Screen::SetSize({1280, height});
    Host::Current().Device->Dpi.Fix(dpi);
    const VUIEventSystem& system = SceneObject::Create("Touches").AddComponent<VUIEventSystem>();
    // The threshold is worked out in OnStart, so the density has to be set before this frame.
    game.Frames(1);
    EXPECT_EQ(system.DragThreshold, pixels) << dpi;
  }
}
