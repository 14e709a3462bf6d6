// What children make clothes of: each cut as it lies packed.
#include <gtest/gtest.h>

#include "assets/assets.h"
#include "game/designer/rendering/garment_builder.h"
#include "render/renderer.h"
#include "scene/template.h"
#include "tests/screens/packed_game.h"

// Dolls are small, and so are fingers: whatever can be changed is met from in front or from behind.
TEST(Designs, AreWithinReachOfAFinger) {
  const PackedGame game({});
  for (const std::string name : {"dress", "dungarees", "jumper", "t_shirt", "trousers", "skirt"}) {
    SCOPED_TRACE(name);
    const auto cut = Packaged::Find<ClothingDesignerTemplate>("clothes/designs/" + name);
    ASSERT_TRUE(cut);
    EXPECT_EQ(cut->CustomizationAssets.size(), 8u);
    SceneObject& model = Copy(Packaged::Find<Template>("clothes/designs/" + name)->Root());
    auto& builder = SceneObject::Create("Builder").AddComponent<ClothingDesignerClothingBuilder>();
    builder.SetTemplate(cut);
    builder.Follow(model.GetBelow<SkinnedMeshRenderer>());
    // Dolls front +z.
    const auto meets = [&](std::optional<Vec3> place, auto fits) {
      for (const float way : {-1.0f, 1.0f})
        if (const RayHit hit = place ? builder.Touch({*place - Vec3(0, 0, way), {0, 0, way}}) : RayHit();
            hit && fits(hit.Uv))
          return true;
      return false;
    };
    for (int i = 0; i < int(builder.Colors().size()); ++i)
      EXPECT_TRUE(meets(builder.WhereIsColor(i), [&](Vec2 uv) { return builder.ColorSlotAt(uv) == i; })) << "dye " << i;
    EXPECT_GE(builder.DecalCapacity(), 2);
    for (int i = 0; i < builder.DecalCapacity(); ++i)
      EXPECT_TRUE(meets(builder.WhereIsDecal(i), [&](Vec2 uv) { return builder.DecalSlotAt(uv) == i; }))
          << "sticker " << i;
  }
}
