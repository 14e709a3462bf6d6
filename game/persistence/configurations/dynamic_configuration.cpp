#include "game/persistence/configurations/dynamic_configuration.h"

#include "game/persistence/configurations/json_file_extensions.h"

void DynamicConfiguration::Load() {
  const Handle<JsonFile> json = MakeAsset<JsonFile>();
  if (const auto path = JsonFile::DefaultPathWithKey(Key(), true)) json->Initialize(*path);
  Reload(json);
}

void DynamicConfiguration::Reload(Handle<JsonFile> json) {
  if (!json || json->Values().empty()) return;
  Preprocess(*json);
  if (_configuration && IsEqualByValue(json->Values(), _configuration->Values())) return;
  _configuration = json;
  LoadFromJsonFile(*json);
  Updated(this);
}
