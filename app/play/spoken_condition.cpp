// spoken "NarratorFridge" == 1: how often this line, or one of the collection of that name, has begun since the program
// was started
// quiet: the narrator is silent, has nothing to say, and could speak again
#include "app/play/comparison.h"
#include "app/play/player.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/audio_video/voiceovers/voiceover_player.h"

namespace {
const PlayCondition s_spoken("spoken", [](Words& words) -> Check {
  struct Listener : Object {
    std::string Name, All;
    int Count = 0;
    void OnStarted(const ManagedVoiceover& voiceover) {
      const std::string& line = voiceover.Resource->Name();
      if (voiceover.IsIgnored()) return;
      All += " " + line;
      if (line == Name || line.starts_with(Name + "_")) ++Count;
    }
  };
  const auto listener = std::make_shared<Listener>();
  listener->Name = words.Next("a line's name").Text;
  VoiceoverManager::VoiceoverStarted.Add(listener.get(), &Listener::OnStarted);
  return [listener, comparison = Comparison::Read(words)](Player&) {
    const std::string count = std::to_string(listener->Count);
    return Finding{comparison.Holds({count}), "it is " + count + "; heard were:" + listener->All};
  };
});

const PlayCondition s_quiet("quiet", [](Words&) -> Check {
  return [](Player&) {
    const VoiceoverManager& narrator = VoiceoverManager::Instance();
    const bool isBusy = narrator.IsPlaying() || !narrator.Waiting().empty();
    return Finding{!isBusy && VoiceoverPlayer::HasPeacePassed(),
                   isBusy ? "the narrator speaks" : "the narrator has just spoken"};
  };
});
}  // namespace
