/*
 * Writes errors to the engine's log, then hands the split tags, the message and the captured stack
 * to the listeners of ZezozedaLogger. The native logger and the backtrace wrapper are separate
 * outlets with calls of their own. A SessionReset drops the native logger and the listeners.
 */
#include "game/core/services/zezozeda.h"

#include "game/core/services/backtrace_wrapper.h"
#include "loop/session.h"

namespace Zezozeda {
Event<const std::vector<std::string>&, const std::string&, const std::string&> ZezozedaLogger;

namespace {
ILogger* s_nativeLogger = nullptr;
const SessionReset s_zezozedaReset([] {
  s_nativeLogger = nullptr;
  ZezozedaLogger.Clear();
});

std::vector<std::string> SplitTags(std::string_view tags) {
  constexpr std::string_view Separators = " ,;\t\r\n";
  std::vector<std::string> split;
  for (size_t start = tags.find_first_not_of(Separators); start != tags.npos;) {
    // The last tag has no separator after it: in "Flow, Touch" the search from 6 gives npos, which
    // min turns into the size, 11.
    const size_t end = std::min(tags.find_first_of(Separators, start), tags.size());
    split.emplace_back(tags.substr(start, end - start));
    start = tags.find_first_not_of(Separators, end);
  }
  return split;
}

// The engine's log takes the stack down; the listeners are given the same.
template <class F>
void LogAndTell(std::string_view tags, const std::string& message, F&& log) {
  // With nobody listening, the tags are not split and no stack is copied.
  if (ZezozedaLogger.IsEmpty()) return log();
  std::string stack;
  struct Listener : Object {
  } listener;
  ::Log::Written.Add(&listener, [&stack](const LogLine& line) { stack = line.Stack(); });
  // Must run while the local listener is attached, since that is what fills in stack.
  log();
  ::Log::Written.RemoveAll(&listener);
  // The local listener is off by now, so an error logged by one of those told cannot overwrite the
  // stack they are being handed.
  ZezozedaLogger(SplitTags(tags), message, stack);
}
}  // namespace

void LogError(std::string_view tags, std::string message, Context context) {
  LogAndTell(tags, message, [&] { ::Log::Error(message, context); });
}

void LogException(std::string_view tags, const std::exception& error, Context context) {
  LogAndTell(tags, error.what(), [&] { ::Log::Exception(error, context); });
}

void SetNativeLogger(ILogger* logger) { s_nativeLogger = logger; }
ILogger* NativeLogger() { return s_nativeLogger; }
void LogNative(std::string_view tags, std::string_view message) {
  if (s_nativeLogger) s_nativeLogger->Log(tags, message);
}

void SetBacktraceAttributes(const Attributes& attributes) { VantorBacktraceWrapper::SetAttributes(attributes); }
void SetBacktraceAttributes(const std::string& name, const std::string& value) {
  VantorBacktraceWrapper::SetAttributes({{name, value}});
}
void LogBacktraceBreadcrumb(const std::string& message, LogKind kind, const Attributes& attributes) {
  VantorBacktraceWrapper::LogBreadcrumb(message, kind, attributes);
}
}  // namespace Zezozeda
