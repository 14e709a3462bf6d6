#pragma once
// CharacterEditorClipEffect: cuts all that it has at one height of the world, with a band of light along the edge.
// Switched off, everything is whole.
#include <vector>

#include "assets/asset.h"
#include "scene/component.h"

class Authoring;
class Material;
class Renderer;

class CharacterEditorClipEffect : public Component {
  DESCRIBED;

 public:
  bool IsInverted() const { return _isInverted; }  // what lies below goes, not what lies above
  void SetIsInverted(bool isInverted);
  void SetClipHeight(float height);
  void SetFadeMaterial(Handle<Material> material);  // drawn over each of them: the band
  void SetRenderers(std::vector<Ref<Renderer>> renderers);

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Author(Authoring& authoring);
  void Cut(bool isOn);
  void ShowFade(bool isShown);
  void Set(NameHash property, float value) const;

  float _height = -1;
  bool _isInverted = false;
  std::vector<Ref<Renderer>> _renderers;
  Handle<Material> _fadeMaterial;
  std::vector<Handle<Material>> _materials;  // their own: a face has two
};
