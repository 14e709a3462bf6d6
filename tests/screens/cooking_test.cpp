/*
 * Cuts towers of cakes in the running game and follows, frame by frame, what is saved of the
 * floor. PutTower stacks the layers by their anchors, CakeKnife feeds a hit on one layer to the
 * knife's interaction handler, and SaveFloor turns the stored records into sorted lines that
 * compare as a whole. One test demands that the saved floor changes exactly once during a cut. The
 * other starts the game without the slices of one cake and looks at the layers themselves.
 */
#include <gmock/gmock.h>

#include "game/interaction/solvers/interaction_handler.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/proxies/object_proxy.h"
#include "physics/collider.h"
#include "tests/screens/packed_game.h"

using ::testing::IsEmpty;
using ::testing::SizeIs;

namespace {
// Of everything on the floor but the knife: what the next start would find.
using SavedFloor = std::vector<std::string>;

// Goes depth first: a line for the thing, then its children with this thing's name as their
// carrier. A cake_large at (-1.5, 0, 0.5) gives "cake_large on the floor -150 0 50"; rounding to
// hundredths keeps tiny drift from looking like a new state in most cases.
void AddRecord(const ObjectProxyData& thing, const std::string& carrier, SavedFloor& saved) {
  // Returns before the children are visited, so anything the knife carries is left out with it.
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
  // The order of the files must not matter when two floors are compared with !=, and
  // set_difference in Difference needs sorted input.
  std::ranges::sort(saved);
  return saved;
}

// Equal lines cancel one for one: two before and one now leave one in `gone`. Both floors must
// come sorted, as SaveFloor returns them.
std::string Difference(const SavedFloor& before, const SavedFloor& now) {
  SavedFloor gone, come;
  std::ranges::set_difference(before, now, std::back_inserter(gone));
  std::ranges::set_difference(now, before, std::back_inserter(come));
  return testing::PrintToString(gone) + " became " + testing::PrintToString(come);
}

// The " on " ends the name, so "cake_tall" does not count "cake_tall_tin". An empty name would
// match only lines of nameless things, which is why the tests can pass "" for a missing topper or
// load.
int64_t CountRecords(const SavedFloor& saved, const std::string& name) {
  return std::ranges::count_if(saved, [&](const std::string& line) { return line.starts_with(name + " on "); });
}

// From below; what follows the last layer stands on that.
std::vector<Ref<SceneObject>> PutTower(const std::vector<std::string>& layers, const std::string& topper,
                                       const std::string& load, Vec3 place) {
  std::vector<Ref<SceneObject>> tower;
  // Reads `place` by reference, so each call uses the height that the loop below has reached.
  const auto put = [&](const std::string& name, const char* anchor) {
    const Ref<SceneObject> thing = PackedGame::Put("props/" + name, place + Vec3(0, 1, 0));  // where it touches nothing
    thing->SetPosition(place);
    if (!tower.empty())
      tower.back()->Find(anchor)->GetComponent<IAnchor>()->AddAttachment(*thing->GetComponent<IAttachment>());
    return thing;
  };
  for (const std::string& layer : layers) {
    // `put` runs before push_back, so inside it tower.back() is still the layer underneath. The
    // first layer finds the tower empty and is attached to nothing.
    tower.push_back(put("cakes/" + layer, "Crown"));
    // Three layers stand at 0, 0.165 and 0.33, and what follows them is put at 0.495.
    place.y += 0.165f;
  }
  // Neither the topper nor the load joins `tower`, so both are attached to the last layer, on
  // different anchors, and callers can index the result by layer.
  if (!topper.empty()) put("cakes/" + topper, "Crown");
  if (!load.empty()) put(load, "Top");
  PackedGame::Frames(10);
  return tower;
}

class CakeKnife {
 public:
  // It is held there for a while, and taken away.
  void Cut(const SceneObject& cake, int frames, const std::function<void()>& afterEach) {
    const SolverInput over{.Hit = {.Hit = cake.GetComponent<Collider>()}};
    for (int frame = 0; frame < frames; ++frame) {
      // With 90 frames the knife is over the cake for 40 and gets an empty input for the other 50,
      // so changes that come after it has left are seen too.
      _hand->UpdateInteractions(frame < 40 ? over : SolverInput());
      PackedGame::Frames(1);
      afterEach();
    }
  }

 private:
  Ref<InteractionHandler> _hand =
      PackedGame::Put("props/tools/knife", {0, 1.6f, 0.8f}).GetComponent<InteractionHandler>();
};
}  // namespace

// Whatever frame the app dies in, the next start finds the tower as it stood, or all of its pieces in their places.
TEST(Cooking, ATowerOfCakesIsCutInOneChange) {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(240);
  const struct {
    std::vector<std::string> Layers;
    std::string Topper, Load, LoadName;
  } towers[] = {{{"cake_large", "cake_small", "cake_tall"}, "moon_topper", "", ""},
                {{"cake_small", "cake_tall"}, "", "cakes/cake_tall_tin", "cake_tall_tin"},
                {{"cake_large"}, "candles_topper", "fruit/strawberry", "strawberry"}};
  CakeKnife knife;
  Vec3 place(-1.5f, 0, 0.5f);
  for (const auto& [layers, topper, load, loadName] : towers) {
    SCOPED_TRACE(layers[0] + topper);
    const auto tower = PutTower(layers, topper, load, place);
    // The floor as it stood before the knife came is the first state; each later one is added only
    // when it differs from the one before, so a clean cut leaves exactly two.
    std::vector<SavedFloor> states{SaveFloor()};
    // Half the count picks the middle of three layers, the upper of two and the only one of one,
    // so cuts that start inside, on top and alone are all tried.
    knife.Cut(*tower[layers.size() / 2], 90, [&] {
      if (SavedFloor now = SaveFloor(); now != states.back()) states.push_back(std::move(now));
    });
    ASSERT_EQ(states.size(), 2u) << Difference(states[states.size() - 2], states.back());
    // Compared as a difference because the pieces of earlier towers still lie on the floor. Three
    // layers must add three of each piece.
    for (const char* piece : {"Front", "Left", "Right", "Back"})
      EXPECT_EQ(CountRecords(states[1], piece) - CountRecords(states[0], piece), int64_t(layers.size()));
    for (const std::string& layer : layers) EXPECT_EQ(CountRecords(states[1], layer), 0);
    // A topper ends up once on each of the four pieces, whereas the load below stays a single
    // thing.
    EXPECT_EQ(CountRecords(states[1], topper), topper.empty() ? 0 : 4);
    EXPECT_EQ(CountRecords(states[1], loadName), load.empty() ? 0 : 1);
    // Moves the next tower clear of the pieces just made.
    place.x += 0.7f;
  }
  EXPECT_THAT(game.Errors, IsEmpty());
}

TEST(Cooking, ALayerThatCannotBeCutStaysWholeInItsTower) {
  PackedGame game({.StartScene = "MainFloor", .Without = "props/cakes/cake_small_slices"});
  game.Frames(240);
  // Drops what the start itself reported, perhaps about the slices left out, so that the count at
  // the end is about the cuts alone.
  game.Errors.clear();
  CakeKnife knife;
  for (const float x : {-1.0f, 0.0f}) {
    const auto tower = PutTower({"cake_large", "cake_small", "cake_tall"}, "", "", {x, 0, 0.5f});
    knife.Cut(*tower[0], 90, [] {});
    // These handles turn false once their objects are gone: the layers below and above were cut
    // although the middle one was not.
    EXPECT_FALSE(tower[0] || tower[2]);
    ASSERT_TRUE(tower[1]);
    // The whole layer keeps the height of a second layer, now that the pieces of cake_large are
    // beneath it.
    EXPECT_NEAR(tower[1]->Position().y, 0.165f, 0.01f);
    // What it carries is the four pieces of the layer that stood on it.
    EXPECT_THAT(tower[1]->Find("Top")->GetComponent<IAnchor>()->Attachments(), SizeIs(4));
  }
  // One error for each of the two towers, not one for each frame the knife was held there.
  EXPECT_THAT(game.Errors, SizeIs(2));
}
