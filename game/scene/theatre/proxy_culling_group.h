#pragma once
// ProxyCullingGroup: the things of one layer, and how far each of them reaches. It stands in the layer's scene; probes
// watch it.
#include <climits>
#include <string_view>
#include <vector>

#include "object/event.h"
#include "object/maths.h"
#include "scene/component.h"

class Authoring;
class ObjectProxy;

class ProxyCullingGroup : public Component {
  DESCRIBED;

 public:
  Event<Ref<ProxyCullingGroup>, Ref<ObjectProxy>> ProxyDestroyed;  // it has left the group

  // Whoever joins is looked after by the probes; whoever leaves is not.
  void Add(ObjectProxy& proxy);
  void Remove(ObjectProxy& proxy);
  Ref<ObjectProxy> TryGetProxyByID(std::string_view id) const;  // whatever the letter case

  const std::vector<Ref<ObjectProxy>>& Proxies() const { return _proxies; }
  const std::vector<Sphere>& BoundingSpheres() const { return _spheres; }  // one for each, in the same order
  bool IsInitialized() const { return _isInitialized; }                    // all its records have been read
  void SetProxiesPerRefresh(int count) { _proxiesPerRefresh = count; }

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void OnProxyDestroyed(Ref<ObjectProxy> proxy);
  void Drop(size_t index);
  void Author(Authoring& authoring);

  std::vector<Ref<ObjectProxy>> _proxies;
  std::vector<Sphere> _spheres;
  int32_t _proxiesPerRefresh = INT_MAX;  // spheres that are measured anew in a frame
  size_t _next = 0;
  bool _isInitialized = false;
};
