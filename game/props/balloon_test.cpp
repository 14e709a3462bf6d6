// What taps do to balloons and crackers.
#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/generic_data.h"

struct BalloonTest : testing::Test {
  GameRun Game;
  std::shared_ptr<GenericData> Saved = std::make_shared<GenericData>();

  SceneObject& Put() {
    SceneObject& balloon =
        PutObject("Balloon", R"({ "active": false, "components": { "BalloonBehaviour": { "BalloonModel": "Model" } },
      "children": { "Model": {}, "Confetti": { "active": false, "components": {} } },
      "wire": [{ "on": "BalloonBehaviour.Popped", "call": "Confetti/SceneObject.SetActive", "with": true }] })");
    balloon.GetComponent<IGenericDataReceiver>()->SetData(Saved);
    balloon.SetActive(true);
    return balloon;
  }
  static void Tap(SceneObject& thing, double secondsAfter) {
    thing.Call("OnTap");
    GameRun::Frames(int(secondsAfter * 60 + 0.5));
  }
  static bool Popped(const SceneObject& balloon) { return balloon.Find("Confetti")->IsActiveItself(); }
  int Size() const { return Saved->Get<int32_t>("InflationLevel"); }
};

TEST_F(BalloonTest, GrowsTwiceKeepsItsSizeAndPopsAtTheThirdTap) {
  SceneObject& balloon = Put();
  Tap(balloon, 0.5);
  Tap(balloon, 0.6);
  EXPECT_EQ(Size(), 1) << "it was still growing";
  DestroyNow(balloon);
  SceneObject& again = Put();
  Tap(again, 1.1);
  EXPECT_EQ(Size(), 2);
  Tap(again, 0.35);
  EXPECT_FALSE(Popped(again));
  Game.Frames(6);
  EXPECT_TRUE(Popped(again));
}

TEST_F(BalloonTest, ACrackerRattlesOrGoesOffAsItsChanceSays) {
  for (const char* chance : {"0", "1"}) {
    SceneObject& cracker = PutObject("Cracker", R"({ "components": { "ReactOrDestroyBehaviour": { "DestroyChance": )" +
                                                    std::string(chance) + R"( } },
      "children": { "Rattle": { "active": false, "components": {} }, "Confetti": { "active": false, "components": {} } }, "wire": [
        { "on": "ReactOrDestroyBehaviour.Reacted", "call": "Rattle/SceneObject.SetActive", "with": true },
        { "on": "ReactOrDestroyBehaviour.Destroyed", "call": "Confetti/SceneObject.SetActive", "with": true }] })");
    for (int i = 0; i < 20; ++i) Tap(cracker, 0);
    EXPECT_EQ(Popped(cracker), *chance == '1');
    EXPECT_EQ(cracker.Find("Rattle")->IsActiveItself(), *chance == '0');
  }
}
