#pragma once
// ActivityCollector: what a family does with the maker's games while a hub or a tray is open, and the reports about it.
//
//   s_activity.Set("entry_point", "HubButton");
//   s_activity.Tap("PUD", "PUD_icon.png");
//   s_activity.Log("OpenHub", {"entry_point", "hub_type"}, "Unknown");      // what is not known
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include "game/telemetry/vantor_telemetry.h"

class ActivityCollector {
 public:
  static constexpr const char* NoTap = "NoTap";

  void Set(const std::string& key, std::string value) { _values[key] = std::move(value); }
  void SetMissing(const std::string& key, std::string value) { _values.try_emplace(key, std::move(value)); }
  std::string Get(const std::string& key) const;  // empty if it was never set
  bool Has(const std::string& key) const { return _values.contains(key); }

  void Tap(std::string app, std::string creative) { _tapped = {{std::move(app), std::move(creative)}}; }
  const std::vector<std::pair<std::string, std::string>>& Tapped() const { return _tapped; }  // the last one, or none
  void AddPosition(int position) { _positions.push_back(std::to_string(position)); }
  void PromptStore(std::string campaign) { _campaigns.push_back(std::move(campaign)); }

  // "position_game_tapped" and "campaign_name", of all that were added.
  void SetTappedPositions() { Set("position_game_tapped", Join(_positions, NoTap)); }
  void SetCampaignName() { Set("campaign_name", Join(_campaigns, NoTap)); }

  // With these values. Those that are not known are left out, or read `unknown`.
  void Log(const std::string& event, std::initializer_list<const char*> keys, const char* unknown = nullptr) const;
  void Clear() { *this = {}; }

  static std::string Join(const std::vector<std::string>& texts, const std::string& none);  // with commas
  static std::vector<std::string> Split(const std::string& texts);                          // without empty ones

 private:
  TelemetryParameters _values;
  std::vector<std::pair<std::string, std::string>> _tapped;  // app, creative
  std::vector<std::string> _positions, _campaigns;
};
