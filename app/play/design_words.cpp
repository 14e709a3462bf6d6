// The garment that a child is making:
//   expect dyed 0 E98B6FFF                     its first dye; "linen": undyed
//   expect printed TextilePattern_Hearts       "plain": no print
//   expect inked FFFDF7FF                      that print's colour
//   expect sewn 1 TextileDecal_Heart           the second place for stickers; "free": none is there
#include "app/play/player.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/widgets/carousel.h"
#include "scene/scenes.h"

namespace {
template <class Look>
Check Compare(Words& words, bool hasSlots, Look look) {
  const int slot = hasSlots ? int(words.Number()) : 0;
  const std::string expected = words.Next("what lies there").Text;
  return [=](Player&) {
    for (const Ref<SceneObject>& root : Scenes::Roots())
      if (const auto builder = root->GetBelow<ClothingDesignerClothingBuilder>()) {
        const std::string found = look(*builder, slot);
        return Finding{found == expected, "it is " + found};
      }
    return Finding{false, "nothing is being made"};
  };
}

const PlayCondition s_dyed("dyed", [](Words& words) {
  return Compare(words, true, [](const ClothingDesignerClothingBuilder& garment, int slot) {
    return garment.IsDefaultColor(slot) ? "linen" : ClothingDesignerCarouselCell::IdOf(garment.GetColor(slot));
  });
});
const PlayCondition s_printed("printed", [](Words& words) {
  return Compare(words, false, [](const ClothingDesignerClothingBuilder& garment, int) {
    const ClothingDesignerPattern* print = garment.TryGetPattern(0);
    return print && !IsEmptyChoice(print->ID) ? print->ID : "plain";
  });
});
const PlayCondition s_inked("inked", [](Words& words) {
  return Compare(words, false, [](const ClothingDesignerClothingBuilder& garment, int) {
    const ClothingDesignerPattern* print = garment.TryGetPattern(0);
    return print && !IsEmptyChoice(print->ID) ? ClothingDesignerCarouselCell::IdOf(print->Colors.front()) : "plain";
  });
});
const PlayCondition s_sewn("sewn", [](Words& words) {
  return Compare(words, true, [](const ClothingDesignerClothingBuilder& garment, int slot) {
    return garment.IsDefaultDecal(slot) ? "free" : garment.TryGetDecal(slot)->ID;
  });
});
}  // namespace
