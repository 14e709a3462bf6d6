#pragma once
// The short codes by which links to stores tell where players live and what they have spent.
#include <string>

namespace PlayerTiers {
std::string OfCountry();              // the player's: "T1US", "T1EN", "T1EU", "T1ZH", else "TROW"
std::string OfSpending(float total);  // "P00", "P01", "P10", "P20", "P30"
}  // namespace PlayerTiers
