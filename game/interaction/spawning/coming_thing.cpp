#include "game/interaction/spawning/coming_thing.h"

#include "assets/template.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/spawning/proxy_spawn_operation.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/touch/pointer_trigger.h"
#include "loop/time.h"
#include "object/log.h"

class ComingThing::Arrival : public Object {
 public:
  Arrival(const AssetRef<void>& placeholder, const SpawnSettings& place);
  explicit Arrival(ObjectProxy& placeholder) { Take(placeholder.OwnObject()); }
  explicit Arrival(std::unique_ptr<ProxySpawnOperation> spawning);
  ~Arrival() override { Leave(); }

  bool IsMade() { return _isMade || IsTooLate(); }
  bool IsLoaded() { return (_isMade && (!_proxy || _proxy->IsLoaded())) || IsTooLate(); }
  bool IsReady();
  void Wake();

  Ref<SceneObject> Root() const { return _root; }
  Ref<SceneObject> Thing() const { return _proxy ? _proxy->AssetInstance() : _root; }
  bool Join(std::string_view layerID);

 private:
  void OnMade();
  void OnSpawned(Ref<IProxySpawnOperation> operation, Ref<ObjectProxy> proxy);
  void OnLoaded();
  void Take(SceneObject& made);
  bool IsTooLate();
  void Leave();

  AssetRef<> _placeholder;  // of a new one
  Request<Ref<SceneObject>> _making;
  std::unique_ptr<ProxySpawnOperation> _spawning;

  Ref<SceneObject> _root;
  Ref<ObjectProxy> _proxy;       // none for what is never saved
  Ref<PointerTrigger> _touched;  // what fingers would take it by
  float _latest = Time::Now() + LongestWait;
  bool _isMade = false, _isToWake = false, _hasJoined = false;
  bool _isKnown = false;  // the room may have had it before
};

// ---- It comes ----

ComingThing::Arrival::Arrival(const AssetRef<void>& placeholder, const SpawnSettings& place)
    : _placeholder(placeholder.Text()),
      _making(
          placeholder.Instantiate({.Parent = place.Parent, .Position = place.Position, .Rotation = place.Rotation})) {
  if (_making.IsValid()) {
    _making.Completed().Add(this, &Arrival::OnMade);
  } else {
    OnMade();
  }
}

ComingThing::Arrival::Arrival(std::unique_ptr<ProxySpawnOperation> spawning)
    : _spawning(std::move(spawning)), _isKnown(true) {
  _isMade = !_spawning;
  if (_isMade) return;
  _spawning->Completed.Add(this, &Arrival::OnSpawned);
  _spawning->Execute();
}

void ComingThing::Arrival::OnMade() {
  _isMade = true;
  if (const Ref<SceneObject> made = _making.Result()) return Take(*made);
  Log::Error("Nothing comes of " + _placeholder.Text().value_or("an empty reference") +
             (_making.Error() ? ": " + ErrorText(_making.Error()) : ""));
}

void ComingThing::Arrival::OnSpawned(Ref<IProxySpawnOperation>, Ref<ObjectProxy> proxy) {
  _isMade = true;
  if (proxy) Take(proxy->OwnObject());
}

void ComingThing::Arrival::Take(SceneObject& made) {
  _isMade = true;
  _root = made;
  _proxy = made.GetComponent<ObjectProxy>();
  if (!_proxy) return;
  if (!_isKnown) {
    if (_placeholder) _proxy->SetPrefabReference(_placeholder);
    _proxy->SetIsPersistent(false);
    _proxy->SetIsAutonomous(true);
    if (const Ref<SceneObject> place = made.Parent()) _proxy->SetParent(place->GetAbove<ObjectProxy>());
  }
  if (_proxy->IsLoaded()) return OnLoaded();
  _proxy->AssetsLoaded.Add(this, &Arrival::OnLoaded);
  _proxy->LoadAssets();
}

// It has a place already, and looks for none when it wakes.
void ComingThing::Arrival::OnLoaded() {
  _proxy->AssetsLoaded.Remove(this, &Arrival::OnLoaded);
  const Ref<SceneObject> thing = Thing();
  const auto held = thing ? thing->GetComponent<DragAndDroppable>() : nullptr;
  if (held) {
    held->Cancel();
    if (!_isKnown && held->Trigger() && held->Trigger()->IsEnabled()) _touched = held->Trigger();
    if (_touched) _touched->SetEnabled(false);
  }
  if (_isToWake) _proxy->Activate();
}

void ComingThing::Arrival::Wake() {
  if (std::exchange(_isToWake, true) || !_proxy || !_proxy->IsLoaded()) return;
  _latest = Time::Now() + LongestWait;  // it may have slept for long
  _proxy->Activate();
}

bool ComingThing::Arrival::IsReady() {
  if (!IsLoaded()) return false;
  const Ref<SceneObject> thing = Thing();
  return !thing || thing->IsActive() || IsTooLate();
}

// ---- It stays, or it goes ----

bool ComingThing::Arrival::Join(std::string_view layerID) {
  if (!Thing()) return false;
  _hasJoined = true;
  if (_touched) _touched->SetEnabled(true);
  if (!_proxy) return true;
  _proxy->SetIsPersistent(true);
  _proxy->SetDirty(true, true);
  _proxy->Activate();
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageLayer> layer = theatre ? theatre->TryGetLayerByID(layerID) : nullptr;
  if (layer && !_proxy->Parent()) layer->Add(*_proxy);
  _proxy->SaveData();  // now: while the room closes, nobody asks it later
  return true;
}

bool ComingThing::Arrival::IsTooLate() {
  if (Time::Now() <= _latest) return false;
  Log::Error((_root ? _root->Name() : _placeholder.Text().value_or("A thing")) + " has not come in time");
  Leave();
  _root = {};
  _proxy = {};
  return _isMade = true;
}

void ComingThing::Arrival::Leave() {
  if (_hasJoined) return;
  if (_isKnown) {
    // What nobody can see must not stay in the room. Its record does, for the next time.
    if (_proxy && _proxy->IsLoaded() && !Thing()) _proxy->Destroy();
    return;
  }
  _making.Release();
  if (_proxy) _proxy->SetParent({});
  if (_root) DestroyLater(_root);
}

// ---- The value ----

ComingThing::ComingThing(const AssetRef<void>& placeholder, const SpawnSettings& place)
    : _arrival(std::make_shared<Arrival>(placeholder, place)) {}
ComingThing::ComingThing(ObjectProxy& placeholder) : _arrival(std::make_shared<Arrival>(placeholder)) {}
ComingThing::ComingThing(std::unique_ptr<ProxySpawnOperation> spawning)
    : _arrival(std::make_shared<Arrival>(std::move(spawning))) {}

// Whoever drops the thing need not wait for it any more.
RoutineWait ComingThing::WaitFor(bool (Arrival::*test)()) const {
  return Until([=, waited = std::weak_ptr(_arrival)] {
    const std::shared_ptr<Arrival> arrival = waited.lock();
    return !arrival || (arrival.get()->*test)();
  });
}

RoutineWait ComingThing::Made() const { return WaitFor(&Arrival::IsMade); }
RoutineWait ComingThing::Loaded() const { return WaitFor(&Arrival::IsLoaded); }
RoutineWait ComingThing::Ready() const {
  _arrival->Wake();
  return WaitFor(&Arrival::IsReady);
}

Ref<SceneObject> ComingThing::Root() const { return _arrival->Root(); }
Ref<SceneObject> ComingThing::Thing() const { return _arrival->Thing(); }
bool ComingThing::Join(std::string_view layerID) { return _arrival->Join(layerID); }
