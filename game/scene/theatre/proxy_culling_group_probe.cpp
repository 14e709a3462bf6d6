#include "game/scene/theatre/proxy_culling_group_probe.h"

#include <algorithm>

#include "game/core/time/frame_loop_hooks.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/proxy_culling_group.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/guard.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(ProxyCullingGroupProbe, "Vantor.Proxies.Probes.ProxyCullingGroupProbe") {
  type.Base<Component>();
  type.Field("ProxyGroup", &ProxyCullingGroupProbe::_group);
  type.Field("ActiveDistance", &ProxyCullingGroupProbe::_activeDistance).NonNegative();
  type.Field("LoadedDistance", &ProxyCullingGroupProbe::_loadedDistance).NonNegative();
  type.Field("ProxiesPerRefresh", &ProxyCullingGroupProbe::_proxiesPerRefresh);
  type.Field("Camera", &ProxyCullingGroupProbe::_camera);
  type.Field("UpdateInterval", &ProxyCullingGroupProbe::_updateInterval);
}

namespace {
std::vector<Ref<ProxyCullingGroupProbe>> s_probes;  // the enabled ones, in the order of enabling
const SessionReset s_proxyCullingGroupProbeReset([] { s_probes.clear(); });
const StartHook s_probeHook("Culling probes", StartHook::BeforeFirstScene, [] {
  FrameLoopHooks::AddSubsystem<Phases::Update>(typeid(ProxyCullingGroupProbe), &ProxyCullingGroupProbe::RefreshAll);
});
}  // namespace

void ProxyCullingGroupProbe::OnEnabled() {
  _status = {};
  s_probes.push_back(this);
}

void ProxyCullingGroupProbe::OnDisabled() {
  std::erase(s_probes, Ref<ProxyCullingGroupProbe>(this));
  _status = {};
}

// All look before any asks: a thing that one of them lets go may be wanted by another.
void ProxyCullingGroupProbe::RefreshAll() {
  std::vector<Ref<ProxyCullingGroupProbe>> due;
  for (const Ref<ProxyCullingGroupProbe>& probe : s_probes)
    if (probe && probe->_group && probe->_group->IsInitialized() &&
        Time::Frame() % std::max(probe->_updateInterval, 1) == 0)
      due.push_back(probe);
  for (const Ref<ProxyCullingGroupProbe>& probe : due) probe->Look();
  for (const Ref<ProxyCullingGroupProbe>& probe : due)
    if (probe && probe->_group) Guarded(probe, [&] { probe->Ask(); });
}

void ProxyCullingGroupProbe::Look() {
  _spheres = _group->BoundingSpheres();
  if (!_bands) {
    _bands.emplace();
    _bands->From = OwnObject();
    if (_camera) _bands->Changed.Add(this, &ProxyCullingGroupProbe::OnBandChanged);
  }
  // It forgets what was where: done each time, nothing would ever have changed.
  if (_wishes.size() != _spheres.size() || !_status.IsComputed) _bands->SetSpheres(&_spheres, int(_spheres.size()));
  _bands->SetDistances({_activeDistance, std::max(_activeDistance, _loadedDistance)});
  _wishes.assign(_spheres.size(), Away);
  _status = {.IsComputed = true};
  if (_activeDistance > 0) Expect(0, Active);
  if (_loadedDistance > 0) Expect(1, Loaded);
  for (const Ref<ObjectProxy>& proxy : _group->Proxies()) _status.TotalCount += proxy && !proxy->IsAutonomous();
}

void ProxyCullingGroupProbe::Expect(int band, Wish wish) {
  _found.resize(_wishes.size());
  const int count = _bands->Indices(band, _found);
  for (int i = 0; i < count; ++i) {
    const Ref<ObjectProxy>& proxy = _group->Proxies()[size_t(_found[size_t(i)])];
    if (!proxy || proxy->IsAutonomous()) continue;
    _wishes[size_t(_found[size_t(i)])] = wish;
    const bool isActive = wish == Active;
    ++(isActive ? _status.ExpectedActiveCount : _status.ExpectedLoadedCount);
    if (isActive ? !proxy->IsActive() : !proxy->IsLoaded()) continue;
    ++(isActive ? _status.ActiveCount : _status.LoadedCount);
    proxy->SetPriority(isActive ? INT_MIN + 1 : INT_MIN);
  }
}

void ProxyCullingGroupProbe::Ask() {
  const std::vector<Ref<ObjectProxy>> proxies = _group->Proxies();  // they may come and go meanwhile
  const size_t count = std::min(proxies.size(), size_t(std::max(_proxiesPerRefresh, 1)));
  for (size_t done = 0; done < count; ++done) {
    if (_next >= proxies.size()) _next = 0;
    const size_t index = _next++;
    const Ref<ObjectProxy>& proxy = proxies[index];
    if (proxy && !proxy->IsAutonomous()) AskFor(*proxy, index);
  }
}

void ProxyCullingGroupProbe::AskFor(ObjectProxy& proxy, size_t index) {
  Wish wish = Away;
  for (const Ref<ProxyCullingGroupProbe>& probe : s_probes)
    if (probe->_group == _group && index < probe->_wishes.size()) wish = std::max(wish, probe->_wishes[index]);

  if (wish == Active) {
    if (proxy.IsActive()) return;
    proxy.LoadAssets();
    proxy.Activate();
  } else {
    const bool isToCome = wish == Loaded && !proxy.IsLoaded();
    if (isToCome) proxy.LoadAssets();
    if (isToCome || proxy.IsActive()) proxy.Deactivate();
    if (wish == Away && proxy.IsLoaded()) proxy.UnloadAssets();
  }
}

void ProxyCullingGroupProbe::OnBandChanged(int index, int, int newBand) {
  if (!IsActiveAndEnabled() || !_group || size_t(index) >= std::min(_wishes.size(), _group->Proxies().size())) return;
  const Ref<ObjectProxy> proxy = _group->Proxies()[size_t(index)];
  if (!proxy || proxy->IsAutonomous()) return;
  _wishes[size_t(index)] = newBand == 0 ? Active : newBand == 1 ? Loaded : Away;
  AskFor(*proxy, size_t(index));
}
