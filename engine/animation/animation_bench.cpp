#include <malloc.h>

#include "animation/animation_steps.h"
#include "animation/animator.h"
#include "animation/clip_tracks.h"
#include "animation/controller_fixture.h"
#include "animation/layer_mix.h"
#include "animation/rig_kinds.h"
#include "animation/state_behaviour.h"
#include "animation/tween.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/type.h"
#include "tools/bench/bench.h"

namespace {
constexpr int Characters = 8, Bones = 75, ClipCount = 4;

struct Bystander : StateBehaviour {};

std::string PathOf(int bone) {
  const std::string name = "bone" + std::to_string(bone);
  return bone == 0 ? name : PathOf((bone - 1) / 2) + "/" + name;
}

Handle<AnimationClip> MakeClip(int bones, float speed) {
  std::vector<KeyTrack> tracks;
  for (int bone = 0; bone < bones; ++bone) {
    KeyTrack& track = tracks.emplace_back(KeyTrack{{PathOf(bone), ClipTarget::Rotation}});
    for (int key = 0; key <= 20; ++key) {
      const Quat turn = FromAngles({speed * float(key), float(bone), 0});
      track.Times.push_back(0.1f * float(key));
      track.Values.emplace_back(turn.x, turn.y, turn.z, turn.w);
    }
  }
  return AnimationClip::Make("clip", 2, WrapMode::Loop, std::move(tracks));
}

// With a behaviour, a second layer, and transitions that wait.
Handle<Controller> CharacterController() {
  ControllerFixture fixture;
  fixture.Clips = {{"body", MakeClip(Bones, 3)}, {"arm", MakeClip(15, 5)}};
  return fixture.Read(R"({ "triggers": ["Eat"], "layers": [
    { "name": "Base", "start": "Idle",
      "states": { "Idle": { "clip": "body", "behaviours": [ { "type": "Bystander" } ] }, "Eat": { "clip": "arm" } },
      "transitions": [ { "from": "*", "to": "Eat", "when": ["Eat"], "fade": 0.2 } ] },
    { "name": "Arm", "weight": 0.5, "start": "Hold", "states": { "Hold": { "clip": "arm" } } } ] })");
}

std::vector<Ref<SceneObject>> AddBones(SceneObject& body, int count) {
  std::vector<Ref<SceneObject>> bones;
  for (int bone = 0; bone < count; ++bone) {
    const Ref<SceneObject> parent = bone == 0 ? Ref<SceneObject>(body) : bones[size_t(bone - 1) / 2];
    bones.push_back(SceneObject::Create("bone" + std::to_string(bone), parent));
    bones.back()->SetLocalPosition({0, 0.1f, 0});
  }
  return bones;
}

void AddRiggedCharacters() {
  const Handle<Controller> controller = CharacterController();
  for (int i = 0; i < Characters; ++i) {
    SceneObject& body = SceneObject::Create("body");
    const std::vector<Ref<SceneObject>> bones = AddBones(body, Bones);
    body.AddComponent<Animator>().SetController(controller);
    Rig& rig = SceneObject::Create("rig", body).AddComponent<Rig>();
    for (size_t k = 0; k < 5; ++k) {
      ChainReach& reach = rig.OwnObject().AddComponent<ChainReach>();
      reach.Root = bones[3 + k];
      reach.Tip = bones[4 * (4 + k) - 1];
      reach.Target = SceneObject::Create("target", body);
      reach.Target->SetLocalPosition({0.1f, 0.3f, 0});
      MeanRotation& turn = rig.OwnObject().AddComponent<MeanRotation>();
      turn.Constrained = bones[40 + k];
      turn.Sources = {{reach.Target, 0.5f}};
    }
    RigStack& stack = body.AddComponent<RigStack>();
    stack.Layers = {{rig}};
    stack.Build();
  }
}

void StepAll() {
  AnimationSteps::Play();
  AnimationSteps::SolveRigs();
  AnimationSteps::SolveConstraints();
}

std::function<void()> TweenStep() {
  for (const LoopEntry& entry : FrameLoop::Find(typeid(Phases::Update))->Entries)
    if (entry.Identity == typeid(Tween)) return entry.Run;
  return {};
}
}  // namespace

TYPE(Bystander, "Bench.Animation.Bystander") {}

BENCH("sampling and blending 8 skeletons of 75 bones, 4 clips each") {
  Session session;
  std::vector<Handle<AnimationClip>> clips;
  for (int i = 0; i < ClipCount; ++i) clips.push_back(MakeClip(Bones, float(i + 1)));
  const ClipSet set(clips);
  LayerMix mix;
  std::vector<Pose> pose(set.Bones.size());
  std::vector<float> numbers;
  float time = 0;
  const auto next = [&] { return time = time < 1.9f ? time + 0.013f : 0; };
  const auto work = [&] {
    const float now = next();
    for (int c = 0; c < Characters; ++c) {
      mix.Clear(set);
      for (size_t clip = 0; clip < ClipCount; ++clip) mix.Add(set, clip, now, 0.25f);
      mix.LayOver({pose, numbers}, 1, nullptr);
    }
    KeepResult(pose);
  };
  std::vector<Quat> bare(Bones);
  const auto bareLoop = [&] {
    const float at = next() * ClipTracks::SamplesPerSecond, share = at - std::floor(at);
    for (int c = 0; c < Characters; ++c) {
      bare.assign(Bones, Quat(0, 0, 0, 0));
      for (const Handle<AnimationClip>& clip : clips) {
        const Quat* from = clip->Tracks().Rotations.Frames.data() + size_t(at) * Bones;
        for (size_t bone = 0; bone < Bones; ++bone)
          bare[bone] += (from[bone] * (1 - share) + from[bone + Bones] * share) * 0.25f;
      }
      for (Quat& rotation : bare) rotation = glm::normalize(rotation);
    }
    KeepResult(bare);
  };
  bench.Ratio(4, work, bareLoop);
}

BENCH("step of 8 characters with 10 constraints each") {
  Session session;
  AddRiggedCharacters();
  FrameLoop::RunFrame(1 / 60.0f);
  bench.Microseconds(300, &StepAll);
}

BENCH("step of 100 props whose clips stand still") {
  Session session;
  const Handle<AnimationClip> still =
      AnimationClip::Make("still", 1, WrapMode::Once, {{{"bone0", ClipTarget::Rotation}, false, {0}, {{0, 0, 0, 1}}}});
  const Handle<Controller> controller = ControllerFixture().Playing(still);
  for (int i = 0; i < 100; ++i) {
    SceneObject& prop = SceneObject::Create("prop");
    AddBones(prop, 2);
    prop.AddComponent<Animator>().SetController(controller);
  }
  FrameLoop::RunFrame(2);
  bench.Microseconds(50, &StepAll);
}

BENCH("2000 value tweens") {
  Session session;
  Object owner;
  float sum = 0;
  for (int i = 0; i < 2000; ++i)
    Tweens::Value(0.0f, 1.0f, 1, {&owner, [&sum](float value) { sum += value; }}).Repeat(-1, Passes::ThereAndBack);
  FrameLoop::RunFrame(1 / 60.0f);
  FrameLoop::RunFrame(1 / 60.0f);
  bench.Microseconds(100, TweenStep());
  KeepResult(sum);
}

BENCH("allocations of steady frames") {
  Session session;
  AddRiggedCharacters();
  Object owner;
  Tweens::Value(0.0f, 1.0f, 1, {&owner, [](float) {}}).Repeat(-1);
  FrameLoop::RunFrame(1 / 60.0f);
  FrameLoop::RunFrame(1 / 60.0f);
  const std::function<void()> tweens = TweenStep();
  const int64_t before = AllocationCount();
  for (int i = 0; i < 100; ++i) {
    StepAll();
    tweens();
  }
  bench.Amount(0, "calls", double(AllocationCount() - before));
}

// The dolls' own, read as often as it takes, in a controller's set.
BENCH("memory of 60 body clips") {
  Session session;
  const auto taken = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
  const double before = taken();
  std::vector<Handle<AnimationClip>> clips;
  while (clips.size() < 60)
    for (const Handle<AnimationClip>& clip : ControllerFixture::DollClips()) clips.push_back(clip);
  clips.resize(60);
  const ClipSet set(clips);
  AssetLife::FreeUnheld();
  bench.Amount(8, "MB", (taken() - before) / 1e6);
}
