#include "game/telemetry/vantor_telemetry.h"

#include "loop/session.h"
#include "object/log.h"

namespace VantorTelemetry {
namespace {
std::vector<Ref<IEventHandler>> s_eventHandlers;
std::vector<TelemetryContext> s_contextStack;
std::map<std::string, std::function<std::string()>> s_userProperties;

const SessionReset s_reset([] {
  s_eventHandlers.clear();
  s_contextStack.clear();
  s_userProperties.clear();
});

// "A..B" becomes "A.UNKNOWN.B".
std::string Repaired(const std::string& name) {
  if (name.find("..") == name.npos) return name;
  std::string repaired;
  for (size_t start = 0; start <= name.size();) {
    const size_t end = std::min(name.find('.', start), name.size());
    if (start > 0) repaired += '.';
    repaired += end > start ? name.substr(start, end - start) : "UNKNOWN";
    start = end + 1;
  }
  return repaired;
}
}  // namespace

void LogEvent(std::string eventName, const TelemetryParameters& parameters, bool ignoreWhitelist) {
  const std::string name = Repaired(eventName);
  const std::vector<Ref<IEventHandler>> handlers = s_eventHandlers;
  for (const Ref<IEventHandler>& handler : handlers)
    if (handler) handler->OnEventLogged(name, parameters);
}

void LogDebug(const std::string& typeName, TelemetryParameters parameters) {
  parameters.emplace("TYPE", typeName);
  LogEvent("DEBUG", parameters, true);
}

void SetUserProperty(const std::string& key, std::string value) {
  s_userProperties[key] = [value = std::move(value)] { return value; };
}
void SetUserProperty(const std::string& key, std::function<std::string()> value) {
  s_userProperties[key] = std::move(value);
}
void SetUserProperties(const TelemetryParameters& properties) {
  for (const auto& [key, value] : properties) SetUserProperty(key, value);
}

void StartTimedEvent(const std::string& eventName, const TelemetryParameters& parameters) {}
void EndTimedEvent(const std::string& eventName, const TelemetryParameters& parameters) {}

void StartContext(TelemetryContext context) { s_contextStack.push_back(std::move(context)); }
void EndContext() {
  if (!s_contextStack.empty()) s_contextStack.pop_back();
}
void ClearContext() { s_contextStack.clear(); }

const TelemetryContext* GetCurrentContext() {
  if (!s_contextStack.empty()) return &s_contextStack.back();
  Log::Error("There is no context on the stack");
  return nullptr;
}

std::string GetFullContext() {
  std::string names;
  for (const TelemetryContext& context : s_contextStack) names += context.ContextName + '.';
  return names;
}

void AddEventHandler(Ref<IEventHandler> handler) {
  if (!handler) throw NullArgumentError("handler");
  if (std::find(s_eventHandlers.begin(), s_eventHandlers.end(), handler) == s_eventHandlers.end())
    s_eventHandlers.push_back(handler);
}
}  // namespace VantorTelemetry
