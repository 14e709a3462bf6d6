#pragma once
// HandChoice: which hands of a doll take a thing that is let go over it, whether it is eaten, and what must give way.
// Facts in, a decision out; RigHandlerVIX carries it out.
//
//   const HandChoice choice = ChooseHands({.Left = {.IsReached = true}, .IsEdible = true, .IsAtMouth = true});
//   if (choice.Result == HandChoice::Eaten) ...                  // from the left hand
#include <optional>

enum class HandSide { Left = 0, Right = 1 };

enum class InHand { Nothing, Thing, AnimatedThing, HalfOfThing, Meal };  // HalfOfThing: the other hand has it too

struct HandOffer {
  struct Hand {
    bool IsReached = false;  // the thing is over it, and it could take it
    int Order = 0;           // how many other zones it is nearer to
    InHand Holds = InHand::Nothing;
  };
  Hand Left, Right;
  std::optional<HandSide> OnlyHand;  // the thing is made for it
  bool IsTwoHanded = false;
  bool IsAnimated = false;  // it has a way of its own to be held
  bool IsEdible = false;    // the doll would eat it now
  bool IsAtMouth = false;
  bool MayHold = true;
};

struct HandChoice {
  enum Outcome { Refused, Held, Eaten };
  Outcome Result = Refused;
  bool UsesLeft = false, UsesRight = false;
  bool LeftGivesWay = false, RightGivesWay = false;  // what is in it goes first

  // Where it hangs: what both hands have hangs at the right one.
  HandSide Anchor() const { return UsesRight ? HandSide::Right : HandSide::Left; }
};

HandChoice ChooseHands(const HandOffer& offer);
