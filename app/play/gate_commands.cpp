// gate right        answers whatever gate is open, by touches on its keys, until no other question follows
// gate wrong        or gives an answer that is none
// gate right after 0.5    as quickly, where pictures are asked for; without it, as one who reads the question
#include "app/play/player.h"
#include "canvas/drop_down.h"
#include "game/grownups/gate/age_gate.h"
#include "game/grownups/gate/user_info.h"
#include "game/touch/widgets/ui_button.h"
#include "game/ui/text/vui_text.h"
#include "scene/scenes.h"

namespace {
// The frame after the tap lets the game take this touch before the next one is made.
void TapTarget(Player& player, const Target& target) {
  player.Tap(target.Touch());
  player.Frame();
}

// Builds by hand what a script's quoted word would give, so that commands find their keys in the
// same way as scripts do.
Target Named(const std::string& prefix, const std::string& text) {
  return {.Said = {.Prefix = prefix, .Text = text, .IsQuoted = true, .Shown = text}};
}

void TapObject(Player& player, const SceneObject& object) { TapTarget(player, Named("", PathOf(object))); }

// If the question has one answer, a wrong one differs from it in the last digit and keeps its
// length: "12" becomes "15", and "15" becomes "16". If it has none, four inputs are tried, a year
// 35 back, next year, 35 and 999, and the first that is complete and as right or wrong as wanted
// is taken. Being complete matters, since the gate would otherwise wait for more digits.
std::string DigitsFor(const AgeGateChallenge& question, bool isRight) {
  std::string answer = question.Answer();
  if (!answer.empty()) {
    if (!isRight) answer.back() = answer.back() == '5' ? '6' : '5';
    return answer;
  }
  const int year = UserInfo::CurrentYear();
  for (const std::string& input :
       {std::to_string(year - 35), std::to_string(year + 1), std::string("35"), std::string("999")})
    if (question.IsComplete(input) && question.IsValidResponse(input) == isRight) return input;
  throw PlayFailure("nothing can be typed that is such an answer");
}

// On paper, or standing in the room.
const SceneObject& KeyOf(const AgeGate& gate, int digit) {
  // The keypad's buttons are indexed by their digit; without a keypad, the button's own id has to
  // match it.
  if (const Ref<AgeGateKeypad> keypad = gate.GetBelow<AgeGateKeypad>())
    return keypad->Buttons()[size_t(digit)]->OwnObject();
  for (const Ref<UIButton>& key : gate.GetAllBelow<UIButton>())
    if (key->UIButtonID == digit) return key->OwnObject();
  throw PlayFailure("the gate has no such key");
}

void TypeDigits(Player& player, const AgeGate& gate, bool isRight) {
  for (const char digit : DigitsFor(*gate.Challenge(), isRight)) TapObject(player, KeyOf(gate, digit - '0'));
  // Such a gate judges while the keys are pressed, so there is nothing to confirm. Otherwise the
  // button named "Validate" is touched.
  if (gate.Challenge()->ChallengeOnButtonPress) return;
  for (const Ref<VUIButton>& button : gate.GetAllBelow<VUIButton>())
    if (button->OwnObject().Name() == "Validate") return TapObject(player, button->OwnObject());
}

void TapPicture(Player& player, const AgeGate& gate, const AgeGateKeypad& keypad, bool isRight, double reading) {
  // The pause stands for the time to read the question; it comes before each tap, also when
  // several questions follow one another.
  player.Wait(reading);
  for (const Ref<VUIButton>& button : keypad.PictureButtons())
    if (gate.Challenge()->IsValidResponse(button->Text()->GetValue()) == isRight)
      return TapObject(player, button->OwnObject());
  throw PlayFailure("none of its pictures is such an answer");
}

bool TakesAnswers(const AgeGateKeypad& keypad) { return keypad.Buttons()[0]->Interactable(); }

// One right picture is not enough.
void TapPictures(Player& player, const Ref<AgeGate>& gate, const Ref<AgeGateKeypad>& keypad, bool isRight,
                 double reading) {
  // A wrong answer is given once. Right ones are repeated while the result still reads Cancelled
  // and the keypad takes answers again within three seconds. Each round asks the gate for its
  // challenge anew, since the question may have changed.
  do {
    TapPicture(player, *gate, *keypad, isRight, reading);
  } while (isRight && gate->Result() == AgeGateChallengeResult::Cancelled &&
           player.WaitUntil([&] { return TakesAnswers(*keypad); }, 3));
}

// The list begins with this year, which is never right.
void ChooseYear(Player& player, bool isRight) {
  // For a wrong answer the list is left alone and this year is simply confirmed. For a right one
  // the year 30 back is chosen.
  if (isRight) {
    const Target list = Named("", "Years/List"), window = Named("", "List/Window");
    const Target year = Named("text", std::to_string(UserInfo::CurrentYear() - 30));
    TapTarget(player, list);
    // An open list means that the year has not been chosen yet. If it cannot be touched, the
    // failure is swallowed, the list is dragged by 120 and the tap tried again; a tap that closes
    // the list ends the loop before another drag.
    while (list.Need()->GetComponent<DropDown>()->IsOpen()) {
      try {
        TapTarget(player, year);
      } catch (const PlayFailure&) {  // still below the window
      }
      if (!list.Need()->GetComponent<DropDown>()->IsOpen()) break;
      const Vec2 middle = window.Touch();
      player.FingerDown(0, middle);
      player.FingerMove(0, middle + Vec2(0, 120), 0.2);
      player.Wait(0.1);
      player.FingerUp(0);
      player.Wait(0.3);
    }
  }
  player.Wait(0.1);  // for the list to close
  TapTarget(player, Named("", "Years/Confirm"));
}

const PlayCommand s_gate("gate", [](Words& words) -> Action {
  const bool isRight = words.Take("right");
  if (!isRight) words.Need("wrong");
  // Only gates with pictures use this pause; digits and years are entered without it.
  const double reading = words.Take("after") ? words.Number() : 0.9;  // quicker taps count as drumming
  return [=](Player& player) {
    Ref<AgeGate> gate;
    // If several gates are found, the last one is used.
    for (const Ref<AgeGate>& open : Scenes::FindAll<AgeGate>()) gate = open;
    if (!gate || !gate->Challenge()) throw PlayFailure("no gate is open");
    const Ref<AgeGateKeypad> keypad = gate->GetBelow<AgeGateKeypad>();
    // A gate without a keypad has its keys as buttons of its own, and the first of them must be
    // enabled before typing begins.
    if (!keypad) {
      player.WaitUntil([&] { return gate->GetBelow<UIButton>()->IsEnabled(); }, 3);
      return TypeDigits(player, *gate, isRight);
    }
    player.WaitUntil([&] { return TakesAnswers(*keypad); }, 3);  // it may still show its last message
    switch (gate->Challenge()->Layout) {
      case AgeGateLayout::Digits: return TypeDigits(player, *gate, isRight);
      case AgeGateLayout::Years: return ChooseYear(player, isRight);
      default: return TapPictures(player, gate, keypad, isRight, reading);
    }
  };
});
}  // namespace
