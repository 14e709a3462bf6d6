#pragma once
// PlaytimeTelemetry: how long a child is on the map, in each room, at the wardrobe and where clothes are made. It sums
// up seconds, and reports whole minutes. On an object of its own, as long as the game runs.
#include <string>

#include "game/core/time/timer.h"
#include "scene/component.h"

class Tag;
struct ViewGameEvent;

class PlaytimeTelemetry : public Component {
 public:
  static constexpr int SessionPlaytimeUpdateRate = 5;  // seconds

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnView(const ViewGameEvent& event);
  void OnRoomChanged(const Tag& from, const Tag&);
  void OnTick();
  void Begin(const std::string& place);
  void End(const std::string& place);  // unless the next one has begun already
  void Book();                         // the seconds since the last time
  void BookRoom(const Tag& room, int32_t seconds);

  std::string _place;  // the key of a screen, or "DOLLHOUSE" for all rooms; empty: nothing is measured
  float _since = 0;
  AutoTimer _sessionPlaytimeTimer{this, SessionPlaytimeUpdateRate};
};
