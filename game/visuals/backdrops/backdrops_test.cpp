/*
 * Checks that a picture of a room outlives the room, and that a fade is told of only when it runs
 * to its end. The eye sees the room, a disabled camera takes the picture, and a third camera draws
 * it over the eye's view. The tests run frames by count and look at the middle pixel or at the
 * words gathered in Told.
 */
#include <gtest/gtest.h>

#include "game/core/set_field_fixture.h"
#include "game/visuals/backdrops/blur_screenshot_controller.h"
#include "render/render_fixture.h"

namespace {
// A second camera looks at the picture of what the first one sees.
struct BackdropTest : testing::Test, RenderFixture {
  BackdropTest() {
    // A quarter of 321 is 80.25, so the picture becomes 81 by 60 and its shape is not quite the
    // screen's.
    Screen::SetSize({321, 240});
    Camera& blurred = SceneObject::Create("Blurred").AddComponent<Camera>();
    blurred.SetEnabled(false);
    // Drawn after the eye and clearing depth alone, so the eye's view stays wherever the surface
    // is transparent.
    Before.Depth = Eye->Depth + 1;
    Before.Clear = ClearMode::Depth;
    // Layer 9 is kept from the eye and the blur camera, so a picture cannot end up inside itself.
    Before.Mask = LayerMask::Of(9);
    Eye->Mask = LayerMask::AllBut(9);
    blurred.Mask = Eye->Mask;
    SceneObject& surface = SceneObject::Create("Surface", Before.OwnObject());
    surface.SetLocalPosition({0, 0, 5});
    surface.SetLayer(9);
    MeshRenderer& seen = surface.AddComponent<MeshRenderer>();
    seen.SetMesh(Quad());
    seen.SetMaterials({Material::Make("sprite")});
    SetField(Backdrop, "BackgroundRenderer", Ref<Renderer>(seen));
    SetField(Backdrop, "BlurCamera", Ref<Camera>(blurred));
    Backdrop.Shown.Add(&Backdrop, [this] { Told += "shown "; });
    Backdrop.Hidden.Add(&Backdrop, [this] { Told += "hidden "; });
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) Frame();
  }
  bool IsRedSeen() { return Pixel(Screen::Read(), 160, 120)[0] > 200; }

  Camera& Before = SceneObject::Create("Before").AddComponent<Camera>();
  BlurScreenshotController& Backdrop = SceneObject::Create("Backdrop").AddComponent<BlurScreenshotController>();
  std::string Told;
};
}  // namespace

TEST_F(BackdropTest, KeepsTheRoomAsItWas) {
  MeshRenderer& wall = Put(Quad(), Paint(Red));
  Backdrop.PrepareBlur(*Eye);
  DestroyNow(wall.OwnObject());
  Frames(2);
  EXPECT_FALSE(IsRedSeen() || Backdrop.IsScreenshotShown());
  Backdrop.Show();
  Frames(30);
  EXPECT_TRUE(IsRedSeen());
  EXPECT_EQ(Told, "shown ");
  Backdrop.Hide();
  Frames(30);
  EXPECT_FALSE(IsRedSeen());
  EXPECT_EQ(Told, "shown hidden ");
}

TEST_F(BackdropTest, TellsOnlyHowItEnds) {
  Backdrop.Show();  // nothing has been taken
  Backdrop.PrepareBlur(*Eye);
  Backdrop.Show();
  // Too few frames to end the fade: Hide stops it, and "shown " is not told.
  Frames(5);
  Backdrop.Hide();
  Frames(30);
  EXPECT_EQ(Told, "hidden ");
  Backdrop.Show();
  Frames(5);
  DestroyNow(Backdrop);
  Frames(30);
  EXPECT_EQ(Told, "hidden ");
}
