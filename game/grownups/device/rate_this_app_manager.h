#pragma once
// RateThisAppManager: asks grown-ups to rate the game in its store, after enough play and never often.
//
//   RateThisAppManager::Instance().TriggerPopup();       // once for each occasion; it counts them, and decides
#include <functional>
#include <string>

#include "game/core/services/singleton.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/persistence/configurations/url_map.h"

// "RateThisApp": { "MinLoopsLifetime": 6, "MinLoopsSession": 2, "MaxPerSession": 1, "Url": { "GOOGLEPLAY":
// "https://..." } }
class RateThisAppConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "RateThisApp"; }
  std::string ProductPage() const;  // without a query
  bool UseAgeGate = true;
  bool ShowToPaid = false;
  int MinLoopsSession = 0, MinLoopsLifetime = 0, MaxPerSession = 0;

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  PlatformSpecificUrl _url;
};

class RateThisAppManager : public SingletonComponent<RateThisAppManager> {
  DESCRIBED;

 public:
  static std::function<bool()> HasCompletedInitialCondition;  // none: it is

  bool TriggerPopup();         // whether grown-ups were asked
  void HandleRateItPressed();  // opens the store's page
  const Handle<RateThisAppConfiguration>& Configuration() const { return _config; }
  int GameLoopsCompletedLifetime() const;
  int GameLoopsCompletedThisSession() const { return _gameLoopsThisSession; }
  int TriggersThisSession() const { return _triggersThisSession; }
  bool HasUserCompletedMinLoopsInLifetime() const;
  bool HasUserCompletedMinLoopsThisSession() const;
  bool CanBeTriggeredForUserThisSession() const;  // it was not, as often as one run may have it
  std::string ToString() const;                   // the three counts, for testers

  static bool IsInstalled(const std::string& id);  // another app; ArgumentError without a name

 protected:
  void Initialize() override;

 private:
  bool ShouldShowRateThisApp() const;
  void ShowPrompt();
  void OnPromptConfirmed();
  static void Report(const char* event, const char* parameter, const char* nowhere);

  Handle<RateThisAppConfiguration> _config;
  int _gameLoopsThisSession = 0, _triggersThisSession = 0;
};
