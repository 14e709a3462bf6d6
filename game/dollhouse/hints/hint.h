#pragma once
// Hints: as long as a finger holds a thing, small signs stand where it could do something: a ladle over a bowl. Whoever
// can be hinted at has a part for it:
//
//   "Hint": { "extends": "props/base/hint",
//             "components": { "HintBehaviour": { "InnerHint": { "type": "BowlHint", ... } } } }
//
// GlobalHintService chooses the nearest ones that fit.
#include <memory>

#include "game/scene/tags/tag.h"
#include "game/visuals/displays/template_display.h"
#include "scene/component.h"

// GlobalHint: under which HintBehaviours are found. NoHints: colliders over which none is drawn, as a doll's face.
TAG_SET(GlobalHintsTags, GlobalHint, NoHints);

class IHint {
 public:
  virtual ~IHint() = default;
  virtual bool IsCompatible(const SceneObject& held) = 0;  // asked each frame
  virtual void DisplayHint() = 0;
  virtual void RefreshHint() = 0;  // each frame while it is shown
  virtual void StopHint() = 0;
};

// A place in the room that has a hint. No thing hints at itself.
class HintBehaviour : public Component, public IHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override;
  void DisplayHint() override;
  void RefreshHint() override;
  void StopHint() override;

 protected:
  void OnDestroyed() override { StopHint(); }

 private:
  std::unique_ptr<IHint> _innerHint;
};

// Shows a template on the screen, over a point of the room.
class UIHintHandler {
  DESCRIBED;

 public:
  void DisplayHint();
  void RefreshHint(Vec3 position);
  void StopHint() { _display.Clear(); }

 private:
  AssetRef<Template> _hintAssetReference;
  TemplateDisplay _display;
};

// A hint that shows in that way. Derived ones say what fits, and name this one as their Base in TYPE.
class UIHint : public IHint {
  DESCRIBED;

 public:
  void DisplayHint() override { _uiHintHandler.DisplayHint(); }
  void RefreshHint() override;
  void StopHint() override { _uiHintHandler.StopHint(); }

 protected:
  virtual Ref<SceneObject> Place() const { return _hintPosition; }  // over which it stands

 private:
  UIHintHandler _uiHintHandler;
  Ref<SceneObject> _hintPosition;
};
