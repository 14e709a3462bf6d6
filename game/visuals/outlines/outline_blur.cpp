#include "game/visuals/outlines/outline_blur.h"

#include <algorithm>
#include <cmath>

#include "object/type.h"

TYPE(OutlineBlur, "Vantor.Game.Outlines.OutlineBlur") {
  type.Field("Iterations", &OutlineBlur::Iterations).NonNegative();
  type.Field("Offset", &OutlineBlur::Offset).NonNegative();
  type.Field("Downscale", &OutlineBlur::Downscale).NonNegative();
}

static float SpreadOf(Int2 size) {
  constexpr float ReferenceArea = 800 * 480;
  return std::sqrt(float(size.x) * float(size.y) / ReferenceArea);
}

int OutlineBlur::Reach(Int2 size) const {
  float reach = 1;
  for (int pass = 0; pass < Iterations; ++pass) reach += SpreadOf(size) * (Offset + float(pass)) + 1;
  return int(std::ceil(reach * float(std::max(Downscale, 1)))) + 1;
}

DrawTarget OutlineBlur::Record(CommandList& commands, DrawTarget picture, DrawTarget other, Int2 size) const {
  const float scale = SpreadOf(size);
  const Handle<Material> blur = Material::Make("blur");
  for (int pass = 0; pass < Iterations; ++pass) {
    PropertyBlock spread;
    spread.Set("_Offset", scale * (Offset + float(pass)));
    commands.Blit(picture, other, blur, spread);
    std::swap(picture, other);
  }
  return picture;
}
