// Clips are packed as they are; mixers as authored data. Both are read once here, so that mistakes are told by the
// build.
#include "audio/audio_clip.h"
#include "audio/mixer.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr const char *ClipType = "Vantor.Engine.AudioClip", *MixerType = "Vantor.Engine.AudioMixer";

void CompileClip(SourceFile& file) {
  Bytes data(file.Data().begin(), file.Data().end());
  try {
    ClipSound::Of(data);
  } catch (const FormatError& error) {
    return file.Mistake(1, error.what());
  }
  file.Add(ClipType, std::move(data));
}

void CompileMixer(SourceFile& file) {
  const std::optional<Node> authored = file.Authored();
  if (!authored) return;
  try {
    AudioMixer::Make(file.Key(), *authored);
  } catch (const MixerError& error) {
    return file.Mistake(error.Line, error.what());
  }
  file.Add(MixerType, authored->Pack());
}

const SourceKind s_clips({.Suffix = ".ogg", .Types = {ClipType}, .Compile = &CompileClip, .OnWorkers = true});
const SourceKind s_mixers({.Suffix = ".mixer.json", .Types = {MixerType}, .Compile = &CompileMixer, .StatesId = true});
}  // namespace
