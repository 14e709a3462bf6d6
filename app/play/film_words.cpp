// film kitchen                                   kitchen.webm in the out folder: all that is seen and heard from now on
// film end
// record kitchen                                 kitchen.wav: all that is heard; kitchen.txt: what began, and when
// record kitchen of Music                        the same of one group of the mixer
// record end
// until film "Screen" > 2                        the film that is shown there has come to that second
// expect loudness BackgroundMusic < -20          of a group over the next half second, in decibels
#include <cmath>

#include "app/play/comparison.h"
#include "app/play/player.h"
#include "audio/audio.h"
#include "data/text.h"
#include "game/audio_video/service/audio_service.h"
#include "game/core/services/core_services.h"
#include "video/video_player.h"

namespace {
constexpr double ListeningSeconds = 0.5, Silence = -200;

const PlayCommand s_film("film", [](Words& words) -> Action {
  const std::string name = words.Next("a name, or end").Text;
  return [name](Player& player) { name == "end" ? player.EndFilm() : player.StartFilm(name); };
});

const PlayCondition s_filmAt("film", [](Words& words) -> Check {
  const Target screen = Target::Read(words);
  return [screen, comparison = Comparison::Read(words)](Player&) {
    const Ref<VideoPlayer> film = screen.Need()->GetComponent<VideoPlayer>();
    if (!film) throw PlayFailure("no film is shown there");
    const std::string second = FixedText(film->Time(), 2);
    return Finding{comparison.Holds({second}), "it is at " + second};
  };
});

Ref<AudioGroup> GroupNamed(const std::string& name) {
  const auto audio = CoreServices::Get<IAudioService>();
  const Ref<AudioGroup> group = audio ? audio->GetMixerGroup(name) : Ref<AudioGroup>();
  if (!group) throw PlayFailure("there is no such group");
  return group;
}

const PlayCommand s_record("record", [](Words& words) -> Action {
  const std::string name = words.Next("a name, or end").Text;
  const std::string group = words.Take("of") ? words.Next("a group of the mixer").Text : "";
  return [=](Player& player) {
    if (name == "end")
      player.EndRecording();
    else
      player.StartRecording(name, group.empty() ? nullptr : GroupNamed(group));
  };
});

double LoudnessOf(const std::vector<float>& heard) {
  double sum = 0;
  for (const float sample : heard) sum += double(sample) * double(sample);
  return sum > 0 ? 10 * std::log10(sum / double(heard.size())) : Silence;
}

const PlayCondition s_loudness("loudness", [](Words& words) -> Check {
  const std::string name = words.Next("a group of the mixer").Text;
  const Comparison comparison = Comparison::Read(words);
  return [=](Player& player) {
    const Ref<AudioGroup> group = GroupNamed(name);
    if (player.IsListening()) throw PlayFailure("a film or recording takes all that is heard");
    Audio::StartCapture(group);
    player.Wait(ListeningSeconds);
    const std::string loudness = FixedText(LoudnessOf(Audio::StopCapture()), 1);
    return Finding{comparison.Holds({loudness}), "it is " + loudness + " dB"};
  };
});
}  // namespace
