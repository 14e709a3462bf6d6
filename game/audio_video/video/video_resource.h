#pragma once
// VideoResource: a film, and how it is to be shown. It also knows how often it has been seen to its end.
//
//   { "type": "VideoResource", "Clip": "films/Intro", "AspectRatio": "FitOutside" }
#include <string>
#include <vector>

#include "assets/asset.h"
#include "object/described.h"
#include "object/maths.h"
#include "render/texture.h"
#include "video/video_player.h"

class AssetBundle;
class AudioClip;

enum class VideoResourceControlFlags { None = 0, FullscreenButton = 1, SkipButton = 2, PauseButton = 4, Slider = 8 };
enum class VideoSource { Clip = 0, Url = 1 };
enum class VideoTimeSource { AudioClock = 0, GameTime = 1 };

struct VideoAudioTrackData {
  std::string Name;
  bool IsEnabled = true, IsMuted = false;
  float Volume = 1;
  std::string Language;  // "eng"
  uint32_t SampleRate = 0;
  uint16_t ChannelCount = 0;
};

class VideoResource : public Asset {
  DESCRIBED;

 public:
  static constexpr int IndexNotFound = 65535;

  Handle<::AudioClip> AudioClip;  // heard in place of the film's own sound
  VideoAspect AspectRatio = VideoAspect::FitInside;
  float Narrowest = 0;  // width to height: narrower screens show as much as one of this shape, softly in their middle
  bool GLClearOnLoad = true, GLClearOnClose = true;  // the screen, around the film
  Color ClearOnLoadColor, ClearOnCloseColor{0, 0, 0, 0};
  bool IsLooping = false, SendFrameReadyEvents = false;
  VideoSource Source = VideoSource::Clip;
  std::string Url;
  Color BackgroundColor{0, 0, 0, 0};  // around the film; where it is clear, one sees what lies behind

  // The player passes over late pictures and waits for the first one anyway: kept for players of other devices.
  bool SkipOnDrop = false, WaitForFirstFrame = true;
  float PlaybackSpeed = 1;
  double StartTime = 0;
  VideoTimeSource TimeSource = VideoTimeSource::AudioClock;

  bool IsUIVisibleOnPlaybackStart = false;  // else after the first tap
  Handle<Sprite> SkipButtonSprite, SkipButtonSpriteOnPress, PauseButtonSprite, PauseButtonSpriteOnPress,
      PlayButtonSprite, PlayButtonSpriteOnPress, SliderHandleSprite, SliderBackgroundSprite, SliderFillSprite;
  VideoResourceControlFlags UIControlsMask = VideoResourceControlFlags(
      int(VideoResourceControlFlags::FullscreenButton) | int(VideoResourceControlFlags::SkipButton));
  float UIControlsHideDelay = 3, UIControlsShowDelay = 3;
  int32_t ViewsBeforeSkipEnabled = 1;

  const std::vector<VideoAudioTrackData>& AudioTracks() const { return _audioTracks; }
  void SetAudioTracks(std::vector<VideoAudioTrackData> tracks) { _audioTracks = std::move(tracks); }
  int ControlledAudioTrackCount() const { return _controlledAudioTrackCount; }
  int GetAudioLanguageIndex(std::string_view language) const;  // of several the last; or IndexNotFound

  virtual Handle<VideoClip> GetVideoClip() { return _clip; }
  void SetClip(Handle<VideoClip> clip);  // also lists its tracks

  // The film's name, or its own without one. Views are counted under it.
  std::string GetName() const;
  void SetName(const std::string& name);
  std::string ViewCountKey() const { return GetName() + "_ViewCount"; }
  int32_t GetViewCount(int32_t defaultValue = 0) const;
  void SetViewCount(int32_t count);
  bool IsSkippable() const { return GetViewCount() >= ViewsBeforeSkipEnabled; }

 protected:
  void OnLoaded() override;

 private:
  Handle<VideoClip> _clip;
  std::vector<VideoAudioTrackData> _audioTracks;
  uint16_t _controlledAudioTrackCount = 1;
};

// A film in a bundle of its own, which came with the game or later. The bundle goes with it.
//
//   { "type": "AssetBundleVideoResource", "AssetBundlePath": "films/${platform}/autumn.bundle", "AssetKey": "Autumn" }
class AssetBundleVideoResource : public VideoResource {
  DESCRIBED;

 public:
  Handle<VideoClip> GetVideoClip() override;

 protected:
  void OnUnloaded() override;

 private:
  Ref<AssetBundle> FindBundle() const;

  std::string _assetBundlePath;  // below the player's files, or those of the game
  std::string _assetKey;
  Ref<AssetBundle> _assetBundle;
  Handle<VideoClip> _videoClip;
};
