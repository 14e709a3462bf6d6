#include "game/stage_characters/hands/hand_choice.h"

namespace {
bool IsHeldAlive(const HandOffer::Hand& hand) { return hand.Holds == InHand::AnimatedThing; }
}  // namespace

HandChoice ChooseHands(const HandOffer& offer) {
  bool left = offer.Left.IsReached, right = offer.Right.IsReached;
  if (!left && !right && !offer.IsAtMouth) return {};
  if (offer.OnlyHand && (left || right)) {
    left = offer.OnlyHand == HandSide::Left;
    right = !left;
  }

  const bool isEating = offer.Left.Holds == InHand::Meal || offer.Right.Holds == InHand::Meal;
  HandChoice choice;
  if (offer.IsEdible && offer.IsAtMouth && !isEating) {
    choice.Result = HandChoice::Eaten;
  } else if (offer.MayHold) {
    choice.Result = HandChoice::Held;
  } else {
    return {};
  }
  // What the finger met first; the right one if there is nothing to choose by.
  choice.UsesLeft = offer.IsTwoHanded || (left && (!right || offer.Left.Order < offer.Right.Order));
  choice.UsesRight = offer.IsTwoHanded || !choice.UsesLeft;

  // One meal at a time: a free hand may take something meanwhile.
  if (isEating) {
    if (offer.IsTwoHanded || offer.OnlyHand) return {};
    choice.UsesLeft = offer.Left.Holds == InHand::Nothing;
    choice.UsesRight = !choice.UsesLeft && offer.Right.Holds == InHand::Nothing;
    return choice.UsesLeft || choice.UsesRight ? choice : HandChoice();
  }

  const bool movesBoth = offer.IsAnimated || IsHeldAlive(offer.Left) || IsHeldAlive(offer.Right);
  const bool isShared = offer.Left.Holds == InHand::HalfOfThing || offer.Right.Holds == InHand::HalfOfThing;
  choice.LeftGivesWay = offer.Left.Holds != InHand::Nothing && (choice.UsesLeft || movesBoth || isShared);
  choice.RightGivesWay = offer.Right.Holds != InHand::Nothing && (choice.UsesRight || movesBoth || isShared);
  return choice;
}
