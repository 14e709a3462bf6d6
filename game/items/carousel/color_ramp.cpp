/*
 * Gives images dyed copies of their material and finds pairs already made in a list.
 */
#include "game/items/carousel/color_ramp.h"

#include "canvas/graphic.h"

namespace {
struct Dyed {
  Ref<Material> Authored, Copy;
  Ref<Texture> Ramp;
};
std::vector<Dyed> s_dyed;
}  // namespace

void ShowColorRamp(Ref<Image> image, std::string_view property, const Handle<Texture>& ramp) {
  if (!image || !ramp) return;
  std::erase_if(s_dyed, [](const Dyed& dyed) { return !dyed.Authored || !dyed.Copy || !dyed.Ramp; });
  Handle<Material> authored = image->GetMaterial();
  // An image dyed before wears a copy: trace it back to the authored material, or the search below
  // would miss and copy a copy.
  for (const Dyed& dyed : s_dyed)
    if (dyed.Copy.Get() == authored.Get()) authored = dyed.Authored;
  for (const Dyed& dyed : s_dyed)
    if (dyed.Authored.Get() == authored.Get() && dyed.Ramp.Get() == ramp.Get()) return image->SetMaterial(dyed.Copy);
  const Handle<Material> copy = authored->Copy();
  copy->Set(property, ramp);
  s_dyed.push_back({authored, copy, ramp});
  image->SetMaterial(copy);
}
