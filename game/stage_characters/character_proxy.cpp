#include "game/stage_characters/character_proxy.h"

#include "animation/animator.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/character_instance.h"
#include "game/characters/character_proxy_data.h"
#include "game/characters/characters_service.h"
#include "game/characters/rig/rig_initializer.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/attachment.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/held/bone_followers.h"
#include "game/stage_characters/rig_handler.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/tweens/landing.h"
#include "object/guard.h"
#include "object/log.h"
#include "object/type.h"
#include "render/renderer.h"

TYPE(CharacterProxy, "Vantor.VIX.Characters.Proxies.CharacterProxy") {
  type.Base<CompositeObjectProxy>();
  type.Field("CharacterId", &CharacterProxy::CharacterId, &CharacterProxy::SetCharacterId);
  type.Field("IKRigReference", &CharacterProxy::_ikRigReference);
  type.Field("IKAnimatorControllerReference", &CharacterProxy::_ikAnimatorControllerReference);
}

CharacterProxy::CharacterProxy() : CompositeObjectProxy(std::make_shared<CharacterProxyData>()) {}

// ---- The record ----

bool CharacterProxy::CanKeep(const ObjectProxyData& data) const {
  return dynamic_cast<const CharacterProxyData*>(&data) != nullptr;
}
CharacterProxyData& CharacterProxy::Record() const { return static_cast<CharacterProxyData&>(*GetData()); }
std::string CharacterProxy::CharacterId() const { return Record().CharacterId.value_or(""); }
void CharacterProxy::SetCharacterId(const std::string& id) { Record().CharacterId = id; }

void CharacterProxy::OnDataRead(const ObjectProxyData& before, const Pose& place) {
  CompositeObjectProxy::OnDataRead(before, place);
  // Who it is stands in its template. A damaged record would keep it out of the room and out of its tray.
  const std::optional<std::string>& id = static_cast<const CharacterProxyData&>(before).CharacterId;
  if (id && id != Record().CharacterId) {
    Log::Warning("The record of " + *id + " names " + CharacterId(), this);
    Record().CharacterId = id;
    Record().IsDirty = true;
  }
  TakeRoom();
}

// A doll that belongs nowhere yet belongs here from now on.
void CharacterProxy::TakeRoom() {
  const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStage> stage = theatre ? theatre->ActiveStage() : Ref<IStage>();
  CharacterProxyData& record = Record();
  if (!stage || stage->Guid().empty() || !record.StageGuid.value_or("").empty()) return;
  record.StageGuid = stage->Guid();
  record.IsDirty = true;
}

// ---- The content ----

void CharacterProxy::LoadContent() {
  TakeRoom();
  CompositeObjectProxy::LoadContent();
  _isControllerLoading = true;
  _ikRigReference.Load();
  _ikAnimatorControllerReference.Load();
  Guarded(this, [this] { BeginBuilding(); });
}

void CharacterProxy::BeginBuilding() {
  const Ref<ICharactersService> characters = CoreServices::Get<ICharactersService>();
  const Ref<ICharacterCustomizationService> outfits = CoreServices::Get<ICharacterCustomizationService>();
  const std::string id = CharacterId();
  if (!characters || id.empty()) return;
  _character = characters->BuildCharacter(id, {.Address = outfits ? outfits->GetCurrentOutfit(id) : ""});
  _isBuilding = true;
  _character->CharacterReady.Add(this, [this] { _isBuilding = false; });
}

// Nothing is put together before everything is there, so the order of arrival makes no difference.
bool CharacterProxy::IsContentLoading() {
  if (_isControllerLoading) _isControllerLoading = CompositeObjectProxy::IsContentLoading();
  if (_isControllerLoading || _isBuilding || !_ikRigReference.Held().IsDone() ||
      !_ikAnimatorControllerReference.Held().IsDone())
    return true;
  if (!CharacterInstance()) UnloadContent();  // for this visit it stays away
  return false;
}

Ref<ICharacterInstance> CharacterProxy::CharacterInstance() const {
  return _character ? _character->CharacterInstance() : Ref<ICharacterInstance>();
}

void CharacterProxy::OnContentLoaded() {
  CompositeObjectProxy::OnContentLoaded();
  ICharacterInstance& character = *CharacterInstance();
  SceneObject& controller = *AssetInstance();
  const Ref<Animator> body = character.GetAnimator();
  const auto handler = controller.GetComponent<CharacterHandler>();
  if (handler) {
    handler->SetCharacterInstance(character);
    if (handler->ScaleParent() && body) handler->ScaleParent()->SetLocalScale(body->OwnObject().LocalScale());
  }
  if (const auto attachment = controller.GetComponent<Attachment>()) attachment->SetID(CharacterId());
  character.Root()->SetParent(controller, Keep::Local);
  if (const auto landing = controller.GetComponent<Landing>()) landing->Move(character.Root());
  character.Root()->SetLocalPose({});
  character.Root()->SetActive(true);
  if (const auto rigHandler = controller.GetComponent<RigHandler>()) rigHandler->SetupContent(character);
  AddRig(character);

  std::vector<Ref<Animator>> animators = character.Animators();
  for (const Ref<Renderer>& renderer : character.Renderers())
    if (renderer) animators.push_back(renderer->GetComponent<Animator>());
  const auto all = controller.GetComponent<AnimatorHandler>();
  for (const Ref<Animator>& animator : animators) {
    if (!animator) continue;
    animator->KeepStateWhenInactive = true;
    if (animator != body) animator->LogWarnings = false;  // each has only the parameters that it uses
    if (all && !all->Contains(*animator)) all->AddAnimator(*animator);
  }
}

void CharacterProxy::AddRig(ICharacterInstance& character) {
  const Handle<Template> source = _ikRigReference.Loaded();
  if (!source || !character.GetAnimator()) return;
  const Ref<SceneObject> rig = Copy(source->Root(), {.Parent = OwnObject()});
  RigInitializer::InitializeRig(*rig, *character.GetAnimator(), character.BonesMap(), "BonesStub");
  if (const Ref<Animator> animator = rig->GetComponent<Animator>()) {
    if (const Handle<Controller> clips = _ikAnimatorControllerReference.Loaded()) animator->SetController(clips);
    character.AddSubAnimator(animator);
  }
  const auto contents = rig->GetComponent<RigContents>();
  if (!contents) return;
  for (const Ref<CharacterBoneSyncBehaviour>& sync : contents->HipBoneSyncs)
    if (sync) sync->SetCharacterHandler(AssetInstance()->GetComponent<CharacterHandler>());
  const auto hang = [&](const Ref<SceneObject>& control, std::string_view bone) {
    if (control && character.Bone(bone)) control->SetParent(character.Bone(bone), Keep::World);
  };
  hang(contents->LeftHandControl, "Clav_L_skn");
  hang(contents->RightHandControl, "Clav_R_skn");
  if (contents->LeftTwoHandControl && contents->RightTwoHandControl) {
    hang(contents->LeftTwoHandControl, "Spine_01_jnt");
    hang(contents->RightTwoHandControl, "Spine_01_jnt");
  }
  if (const auto handler = AssetInstance()->GetComponent<RigHandler>()) handler->SetupContent(*contents);
}

void CharacterProxy::UnloadContent() {
  DisposeCharacter();
  CompositeObjectProxy::UnloadContent();
  _ikRigReference.Release();
  _ikAnimatorControllerReference.Release();
}

void CharacterProxy::DisposeCharacter() {
  _isBuilding = false;
  const Ref<ICharacterHandle> character = std::exchange(_character, {});
  const Ref<ICharactersService> characters = CoreServices::Get<ICharactersService>();
  if (characters && character) characters->DisposeCharacter(character);
}

void CharacterProxy::OnDestroyed() {
  DisposeCharacter();
  CompositeObjectProxy::OnDestroyed();
}
