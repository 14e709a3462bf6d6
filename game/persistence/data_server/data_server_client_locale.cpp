#include "game/persistence/data_server/data_server_client_locale.h"

#include "game/persistence/data_server/country_codes.h"
#include "game/persistence/saves/save_manager.h"

bool DataServerClientLocale::IsUnknownCountryCode(std::string_view code) { return code == CountryCodes::Unknown; }

bool DataServerClientLocale::IsGdprComplianceRequired() const {
  const std::string country = CountryCode();
  return IsUnknownCountryCode(country) || CountryCodes::IsGdpr(country);
}

std::string DataServerClientLocale::Read(std::string& known, const char* key) {
  if (known.empty() || known == CountryCodes::Unknown) {
    if (!SaveManager::IsInstanceNull()) known = SaveManager::Instance().Load(key, CountryCodes::Unknown);
    if (known.empty()) known = CountryCodes::Unknown;
  }
  return known;
}

void DataServerClientLocale::Store(std::string& known, const char* key, std::string_view code) {
  if (code.empty()) code = CountryCodes::Unknown;
  if (known == code) return;
  SaveManager::Instance().Save(key, code);
  known = code;
}
