#include "animation/clip.h"

#include <gtest/gtest.h>

#include "animation/clip_player.h"
#include "animation/clip_text.h"
#include "animation/clip_tracks.h"
#include "animation/packed_clip.h"
#include "animation/timeline.h"
#include "animation/tween.h"
#include "authored/node_text.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/type.h"
#include "scene/scenes.h"

namespace {
struct Lantern : Component {
  float Brightness = 1;
  int Pieces = 3;
  bool IsLit = false;
  Color Tint;
  std::string Heard;
  int Animated = 0;
  void Ring(int times) { Heard += std::to_string(times); }
  void Chime(const std::string& tone) { Heard += tone; }
  void OnFieldsAnimated() override { ++Animated; }
};

KeyTrack Track(std::string path, ClipTarget::Kind what, std::vector<float> times, std::vector<Vec4> values) {
  return {{std::move(path), what}, false, std::move(times), std::move(values)};
}
KeyTrack FieldTrack(std::string field, std::vector<float> times, std::vector<float> values) {
  KeyTrack track{
      {"Lantern", ClipTarget::Field, "Test.Animation.Lantern", std::move(field)}, false, std::move(times), {}};
  for (const float value : values) track.Values.emplace_back(value, 0, 0, 0);
  return track;
}
Vec4 Turned(float degrees) {
  const Quat turn = FromAngles({0, degrees, 0});
  return {turn.x, turn.y, turn.z, turn.w};
}

struct Clips : testing::Test {
  Session Whole;
  SceneObject& Prop = SceneObject::Create("Prop");
  SceneObject& Lid = SceneObject::Create("Lid", Prop);
  Lantern& Light = SceneObject::Create("Lantern", Prop).AddComponent<Lantern>();
  ClipPlayer& Player = Prop.AddComponent<ClipPlayer>();
  Handle<AnimationClip> Add(const char* name, float length, WrapMode wrap, std::vector<KeyTrack> tracks,
                            std::vector<ClipEvent> events = {}) {
    Player.Clips.push_back(AnimationClip::Make(name, length, wrap, std::move(tracks), std::move(events)));
    return Player.Clips.back();
  }
};
}  // namespace

TYPE(Lantern, "Test.Animation.Lantern") {
  type.Base<Component>();
  type.Field("Brightness", &Lantern::Brightness);
  type.Field("Pieces", &Lantern::Pieces);
  type.Field("IsLit", &Lantern::IsLit);
  type.Field("Tint", &Lantern::Tint);
  type.Method("Ring", &Lantern::Ring);
  type.Method("Chime", &Lantern::Chime);
}

TEST_F(Clips, DriveBonesFieldsAndSwitches) {
  KeyTrack active{{"Lid", ClipTarget::Active}, true, {0, 0.5f}, {Vec4(1), Vec4(0)}};
  Add("Open", 1, WrapMode::Once,
      {Track("Lid", ClipTarget::Rotation, {0, 1}, {Turned(0), -Turned(90)}),  // the other half: still a quarter turn
       Track("Lid", ClipTarget::Position, {0}, {{1, 2, 3, 0}}), Track("Nobody", ClipTarget::Scale, {0}, {Vec4(2)}),
       FieldTrack("Brightness", {0, 1}, {1, 5}), FieldTrack("Pieces", {0, 1}, {0, 10}),
       FieldTrack("IsLit", {0, 1}, {0, 1}), FieldTrack("Tint.a", {0, 1}, {1, 0}), active});
  ASSERT_TRUE(Player.Play("Open"));
  EXPECT_FALSE(Player.Play("Close"));
  FrameLoop::RunFrame(0.25f);
  EXPECT_NEAR(Lid.LocalAngles().y, 22.5f, 0.5f);
  EXPECT_EQ(Lid.LocalPosition(), Vec3(1, 2, 3));
  EXPECT_FLOAT_EQ(Light.Brightness, 2);
  EXPECT_EQ(Light.Pieces, 3) << "2.5 rounded";
  EXPECT_FALSE(Light.IsLit);
  EXPECT_FLOAT_EQ(Light.Tint.A, 0.75f);
  EXPECT_EQ(Light.Animated, 1);
  EXPECT_TRUE(Lid.IsActive());
  FrameLoop::RunFrame(0.25f);
  EXPECT_FALSE(Lid.IsActive());
  EXPECT_TRUE(Light.IsLit);
  FrameLoop::RunFrame(1);
  EXPECT_FALSE(Player.IsPlaying());
  EXPECT_NEAR(Lid.LocalAngles().y, 90, 0.1f);
}

// What a clip calls must not depend on how long the frames are, nor get lost at its ends.
TEST_F(Clips, EventsPassOnce) {
  const std::vector<ClipEvent> events = {{0, "Chime", "a"}, {0.5f, "Ring", int32_t(5)}, {1, "Chime", "z"}};
  struct Case {
    WrapMode Wrap;
    float Speed;
    const char* Heard;
  };
  for (const Case& one : {Case{WrapMode::Once, 1, "a5z"},
                          {WrapMode::Once, -1, "z5a"},
                          {WrapMode::Loop, 1, "a5za5za5"},
                          {WrapMode::PingPong, 1, "a5z5a5"},
                          {WrapMode::ClampForever, 1, "a5z"}}) {
    for (const float frame : {0.05f, 0.25f, 2.7f}) {
      Light.Heard.clear();
      ClipPlayer& player = Light.OwnObject().AddComponent<ClipPlayer>();
      player.Clips = {AnimationClip::Make("Chimes", 1, one.Wrap, {}, events)};
      player.Speed = one.Speed;
      player.Play("Chimes");
      for (float run = 0; run < 2.69f; run += frame) FrameLoop::RunFrame(frame);
      EXPECT_EQ(Light.Heard, one.Heard) << int(one.Wrap) << " at " << frame;
      DestroyNow(player);
    }
  }
}

TEST_F(Clips, HeldStoppedAndPlayedAutomatically) {
  Add("Swing", 1, WrapMode::Loop, {Track("Lid", ClipTarget::Position, {0, 1}, {Vec4(0), Vec4(1, 0, 0, 0)})});
  Player.Default = Player.Clips[0];
  Prop.SetActive(false);
  Prop.SetActive(true);
  ASSERT_TRUE(Player.IsPlaying());
  FrameLoop::RunFrame(0.25f);
  Player.SetEnabled(false);
  FrameLoop::RunFrame(0.25f);
  EXPECT_FLOAT_EQ(Lid.LocalPosition().x, 0.25f);
  Player.SetEnabled(true);
  FrameLoop::RunFrame(0.25f);
  EXPECT_FLOAT_EQ(Lid.LocalPosition().x, 0.5f);
  Player.PlaysAutomatically = false;
  Prop.SetActive(false);
  Prop.SetActive(true);
  EXPECT_FALSE(Player.IsPlaying());
}

TEST_F(Clips, OnlyTheChosenTrackOfATimelineMoves) {
  const auto rise = [&](const char* name, float to) {
    return AnimationClip::Make(name, 1, WrapMode::Once,
                               {Track("", ClipTarget::Position, {0, 1}, {Vec4(0), Vec4(to, 0, 0, 0)})});
  };
  TimelinePlayer& player = Prop.AddComponent<TimelinePlayer>();
  player.Tracks = {{"ZoomIn 4:3", true, Lid, {{rise("a", 1), 0}}},
                   {"ZoomIn 16:9", false, Light.OwnObject(), {{rise("b", 2), 0.5f}, {rise("c", 4), 1.5f}}}};
  int stops = 0;
  Object listener;
  player.Stopped.Add(&listener, [&] { ++stops; });
  player.Play();
  FrameLoop::RunFrame(0.25f);
  EXPECT_EQ(Light.OwnObject().LocalPosition().x, 0);
  FrameLoop::RunFrame(0.75f);
  EXPECT_FLOAT_EQ(Light.OwnObject().LocalPosition().x, 1);
  player.SetEnabled(false);
  FrameLoop::RunFrame(5);
  player.SetEnabled(true);
  FrameLoop::RunFrame(1);
  EXPECT_FLOAT_EQ(Light.OwnObject().LocalPosition().x, 2);
  EXPECT_EQ(stops, 0);
  FrameLoop::RunFrame(1);
  FrameLoop::RunFrame(1);
  EXPECT_EQ(stops, 1);
  EXPECT_FLOAT_EQ(Light.OwnObject().LocalPosition().x, 4);
  EXPECT_EQ(Lid.LocalPosition().x, 0);

  player.Play();
  FrameLoop::RunFrame(1);
  EXPECT_FLOAT_EQ(player.Time(), 1) << "after an end it begins anew";
  player.Stop();
  player.Stop();
  EXPECT_EQ(stops, 2);

  const Scene map = Scenes::Create("Map");
  Scenes::MoveTo(map, Prop);
  const Ref<TimelinePlayer> closed = player;
  player.Play();
  Scenes::Unload(map);
  FrameLoop::RunFrame(1);
  FrameLoop::RunFrame(5);
  EXPECT_FALSE(closed);
  EXPECT_EQ(stops, 2);
}

TEST_F(Clips, ALongStepOfATimelineLeavesEachClipAtItsEnd) {
  const auto grow = [&](ClipTarget::Kind what) {
    return AnimationClip::Make("", 1, WrapMode::Once, {Track("", what, {0, 1}, {Vec4(1), Vec4(2)})});
  };
  TimelinePlayer& player = Prop.AddComponent<TimelinePlayer>();
  player.Tracks = {{"Zoom", false, Lid, {{grow(ClipTarget::Scale), 1}, {grow(ClipTarget::Position), 0}}}};
  player.Play();
  FrameLoop::RunFrame(3);
  EXPECT_EQ(Lid.LocalPosition(), Vec3(2));
  EXPECT_EQ(Lid.LocalScale(), Vec3(2));
}

TEST_F(Clips, OneThatHidesItsOwnObjectStillTellsItsEnd) {
  const KeyTrack hide{{"", ClipTarget::Active}, true, {0, 1}, {Vec4(1), Vec4(0)}};
  const Handle<AnimationClip> vanish = AnimationClip::Make("Vanish", 1, WrapMode::Once, {hide}, {{1, "Chime", "z"}});
  ClipPlayer& player = Light.OwnObject().AddComponent<ClipPlayer>();
  player.Clips = {vanish};
  player.Play("Vanish");
  TimelinePlayer& timeline = Lid.AddComponent<TimelinePlayer>();
  timeline.Tracks = {{"Vanish", false, Lid, {{vanish, 0}}}};
  timeline.Stopped.Add(&Light, [&] { Light.Heard += "!"; });
  timeline.Play();
  FrameLoop::RunFrame(1);
  EXPECT_FALSE(Lid.IsActive());
  EXPECT_EQ(Light.Heard, "z!");
}

// As the game pauses: what runs is held, one by one.
TEST_F(Clips, APauseInMidTweenAndMidClip) {
  Add("Open", 1, WrapMode::Once, {Track("Lid", ClipTarget::Position, {0, 1}, {Vec4(0), Vec4(1, 0, 0, 0)})});
  Player.Play("Open");
  Tweens::MoveLocal(Prop, {0, 1, 0}, 1).With(Ease::Linear);
  FrameLoop::RunFrame(0.5f);
  Tweens::PauseAll();
  Player.SetEnabled(false);
  Tweens::Scale(Light.OwnObject(), Vec3(2), 1);
  FrameLoop::RunFrame(2);
  EXPECT_EQ(Lid.Position(), Vec3(0.5f, 0.5f, 0));
  EXPECT_EQ(Light.OwnObject().LocalScale(), Vec3(2));
  Tweens::ResumeAll();
  Player.SetEnabled(true);
  FrameLoop::RunFrame(0.25f);
  EXPECT_EQ(Lid.Position(), Vec3(0.75f, 0.75f, 0));
  FrameLoop::RunFrame(0.25f);
  EXPECT_EQ(Lid.Position(), Vec3(1, 1, 0));
  EXPECT_FALSE(Player.IsPlaying());
}

TEST_F(Clips, WrittenByHandPackedAndRead) {
  Mistakes mistakes;
  const auto read = [&](const char* text) {
    return ReadClipText(*ParseAuthored(text, "lid.clip.json", mistakes), mistakes);
  };
  const ClipSource source = read(R"({
    "wrap": "PingPong", "events": [ { "time": 0.5, "call": "Ring", "with": 7 } ],
    "tracks": {
      "Lid": { "rotation": { "0": [0, 0, 0], "1": [0, 720, 0] }, "active": { "0": true, "0.9": false } },
      "Lantern": { "Lantern.Tint": { "0": "#FF0000", "1": [0, 0, 1, 0] },
                   "Lantern.Brightness": { "ease": "InQuad", "0": 0, "1": 8 } } } })");
  EXPECT_EQ(mistakes.Lines(), std::vector<std::string>());
  UnpackedClip unpacked = UnpackClip(PackClip(source));
  Player.Clips = {MakeAsset<AnimationClip>("Spin")};
  Player.Clips[0]->Fill(unpacked.Length, unpacked.Wrap, std::move(unpacked.Tracks), std::move(unpacked.Events));
  Player.Play("Spin");
  FrameLoop::RunFrame(0.625f);
  EXPECT_NEAR(Lid.LocalAngles().y, 90, 3) << "one whole turn and a quarter";
  EXPECT_NEAR(Light.Brightness, 8 * 0.625f * 0.625f, 0.02f);
  EXPECT_NEAR(Light.Tint.B, 0.625f, 0.01f);
  EXPECT_NEAR(Light.Tint.A, 0.375f, 0.01f);
  EXPECT_TRUE(Lid.IsActive());
  FrameLoop::RunFrame(0.3f);
  EXPECT_FALSE(Lid.IsActive());
  EXPECT_EQ(Player.Clips[0]->Events()[0].Argument, Value(int32_t(7)));

  read(R"({ "wrap": "Often", "tracks": { "Lid": {
    "scale": { "0": 2 }, "rotation": { "1": [0, 0, 0], "0": [0, 0, 0] },
    "Lantern.Glow": { "0": 1 }, "active": {} } } })");
  EXPECT_EQ(mistakes.Lines(), std::vector<std::string>({
                                  "lid.clip.json:1: there is no WrapMode called \"Often\"",
                                  "lid.clip.json:2: expected [x, y, z], got 2",
                                  "lid.clip.json:2: keys must stand in the order of time",
                                  "lid.clip.json:3: \"Lantern.Glow\" is nothing that a clip can drive",
                                  "lid.clip.json:3: a track needs keys: { \"0\": ..., \"0.5\": ... }",
                              }));
  Bytes damaged = PackClip(source);
  for (size_t i = 0; i < damaged.size(); i += 3) {  // refused or harmless
    const uint8_t kept = std::exchange(damaged[i], uint8_t(damaged[i] + 1));
    try {
      UnpackClip(damaged);
    } catch (const FormatError&) {
    }
    damaged[i] = kept;
  }
}
