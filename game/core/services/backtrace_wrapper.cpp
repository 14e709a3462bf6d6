/*
 * Holds attributes and breadcrumbs until StartClient runs, then passes new ones straight to the
 * host's crash reports. The flag s_isStarted decides between the two paths. StartClient hands over
 * what has gathered, adds a provider for each described provider type and then starts the metrics.
 * A session reset empties the stores and clears the flag, so the next session can start the client
 * again.
 */
#include "game/core/services/backtrace_wrapper.h"

#include <deque>
#include <memory>
#include <utility>

#include "device/host.h"
#include "game/core/services/dynamic_attribute_provider.h"
#include "loop/session.h"
#include "object/type.h"

namespace VantorBacktraceWrapper {
namespace {
struct Breadcrumb {
  std::string Message;
  LogKind Kind;
  Attributes Details;
};

constexpr size_t MostWaiting = 200;
Attributes s_attributes;
std::deque<Breadcrumb> s_breadcrumbs;
bool s_isStarted = false;

const SessionReset s_backtraceWrapperReset([] {
  s_attributes.clear();
  s_breadcrumbs.clear();
  s_isStarted = false;
});
}  // namespace

void SetAttributes(const Attributes& attributes) {
  if (s_isStarted) return Host::Current().CrashReports->SetAttributes(attributes);
  // Merges by name: {a: 1} followed by {a: 2, b: 3} leaves a = 2 and b = 3.
  for (const auto& [name, value] : attributes) s_attributes[name] = value;
}

void LogBreadcrumb(const std::string& message, LogKind kind, const Attributes& attributes) {
  if (s_isStarted) return Host::Current().CrashReports->AddBreadcrumb(message, int(kind), attributes);
  // The 201st breadcrumb pushes out the oldest. Testing for equality is enough, as the queue grows
  // by one at a time.
  if (s_breadcrumbs.size() == MostWaiting) s_breadcrumbs.pop_front();
  s_breadcrumbs.push_back({message, kind, attributes});
}

void StartClient(const CrashOptions& options) {
  // The flag is set before the rest, so whatever is logged during the start goes to the client and
  // not into the queue.
  if (std::exchange(s_isStarted, true)) return;
  ICrashReports& client = *Host::Current().CrashReports;
  client.Start(options, std::exchange(s_attributes, {}));
  for (const TypeInfo* type : Types::All<IVantorDynamicAttributeProvider>())
    client.AddProvider([provider = std::shared_ptr(type->Make<IVantorDynamicAttributeProvider>())] {
      return provider->GetAttributes();
    });
  for (const Breadcrumb& breadcrumb : std::exchange(s_breadcrumbs, {}))
    client.AddBreadcrumb(breadcrumb.Message, int(breadcrumb.Kind), breadcrumb.Details);
  client.SetAttributes({{"hostname", ""}, {"device.name", ""}});  // might tell whose device it is
  client.StartMetrics();
}
}  // namespace VantorBacktraceWrapper
