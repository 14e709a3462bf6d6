#include "animation/clip_set.h"

#include <algorithm>
#include <map>

namespace {
bool IsAtOrBelow(std::string_view path, std::string_view top) {
  return top.empty() || (path.starts_with(top) && (path.size() == top.size() || path[top.size()] == '/'));
}
}  // namespace

ClipSet::ClipSet(std::vector<Handle<AnimationClip>> clips, std::span<const std::string> rest)
    : Clips(std::move(clips)) {
  std::map<std::string, int> bones;  // path -> parts, then index
  std::map<ClipTarget, int> numbers;
  for (const std::string& path : rest) bones[path] = Whole;
  for (const Handle<AnimationClip>& clip : Clips) {
    if (!clip) continue;
    for (const ClipTarget& target : clip->Tracks().Targets) {
      if (target.IsNumber()) {
        numbers[target];
      } else {
        bones[target.Path] |= 1 << target.What;
      }
    }
  }
  for (auto& [path, driven] : bones) {
    Bones.push_back({path, uint8_t(driven)});
    driven = int(Bones.size()) - 1;
  }
  for (Bone& bone : Bones) {
    for (size_t end = bone.Path.rfind('/'); end != std::string::npos && end > 0 && bone.Above < 0;
         end = bone.Path.rfind('/', end - 1)) {
      const auto above = bones.find(bone.Path.substr(0, end));
      if (above != bones.end()) bone.Above = above->second;
    }
  }
  for (auto& [target, index] : numbers) {
    index = int(Numbers.size());
    Numbers.push_back(target);
  }
  for (const Handle<AnimationClip>& clip : Clips) {
    Use& use = Uses.emplace_back();
    if (!clip) continue;
    const ClipTracks& tracks = clip->Tracks();
    const auto number = [&](uint16_t target) { return uint16_t(numbers.at(tracks.Targets[target])); };
    for (const uint16_t target : tracks.Rotations.Targets)
      use.Rotations.push_back(uint16_t(bones.at(tracks.Targets[target].Path)));
    for (const uint16_t target : tracks.Vectors.Targets)
      use.Vectors.push_back(
          uint16_t(2 * bones.at(tracks.Targets[target].Path) + (tracks.Targets[target].What == ClipTarget::Scale)));
    for (const uint16_t target : tracks.Numbers.Targets) use.Numbers.push_back(number(target));
    for (const SteppedTrack& steps : tracks.Steps) use.Steps.push_back(number(steps.Target));
  }
}

ClipSet::Mask ClipSet::MaskOf(std::span<const std::string> paths) const {
  const auto holds = [&](const std::string& path) {
    return std::any_of(paths.begin(), paths.end(), [&](const std::string& top) { return IsAtOrBelow(path, top); });
  };
  Mask mask;
  for (const Bone& bone : Bones) mask.Bones.push_back(holds(bone.Path));
  for (const ClipTarget& number : Numbers) mask.Numbers.push_back(holds(number.Path));
  return mask;
}
