#include "game/items/carousel/carousel_asset_operation.h"

#include "assets/assets.h"
#include "assets/template.h"
#include "canvas/graphic.h"

void CarouselAssetOperation::Instantiate(const AssetRef<Template>& asset, size_t count, SceneObject& parent,
                                         Handler<const Objects&> completed) {
  Release();
  asset.Load();  // it stays as long as the reference: there will be more copies
  for (size_t i = 0; i < count; ++i) _copies.push_back(asset.Instantiate({.Parent = parent}));
  _all = Assets::WhenAll({_copies.begin(), _copies.end()});
  _all.Completed().Add(completed.Owner().Get(), [this, completed] {
    Objects made;
    for (const Request<Ref<SceneObject>>& copy : std::exchange(_copies, {})) made.push_back(copy.Result());
    completed(made);
  });
}

void CarouselAssetOperation::Release() {
  std::exchange(_all, {}).Release();
  for (const Request<Ref<SceneObject>>& copy : std::exchange(_copies, {})) copy.Release();
}

void CarouselAssetOperation::Show(const AssetRef<Sprite>& picture, Ref<Image> image) {
  if (!image || !picture.HasKey()) return;
  const auto show = [image](const Handle<Sprite>& sprite) {
    if (!sprite) return;
    image->SetPicture(sprite);
    image->SetEnabled(true);
  };
  const Request<Handle<Sprite>> load = picture.Load();
  if (load.Result()) return show(load.Result());
  load.Completed().Add(image.Get(), [show](const Request<>& done) { show(done.As<Handle<Sprite>>().Result()); });
}
