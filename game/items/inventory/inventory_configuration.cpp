/*
 * Holds three configurations, of definitions, exchanges and packs, and answers lookups by ID
 * straight from their data. The constructor only sets the keys and passes on updates of the
 * definitions; the data comes with Load. Pointers given out lead into that data, which a reload
 * replaces, so they must not be kept across one.
 */
#include "game/items/inventory/inventory_configuration.h"

#include <algorithm>

#include "data/text.h"

namespace {
template <class T>
Handle<ItemConfiguration<T>> CreateConfiguration(const std::string& key) {
  auto configuration = DynamicConfiguration::Create<ItemConfiguration<T>>();
  configuration->SetKey(key);
  return configuration;
}

// The first match wins, and a record without an ID is passed over. Exchanges are compared with
// IgnoreCase, so "swap" finds "Swap"; packs with Ordinal, letter for letter.
template <class T>
const T* FindByID(const std::optional<std::vector<T>>& records, std::string_view id, TextOrder order) {
  if (!records) return nullptr;
  const auto found =
      std::ranges::find_if(*records, [&](const T& record) { return record.ID && Compare(*record.ID, id, order) == 0; });
  return found == records->end() ? nullptr : &*found;
}
}  // namespace

InventoryConfiguration::InventoryConfiguration(const std::string& keySuffix)
    : _definitions(CreateConfiguration<ItemDefinitionsConfigurationData>("ItemDefinitions" + keySuffix)),
      _exchanges(CreateConfiguration<ItemExchangesConfigurationData>("ItemExchanges" + keySuffix)),
      _packs(CreateConfiguration<ItemPacksConfigurationData>("ItemPacks" + keySuffix)) {
  _definitions->Updated.Add(this, &InventoryConfiguration::OnDefinitionsUpdated);
}

void InventoryConfiguration::Load() {
  _definitions->Load();
  _exchanges->Load();
  _packs->Load();
}

const ValueMap* InventoryConfiguration::GetDefinitionParameters(std::string_view id) const {
  const auto& parameters = _definitions->Data().Parameters;
  return parameters ? parameters->Find(id) : nullptr;
}

const ItemExchange* InventoryConfiguration::GetExchange(std::string_view id) const {
  return FindByID(_exchanges->Data().Exchanges, id, TextOrder::IgnoreCase);
}

const ItemPack* InventoryConfiguration::GetPack(std::string_view id) const {
  return FindByID(_packs->Data().Packs, id, TextOrder::Ordinal);
}
