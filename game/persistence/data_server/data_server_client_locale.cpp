/*
 * Keeps the country and region codes in memory and in the save. Both getters go through Read,
 * which loads a code when it is first needed, and both setters check the server's text before
 * Store saves it.
 */
#include "game/persistence/data_server/data_server_client_locale.h"

#include <algorithm>

#include "game/persistence/data_server/country_codes.h"
#include "game/persistence/saves/save_manager.h"

bool DataServerClientLocale::IsUnknownCountryCode(std::string_view code) { return code == CountryCodes::Unknown; }

bool DataServerClientLocale::IsGdprComplianceRequired() const {
  const std::string country = CountryCode();
  return IsUnknownCountryCode(country) || CountryCodes::IsGdpr(country);
}

std::string DataServerClientLocale::Read(std::string& known, const char* key) {
  // Unknown is not taken as final: while there is no save manager the answer is "XX", and a later
  // call tries to load again.
  if (known.empty() || known == CountryCodes::Unknown) {
    if (!SaveManager::IsInstanceNull()) known = SaveManager::Instance().Load(key, CountryCodes::Unknown);
    if (known.empty()) known = CountryCodes::Unknown;
  }
  return known;
}

void DataServerClientLocale::SetCountryCode(std::string_view code) {
  // Two capital letters are required, so "ca" and "CAN" both become unknown.
  const bool isCountry = code.size() == 2 && std::ranges::all_of(code, [](char c) { return c >= 'A' && c <= 'Z'; });
  Store(_countryCode, CountryKey, isCountry ? code : CountryCodes::Unknown);
}

void DataServerClientLocale::SetRegionCode(std::string_view code) {
  constexpr size_t LongestName = 200;
  // Refusing a leading dot also rules out "." and "..".
  const bool isName = code.size() <= LongestName && !code.starts_with('.') && code.find_first_of("/\\") == code.npos;
  Store(_regionCode, RegionKey, isName ? code : CountryCodes::Unknown);  // it becomes the name of a folder
}

void DataServerClientLocale::Store(std::string& known, const char* key, std::string_view code) {
  if (code.empty()) code = CountryCodes::Unknown;
  if (known == code) return;
  // Saving comes first: if it throws, the code in memory stays as it was and the same code can be
  // stored again.
  SaveManager::Instance().Save(key, code);
  known = code;
}
