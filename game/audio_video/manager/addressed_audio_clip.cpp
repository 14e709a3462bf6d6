#include "game/audio_video/manager/addressed_audio_clip.h"

#include "assets/provider.h"
#include "game/audio_video/manager/clip_finder.h"
#include "game/content/loading/sync_asset_loader.h"

std::vector<std::string> AddressedAudioClip::LocalizedKeys(std::string_view name, std::string_view language) {
  std::vector<std::string> keys;
  for (const std::string& id : ClipFinder::Languages(language))
    keys.push_back(std::string(ClipFinder::DefaultVOPath) + id + "/" + std::string(name));
  return keys;
}

std::string AddressedAudioClip::FindKey(const std::vector<std::string>& keys) {
  for (const std::string& key : keys) {
    const Request<std::vector<AssetLocation>> places = Assets::Locate(key);
    places.Wait();
    if (!places.Result().empty()) return key;
  }
  return {};
}

bool AddressedAudioClip::Load(const std::string& key) {
  if (key.empty() || !SyncAssetLoader::Ready()) return false;
  if (_clip && key == _path) return true;
  const Handle<AudioClip> clip = SyncAssetLoader::LoadAsset<AudioClip>(key);
  if (!clip) return false;
  Unload();
  _clip = clip;
  _path = key;
  return true;
}

void AddressedAudioClip::Unload() {
  if (!_clip) return;
  _clip = nullptr;
  SyncAssetLoader::Release(_path);
}
