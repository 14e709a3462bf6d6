#pragma once
// In which country and region the game is, as the configuration server last said. Remembered between runs.
#include <string>
#include <string_view>

class DataServerClientLocale {
 public:
  std::string CountryCode() const { return Read(_countryCode, CountryKey); }  // "CA"; "XX" if unknown
  std::string RegionCode() const { return Read(_regionCode, RegionKey); }     // "Quebec"; "XX" if unknown
  // As the server says, unsigned: what cannot be one is unknown.
  void SetCountryCode(std::string_view code);
  void SetRegionCode(std::string_view code);

  bool IsGdprComplianceRequired() const;  // also while the country is unknown
  static bool IsUnknownCountryCode(std::string_view code);

 private:
  static constexpr const char* CountryKey = "LastKnownCountryCode";
  static constexpr const char* RegionKey = "LastKnownRegionCode";
  static std::string Read(std::string& known, const char* key);
  static void Store(std::string& known, const char* key, std::string_view code);

  mutable std::string _countryCode, _regionCode;
};
