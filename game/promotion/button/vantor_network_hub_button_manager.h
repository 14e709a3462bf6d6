#pragma once
// VantorNetworkHubButtonManager: the more-apps button, wherever a screen wants it. It exists once the server has said
// what may be shown; without it there is no button anywhere.
//
//   if (VantorNetworkHubButtonManager::IsInstanceNull()) return;
//   VantorNetworkHubButtonManager::Instance().ShowHubButton("MainMenu", screen);   // as soon as its hub is ready
//   VantorNetworkHubButtonManager::Instance().RemoveVantorNetworkHubButton();
//
// A tap opens the hub, or ends after a few seconds; meanwhile nothing else can be touched. Behind the open hub the
// whole game is paused.
#include <optional>

#include "game/core/services/singleton.h"
#include "game/promotion/apps/cross_promotion_service.h"
#include "game/promotion/apps/kept_pictures.h"
#include "game/promotion/button/hub_button_configuration.h"

class AdWrapperConfiguration;
class VantorNetworkHubButton;
class View;
enum class AgeGateChallengeResult;
enum class HubButtonStatus;

class VantorNetworkHubButtonManager : public SingletonComponent<VantorNetworkHubButtonManager> {
  DESCRIBED;

 public:
  Event<> OnPaused, OnResumed;
  Event<> OnVantorNetworkHubButtonTapped, OnVantorNetworkHubButtonOpening;
  Event<> OnVantorNetworkHubButtonFinished;  // its hub has closed, or whoever was asked before it is no grown-up
  Event<HubButtonStatus> OnVantorNetworkHubButtonStatusChanged;

  const Handle<VantorNetworkHubButtonConfiguration>& Configuration() const { return _configuration; }

  void ShowHubButton(const std::string& location, SceneObject& parent);
  void RemoveVantorNetworkHubButton();  // it slides out
  void OpenVantorNetworkHub();          // what a tap does
  void Pause(bool pause);               // false: only what it has paused itself goes on
  void LogShowButtonTelemetry() const;

 protected:
  void Initialize() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  void OnConfigured();
  void OnReachabilityChanged(bool isReachable);
  bool CanShow() const;
  void Prepare();
  void RegisterAdLocation();
  void OnPreloaded(bool isReady, const std::string& location);
  Routine Place();
  class HeldTouch;
  Routine OpenHub(std::string location, std::string app, Ref<View> view);
  static void LogTap(const std::string& event, const std::string& location);

  Handle<VantorNetworkHubButtonConfiguration> _configuration;
  KeptPictures _keptPictures;
  PictureDownloads _pictures;

  std::string _location;  // that wants the button; empty: none
  Ref<SceneObject> _parent;
  std::string _animation;  // the last part of its template's name
  size_t _buttonType = 0;  // whose turn it is among those of a location
  Ref<VantorNetworkHubButton> _button;
  RunningRoutine _placing, _opening;

  std::string _tappedLocation;      // whose hub is awaited
  std::optional<bool> _isHubReady;  // its answer
  bool _isHubOpen = false, _hasPausedGame = false;
};
