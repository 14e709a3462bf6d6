#include "game/workbench/character_capture.h"

#include "game/characters/character.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/characters_service.h"
#include "game/stage_characters/character_proxy.h"
#include "game/visuals/casters/shadow_caster.h"
#include "object/error.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(CharacterCapture, "Vantor.VIX.IconCapture.CharacterCapture") {
  type.Base<Component>();
  type.Field("FolderObject", &CharacterCapture::FolderObject);
  type.Field("CharacterAssets", &CharacterCapture::_characterAssets);
  type.Field("CustomizationsDescriptorAssets", &CharacterCapture::_customizationsDescriptorAssets);
  type.Field("CharacterProxies", &CharacterCapture::_characterProxies);
  type.Field("CharacterID", &CharacterCapture::CharacterID);
  type.Field("AnimatorState", &CharacterCapture::AnimatorState);
  type.Field("Cameras", &CharacterCapture::Cameras);
  type.Field("CameraViewportMin", &CharacterCapture::CameraViewportMin);
  type.Field("CameraViewportMax", &CharacterCapture::CameraViewportMax);
  type.Field("OutlineEnabled", &CharacterCapture::OutlineEnabled);
  type.Field("FileNameFormat", &CharacterCapture::_fileNameFormat);
}

void CharacterCapture::OnWake() {
  RegisterCharacters(_characterAssets);
  RegisterOutfits(_customizationsDescriptorAssets, false);
  for (const Ref<CharacterProxy>& proxy : _characterProxies) {
    if (!proxy) continue;
    proxy->AssetsLoaded.Add(this, &CharacterCapture::OnAssetsLoaded);
    proxy->LoadAssets();
    proxy->Activate();
  }
}

void CharacterCapture::OnAssetsLoaded(Ref<ObjectProxy> proxy) {
  if (!proxy) throw NullArgumentError("proxy");
  proxy->AssetsLoaded.Remove(this, &CharacterCapture::OnAssetsLoaded);
  const Ref<SceneObject> doll = proxy->AssetInstance();
  if (const auto shadow = doll ? doll->GetComponent<ShadowCaster>() : nullptr) shadow->Hide();
}

std::string CharacterCapture::FileName() const {
  constexpr std::string_view Id = "{characterID}";
  std::string name = _fileNameFormat;
  const size_t place = name.find(Id);
  return place == name.npos ? name : name.replace(place, Id.size(), CharacterID);
}
