#include "game/grownups/gate/access_code_age_gate.h"

#include <algorithm>

#include "device/host.h"
#include "game/grownups/gate/age_gate_builder.h"

namespace AccessCodeAgeGate {
std::string AccessCode() {
  const std::string code = Host::Current().Settings.Get("access_code");
  const bool isCode =
      code.size() == 5 && std::ranges::all_of(code, [](char sign) { return sign >= '0' && sign <= '9'; });
  return isCode ? code : std::string();
}

void Show(const Handler<>& onSuccess) {
  AgeGateBuilder gate;
  gate.ShowLeavingAgeGate = false;
  gate.ChallengeType = AgeGateChallengeType::AccessCode;
  gate.ForceBuilderChallengeType = true;
  gate.Succeeded.Add(onSuccess);
  gate.ShowAgeGate();
}
}  // namespace AccessCodeAgeGate
