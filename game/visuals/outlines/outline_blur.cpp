#include "game/visuals/outlines/outline_blur.h"

#include <cmath>

#include "object/type.h"

TYPE(OutlineBlur, "Vantor.Game.Outlines.OutlineBlur") {
  type.Field("Iterations", &OutlineBlur::Iterations).NonNegative();
  type.Field("Offset", &OutlineBlur::Offset).NonNegative();
  type.Field("Downscale", &OutlineBlur::Downscale).NonNegative();
}

DrawTarget OutlineBlur::Record(CommandList& commands, DrawTarget picture, DrawTarget other, Int2 size) const {
  constexpr float ReferenceArea = 800 * 480;
  const float scale = std::sqrt(float(size.x) * float(size.y) / ReferenceArea);
  const Handle<Material> blur = Material::Make("blur");
  for (int pass = 0; pass < Iterations; ++pass) {
    PropertyBlock spread;
    spread.Set("_Offset", scale * (Offset + float(pass)));
    commands.Blit(picture, other, blur, spread);
    std::swap(picture, other);
  }
  return picture;
}
