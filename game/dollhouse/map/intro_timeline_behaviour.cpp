#include <algorithm>

#include "animation/timeline.h"
#include "game/dollhouse/map/main_menu_view.h"
#include "object/type.h"
#include "render/screen.h"

struct AspectRatioTrack {
  std::string Name, TrackName;
  float AspectRatio = 0;  // width by height
};

// IntroTimelineBehaviour: opens the map with a way from the moon down to the house. Of the tracks "ZoomIn ..." the one
// made for a screen most like this one plays. Who comes back from a room sees only the end of the way.
class IntroTimelineBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  Ref<TimelinePlayer> _timelinePlayer;
  std::vector<AspectRatioTrack> _trackByAspectRatios;
  float _laterStart = 0;  // seconds into the way
};

TYPE(AspectRatioTrack, "Vantor.VIX.UI.IntroTimelineBehaviour.AspectRatioTrack") {
  type.Field("Name", &AspectRatioTrack::Name);
  type.Field("AspectRatio", &AspectRatioTrack::AspectRatio);
  type.Field("TrackName", &AspectRatioTrack::TrackName);
}
TYPE(IntroTimelineBehaviour, "Vantor.VIX.UI.IntroTimelineBehaviour") {
  type.Base<Component>();
  type.Field("TimelinePlayer", &IntroTimelineBehaviour::_timelinePlayer);
  type.Field("TrackByAspectRatios", &IntroTimelineBehaviour::_trackByAspectRatios);
  type.Field("LaterStart", &IntroTimelineBehaviour::_laterStart);
}

void IntroTimelineBehaviour::OnWake() {
  constexpr const char* ZoomInTrackPrefix = "ZoomIn";
  if (!_timelinePlayer) return;
  const float ratio = float(Screen::Size().x) / float(Screen::Size().y);
  const auto nearest = std::ranges::min_element(
      _trackByAspectRatios, {}, [&](const AspectRatioTrack& track) { return std::abs(track.AspectRatio - ratio); });
  const std::string chosen = nearest == _trackByAspectRatios.end() ? "" : nearest->TrackName;
  for (TimelineTrack& track : _timelinePlayer->Tracks)
    if (track.Name.find(ZoomInTrackPrefix) != std::string::npos) track.Muted = track.Name != chosen;
  if (MainMenuView::s_haveEnteredView) _timelinePlayer->SetTime(_laterStart);
  _timelinePlayer->Play();
}
