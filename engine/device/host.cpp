#include "device/host.h"

#include "device/recording_host.h"
#include "loop/session.h"

namespace {
std::unique_ptr<Host> s_host;
const EnginePart s_hostPart(PartOrder::Host, nullptr, [] { s_host.reset(); });
}  // namespace

Host::~Host() = default;

Host& Host::Current() {
  if (!s_host) s_host = std::make_unique<RecordingHost>(BuildSettings());
  return *s_host;
}

void Host::Use(std::unique_ptr<Host> host) { s_host = std::move(host); }
