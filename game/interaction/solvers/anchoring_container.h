#pragma once
// AnchoringContainer: stands beside the collider that a finger meets, and offers the anchors of its thing.
#include <optional>
#include <vector>

#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/tags/tag_comparison.h"
#include "scene/component.h"

class Anchor;
class Authoring;
class Collider;

class AnchoringContainer : public Component, public IAnchoringContainer {
  DESCRIBED;

 public:
  // An anchor that is only found from inside a volume.
  struct AnchorData {
    Ref<::Anchor> Anchor;
    Ref<Collider> AnchorRadius;
  };
  std::optional<Found> GetNearestAttachableAnchor(Vec3 position, IAttachment& attachment) const override {
    return FindNearest(_anchors, position, attachment);
  }

 protected:
  std::optional<Found> FindNearest(const std::vector<Ref<Anchor>>& anchors, Vec3 position,
                                   IAttachment& attachment) const;

 private:
  virtual float Detour(Vec3 place, const IAttachment& attachment) const { return 0; }  // that another place is worth
  void Author(Authoring& authoring);
  std::vector<Ref<Anchor>> _anchors;  // left out: all on this object and below
  std::vector<AnchorData> _anchorExtraDatas;
};

// Offers other anchors to things of other kinds: the first set that fits, else all.
class TaggedSetsAnchoringContainer : public AnchoringContainer {
  DESCRIBED;

 public:
  struct AnchorSet {
    std::string Name;  // for the reader of the data
    std::vector<Tag> AnchorTags;
    TagComparisonMode TagMode = TagComparisonMode::Not;
    std::vector<Ref<Anchor>> Anchors;
  };
  std::optional<Found> GetNearestAttachableAnchor(Vec3 position, IAttachment& attachment) const override;

 private:
  std::vector<AnchorSet> _anchorSets;
};
