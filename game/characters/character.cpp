#include "game/characters/character.h"

#include "animation/clip.h"
#include "assets/template.h"
#include "game/visuals/meshes/mesh_data.h"
#include "object/type.h"
#include "render/material.h"
#include "render/mesh.h"

TYPE(Character, "Vantor.Characters.Character") {
  type.Field("BodyReference", &Character::BodyReference);
  type.Field("HeadReference", &Character::HeadReference);
  type.Field("ID", &Character::ID);
  type.Field("SkinReferences", &Character::SkinReferences);
  type.Field("CharacterTypes", &Character::CharacterTypes);
}
TYPE(CharacterBody, "Vantor.Characters.CharacterBody") {
  type.Field("ID", &CharacterBody::ID);
  type.Field("MeshData", &CharacterBody::MeshData);
  type.Field("ModelReference", &CharacterBody::ModelReference);
  type.Field("ReferenceMeshes", &CharacterBody::ReferenceMeshes);
  type.Field("SkinMaterials", &CharacterBody::SkinMaterials);
  type.Field("AdditiveClipReference", &CharacterBody::AdditiveClipReference);
  type.Field("IsUvMirrored", &CharacterBody::IsUvMirrored);
  type.Field("RootBoneName", &CharacterBody::RootBoneName);
  type.Field("LightProbeOverrideName", &CharacterBody::LightProbeOverrideName);
}
TYPE(CharacterHead, "Vantor.Characters.CharacterHead") {
  type.Field("ID", &CharacterHead::ID);
  type.Field("ModelReference", &CharacterHead::ModelReference);
  type.Field("SkinMaterials", &CharacterHead::SkinMaterials);
}
TYPE(CharacterSkin, "Vantor.Characters.CharacterSkin") {
  type.Field("BodyMaterials", &CharacterSkin::BodyMaterials);
  type.Field("ID", &CharacterSkin::ID);
  type.Field("HeadMaterials", &CharacterSkin::HeadMaterials);
}

TYPE(CharacterAsset, "Vantor.Characters.Assets.CharacterAsset") {
  type.Base<Asset>();
  type.Base<Character>();
}
TYPE(CharacterBodyAsset, "Vantor.Characters.Assets.CharacterBodyAsset") {
  type.Base<Asset>();
  type.Base<CharacterBody>();
}
TYPE(CharacterHeadAsset, "Vantor.Characters.Assets.CharacterHeadAsset") {
  type.Base<Asset>();
  type.Base<CharacterHead>();
}
TYPE(CharacterSkinAsset, "Vantor.Characters.Assets.CharacterSkinAsset") {
  type.Base<Asset>();
  type.Base<CharacterSkin>();
}
