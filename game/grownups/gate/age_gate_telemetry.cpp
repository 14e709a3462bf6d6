#include "game/grownups/gate/age_gate_telemetry.h"

#include "game/telemetry/vantor_telemetry.h"
#include "loop/session.h"
#include "object/log.h"

namespace AgeGateTelemetry {
Event<const std::string&> OnAttemptGateEvent;

namespace {
TelemetryParameters s_ageGateTelemetry;  // collected for the next reports
std::string s_listOfInstalledApps;
const SessionReset s_telemetryReset([] {
  s_ageGateTelemetry.clear();
  s_listOfInstalledApps.clear();
  OnAttemptGateEvent.Clear();
});

void AddMissing(const char* key, const char* value) { s_ageGateTelemetry.try_emplace(key, value); }

std::string Collected(const std::string& key) {
  const auto found = s_ageGateTelemetry.find(key);
  if (found != s_ageGateTelemetry.end()) return found->second;
#ifdef DEVELOPMENT
  Log::Error("Unknown : " + key);
#endif
  return Unknown;
}

void NoteInstallation() {
  const auto app = s_ageGateTelemetry.find(AppName);
  AddProperty(AppCurrentlyInstalled, IsAppInstalled(app == s_ageGateTelemetry.end() ? "" : app->second));
}

void Report(const char* event, std::initializer_list<const char*> keys) {
  TelemetryParameters parameters;
  for (const char* key : keys) parameters[key] = Collected(key);
  VantorTelemetry::LogEvent(event, parameters);
}
}  // namespace

void AddProperty(const std::string& key, std::string value) { s_ageGateTelemetry[key] = std::move(value); }
void ClearAgeGateTelemetry() { s_ageGateTelemetry.clear(); }
void SetListOfInstalledApps(std::string list) { s_listOfInstalledApps = std::move(list); }

std::string IsAppInstalled(const std::string& app) {
  const bool isListed = !app.empty() && !s_listOfInstalledApps.empty() &&
                        ("," + s_listOfInstalledApps + ",").find("," + app + ",") != std::string::npos;
  return isListed ? "true" : "false";
}

void OpenExitGate() {
  NoteInstallation();
  Report("OpenExitGate", {EntryPoint, EntryPointDetails, AppName, HubType, CreativeName, AppCurrentlyInstalled});
}

void CloseExitGate() {
  AddMissing(ParentPositionNumber, "0");
  AddMissing(Attempts, "0");
  NoteInstallation();
  Report("CloseExitGate",
         {EntryPoint, EntryPointDetails, AppName, HubType, CreativeName, Attempts, FirstAttemptCorrectAnswer,
          FirstAttemptImagesShown, SecondAttemptCorrectAnswer, SecondAttemptImagesShown, ParentPositionNumber,
          AppCurrentlyInstalled, Duration, CloseReason});
}

void AttemptAgeGate() {
  AddMissing(Attempts, "0");
  AddMissing(EntryPointDetails, NotApplicable);
  for (const char* key : {ImageAttempts, CorrectImage, HubType, CreativeName, AppName}) AddMissing(key, NotCrossPromo);
  const std::string& app = s_ageGateTelemetry[AppName];
  if (app == SettingsName || app == StoreName) {
    AddProperty(AppCurrentlyInstalled, NotApplicable);
  } else {
    NoteInstallation();
  }
  Report("AttemptGate", {EntryPoint, EntryPointDetails, GateType, AppName, Attempts, ImageAttempts, CorrectImage,
                         HubType, CreativeName, AppCurrentlyInstalled, Duration, AttemptResult});
  OnAttemptGateEvent(s_ageGateTelemetry[Attempts]);
}
}  // namespace AgeGateTelemetry
