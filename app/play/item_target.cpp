// item:SoupBowl    the tile of the trays that offers it; item:soup_bowl is understood, too, as its file is called
#include <algorithm>

#include "app/play/player.h"
#include "data/text.h"
#include "game/items/carousel/carousel.h"
#include "scene/scenes.h"

namespace {
bool IsSameName(std::string a, std::string b) {
  for (std::string* name : {&a, &b}) std::erase(*name, '_');
  return Compare(a, b, TextOrder::IgnoreCase) == 0;
}

const PlayPrefix s_item("item", [](const std::string& id) {
  std::vector<Ref<SceneObject>> found;
  for (const Ref<SceneObject>& root : Scenes::Roots())
    for (const Ref<Carousel>& tray : root->GetAllBelow<Carousel>())
      for (const Ref<ICarouselItem>& tile : tray->DisplayedItems())
        if (tile && IsSameName(tile->Id(), id) && tile->Transform().IsActive()) found.push_back(tile->Transform());
  return found;
});
}  // namespace
