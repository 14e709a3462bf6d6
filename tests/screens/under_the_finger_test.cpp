// Whatever a finger holds is seen, wherever in the picture of a room that may be. Let go, it lands where its shadow has
// been, in sight, and the next finger finds it there. Some points of each room; with EVERYTHING=1 a fine grid and more
// things, for some ten minutes a room. With PICTURES=folder there are two pictures of each fault: held, and let go.
//
// With LANDINGS=folder nothing is judged: a file for each room tells where 700 things come down, and two such folders
// are compared by `landings.py`. CROWD=40 strews as many toys before, always the same ones, with SEED=8 others. With
// LOOK_AT=file only the drops are made that stand there, in a report of that script or lines of it; PICTURES gets two
// of each, and a list of the places that were tried, with what was wrong there.
#include <gmock/gmock.h>

#include <random>
#include <sstream>

#include "data/files.h"
#include "game/core/services/core_services.h"
#include "game/interaction/placing/placing_rules.h"
#include "game/scene/destruction/destruction_service.h"
#include "input/input.h"
#include "scene/scenes.h"
#include "tests/screens/lying.h"
#include "tests/screens/packed_game.h"
#include "tests/screens/rooms.h"
#include "tests/screens/survey.h"
#include "tests/screens/witness.h"

using ::testing::IsEmpty;

namespace {
struct UnderTheFinger : testing::TestWithParam<Room> {
  std::optional<PackedGame> Game;
  std::optional<Witness> Eye;
  std::string Faults;
  int Tries = 0, Found = 0;
  Picture Held;

  void SetUp() override {
    Game.emplace(PackedGameOptions{.StartScene = GetParam().Floor});
    LookInto(GetParam());
    Eye.emplace();
  }
  void TearDown() override {
    Eye.reset();
    Game.reset();
  }

  static void Feed(DeviceEvent::Kind kind, Vec2 place, int frames = 1) {
    Input::Feed({.Is = kind, .Position = place, .Finger = 1});
    PackedGame::Frames(frames, 1 / 30.0f);
  }
  static Ref<Thing> Bring(const std::string& name, float middle) {
    SceneObject& thing = PackedGame::Put(name, {middle + 0.1f, 0.02f, 0.25f});
    thing.Parent()->SetRotation(FromAngles({0, 180, 0}));
    thing.GetComponent<Thing>()->Settle();
    PackedGame::Frames(3);
    return thing.GetComponent<Thing>();
  }

  void Blame(const Thing& thing, Vec2 finger, const std::string& fault) {
    const Vec3 place = thing.OwnObject().Position();
    Faults += thing.OwnObject().Name() + " at " + std::to_string(int(finger.x)) + ' ' + std::to_string(int(finger.y)) +
              ' ' + fault + ", in the room at " + std::to_string(place.x) + ' ' + std::to_string(place.y) + ' ' +
              std::to_string(place.z) + '\n';
    ++Found;
    const char* folder = std::getenv("PICTURES");
    if (!folder) return;
    const std::string name = std::string(folder) + '/' + GetParam().Name + std::to_string(Found);
    Files::Write(name + "_held.png", EncodePicture(Held, PictureFormat::Png));
    Files::Write(name + "_let_go.png", EncodePicture(TakePictureOfRoom(), PictureFormat::Png));
  }

  static std::optional<Vec2> FindShadow(const Thing& thing) {
    const auto spots = FindChildrenByName(thing.OwnObject(), "Spot");
    if (spots.empty() || !spots[0]->IsActive()) return {};
    return Vec2(Camera::Main()->WorldToViewport(spots[0]->Position()));
  }

  // The thing, if it lies there for the next finger.
  Ref<Thing> Try(const Ref<Thing>& thing, Vec2 finger) {
    constexpr int Steps = 5, Longest = 60;
    constexpr float LeastHeld = 0.1f, LeastLeft = 0.02f, FromShadow = 0.06f;
    const std::optional<Vec2> grip = FindGrip(*thing);
    if (!grip) return {};
    ++Tries;
    Feed(DeviceEvent::TouchBegan, *grip);
    for (int step = 1; step <= Steps; ++step)
      Feed(DeviceEvent::TouchMoved, glm::mix(*grip, finger, float(step) / Steps));
    PackedGame::Frames(16, 1 / 30.0f);
    if (!thing) return {};
    const bool isOverBin = thing->OwnObject().Scale().x < 0.9f;
    const float held = isOverBin ? 1 : Eye->ShareSeen(thing->OwnObject());
    const std::optional<Vec2> shadow = FindShadow(*thing);
    if (std::getenv("PICTURES")) Held = TakePictureOfRoom();
    Feed(DeviceEvent::TouchEnded, finger);
    for (int frame = 0; frame < Longest && thing && thing->IsDropping(); ++frame) PackedGame::Frames(1, 1 / 30.0f);
    PackedGame::Frames(8, 1 / 30.0f);
    if (!thing || !thing->OwnObject().IsActive() || SitsOrHangs(*thing)) return {};  // used up, given away, in a pot
    if (held < LeastHeld) Blame(*thing, finger, "was not seen while it was held");
    const bool isDoll = HasTag(thing->OwnObject(), CharacterTags::Character);
    const std::string fault = isDoll ? "" : FaultOf(*thing, thing->OwnObject().Position().x, 0.015f);
    if (!fault.empty()) Blame(*thing, finger, fault);
    const Vec2 landed = Camera::Main()->WorldToViewport(thing->OwnObject().Position());
    if (shadow && glm::distance(*shadow, landed) > FromShadow) Blame(*thing, finger, "is not where its shadow was");
    if (Eye->ShareSeen(thing->OwnObject()) < LeastLeft) Blame(*thing, finger, "is hidden");
    return FindGrip(*thing) ? thing : nullptr;
  }
};
}  // namespace

INSTANTIATE_TEST_SUITE_P(Rooms, UnderTheFinger, testing::ValuesIn(Rooms),
                         [](const auto& room) { return room.param.Name; });

namespace {
class Landings {
 public:
  explicit Landings(const Room& room) : _room(room), _survey(room.Name, room.Middle) {
    if (const char* file = std::getenv("LOOK_AT")) _lookAt = Files::ReadText(file).value_or("");
  }

  void DropEverywhere(const std::string& name) {
    constexpr float Side = 0.2f;  // of the picture: there the view would follow the finger
    const Int2 grid(12, 9);
    for (int y = 0; y < grid.y; ++y)
      for (int x = 0; x < grid.x; ++x) {
        const Vec2 share = glm::mix(Vec2(Side, 0), Vec2(1 - Side, 1), (Vec2(x, y) + 0.5f) / Vec2(grid));
        const Vec2 finger = glm::floor(Vec2(Screen::Size()) * share);
        if (!IsUnderButton(finger)) Drop(name, finger);
      }
  }

 private:
  static constexpr float Frame = Survey::Frame;

  void Drop(const std::string& name, Vec2 finger) {
    constexpr int Steps = 5, Held = 8, Falling = 32, Between = 2;  // frames
    const std::string drop = std::string(_room.Name) + '\t' + name.substr(name.rfind('/') + 1) + '\t' +
                             std::to_string(int(finger.x)) + ' ' + std::to_string(int(finger.y));
    if (!_lookAt.empty() && _lookAt.find(drop + '\t') == std::string::npos) return;
    const Ref<Thing> thing = UnderTheFinger::Bring(name, _room.Middle);
    const std::optional<Vec2> grip = FindGrip(*thing);
    std::string outcome = "not found before";
    if (grip) {
      UnderTheFinger::Feed(DeviceEvent::TouchBegan, *grip);
      for (int step = 1; step <= Steps; ++step)
        UnderTheFinger::Feed(DeviceEvent::TouchMoved, glm::mix(*grip, finger, float(step) / Steps));
      PackedGame::Frames(Held, Frame);
      const std::optional<Vec3> hand = thing ? std::optional(thing->OwnObject().Position()) : std::nullopt;
      std::ostringstream tried;
      if (!_lookAt.empty()) {
        TakePicture(drop + " held");
        PlacingRules::Judged.Add(thing.Get(), [&](const SceneObject& judged, Vec3 place, Fault fault) {
          if (thing && &judged == &thing->OwnObject())
            tried << place.x << ' ' << place.y << ' ' << place.z << '\t' << NameOf(fault) << '\n';
        });
      }
      const double begin = Survey::MillisecondsOfWork();
      UnderTheFinger::Feed(DeviceEvent::TouchEnded, finger);
      const double frame = Survey::MillisecondsOfWork() - begin;
      PlacingRules::Judged.Clear();
      PackedGame::Frames(Falling, Frame);
      if (!_lookAt.empty()) {
        TakePicture(drop + " let go");
        Files::WriteText(PictureOf(drop + " tried", ".tsv"), tried.str());
      }
      outcome = hand && thing && thing->OwnObject().IsActive() ? _survey.Describe(*thing, *hand, frame) : "used up";
    }
    _survey.Tell(drop, outcome);
    if (thing) CoreServices::Get<IDestructionService>()->HandleStackDestruction(thing->OwnObject());
    PackedGame::Frames(Between, Frame);
    _survey.TidyUp();
  }

  static std::string PictureOf(std::string name, const char* ending) {
    for (char& letter : name)
      if (letter == '\t' || letter == ' ') letter = '_';
    return std::string(std::getenv("PICTURES")) + '/' + name + ending;
  }
  static void TakePicture(const std::string& name) {
    Files::Write(PictureOf(name, ".png"), EncodePicture(TakePictureOfRoom(), PictureFormat::Png));
  }

  const Room& _room;
  Survey _survey;
  std::string _lookAt;
};
}  // namespace

// A few places will always be crowded: behind a doll that moves its arms.
TEST_P(UnderTheFinger, AThingIsSeenAndFoundAgain) {
  if (std::getenv("LANDINGS")) {
    Landings landings(GetParam());
    for (const char* thing : {"props/fruit/apple", "props/vegetables/carrot", "props/mug/mug", "props/crockery/plate",
                              "props/small_furniture/chair", "props/toys/ball", "dolls/glacia/glacia"})
      landings.DropEverywhere(thing);
    return;
  }
  constexpr float Side = 0.2f;  // of the picture: there the view would follow the finger
  const bool isEverything = std::getenv("EVERYTHING");
  const Int2 grid = isEverything ? Int2(24, 14) : Int2(5, 5);
  std::vector<std::string> things = {"props/fruit/apple", "props/small_furniture/chair"};
  if (isEverything)
    for (const char* more : {"props/toys/star_block", "props/household/broom", "props/crockery/plate",
                             "props/linen/green_towel", "dolls/glacia/glacia"})
      things.emplace_back(more);
  std::vector<Vec2> points;
  for (int x = 0; x < grid.x; ++x)
    for (int y = 0; y < grid.y; ++y)
      points.push_back(Vec2(Screen::Size()) *
                       glm::mix(Vec2(Side, 0), Vec2(1 - Side, 1), (Vec2(x, y) + 0.5f) / Vec2(grid)));
  std::shuffle(points.begin(), points.end(), std::mt19937(1));
  const auto takeAway = [](const Ref<Thing>& thing) {
    if (thing) CoreServices::Get<IDestructionService>()->HandleStackDestruction(thing->OwnObject());
    PackedGame::Frames(2);
  };
  for (const std::string& name : things) {
    Ref<Thing> thing;
    for (const Vec2& finger : points) {
      if (IsUnderButton(finger)) continue;
      if (!thing) thing = Bring(name, GetParam().Middle);
      const Ref<Thing> left = Try(thing, finger);
      if (!left) takeAway(thing);
      thing = left;
    }
    takeAway(thing);
  }
  EXPECT_GT(Tries, int(points.size()));
  EXPECT_LE(Found, Tries / 25) << Faults;
  EXPECT_THAT(Game->Errors, IsEmpty());
}
