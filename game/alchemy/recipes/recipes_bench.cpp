// What looking for recipes costs while a food is carried over forty others.
#include "game/alchemy/recipes/alchemy_asset_map.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_configuration.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/scene/tags/prop_tags.h"
#include "physics/collider.h"
#include "tools/bench/bench.h"

BENCH("recipes under a carried food") {
  GameRun game;
  const Handle<AlchemyConfiguration> book = MakeAsset<AlchemyConfiguration>();
  const std::vector<Tag>& words = TagsOf(PropTags());
  std::string rows;
  for (int i = 0; i < 160; ++i)
    rows += std::string(i ? ", " : "") + R"({ "Input": [")" + words[size_t(i)].Value() +
            R"(", "Dough"], "Output": ["Pie"] })";
  const Handle<JsonFile> json = MakeAsset<JsonFile>();
  json->ParseFromString(R"({ "Combinations": [)" + rows + "] }");
  book->Reload(json);
  CoreServices::Own<IAlchemyService>(std::make_unique<AlchemyService>(book, MakeAsset<AlchemyAssetMapAsset>()));
  SceneObject::Create("Kitchen").AddComponent<AlchemyCombinationService>();

  std::vector<RayHit> foods;
  for (int i = 0; i < 40; ++i) {
    SceneObject& food = PutObject("Food", R"({ "components": { "BoxCollider": {}, "CompositeObject": {},
        "SceneObjectTags": { "Tags": ["Prop", "Food", "Fruit", ")" +
                                              words[size_t(i) * 4].Value() + R"("] },
        "CombinableBehaviour": { "Tags": "SceneObjectTags" },
        "InteractionHandler": { "Solvers": [{ "type": "AlchemySolver" }] } } })");
    foods.push_back({.Hit = food.GetComponent<Collider>()});
  }
  ISolver& solver = *foods[0].Hit->GetComponent<InteractionHandler>()->Solvers()[0];
  const auto carry = [&] {
    for (size_t i = 1; i < foods.size(); ++i)
      if (solver.IsCompatible({.Hit = foods[i]})) throw InvalidOperationError("whole foods make nothing");
  };
  carry();
  const int64_t before = AllocationCount();
  carry();
  bench.Amount(0, "allocations", double(AllocationCount() - before));
  bench.Microseconds(15, carry);
}
