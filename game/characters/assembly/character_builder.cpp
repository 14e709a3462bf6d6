#include "game/characters/assembly/character_builder.h"

#include <algorithm>
#include <map>
#include <set>

#include "animation/animator.h"
#include "assets/assets.h"
#include "assets/template.h"
#include "game/characters/assembly/fitted_parts.h"
#include "game/characters/character.h"
#include "game/visuals/meshes/mesh_data.h"
#include "loop/session.h"
#include "object/guard.h"
#include "object/log.h"
#include "render/renderer.h"

namespace {
template <class T>
void TakeAsset(Handle<T>& place, Handle<T> asset, const char* parameter) {
  if (!asset) throw NullArgumentError(parameter);
  place = std::move(asset);
}

// Entry i for the material in place i; the last one for all further places.
void SetSkinMaterials(const SceneObject& part, const std::vector<Handle<Material>>& materials) {
  if (materials.empty()) return;
  for (const Ref<Renderer>& renderer : part.GetAllBelow<Renderer>()) {
    std::vector<Handle<Material>> own = renderer->Materials();
    for (size_t i = 0; i < own.size(); ++i) own[i] = materials[std::min(i, materials.size() - 1)];
    renderer->SetMaterials(std::move(own));
  }
}

std::vector<int> AllIndices(const Mesh& mesh) {
  std::vector<int> indices;
  for (int i = 0; i < mesh.SubMeshCount(); ++i) {
    const std::vector<int> own = mesh.Indices(i);
    indices.insert(indices.end(), own.begin(), own.end());
  }
  return indices;
}

// The shared mesh stays whole: this doll gets one of its own, without these triangles.
void Hide(SkinnedMeshRenderer& renderer, std::vector<int> indices, const std::vector<const PolygonIndexList*>& hidden) {
  const size_t all = indices.size();
  RemovePolygons(indices, hidden);
  if (indices.size() < all) renderer.SetMesh(renderer.GetMesh()->Part(std::move(indices)));
}

Ref<SceneObject> ChildNamed(const SceneObject& object, std::string_view name) {
  for (int i = 0; i < object.ChildCount(); ++i)
    if (object.Child(i).Name() == name) return object.Child(i);
  return {};
}

// A doll is built again and again, and sometimes twice at once: what it lacks is told once.
std::set<std::string> s_told;
const SessionReset s_toldReset([] { s_told.clear(); });
void TellOnce(const std::string& what) {
  if (s_told.insert(what).second) Log::Error(what);
}

void AddNames(const SceneObject& object, BoneMap& bones) {
  if (!bones.emplace(object.Name(), const_cast<SceneObject*>(&object)).second)
    Log::Error("Two bones of a doll are named " + object.Name() + ": the first one holds", object);
  for (int i = 0; i < object.ChildCount(); ++i) AddNames(object.Child(i), bones);
}
}  // namespace

CharacterBuilder::~CharacterBuilder() {
  _bodyModel.Release(), _headModel.Release();
  for (const Model& model : _pieceModels) model.Release();
  if (_root) DestroyLater(_root);
}

void CharacterBuilder::SetBody(Handle<CharacterBodyAsset> body) { TakeAsset(_body, std::move(body), "body"); }
void CharacterBuilder::SetHead(Handle<CharacterHeadAsset> head) { TakeAsset(_head, std::move(head), "head"); }
void CharacterBuilder::SetSkin(Handle<CharacterSkinAsset> skin) { TakeAsset(_skin, std::move(skin), "skin"); }

void CharacterBuilder::SetCustomizations(const Outfit& customizations) {
  _customizations.clear();
  std::ranges::copy_if(customizations, std::back_inserter(_customizations), [](auto& piece) { return bool(piece); });
}

void CharacterBuilder::Build() {
  if (!_body) throw InvalidOperationError("No body has been assigned.");
  // Not by the references themselves: others may load and release them too.
  const auto load = [](const AssetRef<Template>& model) { return Assets::Load<Template>(model.Text().value_or("")); };
  if (_head) _headModel = load(_head->ModelReference);
  for (const Handle<CharacterCustomizationAsset>& piece : _customizations)
    _pieceModels.push_back(load(piece->ModelReference));
  _bodyModel = load(_body->ModelReference);

  std::vector<Request<>> all{_headModel, _bodyModel};
  all.insert(all.end(), _pieceModels.begin(), _pieceModels.end());
  Assets::WhenAll(all).Completed().Add(this, &CharacterBuilder::Assemble);
}

Ref<SceneObject> CharacterBuilder::Add(const Model& model) const {
  if (!model.Result()) return {};
  return Copy(model.Result()->Root(), {.Parent = _root});
}

void CharacterBuilder::Assemble() {
  if (_bodyModel.Result()) {
    Guarded(*this, [this] { PutTogether(); });
  } else {
    Log::Error(_id + " has no body");
  }
  _body = nullptr, _head = nullptr, _skin = nullptr;
  _customizations.clear();
  std::vector<Request<>> arrivals;
  if (_root)
    for (const auto& piece : _root->GetAllBelow<CharacterCustomizationComponent>(Inactive::Include))
      if (const Request<> arrival = piece->Arrival(); arrival.IsValid()) arrivals.push_back(arrival);
  if (arrivals.empty()) return CharacterBuilt(*this);
  Assets::WhenAll(arrivals).Completed().Add(this, [this] { CharacterBuilt(*this); });
}

void CharacterBuilder::PutTogether() {
  _root = SceneObject::Create("CharacterModel");
  _root->SetActive(false);

  const Ref<SceneObject> body = Add(_bodyModel);
  _animator = body->GetBelow<Animator>();
  _renderers = body->GetAllBelow<Renderer>();
  const Ref<SkinnedMeshRenderer> bodyRenderer = body->GetBelow<SkinnedMeshRenderer>();
  if (_skin) SetSkinMaterials(*body, _skin->BodyMaterials);
  if (bodyRenderer && bodyRenderer->GetMesh()) HideBody(*bodyRenderer);
  AddNames(*body, _bones);

  const std::vector<Ref<SceneObject>> parts = AddParts();
  HideHead(*body, parts);
  const std::string rootName =
      bodyRenderer && bodyRenderer->RootBone ? bodyRenderer->RootBone->Name() : _body->RootBoneName;
  for (const Ref<SceneObject>& part : parts) ConnectBones(*part, rootName);
  MoveCustomRigs();

  std::vector<Ref<SceneObject>> all{body};
  all.insert(all.end(), parts.begin(), parts.end());
  for (const Ref<SceneObject>& part : all)
    if (const Ref<BoneReparent> bones = part->GetComponent<BoneReparent>()) bones->Reparent(_bones);
  for (const Ref<SceneObject>& part : all)
    if (const Ref<TransformSync> sync = part->GetComponent<TransformSync>()) sync->Initialize(_bones);
  for (const Ref<SceneObject>& part : parts) DropCopiedBones(*part, rootName);

  if (_isMeshCombined && bodyRenderer) CombineMeshes(bodyRenderer->RootBone);
  TakeLight();
}

std::vector<Ref<SceneObject>> CharacterBuilder::AddParts() {
  std::vector<Ref<SceneObject>> parts;
  if (const Ref<SceneObject> head = Add(_headModel)) {
    if (_skin) SetSkinMaterials(*head, _skin->HeadMaterials);
    parts.push_back(head);
  }
  for (size_t i = 0; i < _pieceModels.size(); ++i) {
    const Ref<SceneObject> piece = Add(_pieceModels[i]);
    if (!piece) {
      TellOnce(_id + " goes without " + _customizations[i]->ID + ", whose model is missing");
      continue;
    }
    if (const auto component = piece->GetComponent<CharacterCustomizationComponent>())
      component->Copy(*_customizations[i]);
    parts.push_back(piece);
  }
  return parts;
}

// Skin would poke through the clothes.
void CharacterBuilder::HideBody(SkinnedMeshRenderer& body) const {
  std::vector<const PolygonIndexList*> hidden;
  for (const Handle<CharacterCustomizationAsset>& piece : _customizations)
    if (piece->OmittedPolygons) hidden.push_back(&piece->OmittedPolygons->Data);
  Hide(body, _body->MeshData ? _body->MeshData->Data.GetAllIndices() : AllIndices(*body.GetMesh()), hidden);
}

void CharacterBuilder::HideHead(const SceneObject& body, const std::vector<Ref<SceneObject>>& parts) {
  std::map<std::string, std::vector<const PolygonIndexList*>> hidden;
  for (const Ref<SceneObject>& part : parts)
    if (const auto cover = part->GetComponent<HeadCover>(); cover && cover->Hidden)
      hidden[cover->Covered].push_back(&cover->Hidden->Data);
  for (const auto& [name, lists] : hidden) {
    const Ref<SceneObject> covered = body.Find(name);
    const auto renderer = covered ? covered->GetComponent<SkinnedMeshRenderer>() : nullptr;
    if (renderer && renderer->GetMesh()) Hide(*renderer, AllIndices(*renderer->GetMesh()), lists);
  }
}

// Clothes bring a copy of the body's bones, under the same name on their root. What has other bones brings a rig.
void CharacterBuilder::ConnectBones(SceneObject& part, const std::string& rootName) {
  const Ref<SceneObject> copiedBones = ChildNamed(part, rootName);
  for (const Ref<SkinnedMeshRenderer>& renderer : part.GetAllBelow<SkinnedMeshRenderer>()) {
    if (!renderer->RootBone) continue;
    if (copiedBones && renderer->RootBone->IsBelow(*copiedBones)) {
      SkinnedMeshRendererUtility::RemapBones(*renderer, _bones);
    } else {
      FindCustomRig(part, *renderer->RootBone);
    }
  }
  const std::vector<Ref<Renderer>> all = part.GetAllBelow<Renderer>();
  _renderers.insert(_renderers.end(), all.begin(), all.end());
}

// part / Cape / Cape_root / ...        the bones in their container
// part / Cape_Spine_03_skn             an empty object: which bone of the body the container follows
void CharacterBuilder::FindCustomRig(SceneObject& part, SceneObject& rootBone) {
  Ref<SceneObject> root = rootBone;
  while (root && root->Parent() && root->Parent()->Parent() != part) root = root->Parent();
  if (!root || !root->Parent()) return;
  const Ref<SceneObject> container = root->Parent();
  for (const auto& [bone, rigs] : _customRigs)
    if (std::ranges::count(rigs, root, &CustomRig::Root)) return;

  Ref<SceneObject> locator;
  for (const Ref<SceneObject>& child : part.Children())
    if (!locator && child->ChildCount() == 0 && child->Name().size() > container->Name().size() &&
        child->Name().starts_with(container->Name()))
      locator = child;
  if (!locator) return Log::Warning("Cannot find locator to re-parent bones of " + container->Name(), container);

  const Ref<Animator> ownAnimator = part.GetComponent<Animator>();
  const Ref<Animator> animator = ownAnimator ? ownAnimator : container->GetComponent<Animator>();
  if (animator) {
    _subAnimators.push_back(animator);
  } else {
    Log::Error("There is no animator for " + root->Name() + " of " + part.Name(), container);
  }
  _customRigs[locator->Name().substr(container->Name().size() + 1)].push_back({root, ownAnimator ? part : *container});
}

// Some follow a bone of another one, and wait until that has its place.
void CharacterBuilder::MoveCustomRigs() {
  const auto move = [this](const auto& entry) {
    const auto& [boneName, rigs] = entry;
    const Ref<SceneObject> bone = Bone(boneName);
    if (!bone) return false;
    for (const CustomRig& rig : rigs) {
      rig.Moved->SetParent(bone, Keep::World);
      AddNames(*rig.Root, _bones);
    }
    return true;
  };
  while (std::erase_if(_customRigs, move) > 0) continue;
  if (!_customRigs.empty())
    Log::Error(std::to_string(_customRigs.size()) + " renderers have failed to reparent their bones", _root);
}

// Nobody looks at them once the clothes follow the body's own.
void CharacterBuilder::DropCopiedBones(const SceneObject& part, const std::string& rootName) const {
  const Ref<SceneObject> copied = ChildNamed(part, rootName);
  if (!copied || copied->GetBelow<Renderer>()) return;
  for (const Ref<SkinnedMeshRenderer>& renderer : part.GetAllBelow<SkinnedMeshRenderer>())
    for (const Ref<SceneObject>& bone : renderer->Bones)
      if (bone && bone->IsBelow(*copied)) return;
  DestroyNow(copied);
}

void CharacterBuilder::CombineMeshes(Ref<SceneObject> rootBone) {
  std::vector<Ref<SkinnedMeshRenderer>> parts;
  for (const Ref<Renderer>& renderer : _renderers)
    if (const auto part = renderer.As<SkinnedMeshRenderer>()) parts.push_back(part);
  SkinnedMeshRenderer& whole = _root->AddComponent<SkinnedMeshRenderer>();
  whole.RootBone = rootBone;
  SkinnedMeshRendererUtility::Combine(whole, parts);
  for (const Ref<SkinnedMeshRenderer>& part : parts) DestroyNow(part);
  std::erase_if(_renderers, [](const Ref<Renderer>& renderer) { return !renderer; });
  _renderers.emplace_back(whole);
}

void CharacterBuilder::TakeLight() const {
  const std::string& override = _body->LightProbeOverrideName;
  const Ref<SceneObject> anchor = Bone(override.empty() ? _body->RootBoneName : override);
  if (!anchor) return;
  for (const Ref<Renderer>& renderer : _renderers) renderer->ProbeAnchor = anchor;
}
