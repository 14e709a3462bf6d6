/*
 * Sets up a camera with lights and puts models before it as short texts describe. Place cuts a
 * text into its parts, loads the model, hangs it on a bone, moves it, poses it by a clip and sets
 * its morphs, in that order. It remembers the last model posed by a clip, so what hangs on a bone
 * has to be placed after the bone's owner.
 */
#include "tools/look/stage.h"

#include <map>

#include "animation/model_clips.h"
#include "animation/puppet.h"
#include "data/files.h"
#include "object/error.h"
#include "render/gltf_reader.h"
#include "render/loose_model.h"
#include "render/renderer.h"
#include "scene/scene_object.h"

Stage::Stage()
    : Eye(SceneObject::Create("Camera").AddComponent<Camera>()),
      Sun(SceneObject::Create("Sun").AddComponent<Light>()),
      Sky(SceneObject::Create("Sky").AddComponent<AmbientLight>()) {
  Eye.FieldOfView = 30;
  Eye.Near = 0.1f;
  Eye.Far = 60;
  Eye.Background = {0.88f, 0.82f, 0.75f, 1};
  Eye.OwnObject().SetPosition({0, 1.25f, -6.2f});
  Sun.Kind = LightKind::Directional;
  Sun.Shadow = ShadowKind::Soft;
  Sun.Tint = {1, 0.94f, 0.85f, 1};
  Sun.Intensity = 0.85f;
  Sun.OwnObject().SetAngles({38, 32, 0});
}

Bytes ReadFile(const std::string& path) {
  std::optional<Bytes> data = Files::Read(path);
  if (!data) throw FileNotFoundError("There is no file " + path);
  return *data;
}

std::vector<float> Numbers(std::string_view text) {
  std::vector<float> numbers;
  // The bound includes the size itself, so an empty text or the end after a trailing comma still
  // counts as a piece, on which stof throws.
  for (size_t at = 0; at <= text.size();) {
    size_t end = std::min(text.find(',', at), text.size());
    numbers.push_back(std::stof(std::string(text.substr(at, end - at))));
    at = end + 1;
  }
  return numbers;
}

// Puts everything that a clip drives where it is at one moment.
static void ApplyClip(SceneObject& root, const std::string& file, const std::string& name, float time) {
  // Keeps the clips of each file between calls, so that posing several models from one file reads
  // it once.
  static std::map<std::string, std::vector<Handle<AnimationClip>>> s_clips;
  auto known = s_clips.find(file);
  if (known == s_clips.end()) known = s_clips.emplace(file, MakeModelClips(ReadGltf(ReadFile(file)))).first;
  for (const Handle<AnimationClip>& clip : known->second)
    if (clip->Name() == name)
      return Puppet(root, std::make_shared<ClipSet>(std::vector{clip})).WriteClip(clip->PlaceOf(time));
  throw ArgumentError(name, "There is no such clip in " + file);
}

// Searches depth first, the doll itself before its children: the first of several equal names
// wins, and an empty Ref means none.
static Ref<SceneObject> BoneOf(const SceneObject& doll, const std::string& name) {
  if (doll.Name() == name) return const_cast<SceneObject&>(doll);
  for (const Ref<SceneObject>& child : doll.Children())
    if (const Ref<SceneObject> bone = BoneOf(*child, name)) return bone;
  return {};
}

SceneObject& Place(std::string text) {
  static Ref<SceneObject> s_posed;  // the last one
  auto cut = [&](char mark) {
    size_t at = text.find(mark);
    std::string rest = at == std::string::npos ? std::string() : text.substr(at + 1);
    text = text.substr(0, at);
    return rest;
  };
  // Each cut takes all that follows its mark, so the last part of the text has to go first.
  std::string morphs = cut('+'), clip = cut(':'), place = cut('@'), bone = cut('>');
  SceneObject& object = LoadLooseModel(text);
  if (!bone.empty()) {
    const Ref<SceneObject> hand = s_posed ? BoneOf(*s_posed, bone) : nullptr;
    if (!hand) throw ArgumentError(bone, "Nothing that is posed has such a bone");
    object.SetParent(hand, Keep::Local);
  }
  if (!place.empty()) {
    std::vector<float> at = Numbers(place);
    // Numbers left out become 0: 1,0,2 means no turn, and a scale of 0 leaves the model's own.
    at.resize(5, 0);
    object.SetLocalPosition({at[0], at[1], at[2]});
    object.SetLocalAngles({0, at[3], 0});
    if (at[4] > 0) object.SetLocalScale(Vec3(at[4]));
  }
  if (!clip.empty()) {
    // Splits from the right because the file's path may have slashes: a/b.glb/Walk/0.5 gives
    // a/b.glb, Walk and 0.5.
    size_t last = clip.rfind('/'), middle = clip.rfind('/', last - 1);
    ApplyClip(object, clip.substr(0, middle), clip.substr(middle + 1, last - middle - 1),
              std::stof(clip.substr(last + 1)));
    // Set only after the bone was looked up, so a model with both parts hangs on the one posed
    // before it.
    s_posed = object;
  }
  while (!morphs.empty()) {
    size_t end = std::min(morphs.find('+'), morphs.size()), equals = morphs.find('=');
    for (const Ref<SkinnedMeshRenderer>& renderer : object.GetAllBelow<SkinnedMeshRenderer>())
      renderer->SetMorph(morphs.substr(0, equals), std::stof(morphs.substr(equals + 1, end - equals - 1)));
    // After the last morph, end + 1 lies past the text, where substr would throw without the min.
    morphs = morphs.substr(std::min(end + 1, morphs.size()));
  }
  return object;
}

SceneObject& PlaceRoom(std::string text) {
  SceneObject& room = Place(std::move(text));
  for (const Ref<Renderer>& renderer : room.GetAllBelow<Renderer>()) renderer->CastsShadows = false;
  return room;
}
