#include "game/ads/services/ad_wrapper.h"

#include "game/ads/services/advertisement_helper.h"
#include "scene/scenes.h"

AdWrapper::~AdWrapper() = default;

void AdWrapper::Register(std::unique_ptr<AdWrapper> service, const std::string& moduleKey) {
  if (AdvertisementHelper::GetAdServiceFromName(moduleKey)) return;
  AdWrapper& made = *service;
  made._moduleKey = moduleKey;
  made._listener = std::make_unique<AdStatusListener>(moduleKey);
  AdvertisementHelper::RegisterAdvertisement(std::move(service));
  made._configuration = made.GetWrapperConfiguration();
  made._configuration->ServerResponseReceived.Add(&made, &AdWrapper::OnResponseReceivedFromServer);
  made._configuration->Load();
}

void AdWrapper::OnResponseReceivedFromServer() {
  _isUpdatedFromServer = true;
  if (AdvertisementHelper::Initialized() && !_isInitialized) Initialize();
}

void AdWrapper::Initialize() { _isInitialized = _isUpdatedFromServer; }

void AdWrapper::SetInitComplete() {
  if (_configuration->Enabled) AdvertisementHelper::AdvertisementsReady();
}

SceneObject& AdWrapper::MakeHandlerObject() const {
  SceneObject& object = SceneObject::Create(_moduleKey + "AdHandler");
  Scenes::KeepAcrossLoads(object);
  return object;
}
