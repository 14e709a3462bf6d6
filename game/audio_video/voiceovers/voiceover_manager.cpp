#include "game/audio_video/voiceovers/voiceover_manager.h"

#include <algorithm>

#include "assets/assets.h"
#include "audio/audio.h"
#include "audio/audio_source.h"
#include "device/app.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/service/audio_service.h"
#include "game/content/localization/locale.h"
#include "game/core/services/core_services.h"
#include "game/core/time/pause_manager.h"
#include "object/log.h"

TYPE(VoiceoverManager, "Vantor.Audio.VoiceoverManager") { type.Base<SubjectObserver>(); }

TYPE(VoiceoverBehaviour, "Vantor.Audio.VoiceoverBehaviour") {
  type.Base<Component>();
  type.Field("Voiceover", &VoiceoverBehaviour::_voiceover);
  type.Method("Play", &VoiceoverBehaviour::Play);
}

static const SessionReset s_reportsReset([] {
  for (auto* reports :
       {&VoiceoverManager::VoiceoverStarted, &VoiceoverManager::VoiceoverEnded, &VoiceoverManager::VoiceoverIgnored})
    reports->Clear();
});

ManagedVoiceover::ManagedVoiceover(Handle<VoiceoverResource> resource, VoiceoverStart start)
    : Resource(std::move(resource)), _start(std::move(start)) {
  ForEachCallback(_start, [](Callbacks& own, const auto& callback) { own.Add(callback); });
}

template <class F>
void ManagedVoiceover::ForEachCallback(const VoiceoverStart& start, F visit) {
  const std::pair<Callbacks*, const VoiceoverStart::Callback*> all[] = {{&_onStart, &start.OnStart},
                                                                        {&_onEnd, &start.OnEnd},
                                                                        {&_onPause, &start.OnPause},
                                                                        {&_onResume, &start.OnResume},
                                                                        {&_onInterrupt, &start.OnInterrupt}};
  for (const auto& [own, callback] : all)
    if (*callback) visit(*own, *callback);
}

std::string ManagedVoiceover::ClipName() {
  const Handle<VoiceoverResource> line = Line();
  const Handle<AudioClip> clip = _clip || !line ? _clip : line->FindClip(_start.Locale);
  return clip ? clip->Name() : std::string();
}

bool ManagedVoiceover::IsPlaying() const { return _state == Active && _start.Source && _start.Source->IsPlaying(); }

Handle<VoiceoverResource> ManagedVoiceover::Line() const {
  const auto sequence = Resource.As<VoiceoverSequence>();
  return sequence ? sequence->At(_place) : Resource;
}

float ManagedVoiceover::PlaybackDuration() {
  const Handle<VoiceoverResource> line = Line();
  if (!line) return 0;
  if (line->PlaybackDuration != 0) return line->PlaybackDuration;
  if (!_clip) _clip = line->FindClip(_start.Locale);
  return _clip ? float(_clip->Length()) : 0;
}

void VoiceoverManager::Initialize() {
  SingletonComponent::Initialize();
  _dspTime = Audio::Now();
  PauseManager::Paused.Add(this, &VoiceoverManager::OnGamePaused);
  PauseManager::Resumed.Add(this, &VoiceoverManager::OnGameResumed);
  App::FocusChanged.Add(this, &VoiceoverManager::OnFocusChanged);
}

// ---- What others ask for ----

void VoiceoverManager::Play(Handle<VoiceoverResource> resource, VoiceoverStart start) {
  while (const auto random = resource.As<RandomVoiceover>()) {
    if (std::find(_drawnFrom.begin(), _drawnFrom.end(), random) == _drawnFrom.end()) _drawnFrom.push_back(random);
    resource = random->Next();
  }
  if (!resource) return;
  for (const Request& request : _requests)
    if (request->_state == ManagedVoiceover::Pending && request->Resource->Equals(*resource)) return;
  if (!start.Source && !AudioManager::IsInstanceNull()) start.Source = AudioManager::Instance().NarratorAudioSource();
  start.Locale = Locale::Parse(AddressedVoiceover::ConvertLegacyLocaleID(start.Locale)).ID();
  resource->Prepare(start.Locale);
  _requests.push_back(std::make_shared<ManagedVoiceover>(std::move(resource), std::move(start)));
}

bool VoiceoverManager::IsPlaying() const {
  return std::any_of(_requests.begin(), _requests.end(), [](const Request& request) { return request->IsPlaying(); });
}

bool VoiceoverManager::Holds(const VoiceoverResource& resource) const {
  return std::any_of(_requests.begin(), _requests.end(), [&](const Request& request) {
    return request->_state != ManagedVoiceover::Ended && resource.Means(*request->Resource);
  });
}

void VoiceoverManager::Hold(PauseReason reason) {
  if (std::exchange(_pauses, _pauses | reason) != 0) return;
  for (const Request& request : std::vector(_requests)) {
    if (request->_state != ManagedVoiceover::Active || !request->_start.Source) continue;
    request->_start.Source->Pause();
    request->_onPause(request->Resource);
  }
}

void VoiceoverManager::GoOn(PauseReason reason) {
  if (_pauses == 0 || (_pauses &= ~reason) != 0) return;
  for (const Request& request : std::vector(_requests)) {
    if (request->_state != ManagedVoiceover::Active || !request->_start.Source) continue;
    request->_start.Source->Unpause();
    request->_onResume(request->Resource);
  }
}

void VoiceoverManager::Stop() {
  for (const Request& request : _requests)
    if (request != _current) request->_state = ManagedVoiceover::Ended;
  StopCurrent();
}

void VoiceoverManager::Stop(const VoiceoverResource& resource) {
  Cancel(resource);
  for (const Request& request : _requests) {
    if (request->_state != ManagedVoiceover::Active || !resource.Means(*request->Resource)) continue;
    if (request->_start.Source) request->_start.Source->Stop();
    request->_state = ManagedVoiceover::Ended;
    _hasEnded = true;
  }
}

void VoiceoverManager::StopCurrent() {
  const Request current = _current;
  if (!current) return;
  if (current->_start.Source) current->_start.Source->Stop();
  End(current);
}

void VoiceoverManager::TakeBack(Ref<const VoiceoverResource> resource, bool isDelayed, bool isQueued) {
  for (const Request& request : _requests) {
    const bool isMeant = (isDelayed && request->_state == ManagedVoiceover::Pending) ||
                         (isQueued && request->_state == ManagedVoiceover::Queued);
    if (isMeant && (!resource || resource->Means(*request->Resource))) request->_state = ManagedVoiceover::Ended;
  }
}

std::vector<Handle<VoiceoverResource>> VoiceoverManager::Waiting() const {
  std::vector<Handle<VoiceoverResource>> lines;
  for (const Request& request : _requests)
    if (request->_state < ManagedVoiceover::Active) lines.push_back(request->Resource);
  return lines;
}

void VoiceoverManager::UnloadAllVoiceovers(bool unloadUnusedAssets) {
  for (const Request& request : _requests) {
    const Ref<AudioSource> source = request->_start.Source;
    if (request->_state == ManagedVoiceover::Active && source) source->SetClip(nullptr);
    request->_state = ManagedVoiceover::Ended;
  }
  _current = nullptr;
  _blocks.clear();
  _drawnFrom.clear();
  if (unloadUnusedAssets) Assets::ReleaseUnused();
}

VoiceoverManager::Request VoiceoverManager::FindByClip(std::string_view clipName) const {
  for (const auto state : {ManagedVoiceover::Active, ManagedVoiceover::Pending, ManagedVoiceover::Queued})
    for (const Request& request : _requests)
      if (request->_state == state && request->ClipName() == clipName) return request;
  return nullptr;
}

void VoiceoverManager::AddCallback(std::string_view clipName, const VoiceoverStart& callbacks) {
  const Request request = FindByClip(clipName);
  if (request) return request->ForEachCallback(callbacks, [](auto& own, const auto& callback) { own.Add(callback); });
  Log::Warning("The VO: " + std::string(clipName) +
               " is not currently playing, pending, or queued. VO OnEnd fired immediately.");
  callbacks.OnEnd(nullptr);
}

void VoiceoverManager::RemoveCallback(std::string_view clipName, const VoiceoverStart& callbacks) {
  const Request request = FindByClip(clipName);
  if (request) request->ForEachCallback(callbacks, [](auto& own, const auto& callback) { own.Remove(callback); });
}

void VoiceoverManager::ClearCallbacks(const VoiceoverResource& resource) {
  if (const auto* collection = dynamic_cast<const VoiceoverResourceCollection*>(&resource)) {
    for (const Handle<VoiceoverResource>& member : collection->Voiceovers)
      if (member) ClearCallbacks(*member);
    return;
  }
  const Request request = FindByClip(resource.Name());
  if (!request) return;
  for (auto* own :
       {&request->_onStart, &request->_onEnd, &request->_onPause, &request->_onResume, &request->_onInterrupt})
    own->Clear();
}

void VoiceoverManager::ClearSpecificVOFromCache(const VoiceoverResource& resource) {
  std::erase_if(_blocks, [&](const Block& block) { return block.Name == resource.Name(); });
}

// ---- Each frame ----

// Lists grow while they are walked: whoever hears a report may ask for the next line.
void VoiceoverManager::OnUpdate() {
  const double now = Audio::Now();
  const float delta = float(now - std::exchange(_dspTime, now));
  if (!IsPaused()) {
    EndActive(delta);
    if (std::exchange(_hasEnded, false)) AdvanceQueue();
    CountBlocks(delta);
    ExaminePending(delta);
  }
  for (const Request& request : _requests)
    if (request->_state == ManagedVoiceover::Ended && !Holds(*request->Resource)) request->Resource->Release();
  std::erase_if(_requests, [](const Request& request) { return request->_state == ManagedVoiceover::Ended; });
  SoftenDolls();
}

void VoiceoverManager::SoftenDolls() {
  constexpr float Down = 0.1f, Up = 0.4f;  // seconds
  const bool isHeard = IsPlaying();
  const auto audio = CoreServices::Get<IAudioService>();
  if (!audio || std::exchange(_isHeard, isHeard) == isHeard) return;
  audio->SetSnapshot(isHeard ? "NarratorSpeaks" : "NarratorIsSilent", isHeard ? Down : Up);
}

void VoiceoverManager::EndActive(float delta) {
  for (size_t i = 0; i < _requests.size(); ++i) {
    const Request request = _requests[i];
    if (request->_state != ManagedVoiceover::Active) continue;
    request->_time += delta;
    if (!_isEnabled || request->_time >= request->PlaybackDuration()) GoOnOrEnd(request);
  }
}

void VoiceoverManager::AdvanceQueue() {
  for (;;) {
    Request next;
    for (const Request& request : _requests)
      if (request->_state == ManagedVoiceover::Queued && (!next || request->_turn < next->_turn)) next = request;
    if (!next && std::exchange(_hasQueue, false)) OnQueueEmpty();
    if (!next || IsPlaying()) return;
    Start(next);
    if (next->_state == ManagedVoiceover::Active) return;
  }
}

void VoiceoverManager::CountBlocks(float delta) {
  std::erase_if(_blocks, [&](const Block& block) { return !_isEnabled || block.Seconds <= 0; });
  for (Block& block : _blocks) block.Seconds -= delta;
}

void VoiceoverManager::ExaminePending(float delta) {
  _postPlaybackDelay = std::max(0.0f, _postPlaybackDelay - delta);
  if (_postPlaybackDelay > 0) return;
  for (size_t i = 0; i < _requests.size(); ++i) {
    const Request request = _requests[i];
    if (request->_state != ManagedVoiceover::Pending) continue;
    const float waited = std::exchange(request->_time, request->_time + delta);
    if (!_isEnabled || (waited >= request->Resource->DelayDuration && request->Resource->IsReady())) Arbitrate(request);
  }
}

// ---- One request ----

void VoiceoverManager::Arbitrate(const Request& request) {
  const VoiceoverResource& line = *request->Resource;
  if (IsBlocked(line)) return Ignore(request);
  if (!_current || !_current->IsPlaying()) return Start(request);
  const VoiceoverResource& spoken = *_current->Resource;
  if (line.Equals(spoken)) return Ignore(request);
  if (line.IsQueueable) {
    request->_state = ManagedVoiceover::Queued;
    request->_turn = ++_turns;
    _hasQueue = true;
    return;
  }
  if (line.Priority <= spoken.Priority && !line.IsForced) return Ignore(request);
  const Request interrupted = _current;
  interrupted->_onInterrupt(interrupted->Resource);
  interrupted->_start.Source->Stop();
  End(interrupted);
  if (request->_state == ManagedVoiceover::Pending) Start(request);
}

void VoiceoverManager::Start(const Request& request) {
  const Handle<VoiceoverResource> line = request->Line();
  request->_clip = line ? line->FindClip(request->_start.Locale) : nullptr;
  if (!request->_clip) return Ignore(request);
  request->_state = ManagedVoiceover::Active;
  request->_time = 0;
  _current = request;
  if (const Ref<AudioSource> source = request->_start.Source; source && _isEnabled) {
    source->SetClip(request->_clip);
    source->Settings.Volume = AudioManager::IsInstanceNull() || AudioManager::Instance().IsVOEnabled() ? 1 : 0;
    source->Play();
  }
  ReportStart(*request);
}

void VoiceoverManager::Ignore(const Request& request) {
  request->_isIgnored = true;
  VoiceoverIgnored(*request);
  request->_start.OnIgnore(request->Resource);
  ReportStart(*request);
  End(request);
}

void VoiceoverManager::ReportStart(ManagedVoiceover& request) {
  const VoiceoverResource& line = *request.Resource;
  VoiceoverStarted(request);
  request._onStart(request.Resource);
  if (line.DisableDuration > 0 && !IsBlocked(line))
    _blocks.push_back({line.Name(), request.PlaybackDuration() + line.DisableDuration});
}

void VoiceoverManager::GoOnOrEnd(const Request& request) {
  ++request->_place;
  if (!request->Resource.As<VoiceoverSequence>() || !request->Line()) return End(request);
  request->_state = ManagedVoiceover::Pending;
  if (_current == request) _current = nullptr;
  Arbitrate(request);
}

void VoiceoverManager::End(const Request& request) {
  if (request->_state == ManagedVoiceover::Ended) return;
  request->_state = ManagedVoiceover::Ended;
  if (_current == request) _current = nullptr;
  _postPlaybackDelay = request->Resource->PostPlaybackDelayDuration;
  _hasEnded = true;
  request->_onEnd(request->Resource);
  VoiceoverEnded(*request);
}

bool VoiceoverManager::IsBlocked(const VoiceoverResource& resource) const {
  return std::any_of(_blocks.begin(), _blocks.end(), [&](const Block& block) { return block.Name == resource.Name(); });
}

void VoiceoverBehaviour::Play() {
  if (!VoiceoverManager::IsInstanceNull()) VoiceoverManager::Instance().Play(_voiceover);
}
