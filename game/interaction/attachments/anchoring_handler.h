#pragma once
// AnchoringHandler: how ordinary hooks, slots and seats take things: by their tags, each at the anchor or at a place of
// its own.
//
//   "AttachingHandler": { "type": "AnchoringHandler", "AnchorTags": ["Towel"], "TagMode": "Or",
//                         "AnchorOverrides": { "Soap": "SoapDish" } }
#include "game/core/values/dictionaries.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/tags/tag_comparison.h"

class AnchoringHandler : public IAttachingHandler {
  DESCRIBED;

 public:
  const std::vector<Tag>& AnchorTags() const { return _anchorTags; }
  void AddAnchorOverride(const std::string& attachmentID, Ref<SceneObject> place);  // unless it has one

  void Initialize(IAnchor& anchor) override;  // takes what lies at its places already
  std::optional<AttachmentPlace> CanAttach(IAnchor& anchor, IAttachment& attachment) const override;
  void Attach(IAnchor& anchor, IAttachment& attachment) override;
  void Detach(IAnchor& anchor, IAttachment& attachment) override;

 private:
  Ref<SceneObject> PlaceFor(const IAnchor& anchor, const IAttachment& attachment) const;

  StringSceneObjectDictionary _anchorOverrides;  // by the attachment's ID
  std::vector<Tag> _anchorTags;
  TagComparisonMode _tagMode = TagComparisonMode::Not;
  bool _takesLoads = true;  // things on which others lie
};

// Moves and turns the thing so that its alignment for this anchor, or else its own root, lies exactly at that place.
// What there was to restore comes back: the thing's scale in the world.
Vec3 AlignTo(const SceneObject& place, const IAnchor& anchor, const IAttachment& attachment);
