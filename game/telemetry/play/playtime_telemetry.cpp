/*
 * Measures how long one place at a time is in use, and turns that into counters. Views that open
 * and close begin and end a measurement, which is held in _place and _since; a change of room
 * splits it. Whatever ends a stretch of time books it first, and all bookings come together in
 * Add, which keeps seconds in the save and hands minutes and session seconds to the counter
 * service. The length of the whole session runs beside this on a timer, whatever the place.
 */
#include "game/telemetry/play/playtime_telemetry.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "device/app.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/persistence/saves/save_manager.h"
#include "game/scene/theatre/stage_view.h"
#include "game/telemetry/play/counters.h"
#include "game/telemetry/play/names.h"
#include "game/ui/flow/view_events.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(PlaytimeTelemetry, "Vantor.VIX.Telemetry.Behaviours.PlaytimeTelemetry") { type.Base<Component>(); }

namespace {
using Keys = CustomUserPropertyKeys;
constexpr const char *Rooms = "DOLLHOUSE", *DressUp = "DRESS_UP";

struct ScreenKeys {
  const char *Total, *Session;
};
// The rooms are missing here on purpose: their seconds go to two pairs of counters, so OnView and
// Book treat them apart.
const std::map<std::string, ScreenKeys> Screens = {
    {"MAIN_MENU", {Keys::TotalMainMenu, Keys::SessionMainMenu}},
    {DressUp, {Keys::TotalDressUp, Keys::SessionDressUp}},
    {"CLOTHING_DESIGNER", {Keys::TotalClothingMaker, Keys::SessionClothingMaker}}};

// The sum of seconds is saved under a key of its own, and the minutes are worked out anew from it
// each time, so short visits aren't lost to rounding. Without the counter service nothing is saved
// either.
void Add(const std::string& total, const std::string& session, int32_t seconds) {
  const auto counters = CoreServices::Get<CustomUserPropertyService>();
  if (!counters) return;
  SaveManager& saves = SaveManager::Instance();
  // A negative number in the save counts as 0. This also keeps the subtraction in the next line
  // from overflowing.
  const int32_t before = std::max(saves.Load("SECONDS_" + total, 0), 0);
  // Stops at the largest int32_t: with 3 left to it, 10 more seconds add only 3.
  const int32_t all = before + std::min(seconds, std::numeric_limits<int32_t>::max() - before);
  saves.Save("SECONDS_" + total, all);
  counters->SetIntValue(total, int32_t(std::nearbyint(float(all) / 60)));  // halves to the even minute
  counters->IncrementIntValue(session, seconds);
}
}  // namespace

void PlaytimeTelemetry::OnEnabled() {
  GameEventDispatcher::AddEventHandler<ViewGameEvent>(this, &PlaytimeTelemetry::OnView);
  App::Keeping.Add(this, &PlaytimeTelemetry::Book);  // whoever plays in one room only, and then puts the tablet away
  _sessionPlaytimeTimer.Completed.Add(this, &PlaytimeTelemetry::OnTick);
  _sessionPlaytimeTimer.Start();
}

void PlaytimeTelemetry::OnDisabled() {
  GameEventDispatcher::RemoveEventHandler<ViewGameEvent>(this, &PlaytimeTelemetry::OnView);
  App::Keeping.RemoveAll(this);
  _sessionPlaytimeTimer.Completed.Clear();
  _sessionPlaytimeTimer.Stop();
}

void PlaytimeTelemetry::OnTick() {
  if (const auto counters = CoreServices::Get<CustomUserPropertyService>())
    counters->IncrementIntValue(Keys::SessionSeconds, SessionPlaytimeUpdateRate);
  // Stands outside the check, so a missing service costs one tick but doesn't stop the timer.
  _sessionPlaytimeTimer.Start();
}

void PlaytimeTelemetry::OnView(const ViewGameEvent& event) {
  const std::string place = event.View.As<StageView>() ? Rooms : event.View->Key;
  const std::string action = TextParameter(event.View->Parameters(), "ACTION");
  if (event.EventType == ViewEventType::ViewOpened && (place == Rooms || Screens.contains(place))) Begin(place);
  // The rooms end here already, when their view loses the focus to the wardrobe, and not only when
  // it closes.
  if (event.EventType == ViewEventType::FocusLost && place == Rooms && action == "GO_TO_CHARACTER_EDITOR") End(place);
  if (event.EventType != ViewEventType::ViewClosed) return;
  End(place);
  // The counterpart to the line for FocusLost: back from the wardrobe, the rooms are measured
  // again without waiting for a ViewOpened of theirs.
  if (place == DressUp && action == "CLOSE") Begin(Rooms);
}

void PlaytimeTelemetry::Begin(const std::string& place) {
  // Must come before _place and _since change, or the seconds of the old place would go to the new
  // one.
  Book();
  _place = place;
  _since = Time::Now();
  const auto regions = CoreServices::Get<StageRegions>();
  if (place == Rooms && regions) regions->ActiveRoomChanged.Add(this, &PlaytimeTelemetry::OnRoomChanged);
}

void PlaytimeTelemetry::End(const std::string& place) {
  // If the map closes after the rooms have opened, _place is "DOLLHOUSE" already. Begin has booked
  // the map's time then, and the rooms must go on.
  if (place != _place) return;
  Book();
  _place.clear();
}

// The time belongs to the room that was left, so it is booked on "from" and not on the active
// room. If "from" is no room, _since stays, and the time falls to the room that follows.
void PlaytimeTelemetry::OnRoomChanged(const Tag& from, const Tag&) {
  if (_place != Rooms || !TelemetryNames::IsRoom(from)) return;
  BookRoom(from, int32_t(Time::Now() - _since));
  _since = Time::Now();
}

void PlaytimeTelemetry::Book() {
  const int32_t seconds = int32_t(Time::Now() - _since);
  const auto regions = CoreServices::Get<StageRegions>();
  // Moves on by the whole seconds only. After 7.6 s, 7 are booked and 0.6 remain for the next
  // booking, so frequent calls lose nothing.
  _since += float(seconds);
  if (_place == Rooms) {
    if (regions) BookRoom(regions->ActiveRoom(), seconds);
  } else if (const auto screen = Screens.find(_place); screen != Screens.end()) {
    Add(screen->second.Total, screen->second.Session, seconds);
  }
}

// Books the same seconds twice, for all rooms together and for this one: "RegionKitchen" gives the
// ending "KITCHEN". The check for a room comes first, since substr throws on a text shorter than
// the prefix.
void PlaytimeTelemetry::BookRoom(const Tag& room, int32_t seconds) {
  constexpr std::string_view Prefix = "Region";
  if (!TelemetryNames::IsRoom(room)) return;
  const std::string name = Upper(room.Value().substr(Prefix.size()));
  Add(Keys::TotalDollhouse, Keys::SessionDollhouse, seconds);
  Add(Keys::TotalPlaytimeInRoomPrefix + name, Keys::SessionPlaytimeInRoomPrefix + name, seconds);
}
