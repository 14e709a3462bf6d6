#pragma once
// Who gives an ingredient, who takes one, and what shows it. An IngredientSolver on the giver brings them together.
#include <string>

#include "game/alchemy/ingredients/ingredient.h"
#include "game/alchemy/recipes/transfer.h"

class IAttachment;

class IIngredientProvider {
 public:
  virtual ~IIngredientProvider() = default;
  virtual std::string ID() const = 0;
  virtual Ref<IIngredient> GetIngredient() = 0;  // none: it has none now
};
Ref<IIngredient> IngredientOf(const IAttachment& thing);  // that it gives; none: it gives none

// Stands beside the collider that fingers meet.
class IIngredientReceiver {
 public:
  virtual ~IIngredientReceiver() = default;
  virtual std::string IngredientID() const = 0;  // that it holds; empty: none
  virtual bool CanProcessIngredient(const IIngredient& ingredient) const = 0;
  virtual void ProcessIngredient(IIngredient& ingredient) = 0;
};

// In an IngredientSolver's data: whom it brings together now.
namespace IngredientSolverKeys {
constexpr const char *Provider = "IngredientProvider", *Receiver = "IngredientReceiver";
}

// A piping bag: it moves while it gives.
class IIngredientTool {
 public:
  virtual ~IIngredientTool() = default;
  virtual void Play() = 0;
  virtual void Stop() = 0;
};

// What a recipe's food hands on to the dish.
struct IngredientTransferData : TransferData {
  explicit IngredientTransferData(std::string id) : IngredientID(std::move(id)) {}
  const std::string IngredientID;
};
