/*
 * Stores a clip as a packed node and reads it back for the asset system. PackClip samples the key
 * tracks into frames and writes them under named keys; UnpackClip reads the same keys and checks
 * sizes and indices before it returns the tracks. The format registered at the end unpacks the
 * data first and fills the AnimationClip in a second step. Both directions must agree on the keys,
 * the element types and the order within the lists.
 */
#include "animation/packed_clip.h"

#include <cstring>

#include "assets/asset_format.h"
#include "authored/node.h"
#include "object/error.h"

// A node whose long lists of numbers are texts that hold them as they lie in memory.
namespace {
template <class T>
Node Raw(const std::vector<T>& values) {
  // The bytes are copied as they are, so the size, layout and byte order of T are part of the
  // stored format. Changing such a type makes clips packed earlier unreadable.
  return std::string(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T));
}

const Node& Part(const Node& node, std::string_view key) {
  const Node* found = node.Find(key);
  if (!found) throw FormatError("a clip without its " + std::string(key));
  return *found;
}
template <class T>
std::vector<T> FromRaw(const Node& node, std::string_view key) {
  const std::string_view text = Part(node, key).Text();
  // A length that is no multiple of the element size cannot be a list of them: ten bytes hold no
  // whole number of four-byte floats.
  if (text.size() % sizeof(T)) throw FormatError("a clip with a broken " + std::string(key));
  std::vector<T> values(text.size() / sizeof(T));
  // Copied instead of read in place, as the text need not be aligned for T. An empty vector may
  // have a null pointer, which memcpy must not get.
  if (!values.empty()) std::memcpy(static_cast<void*>(values.data()), text.data(), text.size());
  return values;
}

template <class T>
Node PackTracks(const SampledTracks<T>& tracks) {
  Node node = Node::Map();
  node.Set("targets", Raw(tracks.Targets));
  node.Set("frames", Raw(tracks.Frames));
  node.Set("still", Raw(tracks.Still));
  return node;
}

// `clip` must already have its targets and its frame count, since the tracks are measured against
// both. `fits` says which kinds of target may have values of type T.
template <class T>
SampledTracks<T> UnpackTracks(const Node& node, const ClipTracks& clip, bool (*fits)(const ClipTarget& target)) {
  SampledTracks<T> tracks{FromRaw<uint16_t>(node, "targets"), FromRaw<T>(node, "frames"), FromRaw<T>(node, "still")};
  // Each changing track needs one value for each frame: 3 of them over 10 frames make 30. More
  // still values than targets are refused before the changing ones are counted.
  const bool isWhole = tracks.Still.size() <= tracks.Targets.size() &&
                       tracks.Frames.size() == tracks.ChangingCount() * size_t(clip.FrameCount);
  if (!isWhole) throw FormatError("a clip with too few frames");
  for (const uint16_t target : tracks.Targets)
    if (target >= clip.Targets.size() || !fits(clip.Targets[target])) throw FormatError("a track that leads nowhere");
  return tracks;
}

Node ArgumentNode(const Value& argument) {
  // Widened for the node and narrowed again by ArgumentOf, which gives back the same number. Kinds
  // other than whole numbers, floats and text are stored as an empty node.
  if (const int32_t* whole = argument.Get<int32_t>()) return int64_t(*whole);
  if (const float* real = argument.Get<float>()) return double(*real);
  if (const std::string* text = argument.Get<std::string>()) return *text;
  return {};
}
Value ArgumentOf(const Node& node) {
  if (const int64_t* whole = node.As<int64_t>()) return int32_t(*whole);
  if (const double* real = node.As<double>()) return float(*real);
  if (const std::string* text = node.As<std::string>()) return *text;
  return {};
}
}  // namespace

Bytes PackClip(const ClipSource& clip) {
  // The keys themselves are not stored: what goes into the node are the sampled frames and the
  // stepped tracks.
  const ClipTracks tracks = ClipTracks::Sample(clip.Length, clip.Tracks);
  Node node = Node::Map();
  node.Set("length", double(clip.Length));
  node.Set("wrap", int64_t(clip.Wrap));
  node.Set("frameCount", int64_t(tracks.FrameCount));
  Node::List targets, steps, events;
  for (const ClipTarget& target : tracks.Targets)
    targets.push_back(Node::List{target.Path, int64_t(target.What), target.Component, target.Name});
  for (const SteppedTrack& track : tracks.Steps)
    steps.push_back(
        Node::Map{{"target", int64_t(track.Target)}, {"times", Raw(track.Times)}, {"values", Raw(track.Values)}});
  for (const ClipEvent& event : clip.Events)
    events.push_back(Node::List{double(event.Time), event.Operation, ArgumentNode(event.Argument)});
  node.Set("targets", std::move(targets));
  node.Set("rotations", PackTracks(tracks.Rotations));
  node.Set("vectors", PackTracks(tracks.Vectors));
  node.Set("numbers", PackTracks(tracks.Numbers));
  node.Set("steps", std::move(steps));
  node.Set("events", std::move(events));
  return node.Pack();
}

UnpackedClip UnpackClip(ByteView data) {
  const Node node = Node::Unpack(data);
  // A value that is no number counts as 0, which as a frame count is refused below.
  const auto number = [](const Node& one) { return one.Number().value_or(0); };
  UnpackedClip clip;
  clip.Length = float(number(Part(node, "length")));
  clip.Wrap = WrapMode(int(number(Part(node, "wrap"))));
  clip.Tracks.FrameCount = int(number(Part(node, "frameCount")));
  // Written as a negation so that a length of NaN is refused too.
  if (clip.Tracks.FrameCount < 1 || !(clip.Length >= 0)) throw FormatError("a clip without a length");
  // Targets and frame count come before all tracks, as UnpackTracks and the steps below check
  // their indices and sizes against them.
  for (const Node& target : Part(node, "targets").Items()) {
    const Node::List& parts = target.Items();
    if (parts.size() != 4) throw FormatError("a track that leads nowhere");
    clip.Tracks.Targets.push_back({std::string(parts[0].Text()), ClipTarget::Kind(int(number(parts[1]))),
                                   std::string(parts[2].Text()), std::string(parts[3].Text())});
  }
  const auto isNumber = [](const ClipTarget& target) { return target.IsNumber(); };
  // Each group takes only the kinds of target that its value type can hold, so a quaternion cannot
  // end up on a position.
  clip.Tracks.Rotations = UnpackTracks<Quat>(Part(node, "rotations"), clip.Tracks, [](const ClipTarget& target) {
    return target.What == ClipTarget::Rotation;
  });
  clip.Tracks.Vectors = UnpackTracks<Vec3>(Part(node, "vectors"), clip.Tracks, [](const ClipTarget& target) {
    return target.What == ClipTarget::Position || target.What == ClipTarget::Scale;
  });
  clip.Tracks.Numbers = UnpackTracks<float>(Part(node, "numbers"), clip.Tracks, isNumber);
  for (const Node& steps : Part(node, "steps").Items()) {
    // Added first and filled in place. If a check throws, the whole clip is dropped with it.
    SteppedTrack& track = clip.Tracks.Steps.emplace_back();
    track.Target = uint16_t(number(Part(steps, "target")));
    track.Times = FromRaw<float>(steps, "times");
    track.Values = FromRaw<float>(steps, "values");
    // The index is tested before the target is looked up. Steps exist only for numbers, and each
    // time needs its value, with at least one pair.
    if (track.Target >= clip.Tracks.Targets.size() || !isNumber(clip.Tracks.Targets[track.Target]) ||
        track.Times.empty() || track.Times.size() != track.Values.size())
      throw FormatError("a clip with broken steps");
  }
  for (const Node& event : Part(node, "events").Items())
    if (const Node::List& parts = event.Items(); parts.size() == 3)
      clip.Events.push_back({float(number(parts[0])), std::string(parts[1].Text()), ArgumentOf(parts[2])});
  return clip;
}

static const AssetFormat s_clips = AssetFormat::For<AnimationClip>([](PackedData& data) {
  // The shared pointer lets the returned function be copied without copying the tracks.
  auto clip = std::make_shared<UnpackedClip>(UnpackClip(data.Content));
  return [clip](AnimationClip& asset, const HeldAssets&) {
    // Tracks and events are moved out, so the returned function can fill one asset only.
    asset.Fill(clip->Length, clip->Wrap, std::move(clip->Tracks), std::move(clip->Events));
  };
});
