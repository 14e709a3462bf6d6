// tap "Door"                          or tap "Door" 3 times, as quickly as one taps; hold "Door" for 2
// slip "Door"                         a tap of a small hand: the finger slips by 4 mm
// drag "Mug" to "Table" over 0.8      or flick, which lets go in full swing
// finger 1 down "Mug"                 then finger 1 move "Table" over 0.8, and finger 1 up; others may do so meanwhile
// key back                            enter, left, right, up, down
// write "Name=5"                      into the field that was tapped, and Enter
// expect CONDITION                    it holds now
// until CONDITION within 5            it comes to hold; 20 seconds when left out
// wait 2                              seconds
// shot afterwards                     afterwards.png in the out folder
// things                              lists all that a finger could touch, and where
// spot 0.5,0.3                        what a finger would meet there, as a spot to aim at
// tree "Mug"                          what it consists of; without a name, everything
// size 960 640                        of the window, or of the pictures
// pause                               the game is left; resume comes back to it. A condition: paused
// restart                             the game ends, and starts again; kill ends it without a warning
// tablet two                          it ends, and goes on with the family's other tablet, which has at first what a
//                                     backup of the device brings; tablet one goes back
#include <cstdio>
#include <map>

#include "app/play/player.h"
#include "app/play/tree.h"
#include "device/app.h"
#include "device/host.h"
#include "input/input.h"
#include "render/screen.h"

namespace {
constexpr double TapSeconds = 0.08, DragSeconds = 0.5, FlickSeconds = 0.2, RestSeconds = 0.1, UntilSeconds = 20;
constexpr double SlipSeconds = 0.1;
constexpr double SeenSeconds = 1 / 60.0;  // until the game knows of a finger

const PlayCommand s_expect("expect", [](Words& words) -> Action {
  Check check = ReadCondition(words);
  return [check](Player& player) {
    player.AwaitLanding();
    Finding finding;
    if (!player.Holds([&] { return (finding = check(player)).Holds; })) throw PlayFailure(finding.Was);
  };
});

const PlayCommand s_until("until", [](Words& words) -> Action {
  Check check = ReadCondition(words);
  double seconds = words.NumberAfter("within", UntilSeconds);
  return [check, seconds](Player& player) {
    Finding finding;
    auto holds = [&] {
      try {
        finding = check(player);
      } catch (const PlayFailure& missing) {  // what it asks of may still come
        finding = {false, missing.what()};
      }
      return finding.Holds;
    };
    if (!player.WaitUntil(holds, seconds))
      throw PlayFailure("after " + std::to_string(int(seconds)) + " s: " + finding.Was);
  };
});

const PlayCommand s_wait("wait", [](Words& words) -> Action {
  return [seconds = words.Number()](Player& player) { player.Wait(seconds); };
});

Action Press(const Target& target, double seconds, int times = 1) {
  return [=](Player& player) {
    player.AwaitReach({target});
    for (int i = 0; i < times; ++i) {
      const Vec2 point = player.Reach([&] { return target.Grip(); });
      const double up = player.Now() + SeenSeconds + seconds;
      player.FingerDown(0, point);
      player.WaitFor(up);  // a finger does not stay for a slow frame
      player.FingerUp(0);
      player.Frame();
    }
  };
}
const PlayCommand s_tap("tap", [](Words& words) -> Action {
  const Target target = Target::Read(words);
  const bool isRepeated = words.Peek() && AsNumber(*words.Peek());
  const int times = isRepeated ? int(words.Number()) : 1;
  if (isRepeated) words.Need("times");
  return Press(target, TapSeconds, times);
});
const PlayCommand s_hold("hold", [](Words& words) -> Action {
  Target target = Target::Read(words);
  words.Need("for");
  return Press(target, words.Number());
});

const PlayCommand s_slip("slip", [](Words& words) -> Action {
  constexpr float Way = 4 / 25.4f;  // inches
  return [target = Target::Read(words)](Player& player) {
    player.AwaitReach({target});
    const Vec2 point = player.Reach([&] { return target.Grip(); });
    player.FingerDown(0, point);
    player.FingerMove(0, point + Vec2(Way * Host::Current().Device->Dpi(), 0), SlipSeconds);
    player.FingerUp(0);
    player.Frame();
  };
});

const PlayCommand s_drag("drag", [](Words& words) -> Action {
  Target from = Target::Read(words);
  words.Need("to");
  Target to = Target::Read(words);
  double seconds = words.NumberAfter("over", DragSeconds);
  return [=](Player& player) {
    player.AwaitReach({from, to});
    const Vec2 end = player.Reach([&] { return to.Touch(); });  // now: what is dragged may cover it later
    player.FingerDown(0, player.Reach([&] { return from.Grip(); }));
    player.Wait(RestSeconds);
    player.FingerMove(0, end, seconds);
    player.Wait(RestSeconds);
    player.FingerUp(0);
    player.Frame();
  };
});

const PlayCommand s_flick("flick", [](Words& words) -> Action {
  Target from = Target::Read(words);
  words.Need("to");
  Target to = Target::Read(words);
  double seconds = words.NumberAfter("over", FlickSeconds);
  return [=](Player& player) {
    player.AwaitReach({from, to});
    const Vec2 start = player.Reach([&] { return from.Grip(); }), way = to.Touch() - start;
    player.FingerDown(0, start);
    double began = player.Now(), last = began;
    for (double part = 0; part < 1;) {
      const double frame = (player.Now() - std::exchange(last, player.Now())) / seconds, before = part;
      part = std::min((player.Now() - began) / seconds + 1e-3, 1.0);
      if (part - before < frame / 2) break;  // a short last step in a long frame would look like a finger that rests
      player.FingerMove(0, start + way * float(part), 0);
    }
    player.FingerUp(0);
  };
});

const PlayCommand s_finger("finger", [](Words& words) -> Action {
  int finger = int(words.Number());
  if (words.Take("up")) return [=](Player& player) { player.FingerUp(finger); };
  if (words.Take("down")) {
    Target target = Target::Read(words);
    return [=](Player& player) { player.FingerDown(finger, player.Reach([&] { return target.Grip(); })); };
  }
  words.Need("move");
  Target target = Target::Read(words);
  double seconds = words.NumberAfter("over", 0);
  return [=](Player& player) { player.FingerMove(finger, target.Touch(), seconds); };
});

const PlayCommand s_size("size", [](Words& words) -> Action {
  const int width = int(words.Number()), height = int(words.Number());
  return [=](Player& player) {
    Screen::SetSize({width, height});
    player.Frame();
  };
});

const PlayCommand s_key("key", [](Words& words) -> Action {
  static const std::map<std::string, Key> s_keys{{"back", Key::Back},   {"enter", Key::Enter}, {"left", Key::Left},
                                                 {"right", Key::Right}, {"up", Key::Up},       {"down", Key::Down}};
  const auto key = s_keys.find(words.Next("back, enter or an arrow").Text);
  if (key == s_keys.end()) throw PlayFailure("keys are back, enter, left, right, up and down");
  return [pressed = key->second](Player& player) { player.PressKey(pressed); };
});

const PlayCommand s_write("write", [](Words& words) -> Action {
  return [text = words.Next("a text").Text](Player& player) {
    Input::Feed({.Is = DeviceEvent::Text, .Typed = text});
    player.Frame();
    player.PressKey(Key::Enter);
  };
});

const PlayCommand s_shot("shot", [](Words& words) -> Action {
  return [name = words.Next("a name").Text](Player& player) {
    player.AwaitRest();
    player.TakePicture(name);
  };
});

const PlayCommand s_things("things", [](Words&) -> Action {
  return [](Player&) {
    for (const auto& [name, at] : TouchableThings()) std::printf("\"%s\"  %.3f,%.3f\n", name.c_str(), at.x, at.y);
  };
});

const PlayCommand s_spot("spot", [](Words& words) -> Action {
  const Target target = Target::Read(words);
  if (!target.Point) throw ScriptError(words.Line().Place() + ": expected a place such as 0.5,0.3");
  return [point = *target.Point](Player&) { std::printf("%s\n", SpotAt(point).c_str()); };
});

const PlayCommand s_tree("tree", [](Words& words) -> Action {
  if (words.AtEnd()) return [](Player&) { PrintTree({}); };
  return [target = Target::Read(words)](Player&) { PrintTree(target.Need()); };
});

const PlayCommand s_pause("pause", [](Words&) -> Action {
  return [](Player& player) {
    App::Tell(App::Report::Left);
    player.Frame();
  };
});
const PlayCondition s_paused("paused", [](Words&) -> Check {
  return [](Player&) { return Finding{App::IsPaused(), "it is in front"}; };
});
const PlayCommand s_resume("resume", [](Words&) -> Action {
  return [](Player& player) {
    App::Tell(App::Report::CameBack);
    player.Frame();
  };
});

const PlayCommand s_restart("restart", [](Words&) -> Action {
  return [](Player& player) { throw NextLife{player.CurrentLine() + 1, false}; };
});
const PlayCommand s_kill("kill", [](Words&) -> Action {
  return [](Player& player) { throw NextLife{player.CurrentLine() + 1, true}; };
});
const PlayCommand s_tablet("tablet", [](Words& words) -> Action {
  for (const char* tablet : {"one", "two"})
    if (words.Take(tablet)) return [=](Player& player) { throw NextLife{player.CurrentLine() + 1, false, tablet}; };
  throw ScriptError(words.Line().Place() + ": expected one or two");
});
}  // namespace
