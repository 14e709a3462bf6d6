// Limit analyzers: which things may go when a room has too many. A new apple replaces the oldest apple.
//
//   "Analyzers": [{ "type": "FloorAnalyzer" }, { "type": "AttachedAnalyzer", "SurfacesOnly": true },
//                 { "type": "FurnitureAnalyzer" }]                            // of the room's SceneObjectLimiter
//
// Dolls stay, and so does what no bin takes, and whatever carries something: nobody gives a laid table for an apple.
#include <algorithm>
#include <map>

#include "game/core/services/format.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/limits/limit_analyzer_data.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/tags/tag_comparison.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

namespace {
bool IsLaid(const VIXSceneObjectLimitAnalyzerData& thing) {
  return thing.Attachment() && !AttachmentsExtensions::GetChildren(*thing.Attachment(), false).empty();
}

const VIXSceneObjectLimitAnalyzerData* AsKnown(const ISceneObjectLimitAnalyzerData& thing) {
  const auto* known = dynamic_cast<const VIXSceneObjectLimitAnalyzerData*>(&thing);
  if (!known)
    Log::Error(Format("{0} analyzer cannot process {1} data as it is not of type {2}", "VIXSceneObjectLimitAnalyzer",
                      "ISceneObjectLimitAnalyzerData", "VIXSceneObjectLimitAnalyzerData"));
  return known;
}
}  // namespace

// Of those that may go, one of which a heap lies about, rather than the only sunflower; of these the one that has most
// tags in common with the new one; of several, the oldest.
class VIXSceneObjectLimitAnalyzer : public ISceneObjectLimitAnalyzer {
 public:
  using Data = VIXSceneObjectLimitAnalyzerData;
  static constexpr float MinimumLifetime = 2;  // seconds; nothing vanishes as soon as it is there
  const ISceneObjectLimitAnalyzerData* AnalyzeDestructionCandidates(const ISceneObjectLimitAnalyzerData& newcomer,
                                                                    const Candidates& candidates) const override;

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
    return candidate.SceneObject()->Position().y <= _floorPlane &&
           UnattachedAnalyzer::AnalyzeDestructionCandidate(candidate);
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

const ISceneObjectLimitAnalyzerData* VIXSceneObjectLimitAnalyzer::AnalyzeDestructionCandidates(
    const ISceneObjectLimitAnalyzerData& newcomer, const Candidates& candidates) const {
  if (!AsKnown(newcomer)) return nullptr;
  constexpr int heap = 10;
  std::map<std::string_view, int> copies;
  for (const auto& candidate : candidates)
    if (const Ref<SceneObject> thing = candidate->SceneObject()) ++copies[thing->Name()];
  const Data* best = nullptr;
  std::pair<bool, int> most{false, -1};
  for (const auto& one : candidates) {
    const Data* candidate = AsKnown(*one);
    if (!candidate || Time::Now() - candidate->Timestamp() < MinimumLifetime) continue;
    const Ref<SceneObject> thing = candidate->SceneObject();
    const Ref<SceneObjectTags> tags = candidate->SceneObjectTags();
    if (!thing || !tags || tags->Contains(CharacterTags::Character) || tags->Contains(DestructionTags::Indestructible))
      continue;
    if (tags->Contains(PropTags::FloorBound) != IsForFurniture()) continue;
    if (candidate->IsDraggingOrDropping() || !AnalyzeDestructionCandidate(*candidate)) continue;
    const int shared = TagsComparer::GetMatchingTagCount(newcomer.SceneObjectTags()->Tags(), tags->Tags());
    const std::pair fitness{copies[thing->Name()] >= heap, shared};
    if (fitness <= most || IsLaid(*candidate)) continue;
    most = fitness;
    best = candidate;
  }
  return best;
}

bool AttachedAnalyzer::AnalyzeDestructionCandidate(const Data& candidate) const {
  if (!candidate.IsAttached() || (_surfacesOnly && !candidate.IsAttachedToSurface())) return false;
  const std::string anchor = candidate.Attachment()->CurrentAnchor()->ID();
  return std::ranges::find(_anchorIdIgnoreList, anchor) == _anchorIdIgnoreList.end() &&
         !candidate.IsAttachedToCharacter();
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
