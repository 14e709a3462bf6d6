#include <algorithm>

#include "animation/timeline.h"
#include "game/core/startup/app_initializer.h"
#include "game/dollhouse/map/main_menu_view.h"
#include "game/ui/flow/flow_manager.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"

struct AspectRatioTrack {
  std::string Name, TrackName;
  float AspectRatio = 0;  // width by height
};

// IntroTimelineBehaviour: opens the map with a way from the moon down to the house. Of the tracks "ZoomIn ..." the one
// made for a screen most like this one plays. Who comes back from a room sees only the end of the way.
// The start screen and the film end with the moon where the map begins with it: it moves on when they are gone, and is
// never seen twice, however long their last picture takes to fade.
class IntroTimelineBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void Hold();

  Ref<TimelinePlayer> _timelinePlayer;
  std::vector<AspectRatioTrack> _trackByAspectRatios;
  float _laterStart = 0;  // seconds into the way
  bool _isHeld = false;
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

namespace {
// The flow no longer waits for a picture that fades; the camera that draws it tells.
bool IsLastPictureSeen() {
  const Ref<LoadingScreen> last = FlowManager::IsInstanceNull() ? nullptr : FlowManager::Instance().GetLoadingScreen();
  const Ref<Camera> camera = last ? last->GetComponent<Camera>() : nullptr;
  return camera && camera->IsEnabled();
}
}  // namespace

void IntroTimelineBehaviour::OnWake() {
  constexpr const char* ZoomInTrackPrefix = "ZoomIn";
  if (!_timelinePlayer) return;
  const float ratio = float(Screen::Size().x) / float(Screen::Size().y);
  const auto nearest = std::ranges::min_element(
      _trackByAspectRatios, {}, [&](const AspectRatioTrack& track) { return std::abs(track.AspectRatio - ratio); });
  const std::string chosen = nearest == _trackByAspectRatios.end() ? "" : nearest->TrackName;
  for (TimelineTrack& track : _timelinePlayer->Tracks)
    if (track.Name.find(ZoomInTrackPrefix) != std::string::npos) track.Muted = track.Name != chosen;
  _isHeld = !MainMenuView::s_haveEnteredView;
  if (_isHeld)
    Hold();
  else
    _timelinePlayer->SetTime(_laterStart);
  _timelinePlayer->Play();
}

void IntroTimelineBehaviour::OnUpdate() {
  if (!_isHeld || !_timelinePlayer) return;
  _isHeld = AppInitializer::IsStarting() || IsLastPictureSeen();
  Hold();
}

// This frame's step leads to the beginning.
void IntroTimelineBehaviour::Hold() { _timelinePlayer->SetTime(-Time::Delta()); }
