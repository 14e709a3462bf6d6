// What cooking costs on the furnished floor.
#include <algorithm>
#include <chrono>

#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/services/core_services.h"
#include "game/interaction/solvers/hover_solver.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/things.h"
#include "physics/collider.h"
#include "tests/screens/leftovers.h"

namespace {
struct CookingRounds {
  // The game is a member and so has started before this body runs. The frames let the floor
  // settle, or its loading would be measured too.
  CookingRounds() { Game.Frames(240); }

  // An input as if the finger pointed at the target. It carries nothing but the collider that was
  // hit.
  static SolverInput Over(const SceneObject& target) { return {.Hit = {.Hit = target.GetComponent<Collider>()}}; }

  static void Stack(SceneObject& above, SceneObject& below) {
    below.Find("Crown")->GetComponent<IAnchor>()->AddAttachment(*above.GetComponent<IAttachment>());
  }

  // Goes through the whole scene by name, so pieces left over from an earlier round would be
  // counted again. The name must begin with cake_ and have _slice somewhere after it.
  static std::vector<Ref<SceneObject>> Slices() {
    std::vector<Ref<SceneObject>> slices;
    for (const Ref<CombinableBehaviour>& thing : Scenes::FindAll<CombinableBehaviour>())
      if (const std::string name = thing->OwnObject().Name();
          name.starts_with("cake_") && name.find("_slice") != std::string::npos)
        slices.push_back(thing->OwnObject());
    return slices;
  }

  PackedGame Game{{.StartScene = "MainFloor"}};
};
}  // namespace

BENCH("a cake of three layers cut into twelve pieces") {
  CookingRounds rounds;
  SceneObject& knife = PackedGame::Put("props/tools/knife", {0, 1.6f, 0.8f});
  const auto hand = knife.GetComponent<InteractionHandler>();
  // Higher than a real frame time, so the first round replaces it.
  double best = 1e9;
  for (int i = 0; i < (bench.IsOnce() ? 1 : 10); ++i) {
    // Put one above the other first and then joined by their anchors, from the bottom up, with the
    // topper last.
    SceneObject &large = PackedGame::Put("props/cakes/cake_large", {0, 0.1f, 0.8f}),
                &small = PackedGame::Put("props/cakes/cake_small", {0, 0.3f, 0.8f}),
                &tall = PackedGame::Put("props/cakes/cake_tall", {0, 0.5f, 0.8f});
    CookingRounds::Stack(small, large);
    CookingRounds::Stack(tall, small);
    CookingRounds::Stack(PackedGame::Put("props/cakes/moon_topper", {0, 0.8f, 0.8f}), tall);
    // The knife points at the middle layer, and the cut is expected to go through the whole stack.
    const SolverInput over = CookingRounds::Over(small);
    double longest = 0;
    for (int frame = 0; frame < 120; ++frame) {
      const auto begin = std::chrono::steady_clock::now();
      // Forty frames over the cake, then one empty input as the finger leaves it. The other 79
      // frames only run the game, so that work which comes later is timed as well.
      if (frame < 40) hand->UpdateInteractions(over);
      if (frame == 40) hand->UpdateInteractions({});
      rounds.Game.Frames(1);
      // One long frame is what a player notices, so the worst of the 120 counts and not their
      // mean.
      longest = std::max(longest,
                         std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
    }
    // The smallest of the worst frames, as a disturbance from outside can only make a round
    // slower.
    best = std::min(best, longest);
    const std::vector<Ref<SceneObject>> slices = CookingRounds::Slices();
    // A cut that failed would look fast, so a wrong number of pieces stops the bench.
    if (slices.size() != 12) throw InvalidOperationError("There are " + std::to_string(slices.size()) + " pieces");
    // Removes the pieces, so the next round counts its own twelve, and the frames after it let
    // them vanish outside the timing.
    for (const Ref<SceneObject>& slice : slices) UseUpThing(*slice);
    rounds.Game.Frames(30);
  }
  bench.Amount(10, "ms, the longest frame", best);
}

BENCH("what 200 recipes leave behind") {
  CookingRounds rounds;
  // The same tool serves all rounds, while the clock is replaced by whatever the last recipe made.
  const auto tool = PackedGame::Put("props/tools/screwdriver", {0.4f, 0, 0.6f}).GetComponent<CombinableBehaviour>();
  Ref<SceneObject> clock = PackedGame::Put("props/small_furniture/alarm_clock", {0, 0, 0.6f});
  const auto takeApartAndTogether = [&] {
    // The first pass takes the clock apart and the second puts it together again, so each round
    // ends with what it began with. A hundred rounds make the 200 recipes.
    for (int i = 0; i < 2; ++i) {
      auto recipe =
          CoreServices::Get<IAlchemyService>()->TryCombination({tool, clock->GetComponent<CombinableBehaviour>()});
      if (!recipe) throw InvalidOperationError(clock->Name() + " cannot be taken apart");
      // Emptied after its last use as an ingredient. From here on an empty clock means that the
      // recipe is still running.
      clock = {};
      // The listener must be added before the recipe is moved away below. It writes to the outer
      // clock, which the loop then sees.
      recipe->Completed.Add(tool.Get(), [&](Ref<CombinationOperation> ended) { clock = ended->Dish; });
      CoreServices::Get<AlchemyCombinationService>()->HandleOperation(std::move(recipe));
      // Stops as soon as the dish is there and gives up after 100 frames, so a recipe that hangs
      // becomes an error and not an endless bench.
      for (int frame = 0; frame < 100 && !clock; ++frame) PackedGame::Frames(1);
      if (!clock) throw InvalidOperationError("No recipe has ended");
      PackedGame::Frames(5);
    }
  };
  MeasureLeftovers(bench, 100, takeApartAndTogether, SoundSources);
}

// Whatever a finger holds, over whatever it points at: what the solvers of cooking add to a frame.
BENCH("a carried food or tool over forty others") {
  CookingRounds rounds;
  // Ten things four times each, in two rows of twenty. Number 25 is sixth in the second row, at x
  // -2.5 and z 0.65.
  std::vector<SolverInput> targets;
  for (const char* thing :
       {"fruit/apple", "dough/flat_dough", "baking/ice_cream", "cakes/cake_large", "cakes/pie", "crockery/glass",
        "mug/mug", "breads/bread_slice", "cakes/cake_small_tin_filled", "larder/egg"})
    for (int i = 0; i < 4; ++i)
      targets.push_back(CookingRounds::Over(
          PackedGame::Put("props/" + std::string(thing),
                          {float(targets.size() % 20) * 0.5f - 5, 0, 0.15f + 0.5f * float(targets.size() / 20)})));
  // Over four held things and forty targets, 160 pairs, the slowest one is kept, while the
  // allocations of all are added up.
  double slowest = 0;
  int64_t allocations = 0;
  for (const char* held : {"fruit/strawberry", "tools/knife", "tools/piping_bag", "crockery/fruit_jug"}) {
    // Plain pointers to solvers that the held thing's handler owns, so it has to stay in the scene
    // while they are asked.
    std::vector<ISolver*> solvers;
    for (const auto& solver :
         PackedGame::Put("props/" + std::string(held), {0, 1.5f, 0.3f}).GetComponent<InteractionHandler>()->Solvers())
      if (dynamic_cast<HoverSolver*>(solver.get())) solvers.push_back(solver.get());
    for (const SolverInput& target : targets) {
      // Asks as for a finger that hovers: the first solver that finds the target compatible is the
      // one that validates it, and the rest are not asked.
      const auto ask = [&] {
        const auto found = std::ranges::find_if(solvers, [&](ISolver* solver) { return solver->IsCompatible(target); });
        return found != solvers.end() && (*found)->ValidateInteraction(target);
      };
      // One question before the timing starts what has to be loaded, and the frames after it let
      // that finish. Neither is in the numbers.
      ask();
      PackedGame::Frames(10);  // what may come of it is loaded
      // Taken after the warming up, so what is counted belongs to the 100 repeated questions.
      const int64_t before = AllocationCount();
      double fastest = 1e9;
      // Five rounds of twenty questions. Dividing by 20 gives the time of one, and the fastest
      // round has the least noise.
      for (int round = 0; round < 5; ++round) {
        const auto begin = std::chrono::steady_clock::now();
        for (int i = 0; i < 20; ++i) ask();
        fastest = std::min(
            fastest, std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - begin).count() / 20);
      }
      slowest = std::max(slowest, fastest);
      allocations += AllocationCount() - before;
      // Lets the solvers forget this target, so that the next one is not met with what they
      // remember.
      for (ISolver* solver : solvers) solver->ClearInformation();
    }
  }
  bench.Amount(0, "allocations", double(allocations));
  bench.Amount(50, "us a frame at most", slowest);
}
