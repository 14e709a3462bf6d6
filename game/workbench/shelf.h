#pragma once
// Shelf: a page of examples, and an arrow to the next one. Each folder is a page, each template in it an example.
//
//   "Shelf": { "Folder": "Workbench/pages", "Columns": 6, "Spacing": [0.6, -0.6, 0], "Arrow": "/Canvas/Next" },
//   "wire": [{ "on": "/Canvas/Next/VUIButton.Released", "call": "Shelf.Turn" }]
//
// The examples stand below it in rows, or as its layout has them, and are new at each visit.
#include <string>
#include <vector>

#include "object/maths.h"
#include "scene/component.h"

class StateToggle;
class ToggleState;

class Shelf : public Component {
  DESCRIBED;

 public:
  void Turn();
  std::string Page() const;                          // its folder
  std::vector<std::string> InTheDark() const;        // whose "Dark" is still there
  Ref<SceneObject> Arrow() const { return _arrow; }  // none: there is only one page

 protected:
  void OnWake() override;

 private:
  void Fill(Ref<ToggleState> page);
  void Clear(Ref<ToggleState>);

  std::string _folder;
  int _columns = 6;
  Vec3 _spacing;  // to the next column, and to the next row
  Ref<SceneObject> _arrow;
  Ref<StateToggle> _pages;
  std::vector<Ref<SceneObject>> _examples;
};
