/*
 * Takes one button from sliding in to sliding out. ShowButton places it, finds the position in the
 * list and starts ShowIcons, a routine that loads a first icon, slides the panel in and then swaps
 * icons behind a flash until Hide stops it. The panel reports when it has come to rest, which
 * completes the status and, after sliding out, switches the object off. All buttons share s_index;
 * with ResumeCycle it is also saved on hiding and on destruction.
 */
#include "game/promotion/button/vantor_network_hub_button.h"

#include <algorithm>

#include "data/text.h"
#include "device/host.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/persistence/saves/save_manager.h"
#include "game/promotion/button/hub_button_effects.h"
#include "game/promotion/button/vantor_network_hub_button_manager.h"
#include "game/touch/touch_manager.h"
#include "game/touch/widgets/reposition_to_resize_cam.h"
#include "game/touch/widgets/ui_button.h"
#include "game/touch/widgets/ui_panel.h"
#include "loop/session.h"
#include "object/type.h"
#include "render/renderer.h"
#include "render/screen.h"

TYPE(VantorNetworkHubButton, "Vantor.VantorNetwork.Hub.Button.VantorNetworkHubButton") {
  type.Base<Component>();
  type.Field("Panel", &VantorNetworkHubButton::_panel);
  type.Field("Button", &VantorNetworkHubButton::_button);
  type.Field("Renderer", &VantorNetworkHubButton::_renderer);
  type.Field("Place", &VantorNetworkHubButton::_place);
  type.Field("Size", &VantorNetworkHubButton::_size);
  type.Field("Effect", &VantorNetworkHubButton::_effect);
}

namespace {
constexpr const char* PositionKey = "VantorNetworkHubButtonAppPosition";

int s_index = 0;  // in the list of games: all buttons of a run go on with it
const SessionReset s_indexReset([] { s_index = 0; });

const VantorNetworkHubButtonConfiguration& Settings() {
  return *VantorNetworkHubButtonManager::Instance().Configuration();
}
}  // namespace

void VantorNetworkHubButton::OnWake() {
  _panel->PanelAnimationComplete.Add(this, &VantorNetworkHubButton::OnPanelRests);
  _button->ButtonFiredResponse.Add(this, &VantorNetworkHubButton::OnTapped);
  _button->SetActive(false);
  // Read before FitToScreen, which overwrites the start position; later fits are worked out from
  // this value again.
  _corner = _place->StartPosition();
  Screen::Resized.Add(this, &VantorNetworkHubButton::FitToScreen);
  FitToScreen();
}

// As large as what lies on the screen's canvas, which shrinks on upright screens, and as near to its corner.
void VantorNetworkHubButton::FitToScreen() {
  constexpr Vec2 Design(1024, 768);
  const Vec2 screen(Screen::Size());
  // 1024 x 768 and wider screens give 1; an upright 768 x 1024 gives 0.75 * 0.75 = 0.5625.
  const float scale = std::min(1.0f, screen.x / screen.y * Design.y / Design.x);
  _place->OwnObject().SetLocalScale(Vec3(scale));
  const Vec2 margin = Design / 2.0f - Vec2(_corner);
  // A corner at (412, 284) has a margin of (100, 100). Scale 0.5625 moves it to about (490, 328),
  // and scale 1 leaves it alone.
  const Vec2 place = Vec2(_corner) + margin * Vec2(1 / scale - 1, 1 - scale);  // for 1024 x 768 units, as it wants it
  _place->SetStartPosition(Vec3(place * (1.0f - _entry.Offset()), _corner.z));
  _place->Refresh(true);
}

void VantorNetworkHubButton::OnDestroyed() { SaveCycle(); }

void VantorNetworkHubButton::ShowButton(const VantorNetworkHubButtonConfig::LocationEntry& entry) {
  // An offset draws the button towards the middle, so its way out has to grow as much. Only the
  // change against the last entry is added, hence before _entry is replaced: with a corner x of
  // 400, going from 0 to 0.1 adds 40, and going back takes the 40 away.
  _panel->HiddenPositionDiff.x += (entry.Offset().x - _entry.Offset().x) * _corner.x;
  _entry = entry;
  FitToScreen();
  s_index = PlaceInCycle(Settings().Cycle, PositionKey, s_index, int(Settings().Apps.size()));
  OwnObject().SetActive(true);
  // An earlier ShowIcons would otherwise go on changing icons beside the new one.
  StopRoutines();
  StartRoutine(ShowIcons());
}

// The first game from that place on whose icon is there; none: there is no such game.
VantorNetworkHubButton::Choice VantorNetworkHubButton::ChooseApp(int from) {
  const std::vector<std::string>& apps = Settings().Apps;
  const int count = int(apps.size());
  if (from >= count) from = 0;
  for (int i = 0; i < count; ++i) {
    // With three games and a start at 2, this looks at 2, 0 and 1. A caller that starts after the
    // current game thus gets the same one again if no other icon is there.
    const int index = (from + i) % count;
    const Creative icon = Creative::IconOf(apps[size_t(index)]);
    if (icon.IsFetched()) return {index, apps[size_t(index)], icon};
  }
  return {};
}

Routine VantorNetworkHubButton::ShowIcons() {
  // Has to be read before SetStatus overwrites it; Unknown means that no icons were asked for yet.
  const bool isBack = _status != HubButtonStatus::Unknown;
  SetStatus(HubButtonStatus::WillDisplay);
  const auto maskLoad = Creative::Named(Settings().Mask).LoadTexture();
  const auto outlineLoad = Creative::Named(Settings().Outline).LoadTexture();
  const Handle<Texture> mask = co_await maskLoad;
  const Handle<Texture> outline = co_await outlineLoad;
  FrameIcon(*_effect->RendererMaterial(), mask, outline);

  Choice next = ChooseApp(s_index);
  Handle<Texture> icon;
  // One try for each listed game at most, so a list whose files all fail comes to an end.
  for (size_t left = Settings().Apps.size(); left > 0; --left) {  // some may be no pictures
    const auto load = next.Icon.LoadTexture();
    icon = co_await load;
    if (icon) break;
    next = ChooseApp(next.Index + 1);
  }
  if (!icon) {
    _panel->HideImmediate();
    SetStatus(HubButtonStatus::NoAppIconsFound);
    co_return;
  }
  ShowIcon(next, icon);
  SlideIn();
  if (Settings().Apps.size() < 2 || _entry.AppCycleTimeInSecs < 1) co_return;

  // Comes on top of the first icon's own time: with the defaults, 10 + 5 seconds pass before the
  // flash.
  if (isBack) co_await Seconds(float(_entry.CycleStartDelayInSecs));
  for (;;) {
    const bool isSign = Upper(_app).find("VANTORICON") != std::string::npos;  // the maker's own only passes by
    const float stay = isSign ? 0 : float(_entry.AppCycleTimeInSecs);
    co_await Seconds(stay);
    next = ChooseApp(next.Index + 1);
    const auto load = next.Icon.LoadTexture();
    icon = co_await load;
    // next has already moved on, so the search continues behind the icon that failed, after
    // another wait.
    if (!icon) continue;
    while (_effect->IsShining()) co_await NextFrame();
    _effect->StartEffect();
    while (!_effect->CanSwitchIcon()) co_await NextFrame();
    ShowIcon(next, icon);
    SetStatus(HubButtonStatus::SwitchIcon);
  }
}

void VantorNetworkHubButton::ShowIcon(const Choice& choice, const Handle<Texture>& icon) {
  // Moved only when an icon goes on show, so a choice that failed to load is not what gets saved.
  s_index = choice.Index;
  _app = choice.App;
  ::ShowIcon(*_renderer, icon, _size);
}

void VantorNetworkHubButton::SlideIn() {
  _panel->Show({.CanPause = false});
  _button->SetActive(true);  // small fingers are quick
  SetStatus(HubButtonStatus::SlidingIn);
  VantorNetworkHubButtonManager::Instance().LogShowButtonTelemetry();
}

void VantorNetworkHubButton::Hide() {
  StopRoutines();
  SaveCycle();
  _button->SetActive(false);
  if (_status == HubButtonStatus::Hidden || _status == HubButtonStatus::SlidingOut) return;
  // The flash is run by the effect component and needs a stop of its own.
  _effect->StopEffect();
  _panel->Hide({.CanPause = false});  // the game is paused behind its hub
  SetStatus(HubButtonStatus::SlidingOut);
}

int VantorNetworkHubButton::GetButtonResolution() {
  constexpr int Step = 128;
  constexpr float CoarseDpi = 132;
  const float dpi = Host::Current().Device->Dpi();
  const int screenScale = dpi > 0 ? int(dpi / CoarseDpi) : 1;
  // Whole numbers, from left to right: at 264 dpi the scale is 2, and 128 / 128 * 2 * 128 gives
  // 256. A setting of 300 is first cut to two steps and gives 512.
  return Settings().StandardImageResolution / Step * screenScale * Step;
}

bool VantorNetworkHubButton::IsShown() const {
  using enum HubButtonStatus;
  return _status == WillDisplay || _status == SlidingIn || _status == Displayed || _status == SwitchIcon;
}

void VantorNetworkHubButton::OnPanelRests(bool isHidden) {
  // A Hide during the slide in has already set SlidingOut, so a report of the first slide is
  // dropped.
  if (_status != (isHidden ? HubButtonStatus::SlidingOut : HubButtonStatus::SlidingIn)) return;  // it turns round
  SetStatus(isHidden ? HubButtonStatus::Hidden : HubButtonStatus::Displayed);
  if (isHidden) OwnObject().SetActive(false);
}

void VantorNetworkHubButton::OnTapped() {
  if (AdvertisementHelper::IsAttemptingToShowAd()) return;
  VantorNetworkHubButtonManager::Instance().OpenVantorNetworkHub();
  TouchManager::Instance().CancelAllTouches();
}

void VantorNetworkHubButton::SetStatus(HubButtonStatus status) {
  _status = status;
  StatusChanged(status);
}

void VantorNetworkHubButton::SaveCycle() const {
  // Settings() goes through the manager, which has to be there still when OnDestroyed runs. An
  // empty _app means that no icon was shown, so there is no place to keep.
  if (VantorNetworkHubButtonManager::IsInstanceNull() || _app.empty()) return;
  if (Settings().Cycle == AppCycle::ResumeCycle) SaveManager::Instance().Save(PositionKey, s_index);
}
