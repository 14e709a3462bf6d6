#include "game/ui/loading/loading_screen_service.h"

#include "data/text.h"
#include "game/core/time/delay_call.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "loop/time.h"
#include "object/guard.h"
#include "object/type.h"
#include "render/screen.h"

TYPE(LoadingScreenDescriptorAsset, "Vantor.LoadingScreens.LoadingScreenDescriptorAsset") {
  type.Base<Asset>();
  type.Field("ID", &LoadingScreenDescriptorAsset::_id);
  type.Field("SceneReference", &LoadingScreenDescriptorAsset::_sceneReference);
}
TYPE(FlowLoadingScreenBehaviour, "Vantor.LoadingScreens.FlowLoadingScreenBehaviour") {
  type.Base<Component>();
  type.Field("ID", &FlowLoadingScreenBehaviour::_id);
  type.Field("Instance", &FlowLoadingScreenBehaviour::_instance);
}

LoadingScreenService::LoadingScreenService(Descriptor defaultDescriptor)
    : _defaultDescriptor(std::move(defaultDescriptor)) {
  if (!_defaultDescriptor) throw NullArgumentError("defaultDescriptor");
  AddScreen(_defaultDescriptor);
}

void LoadingScreenService::AddScreen(Descriptor descriptor) {
  if (!descriptor) throw NullArgumentError("descriptor");
  if (!_descriptors.emplace(Upper(descriptor->ID()), descriptor).second)
    throw ArgumentError("descriptor", "There is a loading screen \"" + descriptor->ID() + "\" already");
}

void LoadingScreenService::RemoveScreen(std::string_view id) {
  if (GetDescriptor(id) == _defaultDescriptor)
    return Log::Warning("Removing the default loading descriptor is disallowed.");
  _descriptors.erase(Upper(id));
}

LoadingScreenService::Descriptor LoadingScreenService::GetDescriptor(std::string_view id) const {
  const auto found = _descriptors.find(Upper(id));
  return found == _descriptors.end() ? nullptr : found->second;
}

// One that somebody else has unloaded does not count.
bool LoadingScreenService::IsLoadingScreenActive() const {
  return _state == State::Loading || _state == State::Unloading || (_state != State::Idle && _activeScreen);
}

void LoadingScreenService::ShowScreen() { ShowScreen(_defaultDescriptor->ID(), true); }

void LoadingScreenService::ShowScreen(std::string_view id, bool fallbackDefault) {
  if (IsLoadingScreenActive())
    throw InvalidOperationError("Attempted to show \"" + std::string(id) + "\" while \"" + _activeID + "\" is active.");
  _showScreenTimestamp = Time::RealTime();
  LoadingScreenShowStarted(nullptr);
  Descriptor descriptor = GetDescriptor(id);
  if (!descriptor && fallbackDefault) descriptor = _defaultDescriptor;
  if (!descriptor) return LoadingScreenShown(nullptr);

  _state = State::Loading;
  Screen::IsChangingRooms = true;
  _isHidingAsked = false;
  _activeID = descriptor->ID();
  TouchManager::Instance().SetHandlingTouches(false);
  _activeScene = descriptor->SceneReference().LoadScene();
  if (!_activeScene.IsValid()) return OnLoadCompleted();
  _activeScene.Completed().Add(this, &LoadingScreenService::OnLoadCompleted);
}

void LoadingScreenService::OnLoadCompleted() {
  _activeScreen = nullptr;
  for (const Ref<SceneObject>& root : _activeScene.Result().Roots())
    if (!_activeScreen) _activeScreen = root->GetComponent<ILoadingScreen>();
  if (!_activeScreen) {
    Log::Error("The loading screen \"" + _activeID + "\" cannot be shown" +
               (_activeScene.Error() ? ": " + ErrorText(_activeScene.Error()) : ""));
    _activeScene.Release();
    End();
    LoadingScreenShown(nullptr);
    if (_isHidingAsked && _state == State::Idle) LoadingScreenHidden(nullptr);
    return;
  }
  _state = State::Appearing;
  _activeScreen->Hidden.Add(this, &LoadingScreenService::OnLoadingScreenHidden);
  _activeScreen->Shown.Add(this, &LoadingScreenService::OnLoadingScreenShown);
  if (!Guarded(this, [&] { _activeScreen->Show(); })) OnLoadingScreenShown(_activeScreen);
}

void LoadingScreenService::OnLoadingScreenShown(Ref<ILoadingScreen> screen) {
  if (_state != State::Appearing) return;
  _state = State::Shown;
  Screen::IsCovered = true;
  LoadingScreenShown(screen);
  if (_isHidingAsked) HideScreen();
}

void LoadingScreenService::HideScreen() {
  if (!IsLoadingScreenActive()) {
    End();
    return LoadingScreenHidden(nullptr);
  }
  _isHidingAsked = true;
  if (_state != State::Shown) return;
  _state = State::Leaving;
  Screen::IsCovered = false;
  // The first picture of a new room takes long: it is drawn before the screen begins to go.
  DelayCall::ByOneFrame(this, [this] { DelayCall::ByOneFrame(this, &LoadingScreenService::Reveal); });
}

void LoadingScreenService::Reveal() {
  if (_state != State::Leaving) return;
  if (!_activeScreen || !Guarded(this, [&] { _activeScreen->Hide(); })) OnLoadingScreenHidden();
}

void LoadingScreenService::OnLoadingScreenHidden() {
  if (_state != State::Leaving) return;
  _state = State::Unloading;
#ifdef DEVELOPMENT
  Log::Message("[LoadingScreenService] Duration: " + FixedText(Time::RealTime() - _showScreenTimestamp, 2) + " s");
#endif
  Scenes::Unload(_activeScene.Result()).Completed().Add(this, &LoadingScreenService::OnLoadingScreenUnloaded);
}

void LoadingScreenService::OnLoadingScreenUnloaded() {
  End();
  LoadingScreenHidden(nullptr);
}

void LoadingScreenService::End() {
  Screen::IsCovered = false;
  Screen::IsChangingRooms = false;
  if (_state == State::Idle) return;
  _state = State::Idle;
  _activeScreen = nullptr;
  if (FlowManager::IsInstanceNull() || !FlowManager::Instance().IsIgnoringTouches) {
    TouchManager::Instance().SetHandlingTouches(true);
  } else {
    FlowManager::Instance().ResumeTouches();
  }
}

void FlowLoadingScreenBehaviour::Show() {
  const auto report = [this] { Shown(this); };
  _instance ? _instance->Show(report, {}) : report();
}

void FlowLoadingScreenBehaviour::Hide() {
  const auto report = [this] { Hidden(this); };
  _instance ? _instance->Hide(report) : report();
}
