#pragma once
// ProxyCullingGroupProbe: the eye of one group. It travels with the view, and has the things around it loaded, shown
// and put away.
//
//   "ProxyCullingGroupProbe": { "ProxyGroup": "Things", "ActiveDistance": 5, "LoadedDistance": 8 }
//
// Several may watch one group: a thing is there as long as any of them wants it. One that looks seldom, by its
// "UpdateInterval", has a "Camera": then it also hears at once what comes nearer or stays behind.
#include <climits>
#include <optional>
#include <vector>

#include "game/scene/theatre/proxy_probe.h"
#include "render/distance_bands.h"
#include "scene/component.h"

class Camera;
class ObjectProxy;
class ProxyCullingGroup;

class ProxyCullingGroupProbe : public Component, public IProxyProbe {
  DESCRIBED;

 public:
  float ActiveDistance() const override { return _activeDistance; }
  void SetActiveDistance(float distance) override { _activeDistance = distance; }
  float LoadedDistance() const override { return _loadedDistance; }
  void SetLoadedDistance(float distance) override { _loadedDistance = distance; }
  void SetIsEnabled(bool isEnabled) override { SetEnabled(isEnabled); }
  void SetPosition(Vec3 position) override { OwnObject().SetPosition(position); }
  const ProxyProbeStatus& Status() const override { return _status; }

  Ref<ProxyCullingGroup> ProxyGroup() const { return _group; }
  void SetProxyGroup(Ref<ProxyCullingGroup> group) { _group = group; }

  static void RefreshAll();  // once a frame, after all components

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  enum Wish : uint8_t { Away, Loaded, Active };
  void Look();
  void Ask();
  void AskFor(ObjectProxy& proxy, size_t index);
  void OnBandChanged(int index, int oldBand, int newBand);
  void Expect(int band, Wish wish);

  Ref<ProxyCullingGroup> _group;
  float _activeDistance = 0, _loadedDistance = 0;
  int32_t _proxiesPerRefresh = INT_MAX;  // things that are told in a frame
  int32_t _updateInterval = 1;           // frames
  Ref<Camera> _camera;
  std::vector<Sphere> _spheres;  // as of the last look: the group may go before the frame ends
  std::optional<DistanceBands> _bands;
  std::vector<int> _found;
  std::vector<Wish> _wishes;  // for each thing of the group
  size_t _next = 0;
  ProxyProbeStatus _status;
};
