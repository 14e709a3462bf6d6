#pragma once
// CarouselAssetOperation: what a tray waits for. It holds one wish: beginning anew, or its own end, gives up the last
// one, and what comes of that late is destroyed.
//
//   CarouselAssetOperation _tabs;
//   _tabs.Instantiate(settings.TabItemsTemplate, 5, row, {this, &Carousel::OnTabsInstantiated});
//   CarouselAssetOperation::Show(_picture, _image);
#include <vector>

#include "assets/asset_ref.h"

class Image;
class SceneObject;
class Sprite;
class Template;

class CarouselAssetOperation {
 public:
  using Objects = std::vector<Ref<SceneObject>>;

  CarouselAssetOperation() = default;
  CarouselAssetOperation(const CarouselAssetOperation&) = delete;
  ~CarouselAssetOperation() { Release(); }

  // Copies of one template below a parent, told together and in order once the last has come. One that failed is empty.
  void Instantiate(const AssetRef<Template>& asset, size_t count, SceneObject& parent,
                   Handler<const Objects&> completed);
  void Release();

  // As soon as the picture is loaded: inside the call if it is. The image is switched on with it, and keeps it; without
  // one it stays as it is.
  static void Show(const AssetRef<Sprite>& picture, Ref<Image> image);

 private:
  std::vector<Request<Ref<SceneObject>>> _copies;
  Request<> _all;
};
