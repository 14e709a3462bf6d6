#pragma once
// TemplateDisplay: a template shown at a place: the steam above a cup, the fruit in a jug, a slice in the pan. The
// latest one wins, however long each takes to load.
//
//   TemplateDisplay _fruit;
//   _fruit.Show(data->WholeAssetReference(), marker, _visualHandler);    // nothing happens if it is shown already
//   _fruit.Clear();                                                     // at the latest in OnDestroyed
#include "assets/asset_ref.h"
#include "loop/request.h"
#include "object/event.h"

class Renderer;
class SceneObject;
class Template;
class VisualHandler;

class TemplateDisplay : public Object {
 public:
  ::Event<Ref<SceneObject>> Arrived;  // empty: it could not be loaded

  // Its renderers take part in the outline of that thing, if one is given.
  void Show(const AssetRef<Template>& reference, Ref<SceneObject> parent, Ref<VisualHandler> outlined = {});
  void Clear();

  const AssetRef<Template>& Reference() const { return _reference; }
  Ref<SceneObject> Shown() const { return _making.Result(); }  // empty while it loads

 private:
  void OnMade(Request<> making);

  AssetRef<Template> _reference;
  Request<Ref<SceneObject>> _making;
  Ref<VisualHandler> _outlined;
  std::vector<Ref<Renderer>> _renderers;
};
