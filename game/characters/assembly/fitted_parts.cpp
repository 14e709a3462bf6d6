#include "game/characters/assembly/fitted_parts.h"

#include "object/type.h"

TYPE(BoneReparent::BoneData, "Vantor.Characters.BoneReparent+BoneData") {
  type.Field("ParentName", &BoneReparent::BoneData::ParentName);
  type.Field("Bone", &BoneReparent::BoneData::Bone);
}
TYPE(BoneReparent, "Vantor.Characters.BoneReparent") {
  type.Base<Component>();
  type.Field("BoneDatas", &BoneReparent::BoneDatas);
}
TYPE(HeadCover, "Vantor.Characters.HeadCover") {
  type.Base<Component>();
  type.Field("Covered", &HeadCover::Covered);
  type.Field("Hidden", &HeadCover::Hidden);
}
TYPE(TransformSync::TransformData, "Vantor.Characters.TransformSync+TransformData") {
  type.Field("SourceName", &TransformSync::TransformData::SourceName);
  type.Field("SourceTransform", &TransformSync::TransformData::SourceTransform);
  type.Field("DrivenTransform", &TransformSync::TransformData::DrivenTransform);
}
TYPE(TransformSync, "Vantor.Characters.TransformSync") {
  type.Base<Component>();
  type.Field("Transforms", &TransformSync::_transforms);
}

void BoneReparent::Reparent(const BoneMap& bones) {
  for (const BoneData& data : BoneDatas)
    if (const auto parent = bones.find(data.ParentName); data.Bone && parent != bones.end())
      data.Bone->SetParent(parent->second, Keep::World);
}

void TransformSync::Initialize(const BoneMap& bones) {
  for (TransformData& data : _transforms)
    if (const auto source = bones.find(data.SourceName); !data.SourceTransform && source != bones.end())
      data.SourceTransform = source->second;
}

// After the clips and rigs of this frame, so nothing lags behind.
void TransformSync::OnLateUpdate() {
  for (const TransformData& data : _transforms) {
    if (!data.SourceTransform || !data.DrivenTransform) continue;
    data.DrivenTransform->SetPosition(data.SourceTransform->Position());
    data.DrivenTransform->SetRotation(data.SourceTransform->Rotation());
  }
}
