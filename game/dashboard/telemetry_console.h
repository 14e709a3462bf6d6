#pragma once
// TelemetryConsole: a window over the game that lists what is reported while one plays. It is shown while the settings
// "Telemetry" say so, and listens all the time.
#include <deque>
#include <set>
#include <string>

#include "game/telemetry/vantor_telemetry.h"
#include "input/roles.h"
#include "scene/component.h"

class CanvasRect;
class Label;
class LineList;

class TelemetryConsole : public Component,
                         public IEventHandler,
                         public ISavedEventHandler,
                         public ITimedEventHandler,
                         public IUserPropertyHandler,
                         public IDrag {
  DESCRIBED;

 public:
  static void Create();  // once, at the start

  void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) override;
  void OnEventLoaded(const std::string& name) override;
  void OnTimedEventStarted(const std::string& name, const TelemetryParameters& parameters) override;
  void OnTimedEventEnded(const std::string& name, const TelemetryParameters& parameters) override;
  void OnUserPropertyUpdated(const std::string& name, const std::string& value) override;
  void OnUserPropertyUpdated(const std::string& name, const TelemetryParameters& parameters) override;

  void Collapse();
  void SendEMail();
  void SendQAEMail();
  void ToggleParameters();
  void ToggleUserProperties();
  void OnDrag(const PointerPtr& event) override;  // anywhere on the window

 protected:
  void OnWake() override;

 private:
  struct Entry {
    std::string Text;
    TelemetryParameters Parameters;
    bool IsProperty = false, IsWhitelisted = false;
  };
  void AddEvent(const std::string& name, const TelemetryParameters& parameters);
  void Add(Entry entry);
  void Show(const Entry& entry);
  void ShowAnew();
  void ShowTitle();
  void OnConfigured();
  static void SendNames(bool withFlags);

  Ref<CanvasRect> _window;
  Ref<Label> _title, _parametersWord, _userPropertiesWord;
  Ref<LineList> _lines;
  std::deque<Entry> _consoleContents;  // the last ones
  std::set<std::string> _telemetryEventCurrentSession;
  bool _isConsoleCollapsed = false, _logUserProperties = true;
};
