#pragma once
// ProxyAssetSync: on the content of each thing that can be carried about. It knows the placeholder, and sees to it that
// a thing is in its layer's list while it stands by itself, and in nobody's while it stands on another one.
#include <string>

#include "scene/component.h"

class ObjectProxy;

class ProxyAssetSync : public Component {
  DESCRIBED;

 public:
  Ref<ObjectProxy> Proxy() const;

 protected:
  void OnWake() override;
  void OnParentChanged() override;

 private:
  void Sync();
  std::string _layerID = "Props";
  Ref<ObjectProxy> _proxy;
};

Ref<ObjectProxy> PlaceholderOf(const SceneObject& thing);  // none: it is not saved
