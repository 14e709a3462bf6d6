#pragma once
// IProxyProbe: decides by distance which things of a layer are there. Nearer than the active distance they are loaded
// and switched on; from there to the loaded distance loaded and switched off; farther away neither.
#include "object/maths.h"

// What a probe found and what it wants, without the things that are exempt from probes.
struct ProxyProbeStatus {
  int ActiveCount = 0, ExpectedActiveCount = 0;
  int LoadedCount = 0, ExpectedLoadedCount = 0;
  int TotalCount = 0;
  bool IsComputed = false;  // an empty layer is loaded, one that nobody has looked at is not

  bool IsLoaded() const {
    return IsComputed && ActiveCount == ExpectedActiveCount && LoadedCount == ExpectedLoadedCount;
  }
};

class IProxyProbe {
 public:
  virtual ~IProxyProbe() = default;
  virtual float ActiveDistance() const = 0;
  virtual void SetActiveDistance(float distance) = 0;
  virtual float LoadedDistance() const = 0;
  virtual void SetLoadedDistance(float distance) = 0;
  virtual void SetIsEnabled(bool isEnabled) = 0;
  virtual void SetPosition(Vec3 position) = 0;  // in the world
  virtual const ProxyProbeStatus& Status() const = 0;
};
