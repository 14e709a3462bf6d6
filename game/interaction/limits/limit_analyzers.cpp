// Limit analyzers: which things may go when a room has too many. A new apple replaces the oldest apple.
//
//   "SceneObjectLimiter": { "Analyzers": [{ "type": "FloorAnalyzer" },
//                                         { "type": "AttachedAnalyzer", "SurfacesOnly": true },
//                                         { "type": "FurnitureAnalyzer" }], ... }
//
// Dolls stay, and so does what no bin takes, and whatever carries something: nobody gives a laid table for an apple.
#include <algorithm>
#include <map>

#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/interaction/limits/holding_character.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/destruction/limit_analyzer.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/tags/tag_comparison.h"
#include "loop/time.h"
#include "object/type.h"

namespace {
constexpr float MinimumLifetime = 2;  // seconds; nothing vanishes as soon as it is there

bool IsInHand(const SceneObject& thing) {
  const Ref<DragAndDroppable> drag = thing.GetComponent<DragAndDroppable>();
  return drag && (drag->IsDragging() || drag->IsDropping());
}

bool IsLaid(const SceneObjectLimitAnalyzerData& thing) {
  return thing.Attachment && !AttachmentsExtensions::GetChildren(*thing.Attachment, false).empty();
}
}  // namespace

// Of those that may go, one of which a heap lies about, rather than the only sunflower; of these the one that has most
// tags in common with the new one; of several, the oldest.
class VIXSceneObjectLimitAnalyzer : public ISceneObjectLimitAnalyzer {
 public:
  using Data = SceneObjectLimitAnalyzerData;
  const Data* AnalyzeDestructionCandidates(const Data& newcomer, const std::vector<Data>& candidates) const override;

 protected:
  virtual bool AnalyzeDestructionCandidate(const Data& candidate) const = 0;  // whether it may go
  virtual bool IsForFurniture() const { return false; }                       // it chooses nothing else, or none
};

class AttachedAnalyzer : public VIXSceneObjectLimitAnalyzer {
  DESCRIBED;

 protected:
  bool AnalyzeDestructionCandidate(const Data& candidate) const override;

 private:
  std::vector<std::string> _anchorIdIgnoreList;
  bool _surfacesOnly = false;
};

class UnattachedAnalyzer : public VIXSceneObjectLimitAnalyzer {
 protected:
  bool AnalyzeDestructionCandidate(const Data& candidate) const override { return !candidate.IsAttached(); }
};

class FloorAnalyzer : public UnattachedAnalyzer {
  DESCRIBED;

 protected:
  bool AnalyzeDestructionCandidate(const Data& candidate) const override {
    return candidate.Thing->Position().y <= _floorPlane && UnattachedAnalyzer::AnalyzeDestructionCandidate(candidate);
  }

 private:
  float _floorPlane = 0.1f;  // it lies no higher than that in the world
};

// Empty tables and chairs, when nothing smaller is left.
class FurnitureAnalyzer : public UnattachedAnalyzer {
  DESCRIBED;

 protected:
  bool IsForFurniture() const override { return true; }
};

auto VIXSceneObjectLimitAnalyzer::AnalyzeDestructionCandidates(const Data& newcomer,
                                                               const std::vector<Data>& candidates) const
    -> const Data* {
  constexpr int heap = 10;
  std::map<std::string_view, int> copies;
  for (const Data& candidate : candidates)
    if (candidate.Thing) ++copies[candidate.Thing->Name()];
  const Data* best = nullptr;
  std::pair<bool, int> most{false, -1};
  for (const Data& candidate : candidates) {
    if (!candidate.Thing || !candidate.Tags || Time::Now() - candidate.Timestamp < MinimumLifetime) continue;
    if (candidate.Tags->Contains(CharacterTags::Character) || candidate.Tags->Contains(DestructionTags::Indestructible))
      continue;
    if (candidate.Tags->Contains(PropTags::FloorBound) != IsForFurniture()) continue;
    if (IsInHand(*candidate.Thing) || !AnalyzeDestructionCandidate(candidate)) continue;
    const int shared = TagsComparer::GetMatchingTagCount(newcomer.Tags->Tags(), candidate.Tags->Tags());
    const std::pair fitness{copies[candidate.Thing->Name()] >= heap, shared};
    if (fitness <= most || IsLaid(candidate)) continue;
    most = fitness;
    best = &candidate;
  }
  return best;
}

bool AttachedAnalyzer::AnalyzeDestructionCandidate(const Data& candidate) const {
  if (!candidate.IsAttached()) return false;
  const IAnchor& anchor = *candidate.Attachment->CurrentAnchor();
  const bool isOnSurface = anchor.MaxAttachmentCount() > 1 && anchor.Root() && anchor.Root()->GetComponent<Surface>();
  if (_surfacesOnly && !isOnSurface) return false;
  if (std::ranges::find(_anchorIdIgnoreList, anchor.ID()) != _anchorIdIgnoreList.end()) return false;
  const Ref<SceneObject> root = candidate.Attachment->Root();
  return !root || !root->GetAbove<IHoldingCharacter>();
}

TYPE(AttachedAnalyzer, "Vantor.VIX.SceneObjectLimiter.AttachedAnalyzer") {
  type.Field("AnchorIdIgnoreList", &AttachedAnalyzer::_anchorIdIgnoreList);
  type.Field("SurfacesOnly", &AttachedAnalyzer::_surfacesOnly);
}
TYPE(UnattachedAnalyzer, "Vantor.VIX.SceneObjectLimiter.UnattachedAnalyzer") {}
TYPE(FurnitureAnalyzer, "Vantor.VIX.SceneObjectLimiter.FurnitureAnalyzer") {}
TYPE(FloorAnalyzer, "Vantor.VIX.SceneObjectLimiter.FloorAnalyzer") {
  type.Field("FloorPlane", &FloorAnalyzer::_floorPlane);
}
