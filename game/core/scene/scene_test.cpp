/*
 * Runs the scene helpers against a small rendered world and checks what they leave behind. Each
 * test makes its own RenderFixture first, then builds objects, acts on them and runs frames where
 * work is put off to a later step. Many tests collect callbacks in one string, so a single
 * comparison covers both which ones fired and in what order. Time::Scale is shared by the tests,
 * so whoever changes it has to put it back.
 */
#include <gmock/gmock.h>

#include "data/files.h"
#include "game/core/scene/color_ramp.h"
#include "game/core/scene/editor_only.h"
#include "game/core/scene/gameplay_only_event.h"
#include "game/core/scene/images.h"
#include "game/core/scene/instance_cache.h"
#include "game/core/scene/lights.h"
#include "game/core/scene/lockable_scene_event.h"
#include "game/core/scene/materials.h"
#include "game/core/scene/meshes.h"
#include "game/core/scene/pictures.h"
#include "game/core/scene/renderer_ratio_to_uv.h"
#include "game/core/scene/scene_object_pool.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/scene/shader_switcher.h"
#include "game/core/scene/show_fps.h"
#include "game/core/scene/transform_threshold_events.h"
#include "game/core/set_field_fixture.h"
#include "input/event_system.h"
#include "loop/time.h"
#include "object/log.h"
#include "render/render_fixture.h"
#include "scene/scenes.h"

using ::testing::ElementsAre;

namespace {
// The template is switched off and stands away from the origin, so a test can tell that a copy's
// state and place come from the pool and not from the template.
Ref<SceneObjectPool> MakePool() {
  SceneObject& ball = SceneObject::Create("Ball");
  ball.SetPosition({1, 2, 3});
  ball.SetActive(false);
  SceneObjectPool& pool = SceneObject::Create("Pool").AddComponent<SceneObjectPool>();
  pool.SetTemplate(Ref<SceneObject>(ball));
  return pool;
}

// Writes down the drag messages in the order they arrive. The first also records the name of the
// dragged object, which shows that the event carries it.
class Handful : public Component, public IBeginDrag, public IDrag, public IEndDrag {
 public:
  std::string Heard;
  void OnBeginDrag(const PointerPtr& event) override { Heard += event->Dragged->Name() + " begin "; }
  void OnDrag(const PointerPtr&) override { Heard += "drag "; }
  void OnEndDrag(const PointerPtr&) override { Heard += "end"; }
};
}  // namespace

TEST(SceneObjectPools, HandOutCopiesAndTakeThemBack) {
  RenderFixture fixture;
  const Ref<SceneObjectPool> pool = MakePool();
  std::string heard;
  const auto hear = [&](const char* what) {
    // The sign tells whether the copy was switched on at the moment the listener ran, which shows
    // that the pool's own handlers had already done their work.
    return [&heard, what](Ref<SceneObject> copy) { heard += std::string(what) + (copy->IsActive() ? "+ " : "- "); };
  };
  pool->ActionOnCreate().Add(pool.Get(), hear("create"));
  pool->ActionOnGet().Add(pool.Get(), hear("get"));
  pool->ActionOnRelease().Add(pool.Get(), hear("release"));

  const Ref<SceneObject> ball = pool->Get();
  // No release is heard, although a new copy is put away by the same function that handles
  // releases.
  EXPECT_EQ(heard, "create- get+ ");
  EXPECT_EQ(ball->Name(), "Ball");
  EXPECT_FALSE(ball->Parent());
  EXPECT_EQ(ball->Position(), Vec3());
  // Fill adds to what is there and does not fill up to a total: one copy in use and two new idle
  // ones make three.
  pool->Fill(2);
  EXPECT_EQ(pool->CountAll(), 3);
  EXPECT_EQ(pool->CountActive(), 1);

  ball->GetComponent<SceneObjectPoolTag>()->Release();
  EXPECT_FALSE(ball->IsActive());
  // The direct parent is the container, and the pool's object stands above that.
  EXPECT_EQ(ball->Parent()->Parent(), Ref<SceneObject>(pool->OwnObject()));
  // A copy that is already idle cannot be released a second time.
  EXPECT_THROW(pool->Release(ball), InvalidOperationError);
  // The copy released last comes out first, although two others are waiting.
  EXPECT_EQ(pool->Get(), ball);

  pool->Clear();
  // The idle copies are only marked for destruction, so a frame has to pass. CountAll stays at 3
  // because Clear takes them out as if for use, and the ball in use is untouched.
  fixture.Frame();
  EXPECT_EQ(pool->CountInactive(), 0);
  EXPECT_EQ(pool->CountAll(), 3);
  EXPECT_TRUE(ball);
}

TEST(SceneObjectPools, FillWithTimeAndGoOnAtRest) {
  RenderFixture fixture;
  const Ref<SceneObjectPool> pool = MakePool();
  // Game time stands still, yet the fill goes on because it counts raw time.
  Time::Scale = 0;
  pool->TemporalFill(3, 0.5f);
  // The shorter interval counts from here on. At 0.06 s a frame, three copies at 0.5 s each would
  // take 27 frames, more than the 21 that run before the count is checked.
  pool->TemporalFill(1, 0.1f);  // the target never goes down
  // One frame brings the timer to 0.06, still below 0.1. The second reaches 0.12 and makes a copy,
  // and the timer starts again from 0, so copies come every second frame.
  FrameLoop::RunFrame(0.06f);
  EXPECT_EQ(pool->CountAll(), 0);
  for (int i = 0; i < 20; ++i) FrameLoop::RunFrame(0.06f);
  EXPECT_EQ(pool->CountInactive(), 3);
  // The target is still 3 and already reached, but the count is compared only after a copy is
  // made, so a fourth appears and the fill stops.
  pool->TemporalFill(1, 0.1f);
  for (int i = 0; i < 20; ++i) FrameLoop::RunFrame(0.06f);
  EXPECT_EQ(pool->CountInactive(), 4) << "a fill makes one at least";
  Time::Scale = 1;
}

// Copies and pools that end inside their own callbacks, and together.
TEST(SceneObjectPools, SurviveTheEndOfCopiesAndOfThemselves) {
  RenderFixture fixture;
  Ref<SceneObjectPool> pool = MakePool();
  // This runs after the pool's own handler, so the copy ends while its release is still under way.
  pool->ActionOnRelease().Add(pool.Get(), [](Ref<SceneObject> copy) { DestroyNow(copy); });
  pool->Release(pool->Get());
  // The pool must not hand out the copy that has just ended. It makes a living one, and the dead
  // one does not count as idle.
  const Ref<SceneObject> second = pool->Get();
  ASSERT_TRUE(second);
  EXPECT_EQ(pool->CountInactive(), 0);

  // Ends the pool from inside its own Get, which still has to return.
  pool->ActionOnGet().Add(pool.Get(), [&](Ref<SceneObject>) { DestroyNow(Ref<Object>(pool->OwnObject())); });
  pool->Get();
  fixture.Frame();
  EXPECT_FALSE(pool);
  // The second copy was in use at the scene's root, so it outlives the pool. Its tag now holds an
  // empty reference and Release does nothing; otherwise the copy would be switched off.
  second->GetComponent<SceneObjectPoolTag>()->Release();
  EXPECT_TRUE(second->IsActive()) << "its pool is gone";
}

TEST(SceneObjects, HaveLayersPathsScalesAndBoundsWithAllBelow) {
  RenderFixture fixture;
  SceneObject& top = SceneObject::Create("Top");
  SceneObject& child = SceneObject::Create("Child", top);
  SceneObject& leaf = SceneObject::Create("LEAF", child);
  // Switched off on purpose: the layer has to reach the leaf below it all the same.
  child.SetActive(false);
  ChangeLayersRecursively(top, 7);
  EXPECT_EQ(leaf.Layer(), 7);
  EXPECT_EQ(GetRelativePath(leaf), "Top/Child/LEAF");
  EXPECT_EQ(GetRelativePath(leaf, top), "Child/LEAF");
  // An object given as its own root is not met on the way up, so the whole path comes back.
  EXPECT_EQ(GetRelativePath(child, child), "Top/Child");
  // With case respected only "Child" holds a small l. Ignoring case adds "LEAF", which makes two.
  EXPECT_THAT(FindChildrenByName(top, "l"), ElementsAre(Ref<SceneObject>(child)));
  EXPECT_EQ(FindChildrenByName(top, "L", true).size(), 2u);

  top.SetLocalScale({2, 2, 2});
  SetLossyScale(child, {2, 3, 4});
  // The parent doubles everything, so a world scale of (2, 3, 4) needs half of that locally.
  EXPECT_EQ(child.LocalScale(), Vec3(1, 1.5f, 2));

  EXPECT_EQ(GetCompositeRendererBounds(top, true, Inactive::Include).Size(), Vec3());
  // The quad reaches 1 to each side of x = 11. A lower edge of 10 shows that the origin was not
  // drawn into the box.
  MeshRenderer& away = fixture.Put(fixture.Quad(1), {}, {11, 0, 0});
  const Bounds box = GetCompositeRendererBounds(away.OwnObject());
  EXPECT_EQ(box.Min().x, 10);
  EXPECT_EQ(box.Max().x, 12);
}

TEST(SceneObjects, AndAssetsOfOnesOwnAreDestroyedAtTheFramesEnd) {
  RenderFixture fixture;
  const Handle<Mesh> copy = fixture.Quad()->Copy();
  const Ref<SceneObject> object = SceneObject::Create("Toy");
  Destroy(copy);
  Destroy(object);
  // Both still exist right after the calls. The frame then ends them although the test goes on
  // holding them, so a reference or handle has to be checked before it is used later.
  EXPECT_TRUE(copy && object);
  fixture.Frame();
  EXPECT_FALSE(copy || object);
}

TEST(SceneObjects, CanBeDraggedWithoutAFinger) {
  RenderFixture fixture;
  Handful& toy = SceneObject::Create("Toy").AddComponent<Handful>();
  // There is no event system yet, so nothing is sent. Once one exists, all three messages arrive
  // within the call, without a frame in between.
  SimulateEventSystemDragAndDrop(toy.OwnObject());
  EXPECT_EQ(toy.Heard, "");
  SceneObject::Create("Events").AddComponent<EventSystem>();
  SimulateEventSystemDragAndDrop(toy.OwnObject());
  EXPECT_EQ(toy.Heard, "Toy begin drag end");
}

TEST(Lights, AddUpAtAProbe) {
  RenderFixture fixture;
  Light& lamp = SceneObject::Create("Lamp").AddComponent<Light>();
  // The lamp hangs exactly its range above the probe at the origin, where it is expected to count
  // with 1/26 of its tint.
  lamp.OwnObject().SetPosition({0, lamp.Range, 0});
  Harmonics near, faded;
  near.AddLight({0, 1, 0}, lamp.Tint, 1 / 26.0f);
  // The empty reference has to be skipped. The other one points to the lamp itself, so the kinds
  // set further down are seen through the same array.
  const Ref<Light> lights[] = {lamp, {}};
  faded = WithLights({}, lights, {});
  EXPECT_NEAR(faded.C[0][1], near.C[0][1], 1e-6);
  lamp.Kind = LightKind::Directional;  // shines along +z
  // Light that travels along +z falls on a surface facing -z, so that is the direction asked for.
  EXPECT_GT(WithLights({}, lights, {}).At({0, 0, -1}).x, 1);
  lamp.Kind = LightKind::Spot;
  EXPECT_THROW(WithLights({}, lights, {}), NotSupportedError);
}

TEST(ImageManagers, KeepACamerasPictureToThePixel) {
  RenderFixture fixture;
  fixture.Put(fixture.Quad(), fixture.Paint({1, 0.5f, 0}));
  fixture.Eye->Background = {0, 0, 1, 0.25f};
  const Handle<Texture> taken = ImageManager::RenderToTexture(fixture.Eye, 40, 20, {.RespectAspect = true});
  // 40 by 20 leaves the camera with an aspect of 2, while its target is empty again after the
  // call.
  EXPECT_EQ(fixture.Eye->Aspect(), 2);
  EXPECT_FALSE(fixture.Eye->Target());
  const Picture picture = taken->Pixels();
  // The middle shows the quad and the corner the background. 0.5 * 255 = 127.5 is stored as 128,
  // and the background's alpha of 0.25 as 64.
  EXPECT_EQ(fixture.Pixel(picture, 20, 10), (std::array{255, 128, 0, 255}));
  EXPECT_EQ(fixture.Pixel(picture, 1, 1), (std::array{0, 0, 255, 64}));

  const Handle<RenderTexture> target = RenderTexture::Make({.Width = 2, .Height = 1});
  Clear(*target, Color{1, 0.5f, 0});
  EXPECT_EQ(ToTexture2D(*target)->Pixels().Pixels, (Bytes{255, 128, 0, 255, 255, 128, 0, 255}));
  // With one channel only the red byte of each of the two pixels is left.
  EXPECT_EQ(ToTexture2D(*target, 1)->Pixels().Pixels, (Bytes{255, 255}));
  // The last argument turns linear values into sRGB: 0.5 becomes 188, while 0 and 1 stay where
  // they are.
  EXPECT_EQ(ToTexture2D(*target, 4, false, true)->Pixels().Pixels, (Bytes{255, 188, 0, 255, 255, 188, 0, 255}));
}

TEST(PictureFiles, BecomeTexturesAndFilesAgain) {
  RenderFixture fixture;
  const Handle<Texture> drawn = Texture::Make(64, 64);
  Picture pixels = drawn->Pixels();
  // Red rises by 4 with each pixel of a row, from 0 to 252, so a picture that is shifted or
  // flipped sideways would not compare equal.
  for (size_t i = 0; i < pixels.Pixels.size(); i += 4) pixels.Pixels[i] = uint8_t(i / 4 % 64 * 4);
  drawn->SetPicture(pixels);
  const Request<Bytes> png = Pictures::Encode(*drawn);
  // Encoding is a request that finishes later, so frames have to pass before its result is read.
  fixture.Frame();
  fixture.Frame();
  Bytes half = png.Result();
  half.resize(half.size() / 2);
  // One pixel wider than the largest picture allowed, but only one high and with one channel,
  // which keeps the data small.
  const Bytes huge = EncodePicture({Pictures::Largest + 1, 1, 1, Bytes(Pictures::Largest + 1)}, PictureFormat::Png);

  int errors = 0;
  Log::Written.Add(fixture.Eye.Get(), [&](const LogLine& line) { errors += line.Kind == LogKind::Error; });
  // Files that are cut off, empty or too large give no texture and log one error each. A file that
  // does not exist gives no texture either, but logs nothing.
  const struct {
    const char* Name;
    std::optional<Bytes> File;
    int Width, Errors;
  } cases[] = {{"sound", png.Result(), 64, 0},
               {"half", half, 0, 1},
               {"empty", Bytes(), 0, 1},
               {"huge", huge, 0, 1},
               {"none", {}, 0, 0}};
  for (const auto& one : cases) {
    const std::string path = Files::JoinInside(Files::Path(Folder::Persistent), one.Name);
    if (one.File) Files::Write(path, *one.File);
    errors = 0;
    const Request<Handle<Texture>> load = Pictures::Load(Files::ReadAsync(path), one.Name);
    for (int i = 0; i < 3; ++i) fixture.Frame();
    ASSERT_TRUE(load.IsDone()) << one.Name;
    EXPECT_EQ(load.Result() ? load.Result()->Width() : 0, one.Width) << one.Name;
    EXPECT_EQ(errors, one.Errors) << one.Name;
    if (!one.Width) continue;
    // 64, 32, 16, 8, 4, 2 and 1 make seven levels.
    EXPECT_EQ(load.Result()->MipCount(), 7);
    // A white tint leaves the texture's values as they are, so the screen can be compared byte for
    // byte.
    const Handle<Material> glass = fixture.Paint({1, 1, 1});
    glass->Set("_MainTex", load.Result());
    fixture.Put(fixture.Quad(1), glass);
    fixture.Frame();
    EXPECT_EQ(Screen::Read().Pixels, pixels.Pixels);  // as large as the screen
  }
}

// The cache maps both ways: an asset leads to its one copy, and the copy leads back to the asset.
// The asset itself is not a copy, so asking for its origin gives nothing. A second Dispose throws.
TEST(InstanceCaches, MakeOneCopyOfEachAsset) {
  RenderFixture fixture;
  InstanceCache<Material> cache;
  const Handle<Material> paint = fixture.Paint({1, 0, 0});
  const Handle<Material> own = cache.GetInstance(paint);
  EXPECT_NE(own, paint);
  EXPECT_EQ(cache.GetInstance(paint), own);
  EXPECT_EQ(cache.GetAsset(own), paint);
  EXPECT_FALSE(cache.GetAsset(paint));
  cache.Dispose();
  EXPECT_TRUE(cache.Instances().empty());
  EXPECT_THROW(cache.Dispose(), DisposedError);
}

TEST(Relays, FireOnlyWhenTheyMay) {
  RenderFixture fixture;
  SceneObject& object = SceneObject::Create("Relays");
  std::string heard;
  const auto hear = [&](const char* what) { return [&heard, what] { heard += what; }; };
  GameplayOnlyEvent& started = object.AddComponent<GameplayOnlyEvent>();
  started.EventTriggeredAfterStart.Add(&started, hear("started "));
  // Comes before the first frame, so the component has not started and the call is dropped, not
  // kept for later. Only the call after the frame is heard.
  started.TriggerEvent();
  fixture.Frame();
  started.TriggerEvent();

  LockableSceneEvent& latch = object.AddComponent<LockableSceneEvent>();
  latch.LockedEventFired.Add(&latch, hear("locked "));
  latch.UnlockedEventFired.Add(&latch, hear("open "));
  latch.SetLock("hook");
  // Locks go by name and are not counted: set twice under one name, the latch opens after a single
  // release.
  latch.SetLock("hook");
  latch.TriggerEvent();
  latch.ReleaseLock("hook");
  latch.TriggerEvent();
  EXPECT_EQ(heard, "started locked open ");
}

TEST(TransformThresholds, AreCrossedOnceInEachDirection) {
  RenderFixture fixture;
  SceneObject& object = SceneObject::Create("Box");
  TransformThresholdEvents& watch = object.AddComponent<TransformThresholdEvents>();
  SetField(watch, "MonitoredTransform", Ref<SceneObject>(object));
  SetField(watch, "Property", TransformProperty::LocalRotation);
  SetField(watch, "ThresholdValue", 45.0f);
  std::string heard;
  watch.ThresholdCrossedPositive.Add(&watch, [&] { heard += "+"; });
  watch.ThresholdCrossedNegative.Add(&watch, [&] { heard += "-"; });
  // 50 crosses 45 upwards and 30 downwards. -10 is read as 350 and so crosses upwards again, and
  // 10 comes back down. The space after each frame shows which angle caused which sign.
  for (const float angle : {10.0f, 40.0f, 50.0f, 90.0f, 30.0f, -10.0f, 10.0f}) {
    object.SetLocalAngles({angle, 0, 0});
    fixture.Frame();
    heard += ' ';
  }
  EXPECT_EQ(heard, "  +  - + - ") << "below 0 it goes on from 360";
}

TEST(Materials, ChangeForOneObjectAlone) {
  RenderFixture fixture;
  // Two materials with different shaders: the second has no main colour, so the call on the upper
  // object has to pass over the lower one without giving it a material of its own.
  const Handle<Material> paint = fixture.Paint({1, 0, 0, 1}), plain = fixture.Paint({1, 0, 0, 1}, "copy");
  MeshRenderer& other = fixture.Put(fixture.Quad(), paint);
  MeshRenderer& top = fixture.Put(fixture.Quad(), paint);
  MeshRenderer& below = fixture.Put(fixture.Quad(), plain);
  below.OwnObject().SetParent(top.OwnObject(), Keep::World);
  ChangeShaderMainColorAlpha(top.OwnObject(), 0.5f);
  EXPECT_EQ(top.Materials()[0]->Get<Color>("_Color"), (Color{1, 0, 0, 0.5f}));
  // The other renderer shares the paint. It keeps the same material with full alpha, because the
  // change went into a copy for the upper object.
  EXPECT_EQ(other.Materials()[0], paint);
  EXPECT_EQ(paint->Get<Color>("_Color").A, 1);
  EXPECT_EQ(below.Materials()[0], plain) << "its shader has no colour";

  // The renderer below gets a material with the new shader, while the shared one keeps the old.
  ReplaceShader(top.OwnObject(), Shaders::Find("copy"), Shaders::Find("surface"));
  EXPECT_EQ(below.Materials()[0]->GetShader(), Shaders::Find("surface"));
  EXPECT_EQ(plain->GetShader(), Shaders::Find("copy"));

  // The paint is already on the renderer and the plain one is listed twice, yet each ends up there
  // once. Removing the same list leaves none.
  const Handle<Material> added[] = {paint, plain, plain};
  AddSharedMaterials(other, added);
  EXPECT_THAT(other.Materials(), ElementsAre(paint, plain));
  RemoveSharedMaterials(other, added);
  EXPECT_TRUE(other.Materials().empty());
}

TEST(RendererParts, KeepPatternsShadersAndColors) {
  RenderFixture fixture;
  MeshRenderer& rug = fixture.Put(fixture.Quad(), fixture.Paint({}));
  RendererRatioToUV& ratio = rug.OwnObject().AddComponent<RendererRatioToUV>();
  // The same rug is stretched again and again, so each result has to come from its present size
  // and not build on the former tiling. The square 3 by 3 returns to a full (1, 1).
  for (const auto& [scale, tiling] :
       {std::pair(Vec3(2, 1, 1), Vec2(1, 0.5f)), {{1, 2, 1}, {0.5f, 1}}, {{3, 3, 1}, {1, 1}}}) {
    rug.OwnObject().SetLocalScale(scale);
    ratio.ApplyTiling();
    EXPECT_EQ(Vec2(rug.Materials()[0]->Tiling("_MainTex")), tiling);
  }

  MeshRenderer& lamp = fixture.Put(fixture.Quad(), fixture.Paint({1, 0, 0}));
  ShaderSwitcher& switcher = lamp.OwnObject().AddComponent<ShaderSwitcher>();
  switcher.OriginalShaderName = "unlit";
  switcher.NewShaderName = "surface";
  switcher.MainColor = {0, 1, 0};
  fixture.Frame();
  // Colour and shader are both changed from outside. The shader set is the one named as the
  // original, which is the one the switcher replaces, so the next frame brings back both.
  ChangeShaderMainColor(lamp.OwnObject(), {0, 0, 1});
  lamp.Materials()[0]->SetShader(Shaders::Find("unlit"));
  fixture.Frame();
  EXPECT_EQ(lamp.Materials()[0]->Get<Color>("_Color"), (Color{0, 1, 0}));
  EXPECT_EQ(lamp.Materials()[0]->GetShader()->Name(), "surface");

  const Ref<SceneObject> arrow = SceneObject::Create("Arrow");
  // The object ends while the component wakes, so the reference is empty right after this call,
  // without a frame.
  arrow->AddComponent<EditorOnly>();
  EXPECT_FALSE(arrow);
}

TEST(ColorRamps, ShowOnARendererUntilSwitchedOff) {
  RenderFixture fixture;
  const Handle<ColorRampResource> ramp = MakeAsset<ColorRampResource>("Dusk");
  // Without a gradient there is nothing to draw, so no texture is given.
  EXPECT_FALSE(ramp->GetTexture());
  ramp->SetGradient({.Colors = {{0, {0, 0, 0}}, {1, {1, 1, 1}}}, .Alphas = {}});
  ramp->SetSize(4, 2);
  const Handle<Texture> texture = ramp->GetTexture();
  EXPECT_EQ(ramp->GetTexture(), texture);
  const Picture picture = texture->Pixels();
  // Pixels are sampled at x / 4, so the reds are 0, 64, 128 and 191, and the last one does not
  // reach white.
  for (int x = 0; x < 4; ++x) EXPECT_EQ(fixture.Pixel(picture, x, 1)[0], std::lrint(x * 0.25 * 255));

  const Handle<Material> paint = fixture.Paint({});
  MeshRenderer& sky = fixture.Put(fixture.Quad(), paint);
  // Switched off while the component is added and its fields are set, so it first becomes active
  // with the ramp and the property name in place.
  sky.OwnObject().SetActive(false);
  DynamicColorRamp& shown = sky.OwnObject().AddComponent<DynamicColorRamp>();
  SetField(shown, "Resource", ramp);
  SetField(shown, "TexturePropertyName", std::string("_MainTex"));
  sky.OwnObject().SetActive(true);
  EXPECT_EQ(sky.Materials()[0]->Get<Handle<Texture>>("_MainTex"), texture);
  // The texture went to a material of the renderer's own. The shared paint stays without it and is
  // put back when the component is switched off.
  EXPECT_FALSE(paint->Get<Handle<Texture>>("_MainTex"));
  shown.SetEnabled(false);
  EXPECT_EQ(sky.Materials()[0], paint);
}

TEST(FrameRates, AreShownEachHalfSecond) {
  RenderFixture fixture;
  ShowFPS& display = SceneObject::Create("Rate").AddComponent<ShowFPS>();
  // 29 frames of 1/60 s fall just short of half a second, so there is no text until the thirtieth.
  for (int i = 0; i < 29; ++i) FrameLoop::RunFrame(1 / 60.0f);
  EXPECT_EQ(display.OutputText(), "");
  FrameLoop::RunFrame(1 / 60.0f);
  EXPECT_EQ(display.OutputText(), "60.00 fps 60.00 avg fps");
  for (int i = 0; i < 16; ++i) FrameLoop::RunFrame(1 / 30.0f);
  // The average is taken over the rates of the frames, not over time: (30 * 60 + 16 * 30) / 46 =
  // 49.57, whereas 46 frames in 1.033 s would give about 44.5.
  EXPECT_EQ(display.OutputText(), "30.00 fps 49.57 avg fps");
}

TEST(Meshes, AreMirroredAsCopies) {
  RenderFixture fixture;
  const Handle<Mesh> quad = fixture.Quad();
  const Handle<Mesh> mirrored = MirrorU(*quad, 0, 1);
  // A u of 0 becomes 1 in the copy, while the quad that was passed in keeps its 0.
  EXPECT_EQ(mirrored->Uvs(0)[0], Vec2(1, 0));
  EXPECT_EQ(quad->Uvs(0)[0], Vec2(0, 0));
  EXPECT_THROW(MirrorU(*quad, 0, 8), RangeError);
  const Handle<Texture> texture = MakeAsset<Texture>();
  texture->SetPicture({2, 2, 4, {1, 2, 3, 4, 5, 6, 7, 8, 1, 2, 3, 4, 1, 2, 3, 4}});
  // Three of the four pixels are alike, so two colours remain, in the order in which they first
  // appear.
  EXPECT_THAT(GetPalette32(*texture), ElementsAre(Color32{1, 2, 3, 4}, Color32{5, 6, 7, 8}));
}
