#pragma once
// The desktop's analytics client: one JSON object a line, for whoever wants to know what would have been sent. A file
// for each run, and the one of the run before. Of the player's properties each line has only those that have changed;
// null: it is gone.
#include <string>

#include "device/plugins.h"

class AnalyticsFile : public IAnalytics {
 public:
  static constexpr size_t Most = 4 << 20;  // bytes; later lines are lost

  explicit AnalyticsFile(std::string path) : _path(std::move(path)) {}  // "...jsonl"
  ~AnalyticsFile() override;

  void SetPrivacy(const std::map<std::string, bool>& options) override;
  void ProtectChildren() override { Note("protect children"); }
  void TrackSessions(bool track) override { Note("track sessions", {{"on", track}}); }
  void Start(const std::string&, const std::string& user) override { Note("start", {{"user", user}}); }
  void SetServer(const std::string&) override {}
  void SetLogging(bool) override {}
  void SetOnce(const std::string& property, const std::string& value) override;
  void Increase(const std::string& property, int by) override;
  void Add(const std::string& property, const ValueMap& value) override;
  void Append(const std::string& property, const ValueMap& value) override;
  void ReplaceProperties(const ValueMap& properties) override;
  void Log(const std::string& event, const ValueMap& properties) override;

 private:
  void Note(const char* call, ValueMap what = {});
  void Open();

  std::string _path;
  int _file = -1;
  size_t _size = 0;
  ValueMap _properties;  // as the file tells them
};
