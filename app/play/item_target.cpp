// item:Mug        the tile of the trays that offers it
#include "app/play/player.h"
#include "game/items/carousel/carousel.h"
#include "scene/scenes.h"

namespace {
const PlayPrefix s_item("item", [](const std::string& id) {
  std::vector<Ref<SceneObject>> found;
  for (const Ref<SceneObject>& root : Scenes::Roots())
    for (const Ref<Carousel>& tray : root->GetAllBelow<Carousel>())
      for (const Ref<ICarouselItem>& tile : tray->DisplayedItems())
        if (tile && tile->Id() == id && tile->Transform().IsActive()) found.push_back(tile->Transform());
  return found;
});
}  // namespace
