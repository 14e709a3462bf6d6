#include <gmock/gmock.h>

#include "data/files.h"
#include "game/core/scene/color_ramp.h"
#include "game/core/scene/images.h"
#include "game/core/scene/instance_cache.h"
#include "game/core/scene/lights.h"
#include "game/core/scene/relays.h"
#include "game/core/scene/renderer_parts.h"
#include "game/core/scene/scene_object_pool.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/scene/transform_parts.h"
#include "input/event_system.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "render/render_fixture.h"
#include "scene/scenes.h"

using ::testing::ElementsAre;

namespace {
Ref<SceneObjectPool> MakePool() {
  SceneObject& ball = SceneObject::Create("Ball");
  ball.SetPosition({1, 2, 3});
  ball.SetActive(false);
  SceneObjectPool& pool = SceneObject::Create("Pool").AddComponent<SceneObjectPool>();
  pool.SetTemplate(Ref<SceneObject>(ball));
  return pool;
}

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
    return [&heard, what](Ref<SceneObject> copy) { heard += std::string(what) + (copy->IsActive() ? "+ " : "- "); };
  };
  pool->ActionOnCreate().Add(pool.Get(), hear("create"));
  pool->ActionOnGet().Add(pool.Get(), hear("get"));
  pool->ActionOnRelease().Add(pool.Get(), hear("release"));

  const Ref<SceneObject> ball = pool->Get();
  EXPECT_EQ(heard, "create- get+ ");
  EXPECT_EQ(ball->Name(), "Ball");
  EXPECT_FALSE(ball->Parent());
  EXPECT_EQ(ball->Position(), Vec3());
  pool->Fill(2);
  EXPECT_EQ(pool->CountAll(), 3);
  EXPECT_EQ(pool->CountActive(), 1);

  ball->GetComponent<SceneObjectPoolTag>()->Release();
  EXPECT_FALSE(ball->IsActive());
  EXPECT_EQ(ball->Parent()->Parent(), Ref<SceneObject>(pool->OwnObject()));
  EXPECT_THROW(pool->Release(ball), InvalidOperationError);
  EXPECT_EQ(pool->Get(), ball);

  pool->Clear();
  fixture.Frame();
  EXPECT_EQ(pool->CountInactive(), 0);
  EXPECT_EQ(pool->CountAll(), 3);
  EXPECT_TRUE(ball);
}

TEST(SceneObjectPools, FillWithTimeAndGoOnAtRest) {
  RenderFixture fixture;
  const Ref<SceneObjectPool> pool = MakePool();
  Time::Scale = 0;
  pool->TemporalFill(3, 0.5f);
  pool->TemporalFill(1, 0.1f);  // the target never goes down
  FrameLoop::RunFrame(0.06f);
  EXPECT_EQ(pool->CountAll(), 0);
  for (int i = 0; i < 20; ++i) FrameLoop::RunFrame(0.06f);
  EXPECT_EQ(pool->CountInactive(), 3);
  pool->TemporalFill(1, 0.1f);
  for (int i = 0; i < 20; ++i) FrameLoop::RunFrame(0.06f);
  EXPECT_EQ(pool->CountInactive(), 4) << "a fill makes one at least";
  Time::Scale = 1;
}

// Copies and pools that end inside their own callbacks, and together.
TEST(SceneObjectPools, SurviveTheEndOfCopiesAndOfThemselves) {
  RenderFixture fixture;
  Ref<SceneObjectPool> pool = MakePool();
  pool->ActionOnRelease().Add(pool.Get(), [](Ref<SceneObject> copy) { DestroyNow(copy); });
  pool->Release(pool->Get());
  const Ref<SceneObject> second = pool->Get();
  ASSERT_TRUE(second);
  EXPECT_EQ(pool->CountInactive(), 0);

  pool->ActionOnGet().Add(pool.Get(), [&](Ref<SceneObject>) { DestroyNow(Ref<Object>(pool->OwnObject())); });
  pool->Get();
  fixture.Frame();
  EXPECT_FALSE(pool);
  second->GetComponent<SceneObjectPoolTag>()->Release();
  EXPECT_TRUE(second->IsActive()) << "its pool is gone";
}

TEST(SceneObjects, HaveLayersPathsScalesAndBoundsWithAllBelow) {
  RenderFixture fixture;
  SceneObject& top = SceneObject::Create("Top");
  SceneObject& child = SceneObject::Create("Child", top);
  SceneObject& leaf = SceneObject::Create("LEAF", child);
  child.SetActive(false);
  ChangeLayersRecursively(top, 7);
  EXPECT_EQ(leaf.Layer(), 7);
  EXPECT_EQ(GetRelativePath(leaf), "Top/Child/LEAF");
  EXPECT_EQ(GetRelativePath(leaf, top), "Child/LEAF");
  EXPECT_EQ(GetRelativePath(child, child), "Top/Child");
  EXPECT_THAT(FindChildrenByName(top, "l"), ElementsAre(Ref<SceneObject>(child)));
  EXPECT_EQ(FindChildrenByName(top, "L", true).size(), 2u);

  top.SetLocalScale({2, 2, 2});
  SetLossyScale(child, {2, 3, 4});
  EXPECT_EQ(child.LocalScale(), Vec3(1, 1.5f, 2));

  EXPECT_EQ(GetCompositeRendererBounds(top, true, Inactive::Include).Size(), Vec3());
  MeshRenderer& away = fixture.Put(fixture.Quad(1), {}, {11, 0, 0});
  const Bounds box = GetCompositeRendererBounds(away.OwnObject());
  EXPECT_EQ(box.Min().x, 10);
  EXPECT_EQ(box.Max().x, 12);
}

TEST(SceneObjects, CanBeDraggedWithoutAFinger) {
  RenderFixture fixture;
  Handful& toy = SceneObject::Create("Toy").AddComponent<Handful>();
  SimulateEventSystemDragAndDrop(toy.OwnObject());
  EXPECT_EQ(toy.Heard, "");
  SceneObject::Create("Events").AddComponent<EventSystem>();
  SimulateEventSystemDragAndDrop(toy.OwnObject());
  EXPECT_EQ(toy.Heard, "Toy begin drag end");
}

TEST(Lights, AddUpAtAProbe) {
  RenderFixture fixture;
  Light& lamp = SceneObject::Create("Lamp").AddComponent<Light>();
  lamp.OwnObject().SetPosition({0, lamp.Range, 0});
  Harmonics near, faded;
  near.AddLight({0, 1, 0}, lamp.Tint, 1 / 26.0f);
  const Ref<Light> lights[] = {lamp, {}};
  faded = WithLights({}, lights, {});
  EXPECT_NEAR(faded.C[0][1], near.C[0][1], 1e-6);
  lamp.Kind = LightKind::Directional;  // shines along +z
  EXPECT_GT(WithLights({}, lights, {}).At({0, 0, -1}).x, 1);
  lamp.Kind = LightKind::Spot;
  EXPECT_THROW(WithLights({}, lights, {}), NotSupportedError);
}

TEST(ImageManagers, KeepACamerasPictureToThePixel) {
  RenderFixture fixture;
  fixture.Put(fixture.Quad(), fixture.Paint({1, 0.5f, 0}));
  fixture.Eye->Background = {0, 0, 1, 0.25f};
  const Handle<Texture> taken = ImageManager::RenderToTexture(fixture.Eye, 40, 20, {.RespectAspect = true});
  EXPECT_EQ(fixture.Eye->Aspect(), 2);
  EXPECT_FALSE(fixture.Eye->Target());
  const Picture picture = taken->Pixels();
  EXPECT_EQ(fixture.Pixel(picture, 20, 10), (std::array{255, 128, 0, 255}));
  EXPECT_EQ(fixture.Pixel(picture, 1, 1), (std::array{0, 0, 255, 64}));

  const std::string folder = Files::Path(Folder::Persistent) + "/icons/new";
  ImageManager::SaveTextureToDisk(folder, "doll.png", *taken);
  const Handle<Texture> loaded = ImageManager::LoadTextureFromDisk(folder, "doll.png");
  EXPECT_EQ(loaded->Width(), 40);
  EXPECT_EQ(loaded->Pixels().Pixels, picture.Pixels);

  ImageManager::RenameFileFromDisk(folder, "doll.png", folder, "moved.png");
  EXPECT_FALSE(ImageManager::LoadTextureFromDisk(folder, "doll.png"));
  Bytes half = *Files::Read(folder + "/moved.png");
  half.resize(half.size() / 2);
  Files::Write(folder + "/moved.png", half);
  int errors = 0;
  Log::Written.Add(fixture.Eye.Get(), [&](const LogLine& line) { errors += line.Kind == LogKind::Error; });
  EXPECT_FALSE(ImageManager::LoadTextureFromDisk(folder, "moved.png"));
  EXPECT_EQ(errors, 1);
}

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
  started.TriggerEvent();
  fixture.Frame();
  started.TriggerEvent();

  LockableSceneEvent& latch = object.AddComponent<LockableSceneEvent>();
  latch.LockedEventFired.Add(&latch, hear("locked "));
  latch.UnlockedEventFired.Add(&latch, hear("open "));
  latch.SetLock("hook");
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
  const auto set = [&](const char* name, auto value) {
    Types::Of(watch).FindField(name)->Edit(&watch, [&](void* place) { *static_cast<decltype(value)*>(place) = value; });
  };
  set("MonitoredTransform", Ref<SceneObject>(object));
  set("Property", TransformProperty::LocalRotation);
  set("ThresholdValue", 45.0f);
  std::string heard;
  watch.ThresholdCrossedPositive.Add(&watch, [&] { heard += "+"; });
  watch.ThresholdCrossedNegative.Add(&watch, [&] { heard += "-"; });
  for (const float angle : {10.0f, 40.0f, 50.0f, 90.0f, 30.0f, -10.0f, 10.0f}) {
    object.SetLocalAngles({angle, 0, 0});
    fixture.Frame();
    heard += ' ';
  }
  EXPECT_EQ(heard, "  +  - + - ") << "below 0 it goes on from 360";
}
