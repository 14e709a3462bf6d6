#pragma once
// Templates: objects that stand in no scene, to be copied.
//
//   Handle<Template> mug = Packaged::Find<Template>("props/mug");
//   SceneObject& mine = Copy(mug->Root(), {.Parent = tray});
#include <memory>

#include "assets/asset.h"
#include "scene/copy.h"

// Its object never wakes, but name, pose and components can be read.
class Template : public Asset {
 public:
  const SceneObject& Root() const;
  void SetRoot(std::unique_ptr<SceneObject> root);  // a tree made with ObjectTree::Make

 protected:
  void OnDestroyed() override { _root.reset(); }

 private:
  std::unique_ptr<SceneObject> _root;
};
