#include "device/analytics_file.h"

#include <fcntl.h>
#include <unistd.h>

#include <filesystem>

#include "data/json.h"

AnalyticsFile::~AnalyticsFile() {
  if (_file >= 0) close(_file);
}

void AnalyticsFile::Open() {
  std::error_code ignored;  // without a file nothing is noted
  std::filesystem::create_directories(std::filesystem::path(_path).parent_path(), ignored);
  std::filesystem::rename(_path, std::filesystem::path(_path).replace_extension(".previous.jsonl"), ignored);
  _file = open(_path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
}

void AnalyticsFile::Note(const char* call, ValueMap what) {
  if (_file < 0) Open();
  ValueMap line{{"time", DateTime::Now()}, {"call", call}};
  for (const auto& [name, value] : what) line.Set(name, value);
  const std::string text = WriteJson(line) + "\n";
  if (_size + text.size() > Most) return;
  const ssize_t written = write(_file, text.data(), text.size());  // at once: a crash must not take it away
  if (written > 0) _size += size_t(written);
}

void AnalyticsFile::SetPrivacy(const std::map<std::string, bool>& options) {
  ValueMap map;
  for (const auto& [name, value] : options) map.Set(name, value);
  Note("privacy", {{"options", map}});
}

void AnalyticsFile::SetOnce(const std::string& property, const std::string& value) {
  Note("set once", {{"property", property}, {"value", value}});
}
void AnalyticsFile::Increase(const std::string& property, int by) {
  Note("increase", {{"property", property}, {"by", by}});
}
void AnalyticsFile::Add(const std::string& property, const ValueMap& value) {
  Note("add", {{"property", property}, {"value", value}});
}
void AnalyticsFile::Append(const std::string& property, const ValueMap& value) {
  Note("append", {{"property", property}, {"value", value}});
}
void AnalyticsFile::ReplaceProperties(const ValueMap& properties) {
  const auto find = [](const ValueMap& map, const Value& name) { return map.Find(*name.Get<std::string>()); };
  ValueMap changed;
  for (const auto& [name, value] : properties)
    if (const Value* known = find(_properties, name); !known || *known != value) changed.Set(name, value);
  for (const auto& [name, _] : _properties)
    if (!find(properties, name)) changed.Set(name, Value());
  if (changed.empty()) return;
  _properties = properties;
  Note("properties", {{"values", changed}});
}
void AnalyticsFile::Log(const std::string& event, const ValueMap& properties) {
  Note("event", {{"name", event}, {"values", properties}});
}
