#pragma once
// Tells the family something, with one button that closes it; for calls wired in data.
#include <string>

#include "object/type.h"
#include "scene/component.h"

class NativeListener : public Component {
  DESCRIBED;

 public:
  void BuildDialogBox(const std::string& confirmText, const std::string& messageText);  // both are keys

  template <class T>
  static T& RegisterListener() {  // on a new object of its type's name
    return SceneObject::Create(std::string(Types::Of<T>().Name())).template AddComponent<T>();
  }
};
