#include "game/props/serving/serving_source.h"

#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/anchor.h"
#include "game/props/serving/serving_data.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/registry/registry_service.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(ServingSource, "Vantor.VIX.Content.ServingSource") {
  type.Base<Component>();
  type.Field("SegmentedAnchor", &ServingSource::_segmentedAnchor);
  type.Authoring(&ServingSource::Author);
}
TYPE(RestingServer, "Vantor.VIX.Content.RestingServer") {
  type.Base<Component>();
  type.Field("RegistryKey", &RestingServer::_registryKey);
  type.Field("ServerKey", &RestingServer::_serverKey);
  type.Field("Likeness", &RestingServer::_likeness);
}
TYPE(SpawnedServer, "Vantor.VIX.Content.SpawnedServer") {
  type.Base<Component>();
  type.Field("RegistryKey", &SpawnedServer::_registryKey);
  type.Field("RestingKey", &SpawnedServer::_restingKey);
  type.Field("DestructionVFX", &SpawnedServer::_destructionVFX);
}

void ServingSource::Author(Authoring& authoring) {
  authoring.Default(_segmentedAnchor, GetBelow<Anchor>(Inactive::Include));
  if (!_segmentedAnchor) authoring.Mistake("SegmentedAnchor", "there is nothing to serve from");
}

void ServingSource::OnWake() {
  if (!_segmentedAnchor) return;
  OnContentChanged();
  _segmentedAnchor->AttachmentAdded.Add(this, &ServingSource::OnContentChanged);
  _segmentedAnchor->AttachmentRemoved.Add(this, &ServingSource::OnContentChanged);
}

// Where there is nothing to pull out, a finger takes the pot.
void ServingSource::OnContentChanged() {
  if (const auto reach = _segmentedAnchor->GetComponent<Collider>())
    reach->SetEnabled(!_segmentedAnchor->Attachments().empty());
}

std::shared_ptr<const TransferData> ServingSource::GetTransferData() {
  if (!_segmentedAnchor) return nullptr;
  auto serving = std::make_shared<ServingData>();
  serving->BowlContentID = _segmentedAnchor->ID();
  for (const Ref<IAttachment>& food : _segmentedAnchor->Attachments())
    if (const Ref<IIngredient> ingredient = IngredientOf(*food)) serving->Ingredients.push_back(ingredient);
  return serving;
}

void RestingServer::Show(bool isShown) {
  if (!_likeness) return;
  _likeness->SetActive(isShown);
  if (const auto handle = _likeness->GetAbove<Collider>()) handle->SetEnabled(isShown);  // another finger finds none
}

void RestingServer::OnWake() {
  const auto registry = CoreServices::Get<IRegistryService>();
  if (!registry) return;
  if (!registry->Get<RestingServer>(_registryKey)) registry->Add(_registryKey, this);  // the first of several pots
  const auto server = registry->Get<SpawnedServer>(_serverKey);
  if (server && server->Place().Get() == this) Show(false);
}

void RestingServer::OnDestroyed() {
  if (const auto registry = CoreServices::Get<IRegistryService>()) registry->Remove(_registryKey, this);
}

std::shared_ptr<const TransferData> SpawnedServer::GetTransferData() {
  const auto pot = _spawner ? _spawner->GetComponent<ServingSource>() : nullptr;
  return pot ? pot->GetTransferData() : nullptr;
}

void SpawnedServer::OnWake() {
  _isOut = true;
  if (const auto service = CoreServices::Get<IDestructionService>())
    service->ObjectDestroyed.Add(this, &SpawnedServer::OnObjectDestroyed);
  const auto registry = CoreServices::Get<IRegistryService>();
  if (registry && !registry->Get<SpawnedServer>(_registryKey)) registry->Add(_registryKey, this);
  if (const auto place = Place()) place->OnServerSpawned();
}

// In the pot that it was taken from. That may have been loaded anew meanwhile.
Ref<RestingServer> SpawnedServer::Place() const {
  const auto registry = CoreServices::Get<IRegistryService>();
  if (_spawner) return _spawner->GetComponent<RestingServer>();
  return registry ? registry->Get<RestingServer>(_restingKey) : Ref<RestingServer>();
}

// It may also have been thrown away.
void SpawnedServer::OnObjectDestroyed(Ref<SceneObject> object, Ref<IDestructionZone>) {
  if (object != OwnObject() || !_isOut) return;
  GoBack();
  ShowPassingEffect(_destructionVFX, VfxPlace()->Position());
}

void SpawnedServer::GoBack() {
  if (!std::exchange(_isOut, false)) return;
  if (const auto registry = CoreServices::Get<IRegistryService>()) registry->Remove(_registryKey, this);
  if (const auto place = Place()) place->OnServerDestroyed();
}

void SpawnedServer::OnDestroyed() { GoBack(); }
