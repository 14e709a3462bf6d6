#include "game/audio_video/video/video_targets.h"

#include <algorithm>

#include "audio/audio_clip.h"
#include "canvas/canvas_rect.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(AudioTarget, "Vantor.Video.AudioTarget") {
  type.Base<Component>();
  type.Field("Volume", &AudioTarget::_volume);
}
TYPE(AudioSourceTarget, "Vantor.Video.AudioSourceTarget") {
  type.Base<AudioTarget>();
  type.Field("AudioSource", &AudioSourceTarget::_audioSource);
}
TYPE(AudioManagerTarget, "Vantor.Video.AudioManagerTarget") { type.Base<AudioSourceTarget>(); }
TYPE(AudioDeviceTarget, "Vantor.Video.AudioDeviceTarget") { type.Base<AudioTarget>(); }

TYPE(CameraPlane, "Vantor.Video.CameraPlane") {
  type.Member("FarClip", CameraPlane::FarClip);
  type.Member("NearClip", CameraPlane::NearClip);
}
TYPE(VideoTarget, "Vantor.Video.VideoTarget") { type.Base<Component>(); }
TYPE(CameraVideoTarget, "Vantor.Video.CameraVideoTarget") {
  type.Base<VideoTarget>();
  type.Field("Camera", &CameraVideoTarget::_camera);
  type.Field("CameraAlpha", &CameraVideoTarget::_cameraAlpha);
  type.Field("CameraPlane", &CameraVideoTarget::_cameraPlane);
}
TYPE(RendererVideoTarget, "Vantor.Video.RendererVideoTarget") {
  type.Base<VideoTarget>();
  type.Field("Renderer", &RendererVideoTarget::Renderer);
  type.Field("PropertyName", &RendererVideoTarget::TargetMaterialProperty);
}
TYPE(MeshRendererVideoTarget, "Vantor.Video.MeshRendererVideoTarget") { type.Base<RendererVideoTarget>(); }
TYPE(SpriteRendererVideoTarget, "Vantor.Video.SpriteRendererVideoTarget") { type.Base<RendererVideoTarget>(); }
TYPE(RenderTextureVideoTarget, "Vantor.Video.RenderTextureVideoTarget") {
  type.Base<VideoTarget>();
  type.Field("TargetTexture", &RenderTextureVideoTarget::_texture);
}

Vec2 ScaledSize(VideoAspect aspect, Vec2 source, Vec2 target) {
  const auto shape = [](Vec2 size) { return size.x == 0 || size.y == 0 ? 0 : size.x / size.y; };
  const float from = shape(source), to = shape(target);
  const Vec2 upright(target.y * from, target.y), wide(target.x, from > 0 ? target.x / from : 0);
  switch (aspect) {
    case VideoAspect::None: return source;
    case VideoAspect::FitVertically: return upright;
    case VideoAspect::FitHorizontally: return wide;
    case VideoAspect::FitInside: return from > to ? wide : upright;
    case VideoAspect::FitOutside: return from > to ? upright : wide;
    case VideoAspect::Stretch: break;
  }
  return target;
}

// ---- Sound ----

void AudioSourceTarget::Hear(VideoPlayer& player, int track, float volume, const Handle<AudioClip>& sound) {
  const Ref<AudioSource> source = GetAudioSource();
  if (source) {
    source->SetClip(sound);
    source->Loop = player.Loop;
    source->Settings.Volume = volume;
    source->Mute = AudioManager::Instance().IsMusicMuted();
  }
  player.RouteTrack(track, source);
}

void AudioSourceTarget::OnPlaybackPaused() {
  if (const auto source = GetAudioSource()) source->Pause();
}

void AudioSourceTarget::OnPlaybackResumed() {
  if (const auto source = GetAudioSource()) source->Unpause();
}

void AudioSourceTarget::OnPlaybackStarted() {
  const auto source = GetAudioSource();
  if (source && !source->IsPlaying()) source->Play();
}

void AudioSourceTarget::OnPlaybackStopped() {
  if (const auto source = GetAudioSource()) source->Stop();
}

void AudioSourceTarget::OnPlaybackPositionModified(float ratio) {
  const auto source = GetAudioSource();
  if (source && source->Clip()) source->SetTime(double(std::clamp(ratio, 0.0f, 1.0f)) * source->Clip()->Length());
}

void AudioSourceTarget::OnDestroyed() {
  if (_audioSource) _audioSource->SetClip({});
}

Ref<AudioSource> AudioManagerTarget::GetAudioSource() const {
  return AudioManager::IsInstanceNull() ? AudioSourceTarget::GetAudioSource()
                                        : AudioManager::Instance().VideoAudioSource();
}

// ---- Pictures ----

void VideoTarget::Resize(Vec2 sourceSize, VideoAspect aspectRatio) {
  AspectRatio = aspectRatio;
  Size = sourceSize;
  SetScaledSize(ScaledSize(aspectRatio, sourceSize, GetTargetSize()));
}

Ref<Camera> CameraVideoTarget::GetCamera() const {
  return CameraManager::IsInstanceNull() ? _camera : CameraManager::Instance().GUICamera();
}

void CameraVideoTarget::Show(VideoPlayer& player) {
  player.ShowOnCamera(GetCamera(), _cameraPlane == CameraPlane::NearClip, _cameraAlpha);
}

Vec2 CameraVideoTarget::GetTargetSize() const { return _camera ? Vec2(2, 1) * _camera->OrthographicSize : Vec2(0); }

void CameraVideoTarget::SetScaledSize(Vec2 size) {
  if (_camera) _camera->OrthographicSize = size.y;
}

Vec2 MeshRendererVideoTarget::GetTargetSize() const {
  return Renderer ? Vec2(Renderer->OwnObject().LocalScale()) : Vec2(0);
}

void MeshRendererVideoTarget::SetScaledSize(Vec2 size) {
  if (Renderer) Renderer->OwnObject().SetLocalScale(Vec3(size, Renderer->OwnObject().LocalScale().z));
}

void SpriteRendererVideoTarget::OnWake() {
  if (!Renderer) return;
  _rectTransform = Renderer->GetComponent<CanvasRect>();
  SetScaledSize(Vec2(0));
  if (const auto sprite = Ref<SpriteRenderer>(dynamic_cast<SpriteRenderer*>(Renderer.Get())))
    sprite->SetPicture(Sprite::Make(Texture::Make(1, 1), Vec2(0.5f), 1));
}

Vec2 SpriteRendererVideoTarget::GetTargetSize() const { return _rectTransform ? _rectTransform->Size() : Vec2(0); }

void SpriteRendererVideoTarget::SetScaledSize(Vec2 size) {
  if (_rectTransform) _rectTransform->OwnObject().SetLocalScale(Vec3(size, 0));
}

void RenderTextureVideoTarget::SetTargetTexture(Handle<RenderTexture> texture) {
  _texture = std::move(texture);
  NotifyModified();
}

Vec2 RenderTextureVideoTarget::GetTargetSize() const {
  return _texture ? Vec2(_texture->Width(), _texture->Height()) : Vec2(0);
}

void RenderTextureVideoTarget::SetScaledSize(Vec2 size) {
  const Int2 pixels(size);
  if (!_texture || pixels == Int2(_texture->Width(), _texture->Height()) || pixels.x < 1 || pixels.y < 1) return;
  TargetInfo info = _texture->Info();
  info.Width = pixels.x;
  info.Height = pixels.y;
  SetTargetTexture(RenderTexture::Make(info));
}
