/*
 * Collects attributes and breadcrumbs in two static buffers until a client takes them. Taking
 * empties the buffer, so nothing is handed out twice, and SessionReset clears both.
 */
#include "game/telemetry/backtrace_wrapper.h"

#include <utility>

#include "loop/session.h"

namespace VantorBacktraceWrapper {
namespace {
constexpr size_t MostWaiting = 200;
Attributes s_attributes;
std::vector<Breadcrumb> s_breadcrumbs;

void Forget() {
  s_attributes.clear();
  s_breadcrumbs.clear();
}
const SessionReset s_reset(&Forget);
}  // namespace

void SetAttributes(const Attributes& attributes) {
  for (const auto& [name, value] : attributes) s_attributes[name] = value;
}

void LogBreadcrumb(const std::string& message, LogKind kind, const Attributes& attributes) {
  // With 200 entries waiting, the oldest makes room for the new one, so the list stays in order
  // and within its limit.
  if (s_breadcrumbs.size() == MostWaiting) s_breadcrumbs.erase(s_breadcrumbs.begin());
  s_breadcrumbs.push_back({message, kind, attributes});
}

Attributes TakePendingAttributes() { return std::exchange(s_attributes, {}); }
std::vector<Breadcrumb> TakePendingBreadcrumbs() { return std::exchange(s_breadcrumbs, {}); }
}  // namespace VantorBacktraceWrapper
