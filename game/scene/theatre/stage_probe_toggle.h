#pragma once
// StageProbeToggle: puts the things of some layers away while a whole screen covers the room.
//
//   _probes.emplace(std::vector<std::string>{"Props", "Scenery"});
//   _probes->DeactivateProbes();                       // all go
//   _probes->ActivateProbes();                         // before the screen goes ...
//   if (_probes->ProbesActivated()) ...                // ... which waits until everything is there again
//
// Make it while the probes are on: it gives back what it found then.
#include <string>
#include <vector>

#include "game/scene/theatre/proxy_probe.h"
#include "object/object.h"

class StageProbeToggle {
 public:
  explicit StageProbeToggle(const std::vector<std::string>& layers);
  void DeactivateProbes();
  void ActivateProbes();
  bool ProbesActivated() const;  // false in the frame of the switch

 private:
  struct ProbeDistanceData {
    Ref<IProxyProbe> Probe;
    float ActiveDistance, LoadedDistance;
  };
  std::vector<ProbeDistanceData> _probes;
  int _enabledFrame = 0;
};
