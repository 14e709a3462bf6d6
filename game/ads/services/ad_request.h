#pragma once
// AdRequest: one wish of the game, from its place in the queue until its answer.
#include <deque>
#include <functional>
#include <string>

struct AdRequest {
  enum eType { PRELOAD_AD, PRELOAD_REWARD_AD, SHOW_AD, SHOW_REWARD_AD, PRELOAD_SERVICE, REFRESH_CACHE };

  eType Type = PRELOAD_AD;
  std::string Location, LocationPrefix;
  float Reward = 0;
  bool IgnoreTimers = false;
  std::string ViewLocation;          // the screen that asked
  std::deque<std::string> Services;  // still to be tried
  int Attempt = 0;                   // how often this place was to show something, this time included

  bool IsShow() const { return Type == SHOW_AD || Type == SHOW_REWARD_AD; }
  bool IsForAllPlaces() const { return Type == PRELOAD_SERVICE || Type == REFRESH_CACHE; }  // of one service
};

using AdCallback = std::function<void(bool isSuccess)>;
