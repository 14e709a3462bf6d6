#pragma once
// The engine's log: to the error stream, and to whoever listens.
//
//   Log::Warning("The lamp has no bulb", this);
#include <exception>
#include <string>
#include <typeinfo>
#include <vector>

#include "object/event.h"
#include "object/object.h"

enum class LogKind { Error = 0, Assert = 1, Warning = 2, Message = 3, Exception = 4 };

struct LogLine {
  LogKind Kind;
  std::string Text;
  Ref<const Object> About;
  std::vector<void*> Frames;  // where it was logged; empty for messages

  std::string Stack() const;  // readable, one call a line
};

namespace Log {
void Message(std::string text, Ref<const Object> about = {});
void Warning(std::string text, Ref<const Object> about = {});
void Error(std::string text, Ref<const Object> about = {});
void Exception(std::exception_ptr error, Ref<const Object> about = {});
void Exception(const std::exception& error, Ref<const Object> about = {});
void Write(LogKind kind, std::string text, Ref<const Object> about = {});

// Raised on the main thread, for lines of other threads at the next Deliver. What its handlers log is only printed.
extern Event<const LogLine&> Written;
void Deliver();  // called by the frame loop

// Nothing is printed below this kind's importance; Written hears everything.
enum class Printing { Nothing, Errors, Warnings, All };
extern Printing Print;
}  // namespace Log

std::string ErrorText(const std::exception_ptr& error);  // its message; with the class when it has none
std::string TypeText(const std::type_info& type);        // "Lamp" as written in the code
