#pragma once
#include <algorithm>
#include <array>
#include <string_view>

namespace CountryCodes {
constexpr std::string_view Unknown = "XX";
constexpr std::string_view Wildcard = "*";  // in lists: every country

// Where the law asks for special care with a child's data.
constexpr std::array<std::string_view, 65> GDPR = {
    "AT", "BE", "BG", "CY", "CZ", "DE", "DK", "EE", "ES", "FI", "FR", "GB", "GR", "HR", "HU", "IE", "IT",
    "LT", "LU", "LV", "MT", "NL", "PL", "PT", "RO", "SE", "SI", "SK", "GF", "GP", "ME", "MF", "MQ", "RE",
    "YT", "AX", "GI", "AI", "AW", "BL", "BM", "CW", "FK", "GL", "GS", "IO", "KY", "MS", "NC", "PF", "PM",
    "PN", "SH", "SX", "TC", "TF", "VG", "WF", "AD", "LI", "MC", "SM", "VA", "GG", "JE"};

inline bool IsGdpr(std::string_view country) { return std::find(GDPR.begin(), GDPR.end(), country) != GDPR.end(); }
}  // namespace CountryCodes
