// What dolls know of each other, and who speaks when.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "game/characters/built_doll_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/set_field_fixture.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/conversation.h"
#include "game/stage_characters/company/environment_reaction_event.h"
#include "game/stage_characters/company/turning.h"
#include "game/ui/flow/curtain_fixture.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/view.h"

using testing::Each;
using testing::ElementsAre;
using testing::UnorderedElementsAre;
using enum CharacterReactions::ReactionType;

// Points are offsets from a doll at (2, 0, 1). Unturned it faces +z, so its right is -x; turned by
// 180 degrees, its right is +x. Height plays no part: (1, 2, 1) gives -45 all the same, and a
// point straight overhead, which has no direction, gives 0.
TEST(Turning, AnglesArePositiveToTheRight) {
  const Quat toTheChild = FromAngles({0, 180, 0});
  const struct {
    Quat Facing;
    Vec3 Point;
    float Angle;
  } cases[] = {{{}, {0, 1, 3}, 0},          {{}, {-1, 0, 0}, 90},           {{}, {1, 2, 1}, -45},
               {toTheChild, {1, 0, 0}, 90}, {toTheChild, {-1, 0, -1}, -45}, {{}, {0, 5, 0}, 0}};
  for (const auto& [facing, point, angle] : cases)
    EXPECT_NEAR(Turning::AngleTo({.Position = {2, 0, 1}, .Rotation = facing}, point + Vec3(2, 0, 1)), angle, 0.01f);
}

// Side by side means further apart in x than in z: 1 against 0.9 passes, the reverse does not, and
// neither do two dolls in the same place.
TEST(Turning, OnlyThoseSideBySideCanTalkStanding) {
  EXPECT_TRUE(Turning::AreSideBySide({0, 0, 0}, {1, 0, 0.9f}));
  EXPECT_FALSE(Turning::AreSideBySide({0, 0, 0}, {0.9f, 0, 1}));
  EXPECT_FALSE(Turning::AreSideBySide({1, 0, 1}, {1, 0, 1}));
}

TEST(CharacterReactions, EachOneDrawsAnotherReactionWhileThereAreEnough) {
  CharacterReactions::SetReactionPool({Cheering, Laughing});
  // Both come out before one repeats, in either order.
  EXPECT_THAT(std::vector({CharacterReactions::Get(), CharacterReactions::Get()}),
              UnorderedElementsAre(Cheering, Laughing));
  // With both drawn and none released, a draw still succeeds and gives Cheering.
  EXPECT_EQ(CharacterReactions::Get(), Cheering);
  CharacterReactions::Release(Laughing);
  // The second release must not count: if Laughing were free twice, the draw after next could be
  // Laughing again instead of Cheering.
  CharacterReactions::Release(Laughing);
  EXPECT_EQ(CharacterReactions::Get(), Laughing);
  EXPECT_EQ(CharacterReactions::Get(), Cheering);
  CharacterReactions::SetReactionPool({});
  EXPECT_FALSE(CharacterReactions::IsReactionAvailable());
}

TEST(Conversation, TwoTakeTurnsAndWhoBeganHasTheLastWord) {
  // Topics are taken from the back: turn 0 is School, by the one who began, turn 1 Music, by the
  // other, turn 2 Dessert, by the first again.
  Conversation talk{.Topics = {Conversation::Dessert, Conversation::Music, Conversation::School}};
  std::vector<std::pair<int, bool>> turns;
  for (; !talk.IsOver(); ++talk.Turn) {
    turns.emplace_back(talk.CurrentTopic(), Conversation::IsSpeaker(talk.Turn, true));
    // In each turn exactly one of the two speaks.
    EXPECT_NE(Conversation::IsSpeaker(talk.Turn, true), Conversation::IsSpeaker(talk.Turn, false));
  }
  EXPECT_THAT(turns, ElementsAre(std::pair(int(Conversation::School), true), std::pair(int(Conversation::Music), false),
                                 std::pair(int(Conversation::Dessert), true)));
}

TEST(Conversation, TopicsDifferAsFarAsTheyCan) {
  // The draw is random, so it is repeated to make a duplicate show up.
  for (int i = 0; i < 20; ++i) {
    std::vector<int> topics = Conversation::GenerateTopics(3, 3, true);
    EXPECT_THAT(topics, UnorderedElementsAre(0, 1, 2));
  }
  // Three different topics out of two cannot be had, so repeats are allowed and there are still
  // three. Out of none the list stays empty, and the loop must end all the same.
  EXPECT_THAT(Conversation::GenerateTopics(3, 2, true), testing::SizeIs(3));
  EXPECT_THAT(Conversation::GenerateTopics(3, 0, true), testing::IsEmpty());
}

namespace {
// Without a body: what it knows, not how that looks.
struct ListeningDoll : testing::Test {
  GameRun Game;
  Handle<EnvironmentReactionEvent> Bang = MakeAsset<EnvironmentReactionEvent>();
  CharacterHandler& Put(Vec3 place) {
    SceneObject& doll = PutObject("Doll", R"({ "components": {
      "SceneObjectTags": { "Tags": ["ReactableEventReceiver"] }, "CharacterHandler": {},
      "CharacterReactionHandler": { "EventProcessors": [{ "type": "EnvironmentReactionProcessor", "Cooldown": 10 }] } } })");
    doll.SetPosition(place);
    // Lets the doll start up before an event reaches it.
    GameRun::Frames(2);
    return *doll.GetComponent<CharacterHandler>();
  }
  ListeningDoll() {
    SetField(*Bang, "Radius", 4.0f);
    SetField(*Bang, "ReactionTypePool", std::vector{Surprised});
    SetField(*Bang, "CharacterState", std::string("CharacterDroppingState"));  // it stays in that
  }
  // Counts 60 frames to the second, so 1.5 seconds are 90 frames.
  static void Wait(float seconds) { GameRun::Frames(int(seconds * 60)); }
};
}  // namespace

TEST_F(ListeningDoll, ReactsToWhatIsNearOnceInAWhile) {
  CharacterHandler& doll = Put({3, 0, 0});
  // Going back to idle after each bang leaves the rest as the only reason to refuse the next one,
  // as long as it is near enough.
  const auto hears = [&](Vec3 place) {
    Bang->SendEvent(place, {});
    const bool has = doll.StateName() != "CharacterIdleState";
    doll.ChangeState("CharacterIdleState");
    return has;
  };
  // The doll stands at x = 3 and the radius is 4: -1.1 is 4.1 away and too far, -1 is just on the
  // edge and still heard.
  EXPECT_FALSE(hears({-1.1f, 0, 0}));
  EXPECT_TRUE(hears({-1, 0, 0}));
  EXPECT_FALSE(hears({3, 0, 1}));
  // Nine seconds are beyond the handler's own rest of 2 but within the processor's cooldown of 10.
  Wait(9);
  EXPECT_FALSE(hears({3, 0, 1}));
  // Now 10.5 seconds have passed since the accepted bang. Had the refused ones started the
  // cooldown anew, it would be only 1.5 and this would fail.
  Wait(1.5f);
  EXPECT_TRUE(hears({3, 0, 1}));
}

TEST_F(ListeningDoll, HearsNothingWhileItIsBusyOrBehindAWall) {
  CharacterHandler& doll = Put({0, 0, 0});
  // A dragged doll is neither idle nor in an idle break, so the event is refused before a
  // processor is asked.
  doll.ChangeState("CharacterDraggingState");
  Bang->SendEvent({1, 0, 0}, {});
  EXPECT_EQ(doll.StateName(), "CharacterDraggingState");
  doll.ChangeState("CharacterIdleState");
  SceneObject& wall =
      PutObject("Wall", R"({ "layer": "Walls", "components": { "BoxCollider": { "Size": [0.1, 5, 5] } } })");
  // Between the doll at 0 and the bang at 1, and high enough to cross the line from its eyes,
  // which without a body are 0.7 up.
  wall.SetPosition({0.5f, 0, 0});
  Bang->SendEvent({1, 0, 0}, {});
  EXPECT_EQ(doll.StateName(), "CharacterIdleState");
  // Moved aside, the wall no longer hides the same bang. That it is heard at once also shows that
  // the two refusals started no cooldown.
  wall.SetPosition({0.5f, 0, 9});
  Bang->SendEvent({1, 0, 0}, {});
  EXPECT_EQ(doll.StateName(), "CharacterDroppingState");
}

// Clips end at once: whatever is left of a talk is what the two tell each other.
TEST(Conversation, WhoeverLosesItsFriendIsIdleAgain) {
  // Each round breaks the talk one frame later, from 0 to 7 frames in. Even rounds destroy the
  // first doll, odd ones the second, so both roles lose their friend.
  for (int moment = 0; moment < 8; ++moment) {
    GameRun game;
    const Handle<CharacterAnimatorEvents> events = MakeAsset<CharacterAnimatorEvents>();
    events->TopicReactionComplete = MakeAsset<ScriptableAnimatorStateMachineEvent>();
    std::vector<Ref<CharacterHandler>> dolls;
    // One metre apart in x and level in z: within earshot and side by side, as standing dolls must
    // be to talk.
    for (const float x : {0.0f, 1.0f}) {
      SceneObject& doll = PutObject("Doll", R"({
        "components": {
          "SceneObjectTags": { "Tags": ["ReactableEventReceiver"] },
          "CharacterHandler": { "MinIdleBreakCooldown": 0.2, "MaxIdleBreakCooldown": 0.2 },
          "CharacterReactionHandler": {
            "EventProcessors": [{ "type": "ConversationEventProcessor" }], "Bubble": "Bubble/ConversationBubble" } },
        "children": { "Bubble": { "components": { "ConversationBubble": { "TopicSprites": ["."] } } } } })");
      doll.SetPosition({x, 0, 0});
      dolls.push_back(doll.GetComponent<CharacterHandler>());
      SetField(*dolls.back(), "AnimatorEvents", events);
    }
    const auto talks = [&](int index) { return dolls[size_t(index)]->StateName() == "CharacterConversationState"; };
    for (int i = 0; i < 60 && !talks(0); ++i) GameRun::Frames(1);
    // Both have to be talking in the same frame: the one asked enters the state inside
    // Conversation::Begin, and the one who began follows at once.
    ASSERT_TRUE(talks(0) && talks(1));
    GameRun::Frames(moment);
    DestroyNow(dolls[size_t(moment % 2)]->OwnObject());
    // Gives the one left behind a few frames to notice that the talk is over.
    GameRun::Frames(5);
    EXPECT_FALSE(talks(1 - moment % 2)) << moment;
  }
}

// ---- Back from where clothes are made ----

namespace {
struct RoomView : View {};
}  // namespace
TYPE(RoomView, "Test.RoomView") { type.Base<View>(); }

TEST(NewDress, WhoHasSomethingNewOnShowsItWhenTheCurtainOpens) {
  const std::string maker = "CLOTHING_DESIGNER_SUCCESS", wearer = "CHARACTER_ID";
  // The new dress is shown only if the maker's value is the bool true and the wearer is this
  // doll's Id as a string. Values of another type, such as 1 or 7, count as no, and so do missing
  // ones.
  const struct {
    FlowParameters CameWith;
    bool Shows;
  } cases[] = {{{{maker, true}, {wearer, std::string("Osiria")}}, true},
               {{{maker, false}, {wearer, std::string("Osiria")}}, false},
               {{{maker, true}, {wearer, std::string("Fangor")}}, false},
               {{{maker, 1}, {wearer, std::string("Osiria")}}, false},
               {{{maker, true}, {wearer, 7}}, false},
               {{}, false}};
  for (const auto& [cameWith, shows] : cases) {
    GameRun game;
    AssetFixture assets;
    assets.Add<SceneSource>("scenes/Room", R"({ "objects": [{ "name": "Room", "components": { "RoomView": {} } }] })");
    assets.Use({"scenes/Room"});
    FlowManager& flow = FlowManager::Instance();
    FlowDefinitions definitions;
    // Both keys lead to the same scene; ROOM exists so that the parameters can arrive with an
    // action after the launch.
    definitions.Add(R"(<flow><view key="START" name="Room"/><action key="START" view="START"/>
                         <view key="ROOM" name="Room"/><action key="ROOM" view="ROOM"/></flow>)");
    flow.SetDefinitions(std::move(definitions));
    flow.Initialize("", "", "START");
    flow.Launch();
    GameRun::Frames(20);
    flow.TriggerAction("ROOM", cameWith);
    GameRun::Frames(20);

    Curtain curtain;
    BuiltDoll osiria;
    osiria.Id = "Osiria";
    SceneObject& doll = PutObject("Doll", R"({ "components": {
      "CharacterHandler": {}, "CharacterReactionHandler": {}, "NewDressEventBehaviour": {} } })");
    CharacterHandler& handler = *doll.GetComponent<CharacterHandler>();
    handler.SetCharacterInstance(osiria);
    GameRun::Frames(2);
    EXPECT_EQ(handler.StateName(), "CharacterIdleState") << "nobody would see it";
    // No frame runs between this and the check, so the doll has to answer within the call itself.
    curtain.HideScreen();
    // Comparing two bools covers both kinds of case: the state must be there when expected and
    // absent when not.
    EXPECT_EQ(handler.StateName() == "CharacterPostClothingDesignerState", shows);
  }
}
