#pragma once
// Where a film is heard and seen: components beside its VantorVideoPlayer.
//
//   "CameraVideoTarget": { "CameraPlane": "FarClip" }          // behind the screens
//   "AudioManagerTarget": {}
#include "audio/audio_source.h"
#include "object/event.h"
#include "render/renderer.h"
#include "video/video_player.h"

class Camera;
class CanvasRect;

// The size of a picture in a target, fitted so; 0 where that cannot be told.
Vec2 ScaledSize(VideoAspect aspect, Vec2 source, Vec2 target);

class AudioTarget : public Component {
  DESCRIBED;

 public:
  Event<Ref<AudioTarget>> Modified;  // the player sends its sound anew
  void NotifyModified() { Modified(this); }
  float Volume() const { return _volume; }

  // `sound` comes with the film, beside its own.
  virtual void Hear(VideoPlayer& player, int track, float volume, const Handle<AudioClip>& sound) = 0;
  virtual void OnPlaybackEnded() {}
  virtual void OnPlaybackPaused() {}
  virtual void OnPlaybackPositionModified(float ratio) {}  // 0 to 1
  virtual void OnPlaybackResumed() {}
  virtual void OnPlaybackStarted() {}
  virtual void OnPlaybackStopped() {}

 private:
  float _volume = 1;
};

// Through a source, which also plays a sound that comes with the film.
class AudioSourceTarget : public AudioTarget {
  DESCRIBED;

 public:
  virtual Ref<AudioSource> GetAudioSource() const { return _audioSource; }
  void SetAudioSource(Ref<AudioSource> source) { _audioSource = source; }

  void Hear(VideoPlayer& player, int track, float volume, const Handle<AudioClip>& sound) override;
  void OnPlaybackEnded() override { OnPlaybackStopped(); }
  void OnPlaybackPaused() override;
  void OnPlaybackPositionModified(float ratio) override;
  void OnPlaybackResumed() override;
  void OnPlaybackStarted() override;
  void OnPlaybackStopped() override;

 protected:
  void OnDestroyed() override;

 private:
  Ref<AudioSource> _audioSource;
};

class AudioManagerTarget : public AudioSourceTarget {  // that of all films
 public:
  Ref<AudioSource> GetAudioSource() const override;
};

class AudioDeviceTarget : public AudioTarget {  // straight to the ears
 public:
  void Hear(VideoPlayer& player, int track, float volume, const Handle<AudioClip>&) override {
    player.SetTrackVolume(track, volume);
  }
};

class VideoTarget : public Component {
  DESCRIBED;

 public:
  VideoAspect AspectRatio = VideoAspect::None;
  Vec2 Size{0};                      // of the last picture
  Event<Ref<VideoTarget>> Modified;  // the player sends its pictures anew
  void NotifyModified() { Modified(this); }

  virtual void Show(VideoPlayer& player) = 0;
  void Resize(Vec2 sourceSize, VideoAspect aspectRatio);
  virtual Vec2 GetTargetSize() const = 0;
  virtual void SetScaledSize(Vec2 size) = 0;
};

enum class CameraPlane { FarClip = 0, NearClip = 1 };

// Behind or before all that a camera sees. The camera of the screens always shows it; one that is set only changes its
// size.
class CameraVideoTarget : public VideoTarget {
  DESCRIBED;

 public:
  Ref<Camera> GetCamera() const;
  void Show(VideoPlayer& player) override;
  Vec2 GetTargetSize() const override;
  void SetScaledSize(Vec2 size) override;

 private:
  Ref<Camera> _camera;
  float _cameraAlpha = 1;
  ::CameraPlane _cameraPlane = CameraPlane::FarClip;
};

class RendererVideoTarget : public VideoTarget {
  DESCRIBED;

 public:
  Ref<::Renderer> Renderer;
  std::string TargetMaterialProperty = "_MainTex";
  void Show(VideoPlayer& player) override { player.ShowOnRenderer(Renderer, NameHash(TargetMaterialProperty)); }
};

class MeshRendererVideoTarget : public RendererVideoTarget {
 public:
  Vec2 GetTargetSize() const override;
  void SetScaledSize(Vec2 size) override;
};

class SpriteRendererVideoTarget : public RendererVideoTarget {  // within the rectangle of a canvas
 public:
  Vec2 GetTargetSize() const override;
  void SetScaledSize(Vec2 size) override;

 protected:
  void OnWake() override;  // nothing is seen before the first picture

 private:
  Ref<CanvasRect> _rectTransform;
};

class RenderTextureVideoTarget : public VideoTarget {
  DESCRIBED;

 public:
  const Handle<RenderTexture>& TargetTexture() const { return _texture; }
  void SetTargetTexture(Handle<RenderTexture> texture);
  void Show(VideoPlayer& player) override { player.ShowOnTexture(_texture); }
  Vec2 GetTargetSize() const override;
  void SetScaledSize(Vec2 size) override;

 private:
  Handle<RenderTexture> _texture;
};
