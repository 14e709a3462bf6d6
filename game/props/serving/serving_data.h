#pragma once
// ServingData: a helping from a pot or a salad bar, on its way into a bowl.
#include <string>
#include <vector>

#include "game/alchemy/ingredients/ingredient.h"
#include "game/alchemy/recipes/transfer.h"

struct ServingData : TransferData {
  std::vector<Ref<IIngredient>> Ingredients;  // in the order in which they went in
  std::string BowlContentID;                  // what it looks like in a bowl: "StewPot", "SaladBar"
};

// In a ServingSolver's data: the tags of the pot or ladle, and those of the bowl.
namespace ServingSolverKeys {
constexpr const char *InputTags = "ServingInputTags", *OutputTags = "ServingOutputTags";
}

// What serves it: it moves as long as it does.
class IServingTool {
 public:
  virtual ~IServingTool() = default;
  virtual void Play() = 0;
  virtual void Stop() = 0;
};
