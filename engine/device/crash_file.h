#pragma once
// A text file that is written when the program crashes: what the game said about itself, and where it happened.
//
// In a crash nothing may be worked out any more, so the text is made ready with each breadcrumb and once a second.
#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "device/plugins.h"

class CrashFile : public ICrashReports, public Object {
 public:
  explicit CrashFile(std::string path) : _path(std::move(path)) {}
  ~CrashFile() override;

  void Start(const CrashOptions& options, const Texts& attributes) override;
  void SetAttributes(const Texts& attributes) override;
  void AddBreadcrumb(const std::string& message, int kind, const Texts& attributes) override;
  void AddProvider(std::function<Texts()> provider) override;
  void StartMetrics() override {}

 private:
  void AskProviders();
  void Compose();

  std::string _path;
  bool _isStarted = false, _hasBreadcrumbs = false;
  double _nextTime = 0;
  Texts _attributes, _provided;
  std::deque<std::string> _breadcrumbs;
  std::vector<std::function<Texts()>> _providers;
};
