#pragma once
// VoiceoverManager: the narrator. Whatever the game has to tell a child is asked of it, and never two lines are heard
// at once.
//
//   VoiceoverManager::Instance().Play(line);
//   VoiceoverManager::Instance().Play(line, {.OnEnd = {this, &Booth::OnTold}});
//
// A request waits for its delay. Then it starts, if nobody speaks; waits for the end, if it is queueable; interrupts,
// if it is forced or matters more; or else is ignored, which is reported as ignored, started and ended. Most callers
// ask VoiceoverPlayer instead, which knows when a line would be too much.
//
// Dolls speak for themselves, where they stand, and more softly while the narrator does: the mixer's snapshots
// "NarratorSpeaks" and "NarratorIsSilent".
#include <memory>
#include <string>
#include <vector>

#include "game/audio_video/voiceovers/voiceover.h"
#include "game/core/services/singleton.h"

class AudioSource;
class ManagedVoiceover;

struct VoiceoverStart {
  using Callback = Handler<Ref<VoiceoverResource>>;
  Callback OnStart, OnEnd, OnPause, OnResume, OnInterrupt, OnIgnore;
  Ref<AudioSource> Source;  // none: the narrator's
  std::string Locale;       // a language whose clip counts first
};

class VoiceoverManager : public SingletonComponent<VoiceoverManager> {
  DESCRIBED;

 public:
  // With the line that is heard, never with the collection that it was drawn from.
  static inline Event<const ManagedVoiceover&> VoiceoverStarted, VoiceoverEnded, VoiceoverIgnored;

  void Play(Handle<VoiceoverResource> resource, VoiceoverStart start = {});

  bool IsPlaying() const;
  bool Holds(const VoiceoverResource& resource) const;  // it was asked for, and has not ended
  bool IsPaused() const { return _pauses != 0; }
  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool isEnabled) { _isEnabled = isEnabled; }  // off: lines are reported, and not heard

  // What is said holds, and goes on where it was. The game's own pause and a window in front do the same.
  void Pause() { Hold(Asked); }
  void Resume() { GoOn(Asked); }

  void Stop();                                   // everything, also what waits
  void Stop(const VoiceoverResource& resource);  // its end is not reported
  void StopCurrent();
  void UnloadAllVoiceovers(bool unloadUnusedAssets);  // forgets all that it knows; no end is reported

  // What waits: for its delay, or in the queue for the end of another line. Nothing is reported of what is taken back.
  std::vector<Handle<VoiceoverResource>> Waiting() const;
  void Cancel(const VoiceoverResource& resource) { TakeBack(&resource, true, true); }
  void CancelDelayed(const VoiceoverResource& resource) { TakeBack(&resource, true, false); }
  void CancelQueued(const VoiceoverResource& resource) { TakeBack(&resource, false, true); }
  void ClearDelayed() { TakeBack(nullptr, true, false); }
  void ClearQueued() { TakeBack(nullptr, false, true); }
  Event<> OnQueueEmpty;  // an end has left nobody behind

  // Adds to what hears of the line that speaks the clip of that name, or will. If there is none, it has ended: OnEnd is
  // called at once, without a line.
  void AddCallback(std::string_view clipName, const VoiceoverStart& callbacks);
  void RemoveCallback(std::string_view clipName, const VoiceoverStart& callbacks);
  void ClearCallbacks(const VoiceoverResource& resource);  // but for OnIgnore

  // Lines may be said again at once, whatever their DisableDuration.
  void ClearCached() { _blocks.clear(); }
  void ClearSpecificVOFromCache(const VoiceoverResource& resource);

 protected:
  void Initialize() override;
  void OnUpdate() override;

 private:
  using Request = std::shared_ptr<ManagedVoiceover>;
  enum PauseReason { Asked = 1, GamePaused = 2, FocusLost = 4 };
  struct Block {
    std::string Name;
    float Seconds;  // still to go
  };

  void Hold(PauseReason reason);
  void GoOn(PauseReason reason);
  void OnGamePaused() { Hold(GamePaused); }
  void OnGameResumed() { GoOn(GamePaused); }
  void OnFocusChanged(bool hasFocus) { hasFocus ? GoOn(FocusLost) : Hold(FocusLost); }

  void EndActive(float delta);
  void AdvanceQueue();
  void CountBlocks(float delta);
  void ExaminePending(float delta);
  void SoftenDolls();

  void Arbitrate(const Request& request);
  void Start(const Request& request);
  void Ignore(const Request& request);
  void ReportStart(ManagedVoiceover& request);
  void GoOnOrEnd(const Request& request);
  void End(const Request& request);
  bool IsBlocked(const VoiceoverResource& resource) const;
  void TakeBack(Ref<const VoiceoverResource> resource, bool isDelayed, bool isQueued);  // none: all
  Request FindByClip(std::string_view clipName) const;

  std::vector<Request> _requests;
  Request _current;  // that began last
  int _turns = 0;    // given out in the queue
  bool _hasQueue = false;
  std::vector<Block> _blocks;
  std::vector<Handle<RandomVoiceover>> _drawnFrom;  // these know whose turn it is, also on the next floor
  bool _isEnabled = true;
  int _pauses = 0;         // reasons
  bool _isHeard = false;   // as of the last frame
  bool _hasEnded = false;  // a line, since the queue was looked at
  double _dspTime = 0;     // on the sound clock, as of the last frame
  float _postPlaybackDelay = 0;
};

// Speaks a line when data calls it, whatever the rules say.
class VoiceoverBehaviour : public Component {
  DESCRIBED;

 public:
  void Play();

 private:
  Handle<VoiceoverResource> _voiceover;
};

// A request in the manager's hands.
class ManagedVoiceover {
 public:
  ManagedVoiceover(Handle<VoiceoverResource> resource, VoiceoverStart start);

  const Handle<VoiceoverResource> Resource;
  const std::string& LocaleOverride() const { return _start.Locale; }
  const Ref<AudioSource>& Source() const { return _start.Source; }
  const Handle<AudioClip>& Clip() const { return _clip; }  // while it plays
  bool IsPlaying() const;
  bool IsIgnored() const { return _isIgnored; }  // its start and end are reported all the same

 private:
  friend class VoiceoverManager;
  enum { Pending, Queued, Active, Ended } _state = Pending;
  Handle<VoiceoverResource> Line() const;  // of a sequence, the one in play
  float PlaybackDuration();

  using Callbacks = Event<Ref<VoiceoverResource>>;
  template <class F>
  void ForEachCallback(const VoiceoverStart& start, F visit);  // but for OnIgnore
  std::string ClipName();

  VoiceoverStart _start;
  Callbacks _onStart, _onEnd, _onPause, _onResume, _onInterrupt;
  bool _isIgnored = false;
  int _place = 0;           // in a sequence
  int _turn = 0;            // in the queue
  float _time = 0;          // since it was asked for, or since it began
  Handle<AudioClip> _clip;  // until it ends
};
