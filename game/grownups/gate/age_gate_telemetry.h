#pragma once
// AgeGateTelemetry: three reports about gates. What they say is collected over the life of a gate, by everybody who
// knows a part of it:
//
//   AgeGateTelemetry::AddProperty(AgeGateTelemetry::EntryPoint, "Settings");
//   AgeGateTelemetry::OpenExitGate();
//
// What was added stays for all later gates until ClearAgeGateTelemetry.
#include <string>

#include "object/event.h"

namespace AgeGateTelemetry {
constexpr const char *EntryPoint = "entry_point", *EntryPointDetails = "entry_point_details", *AppName = "app_name",
                     *HubType = "hub_type", *CreativeName = "creative_name",
                     *AppCurrentlyInstalled = "app_currently_installed", *CloseReason = "close_reason",
                     *Duration = "duration", *Attempts = "attempts",
                     *FirstAttemptCorrectAnswer = "attempt1_correct_answer",
                     *SecondAttemptCorrectAnswer = "attempt2_correct_answer",
                     *FirstAttemptImagesShown = "attempt1_images", *SecondAttemptImagesShown = "attempt2_images",
                     *ImageAttempts = "attempt_images", *CorrectImage = "attempt_correct_answer",
                     *GateType = "gate_type", *AttemptResult = "attempt_result",
                     *ParentPositionNumber = "parent_position_number";
constexpr const char *NotCrossPromo = "NotCrossPromo", *NotApplicable = "N/A", *Unknown = "Unknown",
                     *SettingsName = "Settings", *StoreName = "Store";

void AddProperty(const std::string& key, std::string value);
void ClearAgeGateTelemetry();
void SetListOfInstalledApps(std::string list);       // with commas and nothing else between the names
std::string IsAppInstalled(const std::string& app);  // "true" or "false"

void OpenExitGate();
void CloseExitGate();
void AttemptAgeGate();                                // after every answer that counts
extern Event<const std::string&> OnAttemptGateEvent;  // with the number of answers so far
}  // namespace AgeGateTelemetry
