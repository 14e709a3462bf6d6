#pragma once
// Zezozeda: how the game reports problems. Each call says by tags where it comes from.
//
//   Zezozeda::LogErrorFormat("FlowManager", "No view called {0}", key);
//
// Only errors and exceptions are written: to the engine's log, then to whoever listens. Notes and warnings cost
// nothing.
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/services/format.h"
#include "object/log.h"

class ILogger {
 public:
  virtual ~ILogger() = default;
  virtual void Log(std::string_view tag, std::string_view message) = 0;
};

namespace Zezozeda {
constexpr std::string_view DefaultTag = "DEFAULT";
using Context = Ref<const Object>;
using Attributes = std::map<std::string, std::string>;

// Tags, message, the stack of the call that logged it.
extern Event<const std::vector<std::string>&, const std::string&, const std::string&> ZezozedaLogger;

template <class... Values>
using FormatOf = detail::CheckedFormat<std::type_identity_t<Values>...>;

inline void Log(std::string_view message, Context context = {}) {}
inline void Log(std::string_view tags, std::string_view message, Context context = {}) {}
template <class... Values>
void LogFormat(std::string_view tags, FormatOf<Values...> format, const Values&... values) {}
template <class... Values>
void LogFormat(std::string_view tags, Context context, FormatOf<Values...> format, const Values&... values) {}

inline void LogWarning(std::string_view message, Context context = {}) {}
inline void LogWarning(std::string_view tags, std::string_view message, Context context = {}) {}
template <class... Values>
void LogWarningFormat(std::string_view tags, FormatOf<Values...> format, const Values&... values) {}
template <class... Values>
void LogWarningFormat(std::string_view tags, Context context, FormatOf<Values...> format, const Values&... values) {}

void LogError(std::string_view tags, std::string message, Context context = {});
inline void LogError(std::string message, Context context = {}) { LogError(DefaultTag, std::move(message), context); }
template <class... Values>
void LogErrorFormat(std::string_view tags, FormatOf<Values...> format, const Values&... values) {
  LogError(tags, Format<Values...>(format, values...));
}
template <class... Values>
void LogErrorFormat(std::string_view tags, Context context, FormatOf<Values...> format, const Values&... values) {
  LogError(tags, Format<Values...>(format, values...), context);
}

void LogException(std::string_view tags, const std::exception& error, Context context = {});
inline void LogException(const std::exception& error, Context context = {}) {
  LogException(DefaultTag, error, context);
}
inline void LogException(std::string_view tags, const std::string& message, Context context = {}) {
  LogException(tags, Error(message), context);
}
inline void LogException(const std::string& message, Context context = {}) {
  LogException(DefaultTag, message, context);
}
template <class... Values>
void LogExceptionFormat(std::string_view tags, FormatOf<Values...> format, const Values&... values) {
  LogException(tags, Format<Values...>(format, values...));
}
template <class... Values>
void LogExceptionFormat(std::string_view tags, Context context, FormatOf<Values...> format, const Values&... values) {
  LogException(tags, Format<Values...>(format, values...), context);
}

// A second log of the device's own, if one is installed.
void SetNativeLogger(ILogger* logger);
ILogger* NativeLogger();
void LogNative(std::string_view tags, std::string_view message);

// For the report of a crash that may come.
void SetBacktraceAttributes(const Attributes& attributes);
void SetBacktraceAttributes(const std::string& name, const std::string& value);
void LogBacktraceBreadcrumb(const std::string& message, LogKind kind, const Attributes& attributes = {});
}  // namespace Zezozeda
