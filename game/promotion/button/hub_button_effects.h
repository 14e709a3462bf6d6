#pragma once
// What the more-apps button may look like, on a canvas and in the room.
#include "loop/request.h"
#include "render/material.h"
#include "scene/component.h"

class Graphic;
class ParticleSystem;
class Renderer;

// The icon flashes up, and another one takes its place while it is white:
//
//   effect.StartEffect();
//   while (!effect.CanSwitchIcon()) co_await NextFrame();
//   ShowIcon(next);
class VantorNetworkHubButtonUISparkle : public Component {
  DESCRIBED;

 public:
  const Handle<Material>& RendererMaterial();  // its own, of the shader icon_flash
  void StartEffect();
  void StopEffect();
  bool CanSwitchIcon() const;
  bool IsShining() const { return _isShining; }

 private:
  Routine Shine();
  void SetFlash(float amount);

  Ref<Renderer> _renderer;  // one of them
  Ref<Graphic> _imageRenderer;
  bool _sparkleEnabled = false;
  Ref<ParticleSystem> _sparkleParticleSystem;
  float _shiningTime = 0.5f;  // seconds until the flash is at its height

  Handle<Material> _look;
  float _flash = 0;
  bool _isShining = false;
};

// Keeps all of a button inside the screen. Its container's parent is at that corner, or in the middle of that edge.
class VantorNetworkHubButtonUIAnchorScale : public Component {
  DESCRIBED;

 public:
  enum class eScreenPosition {
    TOP_LEFT,
    TOP_RIGHT,
    BOTTOM_RIGHT,
    BOTTOM_LEFT,
    RIGHT_EDGE,
    LEFT_EDGE,
    TOP_EDGE,
    BOTTOM_EDGE
  };
  static constexpr int PositionCount = 8;
  static Vec2 AnchorOf(eScreenPosition position);  // in parts of the screen

  eScreenPosition ScreenPosition = eScreenPosition::BOTTOM_LEFT;
  void SetAnchorPoint();

 protected:
  void OnWake() override { SetAnchorPoint(); }

 private:
  Ref<SceneObject> _vantorNetworkHubButtonContainer, _vantorNetworkHubButton;
};
