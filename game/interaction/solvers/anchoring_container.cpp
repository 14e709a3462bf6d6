#include "game/interaction/solvers/anchoring_container.h"

#include "authored/authoring.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(AnchoringContainer::AnchorData, "Vantor.VIX.Anchoring.AnchorData") {
  type.Field("Anchor", &AnchoringContainer::AnchorData::Anchor);
  type.Field("AnchorRadius", &AnchoringContainer::AnchorData::AnchorRadius);
}
TYPE(AnchoringContainer, "Vantor.VIX.Anchoring.AnchoringContainer") {
  type.Base<Component>();
  type.Field("Anchors", &AnchoringContainer::_anchors);
  type.Field("AnchorExtraDatas", &AnchoringContainer::_anchorExtraDatas);
  type.Authoring(&AnchoringContainer::Author);
}
TYPE(TaggedSetsAnchoringContainer::AnchorSet, "Vantor.VIX.Anchoring.AnchorSet") {
  type.Field("Name", &TaggedSetsAnchoringContainer::AnchorSet::Name);
  type.Field("AnchorTags", &TaggedSetsAnchoringContainer::AnchorSet::AnchorTags);
  type.Field("TagMode", &TaggedSetsAnchoringContainer::AnchorSet::TagMode);
  type.Field("Anchors", &TaggedSetsAnchoringContainer::AnchorSet::Anchors);
}
TYPE(TaggedSetsAnchoringContainer, "Vantor.VIX.Anchoring.TaggedSetsAnchoringContainer") {
  type.Base<AnchoringContainer>();
  type.Field("AnchorSets", &TaggedSetsAnchoringContainer::_anchorSets);
}

void AnchoringContainer::Author(Authoring& authoring) {
  authoring.Default(_anchors, GetAllBelow<Anchor>(Inactive::Include));
}

std::optional<IAnchoringContainer::Found> AnchoringContainer::FindNearest(const std::vector<Ref<Anchor>>& anchors,
                                                                          Vec3 position,
                                                                          IAttachment& attachment) const {
  std::optional<Found> nearest;
  float least = Unlimited;
  for (const Ref<Anchor>& anchor : anchors) {
    if (!anchor || (anchor->PreviewAttachment() && anchor->PreviewAttachment().Get() != &attachment)) continue;
    const auto data = std::find_if(_anchorExtraDatas.begin(), _anchorExtraDatas.end(),
                                   [&](const AnchorData& one) { return one.Anchor == anchor; });
    if (data != _anchorExtraDatas.end() && data->AnchorRadius &&
        glm::length(data->AnchorRadius->ClosestPoint(position) - position) >= 1e-5f)
      continue;
    float distance = glm::length(anchor->Root()->Position() - position);
    if (distance >= least) continue;
    const auto place = anchor->IsAttachable(attachment);
    if (!place || (distance += Detour(place->Position, attachment)) >= least) continue;
    least = distance;
    nearest = Found{anchor, *place};
  }
  return nearest;
}

std::optional<IAnchoringContainer::Found> TaggedSetsAnchoringContainer::GetNearestAttachableAnchor(
    Vec3 position, IAttachment& attachment) const {
  const std::vector<Tag>& tags = AttachmentsExtensions::GetTags(attachment);
  std::vector<Ref<Anchor>> all;
  for (const AnchorSet& set : _anchorSets) {
    if (!tags.empty() && !set.Anchors.empty() && TagsComparer::AreTagsMatching(set.TagMode, set.AnchorTags, tags))
      return FindNearest(set.Anchors, position, attachment);
    all.insert(all.end(), set.Anchors.begin(), set.Anchors.end());
  }
  return FindNearest(all, position, attachment);
}
