#pragma once
// Statistics: numbers about the last frame that a tester has chosen, and the small overlay that shows them in the game.
//
//   Statistics::UpdateProfilerList(names);
//   Statistics::SetupVisualOverlay();
//
// Each is known by its full name, under which it is saved, too.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/dashboard/content_tab.h"

namespace Statistics {
struct Recorder {
  const char* ClassName;
  const char* Key;  // of its counter, and as it is shown
  bool IsMemory = false;

  std::string FullName() const;
};
std::span<const Recorder> Recorders();  // all that there are

extern int SamplingSize;                      // frames that count for the average; at least 2
void SetSamplingSize(std::string_view text);  // what is no number changes nothing

const std::vector<std::string>& GetProfilerIds();              // the chosen ones
void UpdateProfilerList(const std::vector<std::string>& ids);  // unknown ones are left out, and named in the log
void EnableDefaultOptions();
std::string GetUpdatedDataForId(std::string_view id);  // "50", "1234.57", memory in megabytes

void SetupVisualOverlay();
void DestroyVisuals();
void StopAllProfilers();  // until some are chosen again; which ones were stays known
}  // namespace Statistics

// Shows the overlay from the launch on, if that is wanted.
class StatisticsTab : public ContentTab {
 public:
  void Load() override;
  void SetLaunchValues(const std::vector<std::string>& valuesToSave);
  void ClearLaunchValues();
};
