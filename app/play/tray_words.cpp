// seek item:Lettuce      pulls the tray sideways until a finger can reach this tile
#include "app/play/player.h"
#include "canvas/canvas.h"
#include "canvas/scroll_view.h"
#include "render/camera.h"

namespace {
constexpr int LongestTray = 20;                               // pulls
constexpr float Left = 0.2f, Right = 0.75f;                   // of the row
constexpr double PullSeconds = 0.5, FingerRestSeconds = 0.3;  // a finger that has rested gives no swing

// In the middle of its height, on the screen.
Vec2 PlaceIn(const ScrollView& row, float along) {
  const std::array<Vec3, 4> corners = row.Viewport->Corners();
  const Ref<Camera> camera = Canvas::Above(row.OwnObject())->EventCamera();
  const auto seen = [&](Vec3 corner) { return Vec2(camera ? camera->WorldToScreen(corner) : corner); };
  return glm::mix(seen(corners[0]), seen(corners[2]), Vec2(along, 0.5f));
}

const PlayCommand s_seek("seek", [](Words& words) -> Action {
  return [tile = Target::Read(words)](Player& player) {
    player.AwaitRest();
    for (int pulls = 0; pulls < LongestTray && !TouchPoint(*tile.Need()); ++pulls) {
      const Ref<SceneObject> shown = tile.Need();
      const Ref<ScrollView> row = shown->GetAbove<ScrollView>();
      if (!row) break;
      const bool isFurtherRight = shown->Position().x > row->OwnObject().Position().x;
      player.FingerDown(0, PlaceIn(*row, isFurtherRight ? Right : Left));
      player.FingerMove(0, PlaceIn(*row, isFurtherRight ? Left : Right), PullSeconds);
      player.Wait(FingerRestSeconds);
      player.FingerUp(0);
      player.Wait(FingerRestSeconds);
    }
    tile.Touch();  // says what is in the way
  };
});
}  // namespace
