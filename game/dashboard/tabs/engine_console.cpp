/*
 * Keeps the latest log lines in one buffer shared by the tab and its page, and copies new ones to
 * the page at each update. Log::Written feeds the buffer, which counts each line and drops the
 * oldest beyond the limit. The page is not told of new lines: it compares the count with its own
 * and adds the difference. After a change of limit, a clearing or a switch of stack traces, it
 * must be emptied and its count set to 0, so that the next update fills it again.
 */
#include "game/dashboard/tabs/engine_console.h"

#include <algorithm>

#include "canvas/text_field.h"
#include "canvas/toggle.h"
#include "data/text.h"
#include "game/dashboard/dashboard.h"
#include "game/dashboard/tabs/line_list.h"
#include "loop/session.h"
#include "object/type.h"

namespace {
struct EngineLog : Object {  // outlives the tab, and begins before it
  std::deque<LogLine> Lines;
  // LineCount goes neither down when lines are dropped nor back to 0 in Clear. The page takes
  // differences of it, and a smaller count would make those negative.
  int LineCount = 0, Limit = 200;
  bool IsStackTraceActive = false;

  void Hear(const LogLine& line) {
    Lines.push_back(line);
    ++LineCount;
    DropBeyondLimit();
  }
  // With a limit of 200, the 201st line pushes out the first. A limit of 0 keeps none.
  void DropBeyondLimit() {
    while (Lines.size() > size_t(Limit)) Lines.pop_front();
  }
};
std::unique_ptr<EngineLog> s_log;
// The log goes with the session, and the next GetLog makes an empty one with the default limit.
// References from GetLog or Lines must therefore not be held across a reset.
const SessionReset s_logReset([] { s_log.reset(); });

EngineLog& GetLog() {
  if (!s_log) s_log = std::make_unique<EngineLog>();
  return *s_log;
}
}  // namespace

void EngineConsoleTab::SetListening(bool isListening) {
  // Without a log there is nothing to unhook, and GetLog would create one just for that.
  if (!isListening && !s_log) return;
  isListening ? Log::Written.Add(&GetLog(), &EngineLog::Hear) : Log::Written.Remove(&GetLog(), &EngineLog::Hear);
}

// The prewarm state decides whether lines are heard from here on. If it is off, listening begins
// when the page wakes.
void EngineConsoleTab::Load() {
  ContentTab::Load();
  SetListening(GetPrewarmState());
}

const std::deque<LogLine>& EngineConsoleTab::Lines() { return GetLog().Lines; }
int EngineConsoleTab::LineCount() { return GetLog().LineCount; }
int EngineConsoleTab::Limit() { return GetLog().Limit; }
// A negative limit counts as 0. Lines beyond a smaller limit are dropped at once, not when the
// next one arrives.
void EngineConsoleTab::SetLimit(int limit) {
  GetLog().Limit = std::max(limit, 0);
  GetLog().DropBeyondLimit();
}
void EngineConsoleTab::Clear() { GetLog().Lines.clear(); }

// What the tab shows.
class EngineConsoleTabLayout : public Component {
  DESCRIBED;

 public:
  void OnConsoleContentLimitEndEdit(const std::string& text);
  void OnClearConsoleButtonFired();
  void OnReceiveInputOnLaunchToggle(bool state);
  void OnStackTraceToggle(bool value);

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void ShowAnew();

  Ref<LineList> _lines;
  Ref<TextField> _consoleContentLimit;
  Ref<Toggle> _receivesInputOnLaunchToggle, _stackTraceToggle;
  int _lineCount = 0;  // of those that it has shown
};

TYPE(EngineConsoleTab, "Vantor.Debugging.Dashboard.EngineConsoleTab") { type.Base<ContentTab>(); }
TYPE(EngineConsoleTabLayout, "Vantor.Debugging.Dashboard.EngineConsoleTabLayout") {
  type.Base<Component>();
  type.Field("Lines", &EngineConsoleTabLayout::_lines);
  type.Field("ConsoleContentLimit", &EngineConsoleTabLayout::_consoleContentLimit);
  type.Field("ReceivesInputOnLaunchToggle", &EngineConsoleTabLayout::_receivesInputOnLaunchToggle);
  type.Field("StackTraceToggle", &EngineConsoleTabLayout::_stackTraceToggle);
  type.Method("OnConsoleContentLimitEndEdit", &EngineConsoleTabLayout::OnConsoleContentLimitEndEdit);
  type.Method("OnClearConsoleButtonFired", &EngineConsoleTabLayout::OnClearConsoleButtonFired);
  type.Method("OnReceiveInputOnLaunchToggle", &EngineConsoleTabLayout::OnReceiveInputOnLaunchToggle);
  type.Method("OnStackTraceToggle", &EngineConsoleTabLayout::OnStackTraceToggle);
}

// Sets the controls from the shared log, so limit and stack traces chosen earlier in the session
// are still there when the page is opened again. The lines themselves follow with the first
// OnUpdate.
void EngineConsoleTabLayout::OnWake() {
  EngineConsoleTab::SetListening(true);
  const Ref<ContentTab> tab = Dashboard::GetContent<EngineConsoleTab>();
  _receivesInputOnLaunchToggle->SetQuietly(tab && tab->GetPrewarmState());
  _stackTraceToggle->SetQuietly(GetLog().IsStackTraceActive);
  _consoleContentLimit->SetQuietly(std::to_string(EngineConsoleTab::Limit()));
  ShowAnew();
}

// A count of 0 makes the whole buffer count as new. The list gets the same limit as the buffer, so
// both drop their oldest lines alike.
void EngineConsoleTabLayout::ShowAnew() {
  _lines->SetLimit(EngineConsoleTab::Limit());
  _lines->Clear();
  _lineCount = 0;
}

void EngineConsoleTabLayout::OnUpdate() {
  const std::deque<LogLine>& lines = EngineConsoleTab::Lines();
  // More lines may have come than are still kept. With 250 heard, none shown and 200 kept, the
  // minimum is 200 and the loop starts at 0; when 3 more come, it starts at 197. After Clear the
  // buffer is empty, so the earlier lines are counted but not shown.
  const size_t coming =
      size_t(EngineConsoleTab::LineCount() - std::exchange(_lineCount, EngineConsoleTab::LineCount()));
  for (size_t i = lines.size() - std::min(coming, lines.size()); i < lines.size(); ++i) {
    const LogLine& line = lines[i];
    const bool isError = line.Kind == LogKind::Error || line.Kind == LogKind::Exception;
    const Color color = isError                         ? Color(1, 0.45f, 0.4f)
                        : line.Kind == LogKind::Warning ? Color(1, 0.85f, 0.3f)
                                                        : Color();
    _lines->Add(GetLog().IsStackTraceActive ? line.Text + '\n' + line.Stack() : line.Text, color);
  }
}

// Text that is no number leaves the limit alone. The field is then rewritten with the limit in
// force, so "20000" turns into 10000.
void EngineConsoleTabLayout::OnConsoleContentLimitEndEdit(const std::string& text) {
  if (const std::optional<double> limit = ParseNumber(text, NumberStyle::Any))
    EngineConsoleTab::SetLimit(int(std::clamp(*limit, 0.0, 1e4)));  // each line is a label
  _consoleContentLimit->SetQuietly(std::to_string(EngineConsoleTab::Limit()));
  ShowAnew();
}

void EngineConsoleTabLayout::OnClearConsoleButtonFired() {
  EngineConsoleTab::Clear();
  ShowAnew();
}

// Changes what happens at the next launch; the listening that OnWake began goes on either way.
void EngineConsoleTabLayout::OnReceiveInputOnLaunchToggle(bool state) {
  if (const Ref<ContentTab> tab = Dashboard::GetContent<EngineConsoleTab>()) tab->UpdatePrewarmState(state);
}

// The setting is applied as lines are added to the page, so those already there must be added
// again to gain or lose their stacks.
void EngineConsoleTabLayout::OnStackTraceToggle(bool value) {
  GetLog().IsStackTraceActive = value;
  ShowAnew();
}
