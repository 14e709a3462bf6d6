/*
 * Fills a room with 250 tagged lamps and measures two look-ups, a part within one prop and the
 * nearest tagged prop, both in time and in memory allocations once they have run before.
 */
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/disposable.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/composites/state_toggle.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/tags/tagged_locator.h"
#include "tools/bench/bench.h"

BENCH("asking a full room for things and parts") {
  GameRun game;
  const TaggedSceneObjectLocator locator;
  Ref<CompositeObject> prop;
  for (int i = 0; i < 250; ++i) {
    SceneObject& object = PutObject("Lamp", R"({ "components": {
      "CompositeObject": {}, "SceneObjectTags": { "Tags": ["Prop"] }, "ToggleState": {}, "StateToggle": {} } })");
    object.SetPosition({float(i), 0, 0});
    prop = object.GetComponent<CompositeObject>();
  }
  const auto findPart = [&] { KeepResult(prop->GetCachedComponent<IDisposable>()); };
  const auto findNearest = [&] { KeepResult(locator.GetNearest(TheatreTags::Prop, {100, 0, 0})); };
  // The first look-up sets up the list of parts, which allocates, so both run once before the
  // count is taken.
  findPart(), findNearest();
  const int64_t before = AllocationCount();
  findPart(), findNearest();
  bench.Amount(0, "allocations", double(AllocationCount() - before));
  bench.Microseconds(0.2, findPart);
  bench.Microseconds(30, findNearest);
}
