#pragma once
// DollVoice: what a doll says, where it stands. Its folder of voices/ has a sound for each line; a wire or a moment of
// an animator's state names it:
//
//   "DollVoice": { "Folder": "voices/howlina", "Mouth": "Mouth" }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "DollVoice.OnClicked" }]
//   "behaviours": [{ "type": "VoiceMoment", "NormalizedTime": 0.4, "Line": "yum" }]
//
// It has one throat: what it says ends what it was saying. Lines that it does not know stay unsaid.
#include <map>
#include <string>
#include <vector>

#include "game/audio_video/sounds/audio_asset.h"
#include "loop/routine.h"
#include "scene/component.h"

enum class VoiceManner {
  Aloud,      // in the picture
  Answering,  // only if the child has just tapped it: what dolls do by themselves is silent
  Aside  // softly, to other dolls: in the picture, while no narrator speaks, and of several talks only one is heard
};

class DollVoice : public Component {
  DESCRIBED;

 public:
  void OnClicked();                             // it greets the child, or mumbles in its sleep
  void GetReadyToSay(const std::string& line);  // its sound loads, and then begins when it is said
  void Say(const std::string& line, VoiceManner manner = VoiceManner::Aloud);
  void Stop();
  int SaidSoFar() const { return _count; }  // lines

 protected:
  void OnStart() override;
  void OnDisabled() override { Stop(); }

 private:
  struct LateLine {
    std::string Line;
    float Seconds = 0;
  };

  bool MaySay(VoiceManner manner) const;
  Routine SayLater(std::string line, float volume, float seconds);
  Routine Learn(std::string line);
  void SayNow(const Handle<AudioAsset>& sound, float volume);
  void FallSilent();

  std::string _folder;
  Ref<AudioSource> _mouth;                            // how and where it sounds
  std::vector<LateLine> _lateLines;                   // where its own clips open the mouth later than others do
  std::map<std::string, Handle<AudioAsset>> _sounds;  // by line; those that it has needed
  Handle<AudioAsset> _saying;
  RunningRoutine _later;
  float _tappedAt = -1000;  // seconds
  int _count = 0;
};
