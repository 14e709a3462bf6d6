#pragma once
// OutlinePostProcess: stands beside the stage camera and draws the rims of all OutlineEffects that are switched on,
// around what can be seen of each thing.
//
//   camera->GetComponent<OutlinePostProcess>()->SetOutlineColor(mint, cream);
//
// All rims of a camera have the same two colours: the first at the thing, fading into the second.
#include <memory>
#include <vector>

#include "game/visuals/outlines/outline_blur.h"
#include "scene/component.h"

class Camera;
class Renderer;
struct OutlineGameEvent;

class OutlinePostProcess : public Component {
  DESCRIBED;

 public:
  void SetOutlineColor(Color color1, Color color2);

 protected:
  void OnWake() override;
  void OnLateUpdate() override;
  void OnDestroyed() override;

 private:
  void OnOutlineUpdated(const OutlineGameEvent& event);
  void Refresh();
  std::shared_ptr<CommandList> MakeCommands() const;

  OutlineBlur _blur;
  Color _color1, _color2;  // until others are set
  Ref<Camera> _camera;     // the one beside it
  Handle<Material> _outlineMaterial;
  std::vector<Ref<Renderer>> _activeRenderers;  // all that were announced

  std::shared_ptr<CommandList> _outlineCommand;  // none while there is nothing to draw
  std::vector<Ref<Renderer>> _drawnRenderers;    // for these, and for a picture of that size
  Int2 _bufferSize{0, 0};
};
