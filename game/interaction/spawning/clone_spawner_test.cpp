#include <gtest/gtest.h>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "data/crypto.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/interaction/spawning/clone_spawner.h"
#include "game/interaction/spawning/spawnable_provider.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/object_proxy.h"
#include "input/event_system.h"
#include "object/type.h"
#include "scene/scenes.h"

namespace {
// Tells what fingers do to it.
struct Fruit : Component, IBeginDrag, IDrag, IEndDrag {
  static inline std::string s_told;
  void OnBeginDrag(const PointerPtr&) override { s_told += "taken "; }
  void OnDrag(const PointerPtr&) override {}
  void OnEndDrag(const PointerPtr&) override { s_told += "dropped "; }
};

std::string Id(const std::string& path) { return '"' + GuidOfPath(path).Digits() + '"'; }

struct Fruits : AssetFixture {  // a pear has no content
  Fruits() {
    for (const std::string kind : {"apple", "pear"})
      Add<Template>(kind, R"({ "components": { "CompositeObjectProxy": { "AssetReference": )" + Id(kind + ".content") +
                              R"(, "PrefabReference": )" + Id(kind) + " } } }");
    Add<Template>("apple.content", R"({ "active": false, "components": { "CompositeObject": {}, "Fruit": {} } })");
    Use();
  }
};
}  // namespace

TYPE(Fruit, "Test.Spawning.Fruit") { type.Base<Component>(); }

TEST(SpawnableProvider, HandsOutInItsManner) {
  GameRun game;
  const auto take = [](const std::string& manner, int count) {
    SpawnableProvider& provider =
        *PutObject("Provider",
                   R"({ "components": { "SpawnableProvider": { "Spawnables": ["0", "1", "2"])" + manner + " } } }")
             .GetComponent<SpawnableProvider>();
    EXPECT_EQ(provider.GetSpawnableAssetReferences().size(), 3u);
    const auto next = [&] { return provider.TryGetNext()->AssetReference().Text().value(); };
    std::string taken;
    for (int i = 0; i < count; ++i) taken += next();
    provider.SetIndex(-5);
    taken += ' ' + next();
    provider.SetIndex(99);
    return taken + next();
  };
  EXPECT_EQ(take("", 4), "0120 02");
  EXPECT_EQ(take(R"(, "Sequential": false)", 3), "000 02");
  std::string bag = take(R"(, "Randomize": true)", 6);
  std::sort(bag.begin(), bag.begin() + 3);
  std::sort(bag.begin() + 3, bag.begin() + 6);
  EXPECT_EQ(bag.substr(0, 6), "012012") << "each once before any comes again";
}

TEST(CloneSpawner, PutsANewThingIntoTheFingerThatPulls) {
  const Fruits fruits;
  GameRun game;
  SceneObject::Create("Events").AddComponent<EventSystem>();
  SceneObject& basket = PutObject("Basket", R"({
    "components": { "PointerTrigger": { "EventMask": ["DragStarted"] }, "CloneSpawner": {},
                    "SpawnableProvider": { "Spawnables": [)" +
                                                Id("apple") + ", " + Id("pear") + ", " + Id("none") + R"(] } },
    "wire": [{ "on": "PointerTrigger.DragStarted", "call": "CloneSpawner.OnDisplayItemTrigger" }] })");
  basket.SetPosition({1, 2, 3});
  CloneSpawner& spawner = *basket.GetComponent<CloneSpawner>();
  std::vector<Ref<SceneObject>> spawned;
  spawner.ObjectSpawned.Add(&spawner, [&](Ref<SceneObject> clone) { spawned.push_back(clone); });
  const auto pull = [&](int frames, bool lifts) {
    Fruit::s_told.clear();
    const auto finger = std::make_shared<PointerEvent>();
    Send<IBeginDrag>(basket, finger);
    EXPECT_TRUE(finger->Dragging || frames == 1);
    if (lifts) finger->Dragging = false;
    game.Frames(frames);
    return finger;
  };

  const PointerPtr finger = pull(1, false);
  pull(1, false);  // nothing, while it is on its way
  game.Frames(20);
  ASSERT_EQ(spawned.size(), 1u);
  EXPECT_EQ(finger->Dragged, spawned[0]);
  EXPECT_EQ(Fruit::s_told, "taken ");
  EXPECT_TRUE(Same(spawned[0]->Position(), Vec3(1, 2, 3)));
  EXPECT_TRUE(RecordStore::Exists(ObjectProxyData::GetFilePath(spawned[0]->GetAbove<ObjectProxy>()->ID())));

  game.Frames(20);
  for (int i = 0; i < 2; ++i) pull(40, false);  // a pear that nobody can see, and what there is not
  EXPECT_EQ(spawned.size(), 1u);
  EXPECT_EQ(Scenes::FindAll<ObjectProxy>().size(), 1u);

  pull(40, true);
  ASSERT_EQ(spawned.size(), 2u);
  EXPECT_EQ(Fruit::s_told, "taken dropped ");
}
