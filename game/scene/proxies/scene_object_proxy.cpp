#include "game/scene/proxies/scene_object_proxy.h"

#include "assets/arrival.h"
#include "game/core/scene/scene_objects.h"
#include "game/scene/proxies/asset_load_queue.h"
#include "game/scene/tags/scene_object_tags.h"
#include "object/guard.h"
#include "object/log.h"
#include "object/type.h"

TYPE(SceneObjectProxy, "Vantor.Proxies.SceneObjects.SceneObjectProxy") {
  type.Base<ObjectProxy>();
  type.Field("AssetReference", &SceneObjectProxy::Content, &SceneObjectProxy::SetContent);
}

void SceneObjectProxy::LoadContent() {
  if (_template.Text() != AssetReference().Text()) _template = Content();
  _load = _template.Load();
  AssetLoadQueue::AddLoad(_load, _template);
}

bool SceneObjectProxy::IsContentLoading() {
  if (!_load.IsDone()) return true;
  const Request<Handle<Template>> load = std::exchange(_load, {});
  if (!load.Result()) {
    LogMissing(load);
    _template.Release();  // the next visit tries again
    return false;
  }
  _instance = Copy(load.Result()->Root(), {.Parent = OwnObject()});
  SetIdentity(*_instance);
  Guarded(*this, [&] { Arrival::Told({{_instance}, {}}); });
  if (_instance->IsActiveItself())
    Log::Warning(_instance->Name() + ": the content of a placeholder must be switched off in its template", _instance);
  return false;
}

void SceneObjectProxy::SwitchContent(bool isActive) {
  if (_instance) _instance->SetActive(isActive);
}

void SceneObjectProxy::UnloadContent() {
  if (_instance) {
    OwnObject().SetWorldPose(_instance->WorldPose());
    DestroyNow(_instance);
  }
  AssetLoadQueue::EnqueueUnload(_template);
}

void SceneObjectProxy::OnEnabled() {
  if (Tags()) Tags()->SetEnabled(true);
}
void SceneObjectProxy::OnDisabled() {
  if (Tags()) Tags()->SetEnabled(false);
}

// When the content has been carried away from under its placeholder, that follows.
void SceneObjectProxy::OnChildrenChanged() {
  if (!_instance || _instance->IsBelow(OwnObject())) return;
  const Pose pose = _instance->WorldPose();
  OwnObject().SetParent(_instance->Parent(), Keep::World);
  OwnObject().SetWorldPose(pose);
  _instance->SetParent(OwnObject(), Keep::World);
  SetIdentity(*_instance);
}

void SceneObjectProxy::OnParentChanged() {
  const Ref<SceneObject> place = OwnObject().Parent();
  SetParent(place ? place->GetAbove<ObjectProxy>() : nullptr);
}
