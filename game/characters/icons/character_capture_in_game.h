#pragma once
// CharacterCaptureInGame: a little studio for pictures of dolls. It stands in a scene of its own, switched off; inside
// one call it takes a doll over, poses and pictures it, and gives it back as it was.
//
//   const CapturedIcon icon =
//       studio->CaptureIcon(doll->ID(), *doll->Root(), doll->Renderers(), {doll->GetAnimator()});
//   CharacterIconUtilities::KeepIcon(doll->ID(), icon);
#include <string>
#include <vector>

#include "game/core/values/dictionaries.h"
#include "render/texture.h"
#include "scene/component.h"

class Animator;
class Renderer;
class RenderSettings;

struct CapturedIcon {
  Handle<Texture> Picture;
  Handle<Texture> Outline;  // its blurred silhouette, in one channel; empty if the studio makes none
};

// Each takes some milliseconds: who wants no frame to last longer takes them one by one.
enum class IconParts { All, Picture, Outline };

class IIconCaptureInGame {
 public:
  virtual ~IIconCaptureInGame() = default;
  virtual CapturedIcon CaptureIcon(const std::string& itemId, SceneObject& root,
                                   const std::vector<Ref<Renderer>>& renderers,
                                   const std::vector<Ref<Animator>>& animators, IconParts parts = IconParts::All) = 0;
  virtual void ToggleLighting(bool isOn) = 0;
};

class CharacterCaptureInGame : public Component, public IIconCaptureInGame {
 public:
  CapturedIcon CaptureIcon(const std::string& itemId, SceneObject& root, const std::vector<Ref<Renderer>>& renderers,
                           const std::vector<Ref<Animator>>& animators, IconParts parts = IconParts::All) override;
  void ToggleLighting(bool isOn) override;

 private:
  DESCRIBED;
  const std::string& GetPoseOverride(const std::string& characterId) const;

  Ref<SceneObject> _lighting;
  Ref<Animator> _animator;  // hears the id of who is pictured as a trigger
  Ref<SceneObject> _characterParent;
  std::string _defaultPose;                      // a state of the doll's animator
  StringDictionary<std::string> _poseOverrides;  // by the doll's id
  Ref<RenderSettings> _renderSettings;
  bool _generateOutline = true;
  bool _frameAssets = false;  // moves the camera so that what is pictured fills the picture
};
