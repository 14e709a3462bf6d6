// What two potions do besides: who drinks the one with the diamond is not seen for a while, who drinks the one with the
// heart does what is most its own. Each stands on a template that the potion puts onto the doll, and ends by itself.
#include "assets/template.h"
#include "game/characters/character_instance.h"
#include "game/core/values/dictionaries.h"
#include "game/stage_characters/character_handler.h"
#include "game/visuals/displays/template_display.h"
#include "game/visuals/swaps/material_copies.h"
#include "object/log.h"
#include "object/type.h"

// Body, head and tail vanish. Eyes, smile and clothes stay: a dress without a face would frighten. Whatever ends it
// gives the body back.
class InvisibilityBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    const auto handler = GetAbove<CharacterHandler>();
    const Ref<SceneObject> parent = OwnObject().Parent();
    if (!handler) {
      Log::Error("No CharacterHandler on " + (parent ? parent->Name() : "") + ". Aborting invisibility effect.",
                 parent);
      return DestroyLater(OwnObject());
    }
    _doll = handler->CharacterInstance();
    if (!_vfxRef.HasKey() || !_doll) return;
    Ref<SceneObject> bone = _doll->Bone("Root_skn");
    if (!bone) Log::Error("Bone [Root_skn] not found in bones map. Defaulting to character root.", handler);
    _vfx.Arrived.Add(this, &InvisibilityBehaviour::OnVisualArrived);
    _vfx.Show(_vfxRef, bone ? bone : handler->OwnObject());
  }
  void OnDisabled() override { GiveBack(); }
  void OnDestroyed() override {
    GiveBack();
    _vfx.Clear();
  }

 private:
  void OnVisualArrived(Ref<SceneObject> visual) {
    if (!visual) {
      Log::Error("It stays visible: the visual of its invisibility does not load.", this);
      return DestroyLater(OwnObject());
    }
    EndEarlierOnes();
    Hide();
    StartRoutine(ReturnLater());
  }

  void EndEarlierOnes() {
    for (const auto& other : OwnObject().Parent()->GetAllBelow<InvisibilityBehaviour>()) {
      if (other.Get() == this) continue;
      other->GiveBack();
      DestroyLater(other->OwnObject());
    }
  }

  void Hide() {
    for (const char* name : {"Body", "Head", "Tail"}) {
      const Ref<SceneObject> part = _doll->Bone(name);
      const Ref<Renderer> renderer = part ? part->GetComponent<Renderer>() : nullptr;
      if (!renderer || !renderer->IsEnabled()) continue;
      renderer->SetEnabled(false);
      _hidden.push_back(renderer);
    }
    // One looks into its collar and its sleeves, and not through them at the wall.
    for (const Ref<Renderer>& cloth : _doll->Renderers()) {
      if (!cloth || !cloth->IsEnabled()) continue;
      _copies.GiveAllTo(*cloth, [](const Material& material) { return material.Has("_Cull"); });
      _clothes.push_back(cloth);
    }
    _copies.ForEach([](Material& own) { own.Set("_Cull", 0.0f); });
  }

  void GiveBack() {
    for (const Ref<Renderer>& part : std::exchange(_hidden, {}))
      if (part) part->SetEnabled(true);
    for (const Ref<Renderer>& cloth : std::exchange(_clothes, {}))
      if (cloth) _copies.TakeFrom(*cloth);
  }

  Routine ReturnLater() {
    constexpr float Lasts = 10, Glitters = 3;
    co_await Seconds(Lasts);
    GiveBack();
    co_await Seconds(Glitters);
    DestroyLater(OwnObject());
  }

  AssetRef<Template> _vfxRef;

  Ref<ICharacterInstance> _doll;
  TemplateDisplay _vfx;
  std::vector<Ref<Renderer>> _hidden, _clothes;
  MaterialCopies _copies;
};

// As long as the doll does what it did when this began.
class BeYourselfBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    const auto handler = GetAbove<CharacterHandler>();
    const Ref<ICharacterInstance> doll = handler ? handler->CharacterInstance() : nullptr;
    const std::string id = doll ? doll->ID() : "";
    const AssetRef<Template>* own = _vfxMap.Find(id);
    if (!own) {
      Log::Error("No entry for character id [" + id + "]. No vfx will play.", this);
      return DestroyLater(OwnObject());
    }
    _characterState = handler->CurrentState();
    if (_characterState) _characterState->Exited.Add(this, [this] { DestroyLater(OwnObject()); });
    _vfx.Show(*own, OwnObject());
  }
  void OnDestroyed() override {
    if (_characterState) _characterState->Exited.RemoveAll(Ref<const Object>(this));
    _vfx.Clear();
  }

 private:
  StringDictionary<AssetRef<Template>> _vfxMap;  // by the doll's ID

  Ref<CharacterRootState> _characterState;
  TemplateDisplay _vfx;
};

TYPE(InvisibilityBehaviour, "Vantor.VIX.Content.BottlePotionDiamond.InvisibilityBehaviour") {
  type.Base<Component>();
  type.Field("VfxRef", &InvisibilityBehaviour::_vfxRef);
}
TYPE(BeYourselfBehaviour, "Vantor.VIX.Content.PotionBottleHeart.BeYourselfBehaviour") {
  type.Base<Component>();
  type.Field("VfxMap", &BeYourselfBehaviour::_vfxMap);
}
