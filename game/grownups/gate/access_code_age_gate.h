#pragma once
// Asks for the access code of the developers' tools: the build setting "access_code", five digits. It is shown and
// logged nowhere. A build without one has a gate that can only be closed.
//
//   AccessCodeAgeGate::Show({this, &DashboardActivator::Open});
#include <string>

#include "object/event.h"

namespace AccessCodeAgeGate {
std::string AccessCode();  // empty if there is none
void Show(const Handler<>& onSuccess);
}  // namespace AccessCodeAgeGate
