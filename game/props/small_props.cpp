// Small surprises: things of a room that do one thing more than they must.
#include <algorithm>
#include <array>

#include "authored/authoring.h"
#include "game/alchemy/liquids/liquid_vessel.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/time/timer.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/state_toggle.h"
#include "game/visuals/particles/async_particle_effect.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/physics.h"

// Whether a finger has put a thing onto a piece of furniture: a candle lights itself there.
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
    if (event.IsSimulatedStartTouch || event.Status != DragAndDropStatus::DropEnd) return;
    if (!_dragRoot || event.SceneObjectDragged != _dragRoot) return;
    IsOnSurface() ? _droppedOnSurface() : _droppedOffSurface();
  }
  bool IsOnSurface() const {
    const auto attachment = _dragRoot->GetComponent<IAttachment>();
    if (attachment && attachment->CurrentAnchor()) return true;
    if (!_collider) return false;
    const Bounds bounds = _collider->WorldBounds();
    std::array<Ref<Collider>, 32> buffer;
    return std::ranges::any_of(
        Physics::OverlapBox({bounds.Center, bounds.Extents, {}}, buffer),
        [](const auto& touched) { return touched && touched->template GetComponent<ISurface>(); });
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
  float _poofDelay = 0.1f, _crumbsDelay = 0.3f;  // seconds
  Ref<SceneObject> _poofParticle, _crumbsParticle;
  AutoTimer _poofTimer{this}, _crumbsTimer{this};
};
TYPE(TrashBinBehaviour, "Vantor.VIX.Content.BinTrash.TrashBinBehaviour") {
  type.Base<Component>();
  type.Field("PoofDelay", &TrashBinBehaviour::_poofDelay).NonNegative();
  type.Field("PoofParticle", &TrashBinBehaviour::_poofParticle);
  type.Field("CrumbsDelay", &TrashBinBehaviour::_crumbsDelay).NonNegative();
  type.Field("CrumbsParticle", &TrashBinBehaviour::_crumbsParticle);
  type.Method("OnDestructionZoneActivated", &TrashBinBehaviour::OnDestructionZoneActivated);
}
