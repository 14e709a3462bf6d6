// Who takes what a child holds out, and what must give way for it.
#include "game/stage_characters/hands/hand_choice.h"

#include <gmock/gmock.h>

namespace {
// "eaten L", "held LR, drops R"
std::string Told(const HandChoice& choice) {
  if (choice.Result == HandChoice::Refused) return "refused";
  std::string told = choice.Result == HandChoice::Eaten ? "eaten " : "held ";
  if (choice.UsesLeft) told += "L";
  if (choice.UsesRight) told += "R";
  if (choice.LeftGivesWay || choice.RightGivesWay) told += ", drops ";
  if (choice.LeftGivesWay) told += "L";
  if (choice.RightGivesWay) told += "R";
  return told;
}

constexpr HandOffer::Hand Away, Near{.IsReached = true}, Second{.IsReached = true, .Order = 1};
constexpr HandOffer::Hand With(HandOffer::Hand hand, InHand thing) {
  hand.Holds = thing;
  return hand;
}
}  // namespace

TEST(HandChoiceTest, ZoneFullHandsAndKindOfThingDecide) {
  using enum InHand;
  const struct {
    const char* Case;
    HandOffer Offer;
    const char* Expected;
  } cases[] = {
      {"beside the doll", {}, "refused"},
      {"the hand that it meets first", {.Left = Near, .Right = Second}, "held L"},
      {"the other one first", {.Left = Second, .Right = Near}, "held R"},
      {"food at a hand", {.Left = Near, .IsEdible = true}, "held L"},
      {"food at the mouth", {.Left = Near, .IsEdible = true, .IsAtMouth = true}, "eaten L"},
      {"food at the mouth alone", {.IsEdible = true, .IsAtMouth = true}, "eaten R"},
      {"a toy at the mouth", {.Left = Near, .IsAtMouth = true}, "held L"},
      {"busy elsewhere", {.Left = Near, .MayHold = false}, "refused"},
      {"busy elsewhere, but hungry", {.Left = Near, .IsEdible = true, .IsAtMouth = true, .MayHold = false}, "eaten L"},
      {"a full hand", {.Left = With(Near, Thing)}, "held L, drops L"},
      {"the free hand of two", {.Left = Near, .Right = With(Second, Thing)}, "held L"},
      {"a large thing", {.Left = Near, .Right = With(Away, Thing), .IsTwoHanded = true}, "held LR, drops R"},
      {"one hand of a large thing",
       {.Left = With(Near, HalfOfThing), .Right = With(Away, HalfOfThing)},
       "held L, drops LR"},
      {"made for the left hand", {.Right = Near, .OnlyHand = HandSide::Left, .IsAnimated = true}, "held L"},
      {"to play with, which takes both arms",
       {.Left = Near, .Right = With(Away, Thing), .IsAnimated = true},
       "held L, drops R"},
      {"while it plays", {.Left = Near, .Right = With(Away, AnimatedThing)}, "held L, drops R"},
      {"a second meal", {.Right = With(Near, Meal), .IsEdible = true, .IsAtMouth = true}, "held L"},
      {"a second meal, no hand free",
       {.Left = With(Near, Thing), .Right = With(Away, Meal), .IsEdible = true, .IsAtMouth = true},
       "refused"},
      {"a large thing while it eats", {.Left = Near, .Right = With(Away, Meal), .IsTwoHanded = true}, "refused"},
  };
  for (const auto& [name, offer, expected] : cases) EXPECT_EQ(Told(ChooseHands(offer)), expected) << name;
}
