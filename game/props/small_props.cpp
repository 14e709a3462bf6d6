// Small surprises: things of a room that do one thing more than they must.
#include <algorithm>
#include <array>

#include "authored/authoring.h"
#include "game/alchemy/liquids/liquid_vessel.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/time/timer.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/state_toggle.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/scene/things.h"
#include "game/visuals/particles/async_particle_effect.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/physics.h"
#include "render/material.h"
#include "render/renderer.h"

// Falls from a hand that its doll needs otherwise: who sits, lies or dances does not sweep.
class BroomBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (!_attachment) return;
    _attachment->Attached.Add(this, [this] { Consider(); });
    _attachment->ParentAttached.Add(this, [this] { Consider(); });
    Consider();
  }
  void OnDisabled() override {
    StopRoutines();
    if (!_attachment) return;
    _attachment->Attached.RemoveAll(Ref<const Object>(this));
    _attachment->ParentAttached.RemoveAll(Ref<const Object>(this));
  }

 private:
  void Consider() { StartRoutine(FallIfBusy()); }
  // First everybody hears that the doll has it, or where that is.
  Routine FallIfBusy() {
    co_await NextFrame();
    const Ref<IAnchor> hand = _attachment ? _attachment->CurrentAnchor() : nullptr;
    const Ref<IAnchor> place = hand ? AttachmentsExtensions::GetParent(*hand) : nullptr;
    if (!place || !_busyPlaces.AreTagsMatching(AttachmentsExtensions::GetTags(*place, true))) co_return;
    const Ref<SceneObject> doll = ThingOf(*hand);
    TakeOffThing(*_attachment);
    if (doll) _attachment->Root()->SetPosition(doll->Position() + doll->Rotation() * Beside);
    hand->SetEnabled(false);  // it would take it again
    SimulateEventSystemDragAndDrop(_attachment->Root(), true);
    if (hand) hand->SetEnabled(true);
  }
  void Author(Authoring& authoring) { authoring.Default(_attachment, GetComponent<IAttachment>()); }

  static constexpr Vec3 Beside{-0.42f, 0.3f, 0.25f};  // not before its face
  Ref<IAttachment> _attachment;
  TagComparison _busyPlaces;
};
TYPE(BroomBehaviour, "Vantor.VIX.Content.Broom.BroomBehaviour") {
  type.Base<Component>();
  type.Field("Attachment", &BroomBehaviour::_attachment);
  type.Field("BusyPlaces", &BroomBehaviour::_busyPlaces);
  type.Authoring(&BroomBehaviour::Author);
}

// Gone with a puff as soon as it is let go. In a place that does not match its tags it stays.
class TowelBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (_dragAndDrop) _dragAndDrop->DropStarted.Add(this, &TowelBehaviour::OnDropStarted);
  }
  void OnDisabled() override {
    if (_dragAndDrop) _dragAndDrop->DropStarted.Remove(this, &TowelBehaviour::OnDropStarted);
  }

 private:
  void OnDropStarted(Ref<DragAndDroppable>) {
    const Ref<IAnchor> place = HolderOf(OwnObject());
    if (place && !_selfDestructCompareTags.AreTagsMatching(AttachmentsExtensions::GetTags(*place))) return;
    const auto destruction = CoreServices::Get<IDestructionService>();
    if (!destruction) return;
    const Vec3 middle = OwnObject().Position();
    _dragAndDrop->CancelDrop();
    destruction->HandleDestruction(OwnObject(), false);
    ShowPassingEffect(_vfx, middle);
  }
  void Author(Authoring& authoring) { authoring.Default(_dragAndDrop, GetComponent<DragAndDroppable>()); }

  Ref<DragAndDroppable> _dragAndDrop;
  TagComparison _selfDestructCompareTags;
  Handle<Template> _vfx;
};
TYPE(TowelBehaviour, "Vantor.VIX.Content.Towel.TowelBehaviour") {
  type.Base<Component>();
  type.Field("DragAndDrop", &TowelBehaviour::_dragAndDrop);
  type.Field("SelfDestructCompareTags", &TowelBehaviour::_selfDestructCompareTags);
  type.Field("Vfx", &TowelBehaviour::_vfx);
  type.Authoring(&TowelBehaviour::Author);
}

// Whether a finger has put a thing onto a piece of furniture: a candle lights itself there, but not in a drawer.
// Whoever opens the room again finds it as it was left.
class SurfaceAttachmentOverlap : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &SurfaceAttachmentOverlap::OnDragAndDrop);
  }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this, &SurfaceAttachmentOverlap::OnDragAndDrop);
  }

 private:
  void OnDragAndDrop(const DragAndDropGameEvent& event) {
    if (event.Status != DragAndDropStatus::DropEnd || !_dragRoot || event.SceneObjectDragged != _dragRoot) return;
    const auto held = _dragRoot->GetComponent<DollhouseDragAndDroppable>();
    const auto toggle = _dragRoot->GetComponent<StateToggle>();
    if (held && held->IsSimulatingStartTouch() && toggle && toggle->WasKept()) return;
    IsOnSurface() ? _droppedOnSurface() : _droppedOffSurface();
  }
  bool IsOnSurface() const {
    const auto attachment = _dragRoot->GetComponent<IAttachment>();
    const Ref<IAnchor> anchor = attachment ? attachment->CurrentAnchor() : nullptr;
    if (anchor) return !anchor->Root() || !Surface::WallsAround(*anchor->Root());
    if (!_collider) return false;
    const Bounds bounds = _collider->WorldBounds();
    std::array<Ref<Collider>, 32> buffer;
    return std::ranges::any_of(
        Physics::OverlapBox({bounds.Center, bounds.Extents, {}}, buffer), [](const Ref<Collider>& touched) {
          return touched && touched->GetComponent<ISurface>() && !Surface::WallsAround(touched->OwnObject());
        });
  }
  void Author(Authoring& authoring) {
    authoring.Default(_dragRoot, Ref<SceneObject>(OwnObject()));
    authoring.Default(_collider, GetComponent<Collider>());
  }
  Ref<SceneObject> _dragRoot;
  Ref<Collider> _collider;
  Event<> _droppedOffSurface, _droppedOnSurface;
};
TYPE(SurfaceAttachmentOverlap, "Vantor.VIX.Content.Candle.SurfaceAttachmentOverlap") {
  type.Base<Component>();
  type.Field("DragRoot", &SurfaceAttachmentOverlap::_dragRoot);
  type.Field("Collider", &SurfaceAttachmentOverlap::_collider);
  type.Event("DroppedOffSurface", &SurfaceAttachmentOverlap::_droppedOffSurface);
  type.Event("DroppedOnSurface", &SurfaceAttachmentOverlap::_droppedOnSurface);
  type.Authoring(&SurfaceAttachmentOverlap::Author);
}

// Tells when somebody sits down beside another one.
class BoothTableVoiceover : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    for (const Ref<Component>& seat : _anchors)
      if (const auto anchor = seat.As<IAnchor>()) anchor->AttachmentAdded.Add(this, &BoothTableVoiceover::OnSeated);
  }
  void OnDisabled() override {
    for (const Ref<Component>& seat : _anchors)
      if (const auto anchor = seat.As<IAnchor>()) anchor->AttachmentAdded.Remove(this, &BoothTableVoiceover::OnSeated);
  }

 private:
  void OnSeated(Ref<IAnchor>, Ref<IAttachment>) {
    const auto isTaken = [](const Ref<Component>& seat) {
      const auto anchor = seat.As<IAnchor>();
      return anchor && !anchor->Attachments().empty();
    };
    if (std::ranges::count_if(_anchors, isTaken) >= 2) _multipleCharacterSeated();
  }
  std::vector<Ref<Component>> _anchors;
  Event<> _multipleCharacterSeated;
};
TYPE(BoothTableVoiceover, "Vantor.VIX.Content.BoothTable.BoothTableVoiceover") {
  type.Base<Component>();
  type.Field("Anchors", &BoothTableVoiceover::_anchors);
  type.Event("MultipleCharacterSeated", &BoothTableVoiceover::_multipleCharacterSeated);
}

// Something flies out of a locker the first time it opens in a visit.
class LockerBehaviour : public Component {
  DESCRIBED;

 public:
  void DoorOpen() {
    if (!_vfxHolder || std::exchange(_wasVFXPlayed, true)) return;
    _particleAsset.Play(_vfxHolder, false);
    if (_audioPlayer) _audioPlayer->PlayWithIndex(_audioIndex);
  }

 protected:
  void OnDestroyed() override { _particleAsset.Stop(); }

 private:
  bool _wasVFXPlayed = false;
  Ref<SceneObject> _vfxHolder;
  AddressedAsyncParticleEffect _particleAsset;
  Ref<AudioPlayer> _audioPlayer;
  int32_t _audioIndex = 0;
};
TYPE(LockerBehaviour, "Vantor.VIX.Content.Locker.LockerBehaviour") {
  type.Base<Component>();
  type.Field("VfxHolder", &LockerBehaviour::_vfxHolder);
  type.Field("ParticleAsset", &LockerBehaviour::_particleAsset);
  type.Field("AudioPlayer", &LockerBehaviour::_audioPlayer);
  type.Field("AudioIndex", &LockerBehaviour::_audioIndex);
  type.Method("DoorOpen", &LockerBehaviour::DoorOpen);
}

// Something comes in at a window the first time it is opened in a visit.
class WindowBehaviour : public LockerBehaviour {
  DESCRIBED;

 public:
  void WindowOpen() {
    if (_hasStarted) DoorOpen();
  }

 protected:
  void OnStart() override { _hasStarted = true; }

 private:
  bool _hasStarted = false;  // one that is found open does not count
};
TYPE(WindowBehaviour, "Vantor.VIX.Content.Window.WindowBehaviour") {
  type.Base<LockerBehaviour>();
  type.Method("WindowOpen", &WindowBehaviour::WindowOpen);
}

// A cup that has something in it gets its lid.
class CupBehaviour : public Component {
  DESCRIBED;

 public:
  void SetLidOnIfFilled() {
    if (_liquidVessel && _stateToggle && _liquidVessel->FillAmount() > 0) _stateToggle->SetState("LidOn");
  }

 private:
  void Author(Authoring& authoring) {
    authoring.Default(_liquidVessel, GetBelow<LiquidVessel>(Inactive::Include));
    authoring.Default(_stateToggle, GetComponent<StateToggle>());
  }
  Ref<LiquidVessel> _liquidVessel;
  Ref<StateToggle> _stateToggle;
};
TYPE(CupBehaviour, "Vantor.VIX.Content.Cups.CupBehaviour") {
  type.Base<Component>();
  type.Field("LiquidVessel", &CupBehaviour::_liquidVessel);
  type.Field("StateToggle", &CupBehaviour::_stateToggle);
  type.Method("SetLidOnIfFilled", &CupBehaviour::SetLidOnIfFilled);
  type.Authoring(&CupBehaviour::Author);
}

// A bin puffs when it has had something, and a moment later crumbs fly.
class TrashBinBehaviour : public Component {
  DESCRIBED;

 public:
  void OnDestructionZoneActivated() {
    Begin(_poofTimer, _poofDelay, _poofParticle);
    Begin(_crumbsTimer, _crumbsDelay, _crumbsParticle);
  }
  // Only of copies that it has to itself: what is authored belongs to other bins too.
  void SetActiveColor() {
    for (const Ref<Renderer>& renderer : _trashBinRenderers) {
      if (!renderer || renderer->Materials().empty()) continue;
      const Handle<Material> shown = renderer->Materials()[0];
      if (!shown || shown->Id()) return;
      shown->Set("_Color", _activeColor);
    }
  }

 protected:
  void OnWake() override {
    _poofTimer.Completed.Add(this, [this] { Show(_poofParticle, true); });
    _crumbsTimer.Completed.Add(this, [this] { Show(_crumbsParticle, true); });
  }
  void OnDisabled() override {
    _poofTimer.Stop();
    _crumbsTimer.Stop();
  }

 private:
  static void Begin(AutoTimer& timer, float delay, const Ref<SceneObject>& particle) {
    Show(particle, false);
    timer.SetDuration(delay);
    timer.Start();
  }
  static void Show(const Ref<SceneObject>& particle, bool isShown) {
    if (particle) particle->SetActive(isShown);
  }
  std::vector<Ref<Renderer>> _trashBinRenderers;
  Color _activeColor;
  float _poofDelay = 0.1f, _crumbsDelay = 0.3f;  // seconds
  Ref<SceneObject> _poofParticle, _crumbsParticle;
  AutoTimer _poofTimer{this}, _crumbsTimer{this};
};
TYPE(TrashBinBehaviour, "Vantor.VIX.Content.BinTrash.TrashBinBehaviour") {
  type.Base<Component>();
  type.Field("TrashBinRenderers", &TrashBinBehaviour::_trashBinRenderers);
  type.Field("ActiveColor", &TrashBinBehaviour::_activeColor);
  type.Field("PoofDelay", &TrashBinBehaviour::_poofDelay).NonNegative();
  type.Field("PoofParticle", &TrashBinBehaviour::_poofParticle);
  type.Field("CrumbsDelay", &TrashBinBehaviour::_crumbsDelay).NonNegative();
  type.Field("CrumbsParticle", &TrashBinBehaviour::_crumbsParticle);
  type.Method("SetActiveColor", &TrashBinBehaviour::SetActiveColor);
  type.Method("OnDestructionZoneActivated", &TrashBinBehaviour::OnDestructionZoneActivated);
}
