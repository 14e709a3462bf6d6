// What becomes of things that are held over a bin.
#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/bins/destruction_zone.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/scene/things.h"
#include "game/touch/pointer_trigger.h"
#include "physics/collider.h"

namespace {
// Stands in for the hint service, so that a test can read in AreOn what the solver last asked for.
struct Hints : Object, IGlobalHintService {
  bool AreOn = true;
  void SetEnabled(bool isEnabled) override { AreOn = isEnabled; }
};

struct BinsTest : testing::Test {
  // Declared before Bin, so it is built first and outlives the bin that is put into it.
  GameRun Game;
  std::string Told;
  // No comparison mode is given, so the default Not holds: the bin refuses what carries one of
  // these tags and takes the rest.
  Ref<DestructionZone> Bin =
      PutObject("Bin", R"({ "components": { "DestructionZone": { "Tags": ["Indestructible"] } } })")
          .GetComponent<DestructionZone>();

  BinsTest() {
    CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
    // Each event appends the thing's name and its news to Told, so one string checks which events
    // came and in what order. A first thing gives "Cup in Cup! ", ZoneEntered before
    // ZoneActivated.
    const auto listen = [this](auto& event, const char* news) {
      event.Add(Bin.Get(), [=, this](Ref<IDestructionZone>, Ref<SceneObject> thing) { Told += thing->Name() + news; });
    };
    listen(Bin->ZoneEntered, " in ");
    listen(Bin->ZoneExited, " out ");
    listen(Bin->ObjectDestroyed, " gone ");
    listen(Bin->ZoneActivated, "! ");
    listen(Bin->ZoneDeactivated, ". ");
  }
  // The tags go into the JSON array as they are, so the caller brings the quotes too; an empty
  // string leaves the array empty. The child Top carries the anchor that Stack needs.
  SceneObject& Put(const std::string& name, const std::string& tags = "") {
    return PutObject(name, R"({
      "components": { "CompositeObject": {}, "Attachment": {}, "SceneObjectTags": { "Tags": [)" +
                               tags + R"(] },
                      "PointerTrigger": { "EventMask": ["Released"] } },
      "children": { "Top": { "components": { "Anchor": { "MaxAttachmentCount": 9,
                             "AttachingHandler": { "type": "SurfaceAttachingHandler" } } } } } })");
  }
  // Nothing is checked for null here: both things have to come from Put, which gives them the
  // anchor and the attachment.
  static void Stack(SceneObject& above, SceneObject& below) {
    below.Find("Top")->GetComponent<Anchor>()->AddAttachment(*above.GetComponent<IAttachment>());
  }
};
}  // namespace

TEST_F(BinsTest, WhatIsDrawnOffAgainGrowsBackInTheTimeThatItHasShrunk) {
  SceneObject& cup = Put("Cup");
  Bin->EnterZone(cup);
  // At 60 frames a second 12 frames are 0.2 s, a fraction of 0.4. OutExpo has by then done about
  // 94 percent of the way, which leaves a scale near 0.06.
  Game.Frames(12);  // 0.2 of 0.5 s
  EXPECT_LT(cup.LocalScale().x, 0.2f);
  Bin->ExitZone(cup);
  // The way back takes 0.5 * 0.4 = 0.2 s, or 12 frames. After 6 it is well past half size but not
  // whole; the 8 that follow carry it over the end.
  Game.Frames(6);
  EXPECT_GT(cup.LocalScale().x, 0.5f);
  EXPECT_NE(cup.LocalScale().x, 1);
  Game.Frames(8);
  EXPECT_EQ(cup.LocalScale().x, 1);

  Bin->EnterZone(cup);
  // 30 frames are the whole 0.5 s, so the way back would take just as long and is far from done
  // after 2 frames.
  Game.Frames(30);
  EXPECT_EQ(cup.LocalScale().x, 0);
  Bin->ExitZone(cup);
  Game.Frames(2);
  // The handler is still there while the cup grows, so this goes through ZoneReentered and not
  // through a new handler.
  Bin->EnterZone(cup);  // before it has grown
  Game.Frames(30);
  EXPECT_EQ(cup.LocalScale().x, 0);
  Bin->ExitZone(cup);
  Game.Frames(2);
  // The release ends the growing at once. Without it the cup would still need 28 frames.
  cup.GetComponent<PointerTrigger>()->OnPointerUp(std::make_shared<PointerEvent>());  // let go beside the bin
  EXPECT_EQ(cup.LocalScale().x, 1);
  EXPECT_EQ(Told, "Cup in Cup! Cup out Cup. Cup in Cup! Cup out Cup. Cup in Cup! Cup out Cup. ");
}

TEST_F(BinsTest, AStackGoesAsAWholeOrNotAtAll) {
  // The key stands on the cup and the cup on the tray, so one refused thing two levels up has to
  // hold back the whole stack.
  SceneObject &tray = Put("Tray"), &cup = Put("Cup"), &key = Put("Key", R"("Indestructible")");
  Stack(cup, tray);
  Stack(key, cup);
  EXPECT_FALSE(Bin->IsDestructible(tray));
  TakeOffThing(key);
  EXPECT_TRUE(Bin->IsDestructible(tray));
  Bin->EnterZone(tray);
  // The cup is the second thing in the bin and leaves while the tray is still there, so neither
  // step may activate or deactivate the zone.
  Bin->EnterZone(cup);
  Bin->ExitZone(cup);
  // The plain references dangle once the objects are gone. A Ref turns false instead, so it can
  // still be asked after the frame.
  const Ref<SceneObject> trayThen = tray, cupThen = cup;
  Bin->ObjectDroppedInZone(tray);
  EXPECT_TRUE(CoreServices::Get<IDestructionService>()->IsSceneObjectMarkedToBeDestroyed(tray));
  Game.Frames(1);
  EXPECT_FALSE(trayThen || cupThen);
  // The key was taken off before the drop, so it no longer belongs to the stack and stays.
  EXPECT_TRUE(Ref<SceneObject>(key));
  EXPECT_EQ(Told, "Tray in Tray! Cup in Cup out Tray gone Tray. ");
}

TEST_F(BinsTest, ABinTakesNothingFromAFingerOnAButtonOrTrayInFrontOfIt) {
  const Ref<Collider> shape = Bin->OwnObject().AddComponent<BoxCollider>();
  const auto handler =
      PutObject("Cup", R"({ "components": { "CompositeObject": {}, "Attachment": {}, "SceneObjectTags": {},
      "InteractionHandler": { "Solvers": [{ "type": "DestructionSolver" }] } } })")
          .GetComponent<InteractionHandler>();
  const auto finger = std::make_shared<PointerEvent>();
  for (const HouseLayer& layer : {HouseLayers::Touchable, HouseLayers::GUI, HouseLayers::ScreenElements}) {
    SceneObject& pointed = SceneObject::Create("Pointed");
    pointed.SetLayer(layer);
    finger->Hovered = {pointed};
    Told.clear();
    // A first look without a bin. Otherwise the solver would take the bin for one that the cup was
    // taken from behind, and ignore it.
    handler->UpdateInteractions({.Pointer = finger});
    handler->UpdateInteractions({.Hit = {.Hit = shape}, .Pointer = finger});
    EXPECT_EQ(Told, layer == HouseLayers::Touchable ? "Cup in Cup! " : "") << layer.Name;
    // Takes the cup out of the bin again, so that the next layer starts with an empty one. The
    // "out" that this tells is cleared at the start of the next round.
    handler->UpdateInteractions({.Pointer = finger});
  }
}

// Its string ends before the bin.
TEST_F(BinsTest, ABalloonGoesIntoTheBinThatTheFingerHasComeTo) {
  SceneObject& balloon = PutObject("Balloon", R"({ "components": { "CompositeObject": {}, "Attachment": {},
      "SceneObjectTags": {}, "InteractionHandler": { "Solvers": [{ "type": "DestructionSolver" }] } } })");
  const auto finger = std::make_shared<PointerEvent>();
  const auto pointAt = [&](SceneObject& pointed) {
    // No Hit is ever passed in this test, so the bin can be found only among the things under the
    // finger.
    finger->Hovered = {pointed};
    balloon.GetComponent<InteractionHandler>()->UpdateInteractions({.Pointer = finger});
  };
  SceneObject& floor = SceneObject::Create("Floor");
  // While the finger still meets the balloon itself, FindPointedZone returns early and remembers
  // nothing about what lies behind.
  pointAt(balloon);
  // The first look past the balloon finds the bin, which is kept as _behind and does not count.
  pointAt(Bin->OwnObject());  // it stood before it
  EXPECT_EQ(Told, "");
  // Pointing at something without a zone clears _behind, so the same bin counts the next time.
  pointAt(floor);
  pointAt(Bin->OwnObject());
  EXPECT_EQ(Told, "Balloon in Balloon! ");
}

TEST_F(BinsTest, HintsComeBackForTheNextThing) {
  auto& hints = static_cast<Hints&>(CoreServices::Own<IGlobalHintService>(std::make_unique<Hints>()));
  const Ref<Collider> shape = Bin->OwnObject().AddComponent<BoxCollider>();
  const auto handler =
      PutObject("Cup", R"({ "components": { "CompositeObject": {}, "Attachment": {}, "SceneObjectTags": {},
      "InteractionHandler": { "Solvers": [{ "type": "DestructionSolver" }] } } })")
          .GetComponent<InteractionHandler>();
  // Without a pointer the bin counts as pointed at, so even this first look may enter it.
  handler->UpdateInteractions({.Hit = {.Hit = shape}});
  EXPECT_FALSE(hints.AreOn);
  handler->ConfirmInteraction();
  EXPECT_TRUE(hints.AreOn);
  // A drop tells "gone" and never "out", since ObjectDroppedInZone does not pass through ExitZone.
  EXPECT_EQ(Told, "Cup in Cup! Cup gone Cup. ");
}

// A balloon bursts, a cake is eaten by somebody: the bin has to open for the next thing.
TEST_F(BinsTest, WhatIsDestroyedOverABinHasLeftIt) {
  auto& hints = static_cast<Hints&>(CoreServices::Own<IGlobalHintService>(std::make_unique<Hints>()));
  const Ref<Collider> shape = Bin->OwnObject().AddComponent<BoxCollider>();
  SceneObject& cup = PutObject("Cup", R"({ "components": { "CompositeObject": {}, "Attachment": {},
      "SceneObjectTags": {}, "InteractionHandler": { "Solvers": [{ "type": "DestructionSolver" }] } } })");
  cup.GetComponent<InteractionHandler>()->UpdateInteractions({.Hit = {.Hit = shape}});
  // Nobody ends the drag here: the solver's Dispose has to leave the zone and switch the hints on
  // again.
  DestroyLater(cup);
  Game.Frames(2);
  EXPECT_TRUE(hints.AreOn);
  // The "!" after Pot is the proof: had the cup's id stayed in the zone, the pot would be the
  // second thing and activate nothing.
  Bin->EnterZone(Put("Pot"));
  EXPECT_EQ(Told, "Cup in Cup! Cup out Cup. Pot in Pot! ");
}
