// StudioSample: takes the pictures that the capturers of its scene ask for, and hangs them into an album.
//
//   "StudioSample": { "Icons": "IconCapturer", "Clothes": "ClothingCapturer", "Dolls": "CharacterCapture",
//                     "Album": "Canvas/Album" },
//   "wire": [{ "on": "Canvas/Release/VUIButton.Released", "call": "StudioSample.TakePictures" }]
#include <algorithm>

#include "animation/animator.h"
#include "assets/template.h"
#include "game/characters/character_instance.h"
#include "game/characters/icons/icon_capture.h"
#include "game/characters/icons/icon_capturer.h"
#include "game/core/scene/images.h"
#include "game/designer/widgets/carousel.h"
#include "game/scene/things.h"
#include "game/stage_characters/character_proxy.h"
#include "game/workbench/character_capture.h"
#include "object/type.h"

class StudioSample : public Component {
  DESCRIBED;

 public:
  void TakePictures();

 private:
  struct Looks {
    Vec3 Rotation{0, 180, 0};
    Tag Omitted;
  };
  void TakePicture(const CaptureSettings& settings, const Template& asset, const Looks& looks);
  void TakePictureOfDoll();
  void Keep(const std::string& name, const Handle<Texture>& picture, const Handle<RenderTexture>& silhouette,
            const Handle<OutlineSettingsAsset>& outline);

  Ref<IconCapturer> _icons;
  Ref<ClothingCapturer> _clothes;
  Ref<CharacterCapture> _dolls;
  Ref<ClothingDesignerCarousel> _album;
  Handle<OutlineSettingsAsset> _outline;  // of dolls
};

TYPE(StudioSample, "Vantor.Workbench.StudioSample") {
  type.Base<Component>();
  type.Field("Icons", &StudioSample::_icons);
  type.Field("Clothes", &StudioSample::_clothes);
  type.Field("Dolls", &StudioSample::_dolls);
  type.Field("Album", &StudioSample::_album);
  type.Field("Outline", &StudioSample::_outline);
  type.Method("TakePictures", &StudioSample::TakePictures);
}

void StudioSample::TakePictures() {
  _album->Clear();
  for (const IconCaptureSettings& settings : _icons->CaptureSettings)
    for (const Handle<Template>& asset : settings.AssetsToCapture) TakePicture(settings, *asset, {});
  for (const ClothingCaptureSettings& settings : _clothes->CaptureSettings)
    for (const Handle<Template>& asset : settings.ClothingToCapture)
      TakePicture(settings, *asset, {settings.Rotation, settings.OmittedRendererTag});
  TakePictureOfDoll();
}

// Far below the floor, where nothing else is seen.
void StudioSample::TakePicture(const CaptureSettings& settings, const Template& asset, const Looks& looks) {
  SceneObject& studio = Copy(settings.RenderSettingsPrefab->Root(), {.Parent = OwnObject()});
  studio.SetPosition({0, -50, 0});
  SceneObject& thing = Copy(asset.Root(), {.Parent = studio});
  thing.SetLocalAngles(looks.Rotation);
  std::vector<Ref<Renderer>> renderers = thing.GetAllBelow<Renderer>();
  for (const Ref<Renderer>& renderer : renderers)
    if (HasTag(renderer->OwnObject(), looks.Omitted)) renderer->SetEnabled(false);
  const RenderSettings& render = *studio.GetComponent<RenderSettings>();
  Camera& camera = *render.IconCamera;
  if (settings.FrameAssets) IconCaptureUtility::Frame(render, renderers);
  camera.SetAspect(float(render.TextureSize.x) / float(render.TextureSize.y));
  const auto picture = IconCaptureUtility::Capture(camera, render.TextureSize, render.CaptureSizeMultiplier());
  const auto silhouette = IconCaptureUtility::CaptureAlphaTexture(renderers, camera, render.TextureSize);
  const std::string name = asset.Name().substr(0, asset.Name().find('.'));
  Keep(settings.IconFileNamePrefix + name + settings.OptionalNameSuffix, picture, silhouette,
       settings.OutlineEnabled ? render.OutlineSettings : nullptr);
  DestroyNow(studio);
}

void StudioSample::TakePictureOfDoll() {
  for (const Ref<CharacterProxy>& proxy : _dolls->CharacterProxies()) {
    const Ref<ICharacterInstance> doll = proxy->CharacterInstance();
    if (!doll || doll->ID() != _dolls->CharacterID || _dolls->Cameras.empty()) continue;
    doll->GetAnimator()->Play(_dolls->AnimatorState, 0, 0.5f);
    doll->GetAnimator()->Advance(0);
    constexpr Int2 size(256, 256);
    Camera& camera = *_dolls->Cameras.front();
    camera.SetAspect(1);
    IconCaptureUtility::FrameCamera(camera, _dolls->CameraViewportMin, _dolls->CameraViewportMax);
    Keep(_dolls->FileName(), IconCaptureUtility::Capture(camera, size, 3),
         IconCaptureUtility::CaptureAlphaTexture(doll->Renderers(), camera, size),
         _dolls->OutlineEnabled ? _outline : nullptr);
  }
}

void StudioSample::Keep(const std::string& name, const Handle<Texture>& picture,
                        const Handle<RenderTexture>& silhouette, const Handle<OutlineSettingsAsset>& outline) {
  const auto photo = _album->Add({.ID = name, .Picture = Sprite::Make(picture)});
  photo->OwnObject().Find("Name")->Call("SetText", name);
  if (!outline) return;
  const Handle<RenderTexture> rim = OutlineTexture::GetOutline(silhouette, outline->OutlineTextureSettings);
  const Handle<Texture> shown = ToTexture2D(*rim, 1, false);
  shown->WrapMode = Wrap::Clamp;
  photo->SetOutline(Sprite::Make(shown));
}
