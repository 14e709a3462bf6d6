#pragma once
// What a crash report should tell: named values, and the steps that led there. Both wait here until a client takes
// them.
#include <map>
#include <string>
#include <vector>

#include "object/log.h"

namespace VantorBacktraceWrapper {
using Attributes = std::map<std::string, std::string>;

struct Breadcrumb {
  std::string Message;
  LogKind Kind;
  Attributes Details;
};

void SetAttributes(const Attributes& attributes);  // later values replace earlier ones
void LogBreadcrumb(const std::string& message, LogKind kind, const Attributes& attributes = {});

// What waits for a client, which takes it away.
Attributes TakePendingAttributes();
std::vector<Breadcrumb> TakePendingBreadcrumbs();  // the newest 200, in order
}  // namespace VantorBacktraceWrapper
