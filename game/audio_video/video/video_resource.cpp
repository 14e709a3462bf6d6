#include "game/audio_video/video/video_resource.h"

#include "assets/bundle.h"
#include "audio/audio_clip.h"
#include "data/files.h"
#include "data/preferences.h"
#include "data/text.h"
#include "game/core/services/core_services.h"
#include "game/platform/system/platform_service.h"
#include "object/type.h"

TYPE(VideoResourceControlFlags, "Vantor.Video.VideoResourceControlFlags") {
  type.Flags();
  type.Member("None", VideoResourceControlFlags::None);
  type.Member("FullscreenButton", VideoResourceControlFlags::FullscreenButton);
  type.Member("SkipButton", VideoResourceControlFlags::SkipButton);
  type.Member("PauseButton", VideoResourceControlFlags::PauseButton);
  type.Member("Slider", VideoResourceControlFlags::Slider);
}
TYPE(VideoSource, "Vantor.Video.VideoSource") {
  type.Member("Clip", VideoSource::Clip);
  type.Member("Url", VideoSource::Url);
}
TYPE(VideoTimeSource, "Vantor.Video.VideoTimeSource") {
  type.Member("AudioClock", VideoTimeSource::AudioClock);
  type.Member("GameTime", VideoTimeSource::GameTime);
}
TYPE(VideoAudioTrackData, "Vantor.Video.VideoAudioTrackData") {
  type.Field("Name", &VideoAudioTrackData::Name);
  type.Field("IsEnabled", &VideoAudioTrackData::IsEnabled);
  type.Field("IsMuted", &VideoAudioTrackData::IsMuted);
  type.Field("Volume", &VideoAudioTrackData::Volume);
  type.Field("Language", &VideoAudioTrackData::Language);
  type.Field("SampleRate", &VideoAudioTrackData::SampleRate);
  type.Field("ChannelCount", &VideoAudioTrackData::ChannelCount);
}
TYPE(VideoResource, "Vantor.Video.VideoResource") {
  type.Base<Asset>();
  type.Field("AudioClip", &VideoResource::AudioClip);
  type.Field("AudioTracks", &VideoResource::_audioTracks);
  type.Field("AspectRatio", &VideoResource::AspectRatio);
  type.Field("Narrowest", &VideoResource::Narrowest);
  type.Field("GLClearOnLoad", &VideoResource::GLClearOnLoad);
  type.Field("ClearOnLoadColor", &VideoResource::ClearOnLoadColor);
  type.Field("GLClearOnClose", &VideoResource::GLClearOnClose);
  type.Field("ClearOnCloseColor", &VideoResource::ClearOnCloseColor);
  type.Field("IsLooping", &VideoResource::IsLooping);
  type.Field("SendFrameReadyEvents", &VideoResource::SendFrameReadyEvents);
  type.Field("SkipOnDrop", &VideoResource::SkipOnDrop);
  type.Field("WaitForFirstFrame", &VideoResource::WaitForFirstFrame);
  type.Field("Source", &VideoResource::Source);
  type.Field("Url", &VideoResource::Url);
  type.Field("Clip", &VideoResource::_clip);
  type.Field("PlaybackSpeed", &VideoResource::PlaybackSpeed);
  type.Field("StartTime", &VideoResource::StartTime);
  type.Field("TimeSource", &VideoResource::TimeSource);
  type.Field("BackgroundColor", &VideoResource::BackgroundColor);
  type.Field("IsUIVisibleOnPlaybackStart", &VideoResource::IsUIVisibleOnPlaybackStart);
  type.Field("SkipButtonSprite", &VideoResource::SkipButtonSprite);
  type.Field("SkipButtonSpriteOnPress", &VideoResource::SkipButtonSpriteOnPress);
  type.Field("PauseButtonSprite", &VideoResource::PauseButtonSprite);
  type.Field("PauseButtonSpriteOnPress", &VideoResource::PauseButtonSpriteOnPress);
  type.Field("PlayButtonSprite", &VideoResource::PlayButtonSprite);
  type.Field("PlayButtonSpriteOnPress", &VideoResource::PlayButtonSpriteOnPress);
  type.Field("SliderHandleSprite", &VideoResource::SliderHandleSprite);
  type.Field("SliderBackgroundSprite", &VideoResource::SliderBackgroundSprite);
  type.Field("SliderFillSprite", &VideoResource::SliderFillSprite);
  type.Field("UIControlsMask", &VideoResource::UIControlsMask);
  type.Field("UIControlsHideDelay", &VideoResource::UIControlsHideDelay);
  type.Field("UIControlsShowDelay", &VideoResource::UIControlsShowDelay);
  type.Field("ViewsBeforeSkipEnabled", &VideoResource::ViewsBeforeSkipEnabled);
}

TYPE(AssetBundleVideoResource, "Vantor.Video.AssetBundleVideoResource") {
  type.Base<VideoResource>();
  type.Field("AssetBundlePath", &AssetBundleVideoResource::_assetBundlePath);
  type.Field("AssetKey", &AssetBundleVideoResource::_assetKey);
}

void VideoResource::OnLoaded() {
  if (_clip) SetClip(_clip);
}

void VideoResource::SetClip(Handle<VideoClip> clip) {
  _clip = std::move(clip);
  const std::span<const FilmTrack> tracks = _clip ? _clip->Tracks() : std::span<const FilmTrack>();
  _controlledAudioTrackCount = uint16_t(tracks.size());
  if (_audioTracks.empty()) _audioTracks.resize(tracks.size());
  for (size_t i = 0; i < std::min(tracks.size(), _audioTracks.size()); ++i) {
    VideoAudioTrackData& track = _audioTracks[i];
    if (track.Language.empty()) track.Language = tracks[i].Language;
    track.ChannelCount = uint16_t(tracks[i].Channels);
    track.SampleRate = uint32_t(tracks[i].Frequency);
    track.Name = "Track " + std::to_string(i) + " (" + std::to_string(track.ChannelCount) + " ch, " +
                 std::to_string(track.SampleRate) + " Hz) [" + track.Language + "]";
  }
}

int VideoResource::GetAudioLanguageIndex(std::string_view language) const {
  int found = IndexNotFound;
  if (!_clip || language.empty()) return found;
  for (size_t i = 0; i < std::min(_clip->Tracks().size(), _audioTracks.size()); ++i)
    if (Compare(_audioTracks[i].Language, language, TextOrder::IgnoreCase) == 0) found = int(i);
  return found;
}

std::string VideoResource::GetName() const { return _clip ? _clip->Name() : Name(); }

void VideoResource::SetName(const std::string& name) {
  Asset::SetName(name);
  if (_clip) _clip->SetName(name);
}

int32_t VideoResource::GetViewCount(int32_t defaultValue) const {
  return Preferences::Get<int32_t>(ViewCountKey(), defaultValue);
}

void VideoResource::SetViewCount(int32_t count) {
  Preferences::Set<int32_t>(ViewCountKey(), count);
  Preferences::Save();
}

// ---- In a bundle ----

Handle<VideoClip> AssetBundleVideoResource::GetVideoClip() {
  if (!_assetBundle && !_assetBundlePath.empty()) _assetBundle = FindBundle();
  if (_assetBundle && !_videoClip) _videoClip = _assetBundle->Load<VideoClip>(_assetKey);
  return _videoClip;
}

Ref<AssetBundle> AssetBundleVideoResource::FindBundle() const {
  const std::string name = _assetBundlePath.substr(_assetBundlePath.rfind('/') + 1);
  for (const Ref<AssetBundle>& bundle : AssetBundle::OpenBundles())
    if (Compare(bundle->Name(), name, TextOrder::IgnoreCase) == 0) return bundle;

  constexpr std::string_view Platform = "${platform}";
  std::string path = _assetBundlePath;
  if (const Ref<PlatformService> platform = CoreServices::Get<PlatformService>())
    for (size_t at; (at = path.find(Platform)) != path.npos;)
      path.replace(at, Platform.size(), PlatformDirectoryResolver::GetPlatformName(platform->Type()));
  for (const Folder folder : {Folder::Persistent, Folder::Packaged})
    if (const std::string file = Files::JoinInside(Files::Path(folder), path); Files::Exists(file))
      return AssetBundle::Open(file);
  return {};
}

void AssetBundleVideoResource::OnUnloaded() {
  if (_assetBundle) _assetBundle->Unload(true);
  VideoResource::OnUnloaded();
}
