#include "object/log.h"

#include <cxxabi.h>
#include <execinfo.h>

#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <thread>

#include "object/main_thread.h"

namespace {
const std::thread::id s_mainThread = std::this_thread::get_id();

struct Waiting {
  std::mutex Lock;
  std::vector<LogLine> Lines;
};
Waiting& FromOtherThreads() {
  static Waiting waiting;
  return waiting;
}

bool s_delivering = false;

const char* Heading(LogKind kind) {
  switch (kind) {
    case LogKind::Error: return "Error: ";
    case LogKind::Assert: return "Assert: ";
    case LogKind::Warning: return "Warning: ";
    case LogKind::Exception: return "Exception: ";
    case LogKind::Message: break;
  }
  return "";
}

bool IsPrinted(LogKind kind) {
  switch (Log::Print) {
    case Log::Printing::Nothing: return false;
    case Log::Printing::Errors: return kind != LogKind::Message && kind != LogKind::Warning;
    case Log::Printing::Warnings: return kind != LogKind::Message;
    case Log::Printing::All: break;
  }
  return true;
}

void Raise(const LogLine& line) {
  if (s_delivering) return;
  s_delivering = true;
  try {
    Log::Written(line);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "Exception in a log listener: %s\n", error.what());
  }
  s_delivering = false;
}

std::string Readable(const char* symbol) {  // "program(_ZN4Lamp6ToggleEv+0x1f) [0x...]"
  std::string text = symbol;
  size_t from = text.find('('), to = text.find('+', from);
  if (from == std::string::npos || to == std::string::npos || to == from + 1) return text;
  int status = 0;
  char* name = abi::__cxa_demangle(text.substr(from + 1, to - from - 1).c_str(), nullptr, nullptr, &status);
  std::string readable = status == 0 ? name : text.substr(from + 1, to - from - 1);
  std::free(name);
  return readable;
}
}  // namespace

bool OnMainThread() {
  // Objects in static storage may be made before s_mainThread is: that, too, is the main thread.
  return s_mainThread == std::thread::id() || std::this_thread::get_id() == s_mainThread;
}

std::string TypeText(const std::type_info& type) {
  int status = 0;
  char* name = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  std::string text = status == 0 ? name : type.name();
  std::free(name);
  return text;
}

std::string ErrorText(const std::exception_ptr& error) {
  if (!error) return {};
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    std::string text = known.what();
    return text.empty() ? TypeText(typeid(known)) : text;
  } catch (...) {
    return "Unknown error";
  }
}

std::string LogLine::Stack() const {
  std::string text;
  char** symbols = Frames.empty() ? nullptr : backtrace_symbols(Frames.data(), int(Frames.size()));
  if (!symbols) return text;
  for (size_t i = 0; i < Frames.size(); ++i) text += Readable(symbols[i]) + '\n';
  std::free(symbols);
  return text;
}

namespace Log {
Event<const LogLine&> Written;
Printing Print = Printing::All;

void Write(LogKind kind, std::string text, Ref<const Object> about) {
  LogLine line{kind, std::move(text), about, {}};
  if (kind != LogKind::Message) {
    line.Frames.resize(32);
    line.Frames.resize(size_t(backtrace(line.Frames.data(), int(line.Frames.size()))));
  }
  if (IsPrinted(kind)) std::fprintf(stderr, "%s%s\n", Heading(kind), line.Text.c_str());
  if (OnMainThread()) {
    Raise(line);
  } else {
    std::lock_guard lock(FromOtherThreads().Lock);
    FromOtherThreads().Lines.push_back(std::move(line));
  }
}

void Deliver() {
  std::vector<LogLine> lines;
  {
    std::lock_guard lock(FromOtherThreads().Lock);
    lines.swap(FromOtherThreads().Lines);
  }
  for (const LogLine& line : lines) Raise(line);
}

void Message(std::string text, Ref<const Object> about) { Write(LogKind::Message, std::move(text), about); }
void Warning(std::string text, Ref<const Object> about) { Write(LogKind::Warning, std::move(text), about); }
void Error(std::string text, Ref<const Object> about) { Write(LogKind::Error, std::move(text), about); }
void Exception(std::exception_ptr error, Ref<const Object> about) {
  Write(LogKind::Exception, ErrorText(error), about);
}
void Exception(const std::exception& error, Ref<const Object> about) {
  std::string text = error.what();
  Write(LogKind::Exception, text.empty() ? TypeText(typeid(error)) : text, about);
}
}  // namespace Log
