// What potions cost in the furnished house, on a shelf, in the cauldron and in eight dolls; and the menu of the day.
#include <algorithm>
#include <chrono>

#include "game/core/services/core_services.h"
#include "game/dollhouse/hints/step_series.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/things.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "input/input.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "tests/screens/leftovers.h"

namespace {
struct PotionRounds {
  PotionRounds() {
    Game.Frames(240);
    Middle = Camera::Main()->OwnObject().Position().x;
    SceneObject& cauldron = Put("cauldron/cauldron", {0, 0, 1});
    Inside = cauldron.Find("Inside")->GetComponent<IAnchor>();
    Above = cauldron.Find("Show/Potion/Turn")->GetComponent<IAnchor>();
    Game.Frames(30);
  }

  static double MillisecondsOfFrame() {
    const auto begin = std::chrono::steady_clock::now();
    PackedGame::Frames(1);
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
  }
  // A usual one of the next frames.
  static double Usual(int frames) {
    std::vector<double> times(static_cast<size_t>(frames));
    for (double& time : times) time = MillisecondsOfFrame();
    std::ranges::nth_element(times, times.begin() + frames / 4);
    return times[size_t(frames) / 4];
  }

  SceneObject& Put(const std::string& thing, Vec3 place) const {
    return PackedGame::Put("props/" + thing, place + Vec3{Middle, 0, 0});
  }
  SceneObject& PutIngredient(const std::string& name) const { return Put("potions/" + name, {0.8f, 1.2f, 0.4f}); }
  Ref<IAttachment> Brewed() const {
    const std::vector<Ref<IAttachment>> held = Above->Attachments();
    return held.empty() ? nullptr : held.front();
  }
  Ref<SceneObject> TakeBrewed() const {
    for (int frame = 0; frame < 400 && !Brewed(); ++frame) PackedGame::Frames(1, Long);
    const Ref<IAttachment> potion = Brewed();
    if (!potion) throw InvalidOperationError("No potion has come");
    TakeOffThing(*potion);
    return potion->Root();
  }

  static void Drink(const CharacterHandler& doll, const SceneObject& potion) {
    const std::vector mouth{doll.OwnObject().Find("Reach/Mouth")->GetComponent<Collider>()};
    doll.GetComponent<RigHandlerVIX>()->ConfirmInteraction(*potion.GetComponent<IAttachment>(), mouth);
  }
  static void WaitFor(const CharacterHandler& doll, const char* state) {
    for (int frame = 0; frame < 900 && doll.StateName() != state; ++frame) PackedGame::Frames(1, Long);
    if (doll.StateName() != state) throw InvalidOperationError(doll.StateName() + " does not lead to " + state);
  }

  static constexpr float Long = 1 / 20.0f;  // a frame in which nothing is measured
  PackedGame Game{{.StartScene = "DormRoom"}};
  float Middle = 0;  // of what can be seen
  Ref<IAnchor> Inside, Above;
};
}  // namespace

BENCH("forty bottles, half of them bubbly") {
  const PotionRounds rounds;
  const int frames = bench.IsOnce() ? 4 : 600;
  const double before = PotionRounds::Usual(frames);
  for (int i = 0; i < 40; ++i)
    rounds.Put(i % 2 ? "potions/red_potion_bubbly" : "potions/teal_potion",
               {0.1f * float(i % 20) - 1, 0, 0.2f + 0.3f * float(i / 20)});
  PackedGame::Frames(120);
  bench.Amount(0.2, "ms a frame", PotionRounds::Usual(frames) - before);
}

BENCH("a potion appears") {
  const PotionRounds rounds;
  const Ref<Camera> camera = Camera::Main();
  const auto feed = [](DeviceEvent::Kind kind, Vec2 place) {
    Input::Feed({.Is = kind, .Position = place, .Finger = 1});
    return PotionRounds::MillisecondsOfFrame();
  };
  double best = 1e9;
  for (int round = 0; round < (bench.IsOnce() ? 1 : 5); ++round) {
    rounds.Inside->AddAttachment(*rounds.PutIngredient("feather").GetComponent<IAttachment>());
    const SceneObject& second = rounds.PutIngredient("crystal");
    PackedGame::Frames(30);
    const Vec2 from = camera->WorldToScreen(
                   second.GetComponent<DollhouseDragAndDroppable>()->Shape()->WorldBounds().Center),
               to = camera->WorldToScreen(rounds.Inside->Root()->Position());
    feed(DeviceEvent::TouchBegan, from);
    for (int step = 1; step <= 20; ++step) feed(DeviceEvent::TouchMoved, glm::mix(from, to, float(step) / 20));
    PackedGame::Frames(10);
    double longest = feed(DeviceEvent::TouchEnded, to);
    for (int frame = 0; frame < 180; ++frame) longest = std::max(longest, PotionRounds::MillisecondsOfFrame());
    UseUpThing(*rounds.TakeBrewed());
    best = std::min(best, longest);
  }
  bench.Amount(10, "ms, the longest frame", best);
}

BENCH("eight dolls under a potion at once") {
  const PotionRounds rounds;
  float place = rounds.Middle - 1.8f;
  for (const char* name : {"velvetine", "boltessa", "howlina", "tidelle", "osiria", "glacia", "stonar", "fangor"})
    PackedGame::Put("dolls/" + std::string(name) + '/' + name, {place += 0.4f, 0, 0.2f});
  PackedGame::Frames(120);
  std::vector<Ref<CharacterHandler>> dolls = Scenes::FindAll<CharacterHandler>();
  dolls.erase(dolls.begin(), dolls.end() - 8);
  const int frames = bench.IsOnce() ? 4 : 120;
  const double before = PotionRounds::Usual(frames);
  const char* potions[] = {"red", "vermilion", "amber", "chartreuse", "teal", "blue", "purple", "rainbow"};
  for (size_t i = 0; i < dolls.size(); ++i)
    PotionRounds::Drink(*dolls[i], rounds.Put("potions/" + std::string(potions[i]) + "_potion", {0, 1.5f, 0.2f}));
  for (const Ref<CharacterHandler>& doll : dolls) PotionRounds::WaitFor(*doll, "CharacterPotionEffectState");
  PackedGame::Frames(30);
  bench.Amount(0.3, "ms a frame", PotionRounds::Usual(frames) - before);
}

BENCH("what 200 brews and drinks leave behind") {
  const PotionRounds rounds;
  const Ref<CharacterHandler> doll = Scenes::FindAll<CharacterHandler>().front();
  const auto brewAndDrink = [&] {
    for (const char* ingredient : {"feather", "lavender"})
      rounds.Inside->AddAttachment(*rounds.PutIngredient(ingredient).GetComponent<IAttachment>());
    PotionRounds::Drink(*doll, *rounds.TakeBrewed());
    PotionRounds::WaitFor(*doll, "CharacterPotionEffectState");
    PotionRounds::WaitFor(*doll, "CharacterIdleState");
  };
  MeasureLeftovers(bench, 200, brewAndDrink, SoundSources);
}

BENCH("the menu shows another picture") {
  const PackedGame game({.StartScene = "MainFloor"});
  game.Frames(240);
  PackedGame::Put("props/menu_board/menu_board", {Camera::Main()->OwnObject().Position().x, 1.85f, 1.97f});
  game.Frames(60);
  const auto menu = CoreServices::Get<IStepByStepService>()->GetStepSeriesHandler("MenuOfTheDayScreen");
  double best = 1e9;
  for (int round = 0; round < (bench.IsOnce() ? 1 : 10); ++round) {
    menu->StartNewSeries({});
    double longest = 0;
    for (int frame = 0; frame < 60; ++frame) longest = std::max(longest, PotionRounds::MillisecondsOfFrame());
    best = std::min(best, longest);
  }
  bench.Amount(10, "ms, the longest frame", best);
}
