/*
 * Checks how scores become levels, how benchmarks are run and remembered, how a tiered feature
 * applies and takes back its setting, and how RenderScale answers to frame times. The tests of
 * levels in service put their own BenchmarkingService in CoreServices and set "performance" to
 * "measured", so that LevelOf goes by scores. RenderScale is fed computed times.
 */
#include <gmock/gmock.h>

#include "data/preferences.h"
#include "device/host.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/set_field_fixture.h"
#include "game/platform/performance/benchmark_asset.h"
#include "game/platform/performance/render_scale.h"
#include "game/platform/performance/tiered_feature.h"
#include "object/type.h"
#include "render/quality.h"

using ::testing::ElementsAre;

namespace {
class FakeBenchmark : public BenchmarkAsset {
 public:
  // Fields are set by their described names. The tiers make 20 and more Medium and 0 to 19 Low, so
  // the default score of 10 is Low.
  explicit FakeBenchmark(const std::string& id, int64_t score = 10, bool fails = false) : _score(score), _fails(fails) {
    SetField<BenchmarkAsset>(*this, "ID", id);
    SetField<BenchmarkAsset>(*this, "GUID", "guid of " + id);
    SetField<BenchmarkAsset>(*this, "Tiers",
                             std::vector<PerformanceTier>{{PerformanceLevel::Medium, 20}, {PerformanceLevel::Low, 0}});
  }
  std::string_view Units() const override { return "points"; }
  int Measured = 0;

 protected:
  void Measure() override {
    ++Measured;
    if (_fails) throw ApplicationError("no room on the disk");
    SetScore(_score);
    OnEnded();
  }

 private:
  int64_t _score;
  bool _fails;
};
}  // namespace

TEST(PerformanceLevel, IsTheHighestWhoseThresholdHolds) {
  using enum ComparisonOperator;
  // The tiers are not sorted, so the result cannot rest on their order. With LEqual 3000 only the
  // threshold 4000 holds, which gives High; -1 would hold for all three and still gives None.
  const std::vector<PerformanceTier> tiers{
      {PerformanceLevel::Medium, 2000}, {PerformanceLevel::Low, 0}, {PerformanceLevel::High, 4000}};
  const struct {
    ComparisonOperator Comparison;
    int64_t Score;
    PerformanceLevel Level;
  } cases[] = {{GEqual, 2000, PerformanceLevel::Medium}, {GEqual, 1999, PerformanceLevel::Low},
               {GEqual, -1, PerformanceLevel::None},     {Greater, 4000, PerformanceLevel::Medium},
               {LEqual, 3000, PerformanceLevel::High},   {LEqual, -1, PerformanceLevel::None}};
  for (const auto& one : cases)
    EXPECT_EQ(BenchmarkAsset::LevelFor(tiers, one.Comparison, one.Score), one.Level) << one.Score;
}

TEST(Benchmarks, MeasureOnceAndNoneStopsTheOthers) {
  const GameRun game;
  Host::Current().Settings.Set("performance", "measured");
  auto& service = CoreServices::Own<IBenchmarkingService>(std::make_unique<BenchmarkingService>());
  const Handle<FakeBenchmark> failing(new FakeBenchmark("Disk", 0, true)), good(new FakeBenchmark("Drawing", 25));
  const Handle<FakeBenchmark> damaged(new FakeBenchmark("Memory"));
  for (const auto& one : {failing, good, damaged}) service.Add(one);
  const Handle<FakeBenchmark> again(new FakeBenchmark("DRAWING"));
  // The ID differs only in case: Add passes over it, AddRange refuses it.
  service.Add(again);
  EXPECT_EQ(service.Benchmarks().size(), 3u);
  EXPECT_THROW(service.AddRange({again}), ArgumentError);
  // Scores are kept under the GUID; this one is not a number.
  Preferences::Set("guid of Memory", "much");
  int ended = 0;
  service.RunAllCompleted.Add(&service, [&] { ++ended; });

  service.RunAll(false);
  EXPECT_EQ(LevelOf("drawing"), PerformanceLevel::Medium);
  EXPECT_EQ(LevelOf("Disk"), PerformanceLevel::None);
  EXPECT_EQ(LevelOf("Memory"), PerformanceLevel::Low) << "a damaged score is measured again";
  service.RunAll(false);
  // The failure left nothing to reuse, so Disk is measured again, while Drawing keeps its stored
  // score until RunAll(true).
  EXPECT_THAT((std::vector{failing->Measured, good->Measured}), ElementsAre(2, 1));
  service.RunAll(true);
  EXPECT_EQ(good->Measured, 2);
  EXPECT_EQ(ended, 3);
  Host::Current().Settings.Set("performance", "high");
  EXPECT_EQ(LevelOf("Disk"), PerformanceLevel::High);
}

TEST(TieredFeature, FollowsTheLevelAndPutsBackWhatItFound) {
  const GameRun game;
  Host::Current().Settings.Set("performance", "measured");
  auto& service = CoreServices::Own<IBenchmarkingService>(std::make_unique<BenchmarkingService>());
  // The service has to be there before the room wakes, as TieredFeature::OnWake gives up without
  // one. The score of 10 gives Low, the tier of the room's entry.
  service.Add(Handle<FakeBenchmark>(new FakeBenchmark(std::string(Benchmarks::Drawing))));
  SceneObject& room = PutObject(
      "Room", R"({ "components": { "ShaderFeature": { "Settings": [{ "Tier": "Low", "MaxDetail": 200 }] } } })");
  EXPECT_EQ(Quality::MaxShaderDetail, 600) << "a device that has not been measured stays as it is";
  service.RunAll(false);
  EXPECT_EQ(Quality::MaxShaderDetail, 200) << "the level came after the room";
  DestroyLater(Ref<SceneObject>(room));
  game.Frames(2);
  EXPECT_EQ(Quality::MaxShaderDetail, 600);
}

TEST(RenderScale, GivesWayToSlowFramesAndComesBack) {
  const GameRun game;
  RenderScale control(MakeAsset<DynamicResolutionSettings>());
  float scale = 1;
  int changes = 0;
  // Frames take as long as their pixels, 10 ms apart.
  const auto run = [&](int frames, double wholePicture) {
    for (int i = 0; i < frames; ++i) {
      control.Count(0.01 + wholePicture * double(scale * scale));
      control.Count(0);  // tells nothing
      const float next = control.Next(scale);
      changes += next != scale;
      scale = next;
    }
  };
  control.Count(0.1);
  run(600, 0.006);
  EXPECT_EQ(changes, 0) << "a single late frame makes no slow room";
  EXPECT_EQ(scale, 1);
  // At scale 1 a frame takes 0.035 s, about 28.6 a second, which moves the scale to about 0.714.
  // There it takes about 0.0228 s, and the step up would be 0.049, just under the smallest, so it
  // stays.
  run(600, 0.025);
  EXPECT_GT(scale, 0.6f);
  EXPECT_LT(scale, 0.9f);
  changes = 0;
  run(3000, 0.025);
  EXPECT_EQ(changes, 0) << "a settled picture does not crawl";
  run(600, 0.2);
  EXPECT_EQ(scale, 0.5f);
  // Going back takes two steps, 0.5 to 0.75 to 1, each after eight calm looks of 30 frames: 480 of
  // these 600.
  run(600, 0.006);
  EXPECT_EQ(scale, 1);
}

TEST(RenderScale, StaysWhereAViewGlidesToAndFroBetweenAFullRoomAndAnEmptyOne) {
  const GameRun game;
  RenderScale control(MakeAsset<DynamicResolutionSettings>());
  float scale = 1;
  int changes = 0, late = 0;
  for (int frame = 0; frame < 3000; ++frame) {
    // The first ten frames take 0.032 s and are all late; the first look then goes to about 0.78,
    // where a full room takes 0.024 s. Eight looks span 240 frames, two whole turns, so the full
    // room always counts.
    const bool isFull = frame / 60 % 2 == 0, isHiccup = frame % 40 == 0;
    const double seconds = (isFull ? 0.012 : 0.007) + 0.02 * double(scale * scale);
    late += seconds > 0.03;
    control.Count(isHiccup ? 0.05 : seconds);
    const float next = control.Next(scale);
    changes += next != scale;
    scale = next;
  }
  EXPECT_LE(changes, 3) << "now at " << scale;
  EXPECT_GT(scale, 0.65f);
  EXPECT_LE(late, 10) << "a new room is not left jerking for a second";
}
