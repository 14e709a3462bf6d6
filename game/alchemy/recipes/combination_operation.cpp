#include "game/alchemy/recipes/combination_operation.h"

#include <algorithm>

#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/scene/proxies/object_proxy.h"
#include "object/type.h"

TYPE(CombinationSequenceAsset, "Vantor.Alchemy.CombinationSequenceAsset") { type.Base<Asset>(); }

CombinationOperation::CombinationOperation(::Combination combination, std::vector<Ref<CombinableBehaviour>> input,
                                           std::vector<AssetRef<Template>> results)
    : _combination(std::move(combination)), _input(std::move(input)), _results(std::move(results)) {
  const float count = float(_input.size());
  std::erase_if(_input, [](const Ref<CombinableBehaviour>& thing) { return !thing; });
  for (const auto& thing : _input) {
    Position += thing->OwnObject().Position() / count;
    if (thing->IsDestructable()) Rotation = thing->OwnObject().Rotation();
  }
  for (size_t i = 0; i < _results.size(); ++i) {
    const Request<Handle<Template>> load = _results[i].Load();
    if (!load.IsValid()) continue;
    load.Completed().Add(this, [this, i] {
      if (const Handle<Template> loaded = _results[i].Loaded()) LoadContents(*loaded);
    });
  }
}

CombinationOperation::~CombinationOperation() = default;

// The placeholder is small; what it stands for is what takes time.
void CombinationOperation::LoadContents(const Template& placeholder) {
  for (const Ref<ObjectProxy>& proxy : placeholder.Root().GetAllBelow<ObjectProxy>(Inactive::Include))
    _contents.emplace_back(proxy->AssetReference().Text()).Load();
}

bool CombinationOperation::HasInput(const CombinableBehaviour& thing) const {
  return std::ranges::any_of(_input, [&](const auto& one) { return one.Get() == &thing; });
}

bool CombinationOperation::IsInputOffered() const {
  return std::ranges::all_of(_input, [](const auto& thing) { return thing && thing->IsOffered(); });
}
