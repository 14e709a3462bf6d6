#pragma once
// What a crash report should tell: named values, and the steps that led there. Both wait here until the crash-report
// client runs, and go straight to it afterwards.
#include <map>
#include <string>

#include "object/log.h"

struct CrashOptions;

namespace VantorBacktraceWrapper {
using Attributes = std::map<std::string, std::string>;

void SetAttributes(const Attributes& attributes);  // later values replace earlier ones
void LogBreadcrumb(const std::string& message, LogKind kind, const Attributes& attributes = {});

// Starts the client, once a run, with the newest 200 steps that wait.
void StartClient(const CrashOptions& options);
}  // namespace VantorBacktraceWrapper
