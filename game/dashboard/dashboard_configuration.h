#pragma once
// The settings "DebuggingDashboard": whether testers may open the dashboard, and which tabs it offers.
#include <string>
#include <vector>

#include "game/persistence/configurations/dynamic_configuration.h"

class DashboardConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "DebuggingDashboard"; }

  std::vector<std::string> AuthorizedTabNames{"Home", "Statistics", "Engine Console"};
  bool Enabled = false;

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;
};
