/*
 * Takes over an existing doll for the length of one call, pictures it and hands it back.
 * CaptureIcon stacks up guard objects: the studio opens, the doll is placed, lit and posed, and
 * only then is the camera framed, since framing measures the posed shape. The picture and its
 * outline are drawn while those guards are alive. Locals are destroyed in reverse order, so the
 * camera goes back first and the studio closes last.
 */
#include "game/characters/icons/character_capture_in_game.h"

#include <list>

#include "animation/animator.h"
#include "game/characters/icons/icon_capture.h"
#include "game/core/scene/images.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(CharacterCaptureInGame, "Vantor.VIX.IconCapture.CharacterCaptureInGame") {
  type.Base<Component>();
  type.Field("Lighting", &CharacterCaptureInGame::_lighting);
  type.Field("Animator", &CharacterCaptureInGame::_animator);
  type.Field("CharacterParent", &CharacterCaptureInGame::_characterParent);
  type.Field("DefaultPose", &CharacterCaptureInGame::_defaultPose);
  type.Field("PoseOverrides", &CharacterCaptureInGame::_poseOverrides);
  type.Field("RenderSettings", &CharacterCaptureInGame::_renderSettings);
  type.Field("GenerateOutline", &CharacterCaptureInGame::_generateOutline);
  type.Field("FrameAssets", &CharacterCaptureInGame::_frameAssets);
}

namespace {
constexpr NameHash NoAdditive = "NoAdditive", Blinking = "Blinking", Cull = "_Cull";

// Each of these holds something as pictures need it, and puts it back as it was when it goes.
class PlacedForIcon {
 public:
  // Position and rotation come from the place, but scale does not: a root whose local scale is 0.5
  // is pictured at 1. The old values are read in the initialiser list, before the body overwrites
  // them.
  PlacedForIcon(SceneObject& root, const SceneObject& place)
      : _root(root), _former(root.WorldPose()), _scale(root.LocalScale()) {
    root.SetPosition(place.Position());
    root.SetRotation(place.Rotation());
    root.SetLocalScale(Vec3(1));
  }
  ~PlacedForIcon() {
    _root.SetPosition(_former.Position);
    _root.SetRotation(_former.Rotation);
    _root.SetLocalScale(_scale);
  }
  PlacedForIcon(const PlacedForIcon&) = delete;

 private:
  SceneObject& _root;
  const Pose _former;
  const Vec3 _scale;
};

class PosedForIcon {
 public:
  PosedForIcon(Animator& animator, NameHash pose)
      : _animator(animator), _noAdditive(animator.GetBool(NoAdditive)), _blinking(animator.GetBool(Blinking)) {
    // Noted before Play replaces what layer 0 is doing. Empty states are stored too, because the
    // index in this list serves as the layer number on the way back.
    for (int layer = 0; layer < animator.LayerCount(); ++layer) _former.push_back(animator.CurrentState(layer));
    animator.Play(pose, 0, 1);
    animator.SetBool(NoAdditive, true);
    animator.SetBool(Blinking, false);
    // The picture is drawn inside this same call, so the animator is moved on by hand here and
    // cannot wait for the next frame.
    animator.Advance(1);
    animator.Advance(1);
  }
  ~PosedForIcon() {
    _animator.SetBool(NoAdditive, _noAdditive);
    _animator.SetBool(Blinking, _blinking);
    for (size_t layer = 0; layer < _former.size(); ++layer)
      if (_former[layer]) _animator.Play(_former[layer].Path, int(layer), float(_former[layer].Time));
    // A step of zero lets the restored states take hold without moving their time on.
    _animator.Advance(0);
  }
  PosedForIcon(const PosedForIcon&) = delete;

 private:
  Animator& _animator;
  const bool _noAdditive, _blinking;
  std::vector<StateInfo> _former;
};

class LitForIcon {
 public:
  explicit LitForIcon(Renderer& renderer)
      : _renderer(renderer), _former(renderer.Block()), _usesProbes(renderer.UsesProbes) {
    // Cull goes into a copy of the renderer's block, so its other properties still count in the
    // picture. Where there was no block, _former stays empty and the destructor gives back none.
    PropertyBlock block = _former.value_or(PropertyBlock());
    block.Set(Cull, 0);
    renderer.SetBlock(std::move(block));
    renderer.UsesProbes = false;
  }
  ~LitForIcon() {
    _renderer.SetBlock(_former);
    _renderer.UsesProbes = _usesProbes;
  }
  LitForIcon(const LitForIcon&) = delete;

 private:
  Renderer& _renderer;
  const std::optional<PropertyBlock> _former;
  const bool _usesProbes;
};

// Each picture is framed from the same place, so that a picture and its outline fit.
class FramedForIcon {
 public:
  // _camera must stay declared before _former and _size, which are read through it. Frame may move
  // the camera or change its orthographic size, so both are kept; the aspect is not, because Frame
  // restores that itself.
  FramedForIcon(const RenderSettings& settings, const std::vector<Ref<Renderer>>& renderers)
      : _camera(*settings.IconCamera), _former(_camera.OwnObject().WorldPose()), _size(_camera.OrthographicSize) {
    IconCaptureUtility::Frame(settings, renderers);
  }
  ~FramedForIcon() {
    _camera.OwnObject().SetWorldPose(_former);
    _camera.OrthographicSize = _size;
  }
  FramedForIcon(const FramedForIcon&) = delete;

 private:
  Camera& _camera;
  const Pose _former;
  const float _size;
};

class OpenStudio {
 public:
  explicit OpenStudio(SceneObject& studio) : _studio(studio), _former(Scenes::Active()) {
    studio.SetActive(true);
    Scenes::SetActive(studio.GetScene());
  }
  ~OpenStudio() {
    _studio.SetActive(false);
    Scenes::SetActive(_former);
  }
  OpenStudio(const OpenStudio&) = delete;

 private:
  SceneObject& _studio;
  const Scene _former;
};
}  // namespace

// An id without an override gets the default pose. The result refers to a string this component
// holds, not to a copy.
const std::string& CharacterCaptureInGame::GetPoseOverride(const std::string& characterId) const {
  const std::string* pose = _poseOverrides.Find(characterId);
  return pose ? *pose : _defaultPose;
}

void CharacterCaptureInGame::ToggleLighting(bool isOn) {
  if (_lighting) _lighting->SetActive(isOn);
}

CapturedIcon CharacterCaptureInGame::CaptureIcon(const std::string& itemId, SceneObject& root,
                                                 const std::vector<Ref<Renderer>>& renderers,
                                                 const std::vector<Ref<Animator>>& animators, IconParts parts) {
  const OpenStudio open(OwnObject());
  if (!itemId.empty() && _animator) {
    _animator->LogWarnings = false;
    _animator->SetTrigger(itemId);
    _animator->Advance(1);
  }
  const PlacedForIcon placed(root, *_characterParent);
  // A list builds its guards in place and never moves them, which they need because they cannot be
  // copied.
  std::list<LitForIcon> lit;
  for (const Ref<Renderer>& renderer : renderers)
    if (renderer) lit.emplace_back(*renderer);
  std::list<PosedForIcon> posed;
  for (const Ref<Animator>& animator : animators)
    if (animator && animator->GetController()) posed.emplace_back(*animator, GetPoseOverride(itemId));

  Camera& camera = *_renderSettings->IconCamera;
  const Int2 size = _renderSettings->TextureSize;
  // Divided as floats: 512 by 1024 gives 0.5, where whole numbers would give 0.
  camera.SetAspect(float(size.x) / float(size.y));
  // Declared outside the condition so that the framing lasts until both pictures are drawn.
  std::optional<FramedForIcon> framed;
  if (_frameAssets) framed.emplace(*_renderSettings, renderers);
  CapturedIcon icon;
  if (parts != IconParts::Outline)
    icon.Picture = IconCaptureUtility::Capture(camera, size, _renderSettings->CaptureSizeMultiplier());
  // An outline needs three things: the caller wants it, the studio makes them, and there are
  // settings for the blur. Otherwise it stays empty.
  if (parts != IconParts::Picture && _generateOutline && _renderSettings->OutlineSettings) {
    const Handle<RenderTexture> silhouette = IconCaptureUtility::CaptureAlphaTexture(renderers, camera, size);
    const OutlineBlur& blur = _renderSettings->OutlineSettings->OutlineTextureSettings;
    icon.Outline = ToTexture2D(*OutlineTexture::GetOutline(silhouette, blur), 1, false);
  }
  return icon;
}
