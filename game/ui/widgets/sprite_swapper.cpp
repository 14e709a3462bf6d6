#include "game/ui/widgets/sprite_swapper.h"

#include "object/type.h"

TYPE(SpriteSwapper, "Vantor.UI.Components.SpriteSwapper") {
  type.Base<Component>();
  type.Field("Image", &SpriteSwapper::_image);
  type.Field("Sprites", &SpriteSwapper::_sprites);
  type.Field("Index", &SpriteSwapper::_index);
  type.Method("Next", &SpriteSwapper::Next);
  type.Method("Previous", &SpriteSwapper::Previous);
}

void SpriteSwapper::Step(int by) {
  if (_sprites.empty()) return;
  const int count = int(_sprites.size());
  _index = ((_index + by) % count + count) % count;
  if (_image && _sprites[size_t(_index)]) _image->SetPicture(_sprites[size_t(_index)]);
}
