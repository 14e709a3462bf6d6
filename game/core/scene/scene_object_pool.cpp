/*
 * Reuses copies of a template by way of a general pool, which calls back here to make a copy and
 * then reports its making, handing out and return. The handlers tag the copy, switch it on or off
 * and move it between the scene's root and a container below the pool's object. That container is
 * made on waking; until then copies are not moved. A timed fill makes copies one by one from the
 * frame update.
 */
#include "game/core/scene/scene_object_pool.h"

#include "canvas/canvas_rect.h"
#include "game/core/scene/scene_objects.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(SceneObjectPool, "Vantor.Patterns.Pooling.SceneObjectPool") {
  type.Base<Component>();
  type.Field("Template", &SceneObjectPool::_template);
  type.Field("TemplateObject", &SceneObjectPool::_templateObject);
  type.Method("Create", &SceneObjectPool::Create);
  type.Method("Fill", &SceneObjectPool::Fill);
  // Get and Release are overloaded, so a cast picks the form for one object.
  type.Method("Get", static_cast<Ref<SceneObject> (SceneObjectPool::*)()>(&SceneObjectPool::Get));
  type.Method("Release", static_cast<void (SceneObjectPool::*)(Ref<SceneObject>)>(&SceneObjectPool::Release));
  type.Method("Clear", &SceneObjectPool::Clear);
}
TYPE(SceneObjectPoolTag, "Vantor.Patterns.Pooling.SceneObjectPoolTag") {
  type.Base<Component>();
  type.Field("Pool", &SceneObjectPoolTag::Pool);
  type.Method("Release", &SceneObjectPoolTag::Release);
}

SceneObjectPool::SceneObjectPool() : _pool([this] { return CreateInstance(); }) {
  _pool.ActionOnCreate.Add(this, &SceneObjectPool::Created);
  _pool.ActionOnGet.Add(this, &SceneObjectPool::Got);
  _pool.ActionOnRelease.Add(this, &SceneObjectPool::Released);
}

void SceneObjectPool::OnWake() {
  _container = CreateSceneObject("SceneObjectPool");
  _container->SetParent(OwnObject(), Keep::Local);
}

// Each setter empties the other source: GetTemplate prefers the object and would go on returning
// the old one.
void SceneObjectPool::SetTemplate(Handle<Template> asset) {
  _template = std::move(asset);
  _templateObject = {};
}
void SceneObjectPool::SetTemplate(Ref<SceneObject> object) {
  _templateObject = object;
  _template = {};
}
Ref<const SceneObject> SceneObjectPool::GetTemplate() const {
  if (_templateObject) return _templateObject;
  return _template ? Ref<const SceneObject>(_template->Root()) : Ref<const SceneObject>();
}

std::string SceneObjectPool::ContainerName() const { return _container ? _container->Name() : std::string(); }
void SceneObjectPool::SetContainerName(std::string name) {
  if (_container) _container->SetName(std::move(name));
}

// On the pool's own layer, and with a place on a canvas if the pool has one.
SceneObject& SceneObjectPool::CreateSceneObject(std::string name) const {
  SceneObject& made = SceneObject::Create(std::move(name));
  made.SetLayer(OwnObject().Layer());
  if (GetComponent<CanvasRect>()) CanvasRect::Of(made);
  return made;
}

Ref<SceneObject> SceneObjectPool::CreateInstance() const {
  const Ref<const SceneObject> source = GetTemplate();
  if (!source) return CreateSceneObject("Pooled");
  // The pose is given afresh, so a template at (1, 2, 3) still yields a copy at the origin.
  return Copy(*source, {.Position = Vec3(), .Rotation = Quat()});
}

void SceneObjectPool::Created(Ref<SceneObject> instance) {
  if (!instance) return;
  GetOrAddComponent<SceneObjectPoolTag>(*instance).Pool = this;
  // Called directly and not through the event, so listeners to releases hear nothing of a new
  // copy.
  Released(instance);
}

void SceneObjectPool::Got(Ref<SceneObject> instance) {
  if (instance) instance->SetActive(true);
  // Checked again because switching on can run code that ends the copy. The local pose is kept, so
  // where the pool stands does not matter.
  if (instance && _container) instance->SetParent({}, Keep::Local);
}

void SceneObjectPool::Released(Ref<SceneObject> instance) {
  if (instance) instance->SetActive(false);
  if (instance && _container) instance->SetParent(_container, Keep::Local);
}

void SceneObjectPool::TemporalFill(int count, float interval) {
  _temporalFillInterval = interval;
  // A later call replaces the interval but can only raise the target: 3 and then 1 leaves 3.
  _temporalFillTargetCount = std::max(_temporalFillTargetCount, count);
}

void SceneObjectPool::OnUpdate() {
  if (_temporalFillInterval <= 0) return;
  _temporalFillTimer += Time::RawDelta();
  if (_temporalFillTimer < _temporalFillInterval) return;
  // Made before the count is compared, so a target already reached still gets one more.
  Create();
  _temporalFillTimer = 0;
  if (CountAll() >= _temporalFillTargetCount) _temporalFillInterval = 0;
}

void SceneObjectPool::Clear() {
  // Idle copies are taken out as if for use, so ActionOnGet fires for them and CountAll does not
  // drop.
  while (CountInactive() > 0)
    if (const Ref<SceneObject> idle = Get()) DestroyLater(idle);
}
