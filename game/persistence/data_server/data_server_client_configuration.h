#pragma once
// Where the configuration server is: as the build settings say, until the server names another address.
#include "game/persistence/configurations/dynamic_configuration.h"

class DataServerClientConfiguration : public FilterableConfiguration {
 public:
  DataServerClientConfiguration();
  std::string Key() const override { return "DataServerClient"; }
  bool IsCacheEnabled() const override { return false; }

  const std::string& ProductionUrl() const { return _productionURL; }  // ends in "/"
  const std::string& DevelopmentUrl() const { return _developmentURL; }
  // For testers, until the next content comes. Empty: as the build says.
  void SetProductionUrl(const std::string& url);
  void SetDevelopmentUrl(const std::string& url);

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  std::string _productionURL, _developmentURL;
};
