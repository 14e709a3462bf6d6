#pragma once
// What a child gets for looking at an advertisement to its end.
#include <string>

struct AdRewardInfo {
  enum class RewardResult { None, RewardSucces, RewardFailed };

  std::string CurrencyType;
  float Amount = 0;
  std::string AdvertisementID;
};
