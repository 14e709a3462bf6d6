#include <gmock/gmock.h>

#include "game/interaction/solvers/interaction_handler.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/record_store.h"
#include "physics/collider.h"
#include "tests/screens/packed_game.h"

using ::testing::IsEmpty;

namespace {
// Of everything on the floor but the knife: what the next start would find.
using SavedFloor = std::vector<std::string>;

void AddRecord(const ObjectProxyData& thing, const std::string& carrier, SavedFloor& saved) {
  if (thing.Name == "knife") return;
  std::ostringstream line;
  line << *thing.Name << " on " << carrier;
  for (int axis = 0; axis < 3; ++axis) line << ' ' << std::lround(thing.Position[axis] * 100);
  saved.push_back(line.str());
  for (const auto& child : thing.ChildrenData) AddRecord(*child, *thing.Name, saved);
}

SavedFloor SaveFloor() {
  RecordStore::Finish();
  SavedFloor saved;
  for (const std::string& file : RecordStore::List("ObjectProxyData/"))
    AddRecord(*ObjectProxyData::Deserialize(*RecordStore::Read(file)), "the floor", saved);
  std::ranges::sort(saved);
  return saved;
}

std::string WhatCame(const SavedFloor& before, const SavedFloor& now) {
  SavedFloor came;
  std::ranges::set_difference(now, before, std::back_inserter(came));
  return testing::PrintToString(came);
}

int64_t CountRecords(const SavedFloor& saved, const std::string& name) {
  return std::ranges::count_if(saved, [&](const std::string& line) { return line.starts_with(name + " on "); });
}
}  // namespace

// Whatever frame the app dies in, the next start finds the tower as it stood, or all of its pieces in their places.
TEST(Cooking, ATowerOfCakesIsCutInOneChange) {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(240);
  const struct {
    std::vector<std::string> Layers;
    std::string Topper, Load;  // on the highest
  } towers[] = {{{"cake_large", "cake_small", "cake_tall"}, "moon_topper", ""},
                {{"cake_small", "cake_tall"}, "", "cake_tall_tin"},
                {{"cake_large"}, "candles_topper", "strawberry"}};
  SceneObject& knife = PackedGame::Put("props/tools/knife", {0, 1.6f, 0.8f});
  const auto hand = knife.GetComponent<InteractionHandler>();
  Vec3 place(-1.5f, 0, 0.5f);
  for (const auto& [layers, topper, load] : towers) {
    SCOPED_TRACE(layers[0] + topper);
    std::vector<SceneObject*> tower;
    const auto put = [&](const std::string& name, const char* anchor) {
      SceneObject& thing = PackedGame::Put((name == "strawberry" ? "props/fruit/" : "props/cakes/") + name,
                                           place + Vec3(0, 0.165f * float(tower.size()), 0));
      if (!tower.empty())
        tower.back()->Find(anchor)->GetComponent<IAnchor>()->AddAttachment(*thing.GetComponent<IAttachment>());
      return &thing;
    };
    for (const std::string& layer : layers) tower.push_back(put(layer, "Crown"));
    if (!topper.empty()) put(topper, "Crown");
    if (!load.empty()) put(load, "Top");
    PackedGame::Frames(10);

    std::vector<SavedFloor> states{SaveFloor()};
    const SolverInput over{.Hit = {.Hit = tower[layers.size() / 2]->GetComponent<Collider>()}};
    for (int frame = 0; frame < 90; ++frame) {
      hand->UpdateInteractions(frame < 40 ? over : SolverInput());
      PackedGame::Frames(1);
      if (SavedFloor now = SaveFloor(); now != states.back()) states.push_back(std::move(now));
    }
    ASSERT_EQ(states.size(), 2u) << WhatCame(states[states.size() - 2], states.back());
    for (const char* piece : {"Front", "Left", "Right", "Back"})
      EXPECT_EQ(CountRecords(states[1], piece) - CountRecords(states[0], piece), int64_t(layers.size()));
    for (const std::string& layer : layers) EXPECT_EQ(CountRecords(states[1], layer), 0);
    EXPECT_EQ(CountRecords(states[1], topper), topper.empty() ? 0 : 4);
    EXPECT_EQ(CountRecords(states[1], load), load.empty() ? 0 : 1);
    place.x += 0.7f;
  }
  EXPECT_THAT(game.Errors, IsEmpty());
}
