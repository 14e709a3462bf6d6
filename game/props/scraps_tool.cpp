// ScrapsTool: a screwdriver that takes toys apart and puts them together again.
//
//   "ScrapsTool": { "Trigger": "Turn" }                     // of the Animator below it
//   { "type": "ScrapsToolAlchemyOutroAsset", "ScrapTagComparison": { "Tags": ["Scrap"], "Mode": "Or" },
//     "AssemblyOutro": "effects/Together", "DismantlingOutro": "effects/Apart" }     // what is seen of its recipes
#include <algorithm>

#include "animation/animator.h"
#include "authored/authoring.h"
#include "game/alchemy/recipes/alchemy_tool.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/alchemy/recipes/combination_operation.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/visuals/animators/animator_parameter.h"
#include "object/type.h"

class ScrapsTool : public Component, public IAlchemyTool {
  DESCRIBED;

 public:
  void Play() override {
    if (!_animator) return;
    _animator->ResetTrigger(_trigger);
    _animator->SetTrigger(_trigger);
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_animator, GetBelow<Animator>(Inactive::Include)); }
  Ref<Animator> _animator;
  AnimatorParameter _trigger;
};

class ScrapsToolAlchemyOutroAsset : public CombinationSequenceAsset {
  DESCRIBED;

 public:
  Tween Activate(CombinationOperation& operation) override {
    const bool isAssembling = std::ranges::any_of(operation.Input(), [&](const Ref<CombinableBehaviour>& thing) {
      return thing && _scrapTagComparison.AreTagsMatching(thing->Tags());
    });
    const Handle<CombinationSequenceAsset>& outro = isAssembling ? _assemblyOutro : _dismantlingOutro;
    return outro ? outro->Activate(operation) : Tween();
  }

 private:
  TagComparison _scrapTagComparison;
  Handle<CombinationSequenceAsset> _assemblyOutro, _dismantlingOutro;
};

TYPE(ScrapsTool, "Vantor.VIX.Content.ScrapsTools.ScrapsTool") {
  type.Base<Component>();
  type.Field("Animator", &ScrapsTool::_animator);
  type.Field("Trigger", &ScrapsTool::_trigger);
  type.Authoring(&ScrapsTool::Author);
}
TYPE(ScrapsToolAlchemyOutroAsset, "Vantor.VIX.Content.ScrapsTools.ScrapsToolAlchemyOutroAsset") {
  type.Base<CombinationSequenceAsset>();
  type.Field("ScrapTagComparison", &ScrapsToolAlchemyOutroAsset::_scrapTagComparison);
  type.Field("AssemblyOutro", &ScrapsToolAlchemyOutroAsset::_assemblyOutro);
  type.Field("DismantlingOutro", &ScrapsToolAlchemyOutroAsset::_dismantlingOutro);
}
