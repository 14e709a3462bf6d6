/*
 * Guards and hands over the object tree that a template owns; reading none throws.
 */
#include "assets/template.h"

const SceneObject& Template::Root() const {
  if (!_root) throw MissingObjectError("The template " + Name() + " is empty");
  return *_root;
}

void Template::SetRoot(std::unique_ptr<SceneObject> root) { _root = std::move(root); }
