#pragma once
// Templates: objects that stand in no scene, to be copied.
//
//   Handle<Template> mug = Packaged::Find<Template>("props/mug");
//   SceneObject& mine = Copy(mug->Root(), {.Parent = tray});
#include <memory>
#include <optional>

#include "assets/asset.h"
#include "scene/scene_object.h"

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

struct Placement {
  Ref<SceneObject> Parent;       // none: a root of the active scene
  Keep Pose = Keep::Local;       // which pose of the source the copy has
  std::optional<Vec3> Position;  // in the world, instead of that
  std::optional<Quat> Rotation;
};

// A copy of a live object or a template, with everything below it: described fields are taken over, all else is as
// constructed. References inside the tree point into the copy. It wakes inside the call, unless the source is switched
// off. Its name is the source's.
SceneObject& Copy(const SceneObject& source, const Placement& placement = {});
