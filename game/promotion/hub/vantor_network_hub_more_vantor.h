#pragma once
// VantorNetworkHubMoreVantor: the hub's window. Until it is shown its view gets ready behind the switched off "Window".
// Shown, it takes the back key, and all fingers; it closes by its button, the back key, without a network, and when the
// game goes to the background, unless a page of the store has come in front.
//
//   window.Open(view);
//   window.SetTouchable(false);               // while a gate is in front, which has the back key too
#include "game/promotion/hub/more_vantor_view.h"
#include "game/ui/back/back_button_service.h"
#include "render/camera.h"

class CanvasGroup;
class UILocalizedAdText;
class VUIImage;

class VantorNetworkHubMoreVantor : public Component, public IBackButtonHandler {
  DESCRIBED;

 public:
  Event<> AdDismissed;  // once, after it was shown

  SceneObject& LayoutContainer() const { return *_layoutContainer; }  // where views stand
  bool IsOpen() const { return _isOpen; }
  void Open(Ref<MoreVantorView> view, Handle<Texture> header);
  void OnClosePressed();  // gives back all that it took
  void SetTouchable(bool isTouchable);

  int Priority() const override;  // before all others
  void OnBackButtonPressed() override;

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  Routine FadeIn(bool turnsOffOtherCameras);  // which are behind it then
  Routine ShowCloseButtonAfter(float seconds);
  void TurnOffOtherCameras();
  void FitCamera();
  void TakeBackKey(bool takes);
  void OnReachabilityChanged(bool isReachable);
  void OnAppPaused();

  Ref<SceneObject> _window, _layoutContainer, _closeButton;
  Ref<CanvasGroup> _canvasGroup;
  Ref<Camera> _camera;
  Ref<VUIImage> _header;  // the hub's name in the player's language
  Ref<UILocalizedAdText> _localizedAdText;

  bool _isOpen = false, _didHandleFocusChange = true;
  std::vector<Ref<Camera>> _disabledCameras;
};
