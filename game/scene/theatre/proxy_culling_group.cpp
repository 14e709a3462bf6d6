#include "game/scene/theatre/proxy_culling_group.h"

#include <algorithm>

#include "authored/authoring.h"
#include "game/scene/proxies/object_proxy.h"
#include "object/type.h"

TYPE(ProxyCullingGroup, "Vantor.Proxies.Probes.ProxyCullingGroup") {
  type.Base<Component>();
  type.Field("Proxies", &ProxyCullingGroup::_proxies);
  type.Field("ProxiesPerRefresh", &ProxyCullingGroup::_proxiesPerRefresh);
  type.Authoring(&ProxyCullingGroup::Author);
}

void ProxyCullingGroup::Author(Authoring& authoring) {
  for (const Ref<ObjectProxy>& proxy : _proxies)
    if (proxy && proxy->IsPersistent() && !proxy->HasAuthoredID())
      authoring.Mistake("Proxies", proxy->Name() + " needs an \"ID\", or each visit would bring it anew");
}

static Sphere SphereOf(const Ref<ObjectProxy>& proxy) {
  if (!proxy) return {};
  const BoundingSphere sphere = proxy->CreateBoundingSphere();
  return {sphere.Center, sphere.Radius};
}

void ProxyCullingGroup::OnWake() {
  for (const Ref<ObjectProxy>& proxy : _proxies) {
    if (!proxy) continue;
    proxy->Destroyed.Add(this, &ProxyCullingGroup::OnProxyDestroyed);
    proxy->LoadData();
  }
  _spheres.resize(_proxies.size());
}

void ProxyCullingGroup::OnUpdate() {
  if (!_isInitialized) {
    for (const Ref<ObjectProxy>& proxy : _proxies)
      if (proxy && proxy->IsLoadingData()) return;
    _isInitialized = true;
  }
  const size_t count = std::min(_proxies.size(), size_t(std::max(_proxiesPerRefresh, 1)));
  for (size_t done = 0; done < count; ++done) {
    if (_next >= _proxies.size()) _next = 0;
    _spheres[_next] = SphereOf(_proxies[_next]);
    ++_next;
  }
}

void ProxyCullingGroup::Add(ObjectProxy& proxy) {
  if (std::find(_proxies.begin(), _proxies.end(), Ref<ObjectProxy>(proxy)) != _proxies.end()) return;
  proxy.Destroyed.Add(this, &ProxyCullingGroup::OnProxyDestroyed);
  proxy.SetIsAutonomous(false);
  _proxies.push_back(proxy);
  _spheres.push_back(SphereOf(proxy));
}

void ProxyCullingGroup::Remove(ObjectProxy& proxy) {
  const auto own = std::find(_proxies.begin(), _proxies.end(), Ref<ObjectProxy>(proxy));
  if (own == _proxies.end()) return;
  proxy.Destroyed.Remove(this, &ProxyCullingGroup::OnProxyDestroyed);
  proxy.SetIsAutonomous(true);
  Drop(size_t(own - _proxies.begin()));
}

void ProxyCullingGroup::Drop(size_t index) {
  _proxies.erase(_proxies.begin() + ptrdiff_t(index));
  _spheres.erase(_spheres.begin() + ptrdiff_t(index));
}

Ref<ObjectProxy> ProxyCullingGroup::TryGetProxyByID(std::string_view id) const {
  const std::optional<SerializableGuid> wanted = SerializableGuid::TryParse(id);
  for (const Ref<ObjectProxy>& proxy : _proxies)
    if (wanted && proxy && proxy->ID() == *wanted) return proxy;
  return {};
}

void ProxyCullingGroup::OnProxyDestroyed(Ref<ObjectProxy> proxy) {
  const auto own = std::find(_proxies.begin(), _proxies.end(), proxy);
  if (own == _proxies.end()) return;
  Drop(size_t(own - _proxies.begin()));
  ProxyDestroyed(this, proxy);
}
