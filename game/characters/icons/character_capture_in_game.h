#pragma once
// CharacterCaptureInGame: a little studio for pictures of dolls. It stands in a scene of its own, switched off; inside
// one call it takes a doll over, poses and pictures it, and gives it back as it was.
//
//   studio->CaptureIcon(doll->ID(), *doll->Root(), doll->Renderers(), {doll->GetAnimator()},
//                       CharacterIconUtilities::IconDataPath(), doll->ID());
#include <string>
#include <vector>

#include "game/core/values/dictionaries.h"
#include "render/texture.h"
#include "scene/component.h"

class Animator;
class Renderer;
class RenderSettings;

class IIconCaptureInGame {
 public:
  virtual ~IIconCaptureInGame() = default;
  // With folder and file name it writes NAME.png and NAMEOutline.png there and returns nothing, else the picture.
  virtual Handle<Texture> CaptureIcon(const std::string& itemId, SceneObject& root,
                                      const std::vector<Ref<Renderer>>& renderers,
                                      const std::vector<Ref<Animator>>& animators, const std::string& saveFolder,
                                      const std::string& saveFileName) = 0;
  virtual void ToggleLighting(bool isOn) = 0;
};

class CharacterCaptureInGame : public Component, public IIconCaptureInGame {
 public:
  Handle<Texture> CaptureIcon(const std::string& itemId, SceneObject& root, const std::vector<Ref<Renderer>>& renderers,
                              const std::vector<Ref<Animator>>& animators, const std::string& saveFolder,
                              const std::string& saveFileName) override;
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
};
