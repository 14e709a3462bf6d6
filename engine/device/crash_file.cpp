#include "device/crash_file.h"

#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <csignal>
#include <filesystem>

#include "loop/frame_loop.h"
#include "loop/time.h"
#include "object/date_time.h"
#include "object/guard.h"

namespace {
constexpr int Signals[] = {SIGSEGV, SIGABRT, SIGBUS, SIGFPE, SIGILL};
constexpr size_t MostBreadcrumbs = 100;

// Two texts take turns, so that one is always whole.
std::string s_path, s_texts[2];
std::atomic<const std::string*> s_ready = nullptr;

void OnCrash(int signal) {
  const std::string* text = s_ready;
  const int file = text ? open(s_path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644) : -1;
  if (file >= 0) {
    void* frames[64];
    [[maybe_unused]] ssize_t ignored = write(file, text->data(), text->size());
    backtrace_symbols_fd(frames, backtrace(frames, 64), file);
    close(file);
  }
  std::signal(signal, SIG_DFL);
  raise(signal);
}

// With a stack of its own: calls without end have used up the other one.
void Catch(int signal) {
  static std::array<char, 64 * 1024> s_stack;
  const stack_t own{.ss_sp = s_stack.data(), .ss_flags = 0, .ss_size = s_stack.size()};
  sigaltstack(&own, nullptr);
  struct sigaction action {};
  action.sa_handler = &OnCrash;
  action.sa_flags = SA_ONSTACK;
  sigaction(signal, &action, nullptr);
}

struct CrashEntry {};
}  // namespace

CrashFile::~CrashFile() {
  if (!_isStarted) return;
  for (int signal : Signals) std::signal(signal, SIG_DFL);
  s_ready = nullptr;
}

void CrashFile::Start(const CrashOptions& options, const Texts& attributes) {
  _hasBreadcrumbs = options.HasBreadcrumbs;
  SetAttributes(attributes);
  if (std::exchange(_isStarted, true)) return;
  s_path = _path;
  std::filesystem::create_directories(std::filesystem::path(_path).parent_path());
  void* frame;
  backtrace(&frame, 1);  // loads what it needs, which a crash could not
  AskProviders();
  for (int signal : Signals) Catch(signal);
  FrameLoop::Find(typeid(Phases::EndOfFrame))->Entries.push_back({typeid(CrashEntry), [self = Ref<CrashFile>(this)] {
                                                                    if (self && Time::RealTime() >= self->_nextTime)
                                                                      self->AskProviders();
                                                                  }});
}

void CrashFile::SetAttributes(const Texts& attributes) {
  for (const auto& [name, value] : attributes) _attributes[name] = value;
  if (_isStarted) Compose();
}

// At once: the last step before a crash tells most.
void CrashFile::AddBreadcrumb(const std::string& message, int, const Texts& attributes) {
  if (!_hasBreadcrumbs) return;
  std::string line = DateTime::Now().Format("HH:mm:ss ") + message;
  for (const auto& [name, value] : attributes) line += " " + name + "=" + value;
  _breadcrumbs.push_back(std::move(line));
  if (_breadcrumbs.size() > MostBreadcrumbs) _breadcrumbs.pop_front();
  if (_isStarted) Compose();
}

void CrashFile::AddProvider(std::function<Texts()> provider) {
  _providers.push_back(std::move(provider));
  _nextTime = 0;
}

void CrashFile::AskProviders() {
  _nextTime = Time::RealTime() + 1;
  for (const auto& provider : _providers)
    Guarded(this, [&] {
      for (const auto& [name, value] : provider()) _provided[name] = value;
    });
  Compose();
}

void CrashFile::Compose() {
  Texts all = _provided;
  all.insert(_attributes.begin(), _attributes.end());
  std::string& text = s_texts[s_ready == &s_texts[0] ? 1 : 0];
  text = DateTime::Now().Format("yyyy-MM-dd HH:mm:ss\n");
  for (const auto& [name, value] : all) text += name + ": " + value + "\n";
  for (const std::string& line : _breadcrumbs) text += line + "\n";
  text += "\n";
  s_ready = &text;
}
