/*
 * Keeps text values by key and sends a chosen few of them as one telemetry event. Logging uses
 * nothing up, so a value serves later events until it is overwritten or cleared.
 */
#include "game/promotion/apps/activity_collector.h"

std::string ActivityCollector::Get(const std::string& key) const {
  const auto found = _values.find(key);
  return found == _values.end() ? "" : found->second;
}

void ActivityCollector::Log(const std::string& event, std::initializer_list<const char*> keys,
                            const char* unknown) const {
  TelemetryParameters parameters;
  for (const char* key : keys) {
    if (Has(key)) {
      parameters[key] = Get(key);
    } else if (unknown) {
      parameters[key] = unknown;
    }
  }
  VantorTelemetry::LogEvent(event, parameters);
}

std::string ActivityCollector::Join(const std::vector<std::string>& texts, const std::string& none) {
  if (texts.empty()) return none;
  std::string joined = texts.front();
  for (size_t i = 1; i < texts.size(); ++i) joined += ',' + texts[i];
  return joined;
}

std::vector<std::string> ActivityCollector::Split(const std::string& texts) {
  std::vector<std::string> parts;
  for (size_t at = 0; at < texts.size();) {
    // Without a further comma, find gives npos. Taking the size instead keeps end + 1 from
    // wrapping round to 0, which would start the loop over. ",A,,B" gives "A" and "B".
    const size_t end = std::min(texts.find(',', at), texts.size());
    if (end > at) parts.push_back(texts.substr(at, end - at));
    at = end + 1;
  }
  return parts;
}
