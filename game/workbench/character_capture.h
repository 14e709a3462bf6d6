#pragma once
// CharacterCapture: a studio that stands without a house. It makes the services that build and dress dolls over assets
// of its own, and loads its dolls; none of them throws a blob on its ground.
//
//   "CharacterCapture": { "CharacterAssets": ["dolls/howlina/howlina"],
//                         "CustomizationsDescriptorAssets": ["dolls/howlina/outfits"],
//                         "CharacterProxies": ["Howlina"], "CharacterID": "Howlina", "AnimatorState": "Waving" }
#include <string>
#include <vector>

#include "assets/asset.h"
#include "object/maths.h"
#include "scene/component.h"

class Camera;
class CharacterAsset;
class CharacterProxy;
class CustomizationsDescriptorAsset;
class ObjectProxy;

class CharacterCapture : public Component {
  DESCRIBED;

 public:
  const std::vector<Ref<CharacterProxy>>& CharacterProxies() const { return _characterProxies; }

  // Whom to picture next, and how.
  std::string CharacterID, AnimatorState;
  std::vector<Ref<Camera>> Cameras;
  Vec2 CameraViewportMin{0, 0}, CameraViewportMax{1, 1};  // the part of a camera's view that fills the picture
  bool OutlineEnabled = false;
  std::string FileName() const;  // of that doll's picture
  std::string FolderObject;      // where it belongs

 protected:
  void OnWake() override;

 private:
  void OnAssetsLoaded(Ref<ObjectProxy> proxy);

  std::vector<Handle<CharacterAsset>> _characterAssets;
  std::vector<Handle<CustomizationsDescriptorAsset>> _customizationsDescriptorAssets;
  std::vector<Ref<CharacterProxy>> _characterProxies;
  std::string _fileNameFormat = "Icon_Tray_{characterID}";
};
