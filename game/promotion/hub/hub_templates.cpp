/*
 * Builds the paths of the hub's templates from the shape of the screen.
 */
#include "game/promotion/hub/hub_templates.h"

#include "object/type.h"
#include "render/screen.h"

// Find uses these names as folder names, so they must match the folders of the templates.
TYPE(PlayerAspect, "Vantor.VantorNetwork.PlayerAspect") {
  type.Member("None", PlayerAspect::None);
  type.Member("_4x3", PlayerAspect::_4x3);
  type.Member("_2x1", PlayerAspect::_2x1);
  type.Member("_16x9", PlayerAspect::_16x9);
  type.Member("_3x4", PlayerAspect::_3x4);
  type.Member("_1x2", PlayerAspect::_1x2);
  type.Member("_9x16", PlayerAspect::_9x16);
}

PlayerAspect AspectOf(Vec2 screen) {
  const bool isUpright = screen.x < screen.y;
  // Long side by short side, so both orientations share the limits: 1920 by 1080 gives 1.78 and
  // _16x9, 1080 by 1920 gives _9x16. A square counts as landscape, _4x3.
  const float ratio = isUpright ? screen.y / screen.x : screen.x / screen.y;
  if (ratio >= 2) return isUpright ? PlayerAspect::_1x2 : PlayerAspect::_2x1;
  if (ratio >= 1.77f) return isUpright ? PlayerAspect::_9x16 : PlayerAspect::_16x9;
  return isUpright ? PlayerAspect::_3x4 : PlayerAspect::_4x3;
}

namespace HubTemplates {
namespace {
Paths Find(const std::string& folder, const std::string& name) {
  const Vec2 screen(Screen::Size());
  const bool isUpright = screen.x < screen.y;
  const std::string path = folder + (isUpright ? "/Portrait/" : "/Landscape/");
  // The second path is the plainest shape of the same orientation: _9x16 comes with _3x4. On a 4:3
  // screen both paths are the same.
  return {path + std::string(Types::NameOf(AspectOf(screen))) + '/' + name,
          path + (isUpright ? "_3x4/" : "_4x3/") + name};
}
}  // namespace

Paths Window() { return Find("Prefabs/Hub", "VantorNetworkHubMoreVantor"); }
Paths View(const std::string& name) { return Find("Prefabs/Layouts", name); }
}  // namespace HubTemplates
