/*
 * Gives the button its flash and its place at the border of the screen. StartEffect runs a routine
 * that raises the shader's flash value frame by frame and drops it to zero after the peak; a
 * caller that waits for CanSwitchIcon changes the picture near that peak. The anchor component
 * works on its own and shifts the container when it wakes.
 */
#include "game/promotion/button/hub_button_effects.h"

#include "canvas/graphic.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "render/particles/particles.h"
#include "render/renderer.h"

TYPE(VantorNetworkHubButtonUISparkle, "Vantor.VantorNetwork.Hub.Button.VantorNetworkHubButtonUISparkle") {
  type.Base<Component>();
  type.Field("Renderer", &VantorNetworkHubButtonUISparkle::_renderer);
  type.Field("ImageRenderer", &VantorNetworkHubButtonUISparkle::_imageRenderer);
  type.Field("SparkleEnabled", &VantorNetworkHubButtonUISparkle::_sparkleEnabled);
  type.Field("SparkleParticleSystem", &VantorNetworkHubButtonUISparkle::_sparkleParticleSystem);
  type.Field("ShiningTime", &VantorNetworkHubButtonUISparkle::_shiningTime).NonNegative();
}

namespace {
// BrightEnough has to stay below Brightest, or CanSwitchIcon would not come true. With a
// ShiningTime of 0.5 seconds, 0.6 is reached after about 0.43.
constexpr float Brightest = 0.7f, BrightEnough = 0.6f;  // how white a flash makes the icon
}

// Found once and then kept. The Renderer's first material is preferred; without one, the Graphic
// is given a copy of its own material, so that the flash is not written into the original. One of
// the two references must therefore be set.
const Handle<Material>& VantorNetworkHubButtonUISparkle::RendererMaterial() {
  if (!_look && _renderer) _look = _renderer->OwnMaterials().at(0);
  if (_look) return _look;
  _look = _imageRenderer->GetMaterial()->Copy();
  _imageRenderer->SetMaterial(_look);
  return _look;
}

void VantorNetworkHubButtonUISparkle::StartEffect() {
  // Ends a flash still under way, so that two routines do not write the same value.
  StopEffect();
  _isShining = true;
  if (_sparkleEnabled && _sparkleParticleSystem) _sparkleParticleSystem->Play();
  StartRoutine(Shine());
}

void VantorNetworkHubButtonUISparkle::StopEffect() {
  StopRoutines();
  _isShining = false;
  SetFlash(0);
}

bool VantorNetworkHubButtonUISparkle::CanSwitchIcon() const { return _flash >= BrightEnough; }

void VantorNetworkHubButtonUISparkle::SetFlash(float amount) {
  _flash = amount;
  RendererMaterial()->Set("_FlashAmount", amount);
}

Routine VantorNetworkHubButtonUISparkle::Shine() {
  float time = 0;
  // Runs at least once, so even a ShiningTime of zero reaches the peak. The wait after the peak
  // leaves it standing for a frame, in which a waiting caller can see it.
  do {
    time += Time::Delta();
    SetFlash(Brightest * (time < _shiningTime ? time / _shiningTime : 1));
    co_await NextFrame();
  } while (time < _shiningTime);
  _isShining = false;
  SetFlash(0);
}

TYPE(VantorNetworkHubButtonUIAnchorScale::eScreenPosition, "Vantor.VantorNetwork.Hub.Button.eScreenPosition") {
  using enum VantorNetworkHubButtonUIAnchorScale::eScreenPosition;
  type.Member("TOP_LEFT", TOP_LEFT);
  type.Member("TOP_RIGHT", TOP_RIGHT);
  type.Member("BOTTOM_RIGHT", BOTTOM_RIGHT);
  type.Member("BOTTOM_LEFT", BOTTOM_LEFT);
  type.Member("RIGHT_EDGE", RIGHT_EDGE);
  type.Member("LEFT_EDGE", LEFT_EDGE);
  type.Member("TOP_EDGE", TOP_EDGE);
  type.Member("BOTTOM_EDGE", BOTTOM_EDGE);
}
TYPE(VantorNetworkHubButtonUIAnchorScale, "Vantor.VantorNetwork.Hub.Button.VantorNetworkHubButtonUIAnchorScale") {
  type.Base<Component>();
  type.Field("ScreenPosition", &VantorNetworkHubButtonUIAnchorScale::ScreenPosition);
  type.Field("Container", &VantorNetworkHubButtonUIAnchorScale::_vantorNetworkHubButtonContainer);
  type.Field("Button", &VantorNetworkHubButtonUIAnchorScale::_vantorNetworkHubButton);
}

Vec2 VantorNetworkHubButtonUIAnchorScale::AnchorOf(eScreenPosition position) {
  // In the order of the enum, whose values are the indices; y counts from the bottom.
  static constexpr Vec2 Anchors[PositionCount] = {{0, 1},    {1, 1},    {1, 0},    {0, 0},
                                                  {1, 0.5f}, {0, 0.5f}, {0.5f, 1}, {0.5f, 0}};
  return Anchors[size_t(position)];
}

void VantorNetworkHubButtonUIAnchorScale::SetAnchorPoint() {
  if (!_vantorNetworkHubButtonContainer || !_vantorNetworkHubButton)
    return Log::Error(
        "VantorNetworkHubButton button and/or the container have not been set. Check the prefab and make sure they're "
        "set in the Editor.",
        this);
  const Vec2 inwards = Vec2(0.5f) - AnchorOf(ScreenPosition);  // by half the button, or not at all
  SceneObject& container = *_vantorNetworkHubButtonContainer;
  container.SetLocalPosition({});
  // TOP_RIGHT is (1, 1), so inwards is (-0.5, -0.5), and a button of scale 2 moves by -1 on both
  // axes. RIGHT_EDGE moves it on x only.
  const Vec2 offset = inwards * Vec2(_vantorNetworkHubButton->LocalScale());
  container.SetLocalPosition(Vec3(offset, _vantorNetworkHubButton->Position().z));
}
