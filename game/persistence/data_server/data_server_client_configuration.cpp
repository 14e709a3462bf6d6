/*
 * Holds the two server addresses, taken from the host's settings at first and again whenever
 * loaded content lacks one or a setter is given an empty one.
 */
#include "game/persistence/data_server/data_server_client_configuration.h"

#include "device/host.h"

namespace {
std::string DefaultProductionUrl() { return Host::Current().Settings.Get("configuration_server"); }
std::string DefaultDevelopmentUrl() { return Host::Current().Settings.Get("staging_server"); }
}  // namespace

DataServerClientConfiguration::DataServerClientConfiguration()
    : _productionURL(DefaultProductionUrl()), _developmentURL(DefaultDevelopmentUrl()) {}

void DataServerClientConfiguration::LoadFromJsonFile(const JsonFile& json) {
  // Both addresses are set anew with each content, so one that a tester has chosen lasts only
  // until the next load, even if that content names no address.
  _productionURL = json.GetStringValue("ProductionURL", DefaultProductionUrl());
  _developmentURL = json.GetStringValue("DevelopmentURL", DefaultDevelopmentUrl());
}

void DataServerClientConfiguration::SetProductionUrl(const std::string& url) {
  _productionURL = url.empty() ? DefaultProductionUrl() : url;
}
void DataServerClientConfiguration::SetDevelopmentUrl(const std::string& url) {
  _developmentURL = url.empty() ? DefaultDevelopmentUrl() : url;
}
