#pragma once
// The designer's stage: what looks at the doll on its round board, what is heard there, and what glitters.
//
//   context.CameraHandler->SetCameraZoomPosition(context.Clothing->Renderers());
//   context.CameraHandler->ZoomIn();
//   context.AudioManager->PlayClip(ClothingDesignerAudioManager::ClipId::ColorApplied);
//   context.Sparkles->Play(context.ClothingBuilder->WhereIsColor(slot));
#include <functional>
#include <optional>
#include <vector>

#include "animation/tween.h"
#include "assets/asset.h"
#include "scene/component.h"

class AudioPlayer;
class Camera;
class CanvasRect;
class Renderer;
class Template;

// A camera with two views: the stage, and something on it, as large as it can be. The middle of its picture lies in the
// middle of a frame on the screen, whose parent covers the whole screen: beside it there is room for a tray.
class ClothingDesignerCameraHandler : public Component {
  DESCRIBED;

 public:
  Event<> ZoomingIn, ZoomingOut;

  void SetCameraZoomPosition(std::vector<Ref<Renderer>> renderers);  // none: the whole stage is seen
  Ray FingerRay(Vec2 screen) const;
  void ZoomIn();
  void ZoomOut();

 protected:
  void OnWake() override;
  void OnLateUpdate() override;
  void OnDestroyed() override;

 private:
  void Fly(Vec3 position, Vec3 angles);

  Ref<Camera> _camera;
  Ref<CanvasRect> _viewRect;
  Ref<SceneObject> _lightShaft;    // looks at the camera
  Ref<SceneObject> _smile;         // just above each mouth: clothes that end at the neck are seen with it
  float _heightMultiplier = 1.5f;  // how high above the garment's lower end it stands, in heights of the garment
  float _viewportBorder = 0.2f;    // the share of the frame that is left free
  float _lowerBorder = 0;          // more of that below, in heights of the garment: a slider stands there
  float _zoomDuration = 0.6f;
  Ease _zoomEase = Ease::InOutQuad, _rotationEase = Ease::InQuad;

  Vec3 _initialPosition, _initialAngles, _zoomPosition, _zoomAngles;
  std::vector<Ref<Renderer>> _zoomed;
  bool _isZoomedIn = false;
  Vec2 _screenSize;
  Tween _move, _turn;
};

class ClothingDesignerAudioManager : public Component {
  DESCRIBED;

 public:
  enum class ClipId { ColorApplied, PatternApplied, DecalApplied, CustomizationRemoved };
  void PlayClip(ClipId id);

 private:
  Ref<AudioPlayer> _colorApplied, _patternApplied, _decalApplied, _customizationRemoved;
};

// Stars on the garment: where something new lies, and now and then where there is room for something.
class ClothingDesignerParticleEffect : public Component {
  DESCRIBED;

 public:
  using Places = std::vector<std::optional<Vec3>>;  // in the world; one that there is not is passed over

  void Play(const Places& places) const;
  void Play(std::optional<Vec3> place) const { Play(Places{place}); }
  // From now on it glitters at one of these after the other, as they are then. None: nowhere.
  void Hint(std::function<Places()> places);

 protected:
  void OnUpdate() override;

 private:
  void Show(const Handle<Template>& effect, Vec3 place) const;

  Ref<Camera> _camera;
  Handle<Template> _feedback, _hint;
  float _pause = 0.8f;  // from one hint to the next

  std::function<Places()> _places;
  size_t _next = 0;
  float _waited = 0;
};
