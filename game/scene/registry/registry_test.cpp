#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/scene/registry/registry_parts.h"
#include "game/scene/registry/registry_service.h"
#include "game/scene/registry/scene_object_tracking.h"
#include "object/log.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
struct RegistryTest : testing::Test {
  GameRun Game;
  IRegistryService& Registry = CoreServices::Own<IRegistryService>(std::make_unique<RegistryService>());
  std::vector<std::string> Errors;
  RegistryTest() {
    Log::Written.Add(&_listener, [this](const LogLine& line) { Errors.push_back(line.Text); });
  }

 private:
  Object _listener;
};

constexpr const char* CameraText = R"({ "components": { "RegistryEntryBehaviour": {
  "Entries": [{ "Key": "StageCamera", "Value": "." }, { "Key": "Entry", "Value": "RegistryEntryBehaviour" }] } } })";

struct Finger : Component, IPointerDown {
  int Downs = 0;
  void OnPointerDown(const PointerPtr&) override { ++Downs; }
};
}  // namespace

TEST_F(RegistryTest, HoldsWhatIsSwitchedOn) {
  SceneObject &first = PutObject("First", CameraText), &second = PutObject("Second", CameraText);
  EXPECT_THAT(Errors, ElementsAre("ID already exists", "ID already exists"));
  second.SetActive(false);  // takes only what is its own
  EXPECT_EQ(Registry.Get<SceneObject>("StageCamera"), Ref<SceneObject>(first));
  EXPECT_TRUE(Registry.Get<RegistryEntryBehaviour>("Entry"));
  EXPECT_FALSE(Registry.Get<SceneObject>("Entry"));
  EXPECT_FALSE(Registry.Get<SceneObject>("stageCamera"));
  first.SetActive(false);
  EXPECT_FALSE(Registry.Get<SceneObject>("StageCamera"));

  Registry.Add("Guest", SceneObject::Create("Guest"));
  DestroyNow(Registry.Get<SceneObject>("Guest"));
  EXPECT_FALSE(Registry.Get<Object>("Guest"));
  Registry.Add("Guest", first);  // the dead leave their keys
  EXPECT_TRUE(Registry.Get<Object>("Guest"));
}

TEST_F(RegistryTest, ForwardersWaitForTheirReceivers) {
  SceneObject& wall = PutObject("Wall", R"({ "components": { "RegisteredSceneObjectEventForwarder": {
    "EventMask": ["Pressed"], "ReceiverKeys": ["StageCamera"] } } })");
  const auto press = [&] {
    wall.GetComponent<RegisteredSceneObjectEventForwarder>()->OnPointerDown(std::make_shared<PointerEvent>());
  };
  press();
  EXPECT_THAT(Errors, ElementsAre(HasSubstr("StageCamera")));
  SceneObject& camera = PutObject("Camera", CameraText);
  Finger& finger = camera.AddComponent<Finger>();
  press();
  press();
  EXPECT_EQ(finger.Downs, 2);
  EXPECT_EQ(Errors.size(), 1);
}

TEST_F(RegistryTest, TrackedObjectsCountOnce) {
  SceneObjectTrackingService tracking;
  std::string heard;
  tracking.SceneObjectRegistered.Add(&tracking, [&](Ref<SceneObject> object) { heard += "+" + object->Name(); });
  tracking.SceneObjectUnregistered.Add(&tracking, [&](Ref<SceneObject> object) { heard += "-" + object->Name(); });
  SceneObject& mug = SceneObject::Create("Mug");
  for (int i = 0; i < 2; ++i) tracking.Register(mug);
  for (int i = 0; i < 2; ++i) tracking.Unregister(mug);
  EXPECT_EQ(heard, "+Mug-Mug");
}
