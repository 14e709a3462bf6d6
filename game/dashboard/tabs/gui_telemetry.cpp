// The tab "Telemetry Test": reports events and contexts by hand. The telemetry console shows what comes of it.
#include <array>

#include "game/dashboard/content_elements.h"
#include "game/dashboard/content_tab.h"
#include "game/telemetry/vantor_telemetry.h"
#include "object/log.h"
#include "object/random.h"
#include "object/type.h"

class GuiTelemetryTest : public ContentTab {
 public:
  void LoadElements(SceneObject& parent) override;
  void UnloadElements() override;

 private:
  void ToggleTelemetry();
  void StartContext();
  void AddEvent(bool isUnique);
  void LogButton();
  void ShowTelemetry();

  std::array<ButtonContentElement, 8> _buttons;
  bool _isTelemetryOn = true;  // whether a context that starts is reported, too
};

TYPE(GuiTelemetryTest, "Vantor.Telemetry.GuiTelemetryTest") { type.Base<ContentTab>(); }

void GuiTelemetryTest::LoadElements(SceneObject& parent) {
  ContentTab::LoadElements(parent);
  if (!Content()) return;
  const std::pair<const char*, std::function<void()>> actions[] = {
      {"", [this] { ToggleTelemetry(); }},
      {"Start a context", [this] { StartContext(); }},
      {"Add an event to it", [this] { AddEvent(false); }},
      {"Add an event that takes the place of all", [this] { AddEvent(true); }},
      {"End the context, which reports them", &VantorTelemetry::EndContext},
      {"Clear all contexts", &VantorTelemetry::ClearContext},
      {"Name the contexts in the log", [] { Log::Message("Context: " + VantorTelemetry::GetFullContext()); }},
      {"Report a button", [this] { LogButton(); }},
  };
  for (size_t i = 0; i < _buttons.size(); ++i) {
    _buttons[i].LoadElement(*Content());
    _buttons[i].SetText(actions[i].first);
    _buttons[i].OnClick.Add(this, actions[i].second);
  }
  ShowTelemetry();
}

void GuiTelemetryTest::UnloadElements() {
  for (ButtonContentElement& button : _buttons) button.UnloadElement();
  ContentTab::UnloadElements();
}

void GuiTelemetryTest::ShowTelemetry() { _buttons[0].SetText(_isTelemetryOn ? "Telemetry: True" : "Telemetry: False"); }

void GuiTelemetryTest::ToggleTelemetry() {
  _isTelemetryOn = !_isTelemetryOn;
  ShowTelemetry();
}

void GuiTelemetryTest::StartContext() {
  const std::string name = "Context" + std::to_string(Random::Range(0, 1000));
  VantorTelemetry::StartContext({name, _isTelemetryOn});
  if (_isTelemetryOn) VantorTelemetry::LogEvent(name);
}

void GuiTelemetryTest::AddEvent(bool isUnique) {
  TelemetryContext* const context = VantorTelemetry::GetCurrentContext();
  if (!context) return;
  const std::string chance = std::to_string(Random::Range(0, 1000));
  context->AddEvent({isUnique ? "UniqueSample" : "Sample", isUnique, {{"random", chance}}});
}

void GuiTelemetryTest::LogButton() {
  VantorTelemetry::LogEvent("SampleButton", {{"context", VantorTelemetry::GetFullContext()}});
}
