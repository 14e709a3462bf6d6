// gate right        answers whatever gate is open, by touches on its keys
// gate wrong        or gives an answer that is none
#include "app/play/player.h"
#include "game/grownups/gate/age_gate.h"
#include "game/grownups/gate/user_info.h"
#include "game/ui/text/vui_text.h"
#include "scene/scenes.h"

namespace {
void TapObject(Player& player, const SceneObject& object) {
  const std::string path = PathOf(object);
  player.FingerDown(0, Target{.Said = {.Text = path, .IsQuoted = true, .Shown = path}}.Touch());
  player.Wait(0.08);
  player.FingerUp(0);
  player.Frame();
}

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

void TypeDigits(Player& player, const AgeGate& gate, const AgeGateKeypad& keypad, bool isRight) {
  for (const char digit : DigitsFor(*gate.Challenge(), isRight))
    TapObject(player, keypad.Buttons()[size_t(digit - '0')]->OwnObject());
  if (gate.Challenge()->ChallengeOnButtonPress) return;
  for (const Ref<VUIButton>& button : gate.GetAllBelow<VUIButton>())
    if (button->OwnObject().Name() == "Validate") return TapObject(player, button->OwnObject());
}

void TapPicture(Player& player, const AgeGate& gate, const AgeGateKeypad& keypad, bool isRight) {
  for (const Ref<VUIButton>& button : keypad.PictureButtons())
    if (gate.Challenge()->IsValidResponse(button->Text()->GetValue()) == isRight)
      return TapObject(player, button->OwnObject());
  throw PlayFailure("none of its pictures is such an answer");
}

// The list begins with this year, which is never right.
void ChooseYear(Player& player, const AgeGate& gate, bool isRight) {
  const Ref<SceneObject> list = gate.OwnObject().GetBelow<AgeGateKeypad>()->OwnObject().Find("Content/Years/List");
  if (isRight) {
    TapObject(player, *list);
    player.Wait(0.2);
    for (const Ref<VUIText>& year : list->GetAllBelow<VUIText>())
      if (year->OwnObject().Name() == "Word" && gate.Challenge()->IsValidResponse(year->GetValue())) {
        const Target window{.Said = {.Text = "List/Window", .IsQuoted = true, .Shown = "List/Window"}};
        while (true) {
          try {
            return TapObject(player, *year->OwnObject().Parent()), player.Wait(0.1),
                   TapObject(player, *list->Parent()->Find("Confirm"));
          } catch (const PlayFailure&) {  // still below the window
            const Vec2 middle = window.Touch();
            player.FingerDown(0, middle);
            player.FingerMove(0, middle + Vec2(0, 120), 0.2);
            player.Wait(0.1);
            player.FingerUp(0);
            player.Wait(0.3);
          }
        }
      }
  }
  TapObject(player, *list->Parent()->Find("Confirm"));
}

const PlayCommand s_gate("gate", [](Words& words) -> Action {
  const bool isRight = words.Take("right");
  if (!isRight) words.Need("wrong");
  return [isRight](Player& player) {
    Ref<AgeGate> gate;
    for (const Ref<AgeGate>& open : Scenes::FindAll<AgeGate>()) gate = open;
    const Ref<AgeGateKeypad> keypad = gate ? gate->GetBelow<AgeGateKeypad>() : Ref<AgeGateKeypad>();
    if (!keypad || !gate->Challenge()) throw PlayFailure("no gate is open");
    player.WaitUntil([&] { return keypad->Buttons()[0]->Interactable(); }, 3);  // it may still show its last message
    switch (gate->Challenge()->Layout) {
      case AgeGateLayout::Digits: return TypeDigits(player, *gate, *keypad, isRight);
      case AgeGateLayout::Years: return ChooseYear(player, *gate, isRight);
      default: return TapPicture(player, *gate, *keypad, isRight);
    }
  };
});
}  // namespace
