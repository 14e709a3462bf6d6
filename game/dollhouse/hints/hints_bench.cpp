// What it costs to find the three signs to show, among 200 hooks.
#include <chrono>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/registry/registry_service.h"
#include "render/camera.h"
#include "render/screen.h"
#include "tools/bench/bench.h"

// Takes the frame time with a thing held and subtracts the time of the same room with nothing
// held, so only the choosing is left.
BENCH("hints in a full room") {
  GameRun game;
  // Keeps drawing out of the times.
  Screen::IsDrawn = false;
  SceneObject& eye = PutObject("Eye", R"({ "position": [0, 0, -14], "components": { "Camera": { "IsMain": true } } })");
  CoreServices::Own<IRegistryService>(std::make_unique<RegistryService>()).Add("StageCamera", eye);
  PutObject("Hints", R"({ "components": { "GlobalHintService": { "MaxActiveHints": 3 } } })");
  // Twenty columns and ten rows, from -6 to 5.4 across and from -3 to 2.4 up. No hook is more than
  // 6.8 from the middle, well within the default WorldHintRadius of 15.
  for (int i = 0; i < 200; ++i)
    PutObject("Hook",
              R"({ "components": { "CompositeObject": {}, "Anchor": { "AttachingHandler": { "type": "AnchoringHandler",
        "AnchorTags": ["Hangable"], "TagMode": "Or" } }, "HintBehaviour": { "InnerHint": { "type": "AnchorHint",
        "Anchor": "." } }, "ComponentTag": { "Component": "HintBehaviour", "Tag": "GlobalHint" } } })")
        .SetPosition({float(i % 20) * 0.6f - 6, float(i / 20) * 0.6f - 3, 0});
  const auto millisecondsWith = [](const char* tag) {
    SceneObject& held = PutObject("Held", R"({ "components": { "CompositeObject": {}, "Attachment": {},
        "SceneObjectTags": { "Tags": [")" + std::string(tag) +
                                              R"("] } } })");
    const auto frames = [] {
      const auto start = std::chrono::steady_clock::now();
      GameRun::Frames(500);
      return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / 500;
    };
    // The held object exists already, so the two runs differ only by the drag.
    const double idle = frames();
    GameEventDispatcher::DispatchEvent(
        DragAndDropGameEvent{.SceneObjectDragged = held, .Status = DragAndDropStatus::DragStart});
    const double choosing = frames();
    // Without this the first thing would still count as held when the second tag is measured.
    GameEventDispatcher::DispatchEvent(
        DragAndDropGameEvent{.SceneObjectDragged = held, .Status = DragAndDropStatus::DragEnd});
    return choosing - idle;
  };
  // The hooks take this tag, so the search can end at the third sign. With the other one no hook
  // fits, and the search goes through all candidates.
  bench.Amount(0.1, "ms a frame for what fits", millisecondsWith("Hangable"));
  bench.Amount(0.1, "ms a frame for what fits nowhere", millisecondsWith("Food"));
}
