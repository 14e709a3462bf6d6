// seek item:Lettuce      pulls the tray sideways until a finger can reach this tile
#include "app/play/player.h"
#include "render/screen.h"

namespace {
constexpr int LongestTray = 20;                               // pulls
constexpr float Left = 0.25f, Right = 0.7f, TileRow = 0.05f;  // of the screen
constexpr double PullSeconds = 0.5, RestSeconds = 0.3;        // a finger that has rested gives no swing

const PlayCommand s_seek("seek", [](Words& words) -> Action {
  return [tile = Target::Read(words)](Player& player) {
    player.AwaitRest();
    const Vec2 screen(Screen::Size());
    for (int pulls = 0; pulls < LongestTray && !TouchPoint(*tile.Need()); ++pulls) {
      const Ref<SceneObject> shown = tile.Need(), row = shown->Parent(), window = row ? row->Parent() : row;
      const bool isFurtherRight = window && shown->Position().x > window->Position().x;
      player.FingerDown(0, screen * Vec2(isFurtherRight ? Right : Left, TileRow));
      player.FingerMove(0, screen * Vec2(isFurtherRight ? Left : Right, TileRow), PullSeconds);
      player.Wait(RestSeconds);
      player.FingerUp(0);
      player.Wait(RestSeconds);
    }
    tile.Touch();  // says what is in the way
  };
});
}  // namespace
