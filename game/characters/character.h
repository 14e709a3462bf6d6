#pragma once
// Who a doll is: its body, its head if that is a model of its own, its skins. Each record is an asset of its own.
//
//   // dolls/velvetine/velvetine.asset.json
//   { "type": "CharacterAsset", "ID": "Velvetine", "BodyReference": "dolls/velvetine/body" }
#include <string>
#include <vector>

#include "assets/asset_ref.h"

class AnimationClip;
class CharacterBodyAsset;
class CharacterHeadAsset;
class CharacterSkinAsset;
class Material;
class Mesh;
class MeshDataAsset;
class Template;

struct Character {
  std::string ID;
  AssetRef<CharacterBodyAsset> BodyReference;
  AssetRef<CharacterHeadAsset> HeadReference;  // none: the body has one
  std::vector<AssetRef<CharacterSkinAsset>> SkinReferences;
  std::vector<std::string> CharacterTypes;  // "Vegan"
};

struct CharacterBody {
  std::string ID;
  Handle<MeshDataAsset> MeshData;     // in whose list of indices clothes name what they hide; none: the mesh's own
  AssetRef<Template> ModelReference;  // a skinned mesh and its bones, whose names are unique
  std::string RootBoneName;
  std::string LightProbeOverrideName;  // the bone where the light on the whole doll is taken; empty: the root bone
  std::vector<Handle<Material>> SkinMaterials;
  // For tools that fit clothes.
  std::vector<Handle<Mesh>> ReferenceMeshes;
  AssetRef<AnimationClip> AdditiveClipReference;
  bool IsUvMirrored = true;  // between left and right
};

struct CharacterHead {
  std::string ID;
  AssetRef<Template> ModelReference;
  std::vector<Handle<Material>> SkinMaterials;
};

struct CharacterSkin {
  std::string ID;
  std::vector<Handle<Material>> BodyMaterials, HeadMaterials;
};

class CharacterAsset : public Asset, public Character {};
class CharacterBodyAsset : public Asset, public CharacterBody {};
class CharacterHeadAsset : public Asset, public CharacterHead {};
class CharacterSkinAsset : public Asset, public CharacterSkin {};
