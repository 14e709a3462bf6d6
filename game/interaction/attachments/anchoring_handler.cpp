#include "game/interaction/attachments/anchoring_handler.h"

#include "game/core/scene/scene_objects.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/tags/tag_parts.h"
#include "game/scene/things.h"
#include "object/type.h"

TYPE(AnchoringHandler, "Vantor.VIX.Anchoring.AnchoringHandler") {
  type.Field("AnchorOverrides", &AnchoringHandler::_anchorOverrides);
  type.Field("AnchorTags", &AnchoringHandler::_anchorTags);
  type.Field("TagMode", &AnchoringHandler::_tagMode);
  type.Field("TakesLoads", &AnchoringHandler::_takesLoads);
}

Ref<SceneObject> AnchoringHandler::PlaceFor(const IAnchor& anchor, const IAttachment& attachment) const {
  if (_anchorOverrides.size() == 0) return anchor.Root();
  const Ref<SceneObject>* found = _anchorOverrides.Find(attachment.ID());
  return found && *found ? *found : anchor.Root();
}

void AnchoringHandler::AddAnchorOverride(const std::string& attachmentID, Ref<SceneObject> place) {
  if (!attachmentID.empty() && place && !_anchorOverrides.ContainsKey(attachmentID))
    _anchorOverrides.Add(attachmentID, place);
}

void AnchoringHandler::Initialize(IAnchor& anchor) {
  for (const auto& [id, place] : _anchorOverrides) {
    if (!place) continue;
    for (const Ref<SceneObject>& child : place->Children())
      PutFreeThingInto(AttachmentsExtensions::GetChildAttachment(*child), anchor);
  }
}

std::optional<AttachmentPlace> AnchoringHandler::CanAttach(IAnchor& anchor, IAttachment& attachment) const {
  if (!TagsComparer::AreTagsMatching(_tagMode, _anchorTags, AttachmentsExtensions::GetTags(attachment))) return {};
  const bool isThere = attachment.Root()->IsBelow(*anchor.Root());  // its room has been saved so
  if (!_takesLoads && !isThere && !AttachmentsExtensions::GetChildren(attachment, true).empty()) return {};
  const Ref<SceneObject> place = PlaceFor(anchor, attachment);
  return AttachmentPlace{place->Position(), place->Rotation()};
}

Vec3 AlignTo(const SceneObject& place, const IAnchor& anchor, const IAttachment& attachment) {
  SceneObject& root = *attachment.Root();
  Ref<SceneObject> alignment = attachment.GetAlignment(anchor.ID());
  const auto chosen = alignment ? alignment->GetComponent<TaggedTransformGetter>() : nullptr;
  if (chosen) alignment = chosen->Get(AttachmentsExtensions::GetTags(anchor));
  if (!alignment) {
    root.SetPosition(place.Position());
    root.SetRotation(place.Rotation());
    return root.Scale();
  }
  root.SetLocalScale(alignment->LocalScale());
  root.SetRotation(place.Rotation() * glm::inverse(glm::inverse(root.Rotation()) * alignment->Rotation()));
  root.SetPosition(root.Position() + place.Position() - alignment->Position());
  return alignment->LocalScale();
}

void AnchoringHandler::Attach(IAnchor& anchor, IAttachment& attachment) {
  const Ref<SceneObject> place = PlaceFor(anchor, attachment);
  const Vec3 scale = AlignTo(*place, anchor, attachment);
  attachment.Root()->SetParent(place, Keep::World);
  SetLossyScale(*attachment.Root(), scale);
}

void AnchoringHandler::Detach(IAnchor&, IAttachment& attachment) {
  const Ref<SceneObject> root = attachment.Root();
  if (!root) return;
  root->SetAngles(attachment.DefaultRotation());
  root->SetParent({}, Keep::World);
  root->SetLocalScale({1, 1, 1});
}
