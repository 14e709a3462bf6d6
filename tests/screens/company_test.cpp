// Dolls that talk in the real house, when something of it is missing.
#include <gmock/gmock.h>

#include "game/scene/attachments/attachment_graph.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/conversation.h"
#include "game/stage_characters/company/conversation_bubble.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

namespace {
// Two dolls 0.8 apart, near enough to talk. They belong to the scene: when a Pair goes, its dolls
// stay until they are destroyed.
struct Pair {
  Ref<CharacterReactionHandler> One = Put("stonar", -0.4f), Other = Put("fangor", 0.4f);

  static Ref<CharacterReactionHandler> Put(const std::string& name, float place) {
    return PackedGame::Put("dolls/" + name + '/' + name, {place, 0, 0.2f}).GetBelow<CharacterReactionHandler>();
  }
  // Only One is sent into the talking state here; the other's part is left to the conversation.
  bool BeginTalk() const {
    if (!Conversation::Begin(*One)) return false;
    One->Character().ChangeState("CharacterConversationState");
    return true;
  }
};
// Either sign counts, so a doll that has lost its talk but is stuck in the state is still found.
bool IsTalking(const CharacterReactionHandler& doll) {
  return doll.Talk || doll.Character().StateName() == "CharacterConversationState";
}
}  // namespace

TEST(Company, TalksEndWhateverIsMissing) {
  // In frames, at sixty a second: fourteen seconds for the talk and five more to wind down.
  constexpr int Talk = 14 * 60, Grace = 5 * 60;
  // The empty name takes nothing away and shows that a complete game reports no errors.
  for (const char* without :
       {"", "dolls/events/TalkingComplete", "dolls/events/ListenReactionStarted", "dolls/events/TopicReactionComplete",
        "screens/pictograms/pizza", "voices/stonar/question_1"}) {
    SCOPED_TRACE(without);
    PackedGame game({.StartScene = "MainFloor", .Without = without});
    PackedGame::Frames(60);
    const Pair dolls;
    PackedGame::Frames(120);
    EXPECT_TRUE(dolls.BeginTalk());
    PackedGame::Frames(Talk + Grace);
    EXPECT_FALSE(IsTalking(*dolls.One) || IsTalking(*dolls.Other));
    // This line comes again with each talk, so its number depends on how many there were. Without
    // it exactly one error is left for the missing asset.
    std::erase_if(game.Errors, [](const std::string& line) {
      return line.starts_with("Couldn't listen to TopicReactionComplete");  // once for each talk
    });
    if (*without)
      EXPECT_THAT(game.Errors, ElementsAre(HasSubstr("holds an asset that is not there")));
    else
      EXPECT_THAT(game.Errors, IsEmpty());
  }
}

TEST(Company, WhoeverLosesItsFriendInMidWordIsIdleAgain) {
  PackedGame game({.StartScene = "MainFloor"});
  PackedGame::Frames(60);
  // Only dolls that are there already are found, since each round puts its pair afterwards.
  for (const auto& doll : Scenes::FindAll<CharacterHandler>()) doll->OwnObject().SetActive(false);  // or they join in
  // Twenty moments from 0 to 247, to hit the talk in its different phases.
  for (int moment = 0; moment < 260; moment += 13) {
    const Pair dolls;
    PackedGame::Frames(40);
    ASSERT_TRUE(dolls.BeginTalk()) << moment;
    PackedGame::Frames(moment);
    // As 13 is odd, the moments alternate between even and odd: at 0 Other is lost, at 13 One, at
    // 26 Other again.
    const auto [lost, left] = moment % 2 ? std::pair(dolls.One, dolls.Other) : std::pair(dolls.Other, dolls.One);
    DestroyNow(lost->OwnObject());
    PackedGame::Frames(60);
    EXPECT_FALSE(IsTalking(*left)) << moment;
    // A scale of zero means that the speech bubble has closed too and doesn't hang over the doll
    // that is left.
    EXPECT_EQ(left->Bubble()->OwnObject().Find("Pop")->LocalScale(), Vec3()) << moment;
    // Clears the floor, or the survivor could become a partner in the next round.
    DestroyNow(left->OwnObject());
  }
  EXPECT_THAT(game.Errors, IsEmpty());
}

TEST(Company, WhoeverIsPulledAwayWithItsChairIsIdleAgain) {
  PackedGame game({.StartScene = "MainFloor"});
  PackedGame::Frames(60);
  const Pair dolls;
  SceneObject& chair = PackedGame::Put("props/small_furniture/chair", {-0.4f, 0, -0.4f});
  // The doll is attached to the seat, so moving the chair later takes it along without touching
  // the doll itself.
  chair.Find("Seat")->GetComponent<IAnchor>()->AddAttachment(*dolls.One->GetComponent<IAttachment>());
  PackedGame::Frames(120);
  // Checked before the talk, since without sitting the chair would pull nobody away.
  ASSERT_TRUE(dolls.One->Character().IsSeated());
  ASSERT_TRUE(dolls.BeginTalk());
  PackedGame::Frames(90);
  // Shows that the talk was still running, or the end below would prove nothing.
  ASSERT_TRUE(IsTalking(*dolls.One) && IsTalking(*dolls.Other));
  // A shift of only 0.2 must be enough to end the talk for both, also for the one that didn't
  // move.
  chair.SetPosition(chair.Position() + Vec3(0.2f, 0, 0));
  PackedGame::Frames(60);
  EXPECT_FALSE(IsTalking(*dolls.One) || IsTalking(*dolls.Other));
  EXPECT_THAT(game.Errors, IsEmpty());
}
