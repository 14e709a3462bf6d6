/*
 * Measures what dolls cost in the running game: time until a dressed one is ready, work per frame
 * while something is held over one or while they look and swing, and memory they keep or leave
 * behind. DollRounds builds and disposes of dolls through the characters service and reads the
 * heap. Times of frames are reduced to medians or the best round, and shared things are loaded
 * before memory is compared. Where a count of allocations matters, just the calls of interest are
 * enclosed.
 */
#include <malloc.h>

#include <chrono>

#include "game/alchemy/liquids/liquid.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/character_instance.h"
#include "game/characters/characters_service.h"
#include "game/characters/rig/damped_transform.h"
#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/drag_targets.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "game/stage_characters/looks/character_look_at.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/stage_characters/meals/doll_meals.h"
#include "input/input.h"
#include "physics/body.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "scene/scenes.h"
#include "tests/screens/leftovers.h"

namespace {
// Game is declared before Characters because the service is fetched from the running game; members
// are set up in that order and destroyed in reverse.
struct DollRounds {
  DollRounds() { Game.Frames(60); }

  Ref<ICharacterHandle> Build() {
    const std::string id = "Boltessa";
    return Characters->BuildCharacter(
        id, {.Address = CoreServices::Get<ICharacterCustomizationService>()->GetCurrentOutfit(id)});
  }
  // Until the doll is there; `Longest` takes part in what its frames last.
  int FramesUntilReady() {
    const Ref<ICharacterHandle> doll = Build();
    double longest = 0;
    int frames = 0;
    for (bool isReady = false; !isReady && frames < 100; ++frames) {
      const auto begin = std::chrono::steady_clock::now();
      Game.Frames(1);
      longest = std::max(longest,
                         std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
      // An instance alone is not enough; its root has to be there as well.
      isReady = doll->CharacterInstance() && doll->CharacterInstance()->Root();
    }
    // Keeps the smallest of the rounds' longest frames: 12, 9 and 15 ms give 9, so one disturbed
    // round does no harm.
    Longest = std::min(Longest, longest);
    Characters->DisposeCharacter(doll);
    Game.Frames(1);
    return frames;
  }
  static double Memory() {
    const struct mallinfo2 heap = mallinfo2();
    // Large blocks that malloc maps separately are not part of uordblks, so both numbers are
    // needed for the bytes in use.
    return double(heap.uordblks + heap.hblkhd);
  }

  PackedGame Game{{.StartScene = "MainFloor"}};
  Ref<ICharactersService> Characters = CoreServices::Get<ICharactersService>();
  double Longest = 1e9;
};
}  // namespace

BENCH("from asking for a dressed doll until it is there") {
  DollRounds rounds;
  rounds.Build();  // keeps the files warm: in these runs a frame waits for them
  int frames = 0;
  for (int i = 0; i < (bench.IsOnce() ? 1 : 20); ++i) frames = rounds.FramesUntilReady();
  bench.Amount(8, "frames", frames);
  bench.Amount(10, "ms, the longest frame", rounds.Longest);
}

// What a finger asks in each frame: what lies under it, and who takes the thing. The doll moves all the time.
BENCH("a thing held over a doll") {
  const PackedGame game({.StartScene = "MainFloor"});
  game.Frames(240);
  const Ref<Camera> camera = Camera::Main();
  Ref<SceneObject> doll;
  for (const Ref<CharacterLookAt>& one : Scenes::FindAll<CharacterLookAt>())
    if (one->OwnObject().Parent()->Name() == "Stonar") doll = one->OwnObject();
  // A point in front of the doll's face, projected into the picture; the finger is dragged to it.
  const Vec2 face = camera->WorldToScreen(doll->Position() + Vec3(0, 0.5f, -0.2f));

  double slowest = 0;
  int64_t allocations = 0;
  for (const char* name : {"fruit/apple", "cakes/cake_large", "mug/mug", "crockery/plate"}) {
    SceneObject& thing = PackedGame::Put("props/" + std::string(name), {0, 0.01f, 0.2f});
    // The mug is tried full and the plate with an apple on it, since what a thing carries may
    // matter to who takes it.
    if (const auto mug = thing.GetBelow<ILiquidVessel>())
      mug->Fill(Liquid::CreateFromIngredientId("Strawberry", "Juice", ""), 1, true);
    if (const auto plate = thing.GetBelow<IAnchor>())
      plate->AddAttachment(*PackedGame::Put("props/fruit/apple", {0, 0.3f, 0.2f}).GetComponent<IAttachment>());
    const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
    const HeldThing what{
        .Rigidbody = thing.GetComponent<Body>(), .Shape = held->Shape(), .Layers = HouseLayers::UnderFinger};
    const Vec2 from = camera->WorldToScreen(held->Shape()->WorldBounds().Center);
    // `way` runs from 0 at the thing to 1 at the face, and each event gets a frame of its own;
    // twenty moves advance 0.05 each.
    const auto feed = [&](DeviceEvent::Kind kind, float way) {
      Input::Feed({.Is = kind, .Position = glm::mix(from, face, way), .Finger = 1});
      game.Frames(1);
    };
    feed(DeviceEvent::TouchBegan, 0);
    for (int step = 1; step <= 20; ++step) feed(DeviceEvent::TouchMoved, float(step) / 20);
    game.Frames(30);

    const auto solvers = thing.GetComponent<InteractionHandler>();
    std::array<RayHit, 15> hits;
    std::vector<double> times(200);
    for (double& time : times) {
      // The frame moves the doll but stays outside the clock and the count, which enclose only the
      // search for a target and the update of the solvers.
      game.Frames(1);
      const int64_t before = AllocationCount();
      const auto begin = std::chrono::steady_clock::now();
      const RayHit hit = GetTargetHit(*camera, face, what, hits);
      solvers->UpdateInteractions({hit, hits, held->EventData()});
      time = std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - begin).count();
      allocations += AllocationCount() - before;
    }
    // Checked after measuring, because numbers for a thing that had slipped from the finger would
    // mean nothing.
    if (!held->IsDragging()) throw InvalidOperationError(std::string(name) + " is not held");
    // nth_element puts the value at index 100 in its sorted place, the median of 200, without
    // sorting the rest. The slowest of the four things' medians is reported.
    std::ranges::nth_element(times, times.begin() + 100);
    slowest = std::max(slowest, times[100]);
    feed(DeviceEvent::TouchEnded, 1);
    // Leaves time for what follows the release, so that it does not run into the next thing's
    // measurement.
    game.Frames(bench.IsOnce() ? 1 : 400);
  }
  bench.Amount(0, "allocations", double(allocations));
  bench.Amount(30, "us a frame", slowest);
}

BENCH("a dressed doll beside what all share") {
  DollRounds rounds;
  rounds.Build();  // what is loaded for it serves the others too
  rounds.Game.Frames(20);
  const double before = DollRounds::Memory();
  std::vector<Ref<ICharacterHandle>> dolls;
  for (int i = 0; i < 8; ++i) dolls.push_back(rounds.Build());
  rounds.Game.Frames(20);
  // Growth shared among eight dolls, in units of 1,000 bytes. All eight are still held here and
  // are disposed of only afterwards.
  bench.Amount(1000, "KB", (DollRounds::Memory() - before) / 8 / 1000);
  for (const Ref<ICharacterHandle>& doll : dolls) rounds.Characters->DisposeCharacter(doll);
  rounds.Game.Frames(20);
}

BENCH("what 100 dolls leave behind") {
  DollRounds rounds;
  // Ten rounds first let caches and pools fill, so their one-time growth is not taken for a leak.
  for (int i = 0; i < 10; ++i) rounds.FramesUntilReady();
  const double before = DollRounds::Memory();
  for (int i = 0; i < (bench.IsOnce() ? 1 : 100); ++i) rounds.FramesUntilReady();
  // The total for all rounds, not an average: 100 KB over 100 dolls is 1 KB for each.
  bench.Amount(100, "KB", (DollRounds::Memory() - before) / 1000);
}

BENCH("what eight dolls that look and swing add to a frame") {
  const PackedGame game({.StartScene = "MainFloor"});
  // Raised before each use, so the eight dolls stand from -1.2 to 1.6.
  float place = -1.6f;
  for (const char* name : {"velvetine", "boltessa", "howlina", "tidelle", "osiria", "glacia", "stonar", "fangor"})
    PackedGame::Put("dolls/" + std::string(name) + '/' + name, {place += 0.4f, 0, 0.2f});
  game.Frames(120);
  std::vector<Ref<Component>> all;
  for (const Ref<CharacterLookAt>& look : Scenes::FindAll<CharacterLookAt>()) all.push_back(look);
  for (const Ref<DampedTransform>& ear : Scenes::FindAll<DampedTransform>()) all.push_back(ear);
  constexpr int Frames = 400;
  std::array<std::vector<double>, 2> times;
  for (int frame = 0; frame < 2 * Frames; ++frame) {
    // Off in even frames and on in odd ones. Neighbouring frames meet the same conditions, so slow
    // drift cancels out in the difference. The switching itself happens before the clock starts.
    for (const Ref<Component>& one : all) one->SetEnabled(frame % 2);
    const auto begin = std::chrono::steady_clock::now();
    game.Frames(1);
    times[size_t(frame % 2)].push_back(
        std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - begin).count());
  }
  for (std::vector<double>& some : times) std::ranges::nth_element(some, some.begin() + Frames / 2);
  // The median with them on less the median with them off; each list holds 400 frames.
  bench.Amount(100, "us", times[1][Frames / 2] - times[0][Frames / 2]);
}

BENCH("what 50 meals leave behind") {
  const PackedGame game({.StartScene = "MainFloor"});
  game.Frames(240);
  // The main floor must have a Fangor, since everything below goes through these hands.
  Ref<RigHandlerVIX> hands;
  for (const Ref<RigHandlerVIX>& one : Scenes::FindAll<RigHandlerVIX>())
    if (one->OwnObject().Parent()->Name() == "Fangor") hands = one;
  const std::vector mouth{hands->OwnObject().Find("Reach/Mouth")->GetComponent<Collider>()};
  const auto eat = [&] {
    SceneObject& apple = PackedGame::Put("props/fruit/apple", {0, 1.5f, 0.2f});
    // Hands over the apple with the mouth's collider as the target, which stands in for a finger
    // letting go there.
    hands->ConfirmInteraction(*apple.GetComponent<IAttachment>(), mouth);
    const auto meals = hands->GetComponent<DollMeals>();
    if (!meals->Current()) throw InvalidOperationError("It is not eaten");
    while (meals->Current()) game.Frames(1);
    // Gives what follows the last bite time to end before leftovers are counted or the next apple
    // comes.
    game.Frames(180);
  };
  MeasureLeftovers(bench, 50, eat, SoundSources);
}
