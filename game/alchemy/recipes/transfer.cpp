#include "game/alchemy/recipes/transfer.h"

#include "game/scene/composites/composite_object.h"
#include "object/guard.h"

void HandOver(const std::vector<std::shared_ptr<const TransferData>>& data, SceneObject& dish) {
  const auto composite = dish.GetComponent<CompositeObject>();
  const auto output = composite ? composite->GetCachedComponent<ITransferOutput>() : nullptr;
  if (!output) return;
  for (const auto& one : data) Guarded(output.As<Object>(), [&] { output->ProcessData(one); });
}
