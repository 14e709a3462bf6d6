/*
 * Turns the animations of a glTF model into clips. ReadModelClip reads the extras first, then
 * checks each track and turns it into key tracks that name their target by its path; a morph track
 * becomes one key track for each morph of the mesh. MakeModelClips does so for the clips of the
 * model and moves the results into AnimationClip::Make. Broken input throws a FormatError, so no
 * half-read list is returned.
 */
#include "animation/model_clips.h"

#include <algorithm>
#include <cmath>

#include "data/json.h"
#include "object/type_info.h"
#include "render/gltf_reader.h"

namespace {
std::string PathOf(const GltfModel& model, int node) {
  const auto isRoot = [](const GltfNode& one) { return one.Parent < 0; };
  // Only a single root can stand for the object that plays. With several, their names stay in the
  // paths to tell them apart.
  const bool hasOneRoot = std::count_if(model.Nodes.begin(), model.Nodes.end(), isRoot) == 1;
  std::string path;
  for (int at = node; at >= 0; at = model.Nodes[size_t(at)].Parent) {
    const GltfNode& passed = model.Nodes[size_t(at)];
    // Below a single root, Root/Hips/Leg becomes "Hips/Leg" and the root itself an empty path.
    // With a second root beside it the first would be "Root/Hips/Leg".
    if (isRoot(passed) && hasOneRoot) break;
    path = passed.Name + (path.empty() ? "" : "/") + path;
  }
  return path;
}

float NumberOf(const Value* value) {
  if (!value) return 0;
  return value->Visit([]<class T>(const T& held) -> float {
    // A bool is arithmetic too and gives 0 or 1. Text, lists and a missing value give 0.
    if constexpr (std::is_arithmetic_v<T>) return float(held);
    return 0;
  });
}

// A whole number calls with an int, another with a float.
Value ArgumentOf(const Value* with) {
  if (!with) return {};
  // JSON numbers arrive with 64 bits and are narrowed here. Other kinds, such as text, pass
  // through unchanged, and a missing value gives an empty argument.
  if (const int64_t* whole = with->Get<int64_t>()) return int32_t(*whole);
  if (const double* real = with->Get<double>()) return float(*real);
  return *with;
}

void ReadExtras(const std::string& text, ClipSource& clip) {
  if (text.empty()) return;
  const Value extras = ParseJson(text);
  const ValueMap* map = extras.Get<ValueMap>();
  // Extras that are no object are ignored, whereas a wrong "wrap" or "events" inside one throws.
  if (!map) return;
  if (const Value* wrap = map->Find("wrap")) {
    const std::string* name = wrap->Get<std::string>();
    // A "wrap" that is no text ends as an empty mode, and so in the same error as an unknown name.
    const auto mode = name ? Types::Of(typeid(WrapMode)).FindMember(*name) : std::nullopt;
    if (!mode) throw FormatError("Its clip " + clip.Name + " has an unknown \"wrap\"");
    clip.Wrap = WrapMode(*mode);
  }
  const Value* events = map->Find("events");
  const ValueList* list = events ? events->Get<ValueList>() : nullptr;
  if (events && !list) throw FormatError("The \"events\" of its clip " + clip.Name + " are no list");
  if (!list) return;
  for (const Value& event : *list) {
    const ValueMap* fields = event.Get<ValueMap>();
    // An event that is no object has no fields and fails like one without a "call". A missing
    // "time" means 0.
    const Value* call = fields ? fields->Find("call") : nullptr;
    if (!call || !call->Get<std::string>()) throw FormatError("An event of its clip " + clip.Name + " calls nothing");
    clip.Events.push_back(
        {NumberOf(fields->Find("time")), *call->Get<std::string>(), ArgumentOf(fields->Find("with"))});
  }
}

void CheckSampler(const GltfTrack& track, const std::string& path, const ClipSource& clip) {
  constexpr float Longest = 3600;  // seconds
  // NaN fails both comparisons, so it is refused as well.
  const auto isTime = [](float time) { return time >= 0 && time <= Longest; };
  const auto isNumber = [](float value) { return std::isfinite(value); };
  const auto isValue = [&](const Vec4& value) {
    // The sum of squares is finite only if all four parts are, so one test covers them. A rotation
    // of size 0 cannot be brought to length 1 and is refused.
    const float size = glm::dot(value, value);
    return isNumber(size) && (track.What != GltfTrack::Rotation || size > 0);
  };
  // Equal neighbouring times pass, as sorted does not mean strictly rising.
  const bool hasTimes =
      !track.Times.empty() && std::ranges::all_of(track.Times, isTime) && std::ranges::is_sorted(track.Times);
  if (!hasTimes || !std::ranges::all_of(track.Values, isValue) || !std::ranges::all_of(track.Weights, isNumber))
    throw FormatError("Its clip " + clip.Name + " has a broken sampler for \"" + path + '"');
}

void AddMorphs(const GltfModel& model, const GltfTrack& track, const std::string& path, ClipSource& clip) {
  const int mesh = model.Nodes[size_t(track.Node)].Mesh;
  if (mesh < 0) throw FormatError("Its clip " + clip.Name + " morphs " + path + ", which has no mesh");
  const std::vector<Morph>& morphs = model.Meshes[size_t(mesh)].Shape->Morphs();
  // A curve has each key's weights between their two tangents.
  const size_t plain = track.Times.size() * morphs.size();
  // Two keys and two morphs need 4 weights, or 12 as a curve. Any other count throws below, which
  // keeps the indices in the loop within the list.
  const bool isCurve = track.Weights.size() == 3 * plain;
  if (!isCurve && track.Weights.size() != plain)
    throw FormatError("Its clip " + clip.Name + " has not one weight for each morph of \"" + path + '"');
  for (size_t i = 0; i < morphs.size(); ++i) {
    // The weights lie key by key, so those of one morph are picked out across all keys. On a curve
    // with two morphs, key 1 of morph 1 is at (3 * 1 + 1) * 2 + 1 = 9, without tangents at 3. The
    // number goes into the first part of the vector.
    KeyTrack added{{path, ClipTarget::Morph, "", morphs[i].Name}, track.IsStepped, track.Times, {}};
    for (size_t key = 0; key < track.Times.size(); ++key)
      added.Values.emplace_back(track.Weights[(isCurve ? 3 * key + 1 : key) * morphs.size() + i], 0, 0, 0);
    clip.Tracks.push_back(std::move(added));
  }
}
}  // namespace

ClipSource ReadModelClip(const GltfModel& model, const GltfClip& from) {
  ClipSource clip{from.Name, from.Length};
  ReadExtras(from.Extras, clip);
  for (const GltfTrack& track : from.Tracks) {
    const std::string path = PathOf(model, track.Node);
    // Comes before the track is used, so AddMorphs can rely on finite weights and sorted times.
    CheckSampler(track, path, clip);
    if (track.What == GltfTrack::Morphs) {
      AddMorphs(model, track, path, clip);
      continue;
    }
    const ClipTarget::Kind what = track.What == GltfTrack::Position   ? ClipTarget::Position
                                  : track.What == GltfTrack::Rotation ? ClipTarget::Rotation
                                                                      : ClipTarget::Scale;
    clip.Tracks.push_back({{path, what}, track.IsStepped, track.Times, track.Values});
  }
  return clip;
}

std::vector<Handle<AnimationClip>> MakeModelClips(const GltfModel& model) {
  std::vector<Handle<AnimationClip>> clips;
  for (const GltfClip& from : model.Clips) {
    ClipSource clip = ReadModelClip(model, from);
    clips.push_back(
        AnimationClip::Make(clip.Name, clip.Length, clip.Wrap, std::move(clip.Tracks), std::move(clip.Events)));
  }
  return clips;
}
