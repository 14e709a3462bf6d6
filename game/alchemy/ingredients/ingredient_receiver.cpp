// IngredientProvider, IngredientReceiver: a thing that is of an ingredient, and one that takes ingredients and keeps
// the last.
//
//   "IngredientProvider": { "ID": "Tomato" }
//   "IngredientReceiver": { "ReceivableIngredients": { "Tags": ["Fruit", "Vegetable"], "Mode": "Or" } }
//   "wire": [{ "on": "IngredientReceiver.IngredientProcessed", "call": "PaintableIngredient.ProcessIngredient" }]
//
// IngredientTransferInput, IngredientTransferOutput: what it holds, or is of, reaches what a recipe makes of the thing.
#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/recipes/transfer.h"
#include "game/core/services/core_services.h"
#include "game/core/services/generic_data.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/component.h"

Ref<IIngredient> IngredientOf(const IAttachment& thing) {
  const auto composite = AttachmentsExtensions::GetCompositeObject(thing);
  const auto provider = composite ? composite->GetCachedComponent<IIngredientProvider>() : nullptr;
  return provider ? provider->GetIngredient() : Ref<IIngredient>();
}

namespace {
Ref<IIngredient> FetchIngredient(const std::string& id) {
  if (!CoreServices::Get<IIngredientsService>()) Log::Error("Could not fetch Ingredient " + id + " from service.");
  return IngredientNamed(id);
}
}  // namespace

class IngredientProvider : public Component, public IIngredientProvider {
  DESCRIBED;

 public:
  std::string ID() const override { return _id; }
  Ref<IIngredient> GetIngredient() override { return FetchIngredient(_id); }

 private:
  std::string _id;
};

class IngredientReceiver : public Component, public IIngredientReceiver, public IGenericDataReceiver {
  DESCRIBED;

 public:
  static constexpr const char* IngredientKey = "Ingredient";
  Event<Ref<IIngredientReceiver>, Ref<IIngredient>> IngredientProcessed;  // another one than before

  std::string IngredientID() const override { return _ingredientID; }
  bool CanProcessIngredient(const IIngredient& ingredient) const override {
    return IsActiveAndEnabled() && _receivableIngredients.AreTagsMatching(ingredient.IngredientTags());
  }
  void ProcessIngredient(IIngredient& ingredient) override {
    if (_ingredientID == ingredient.ID()) return;
    _ingredientID = ingredient.ID();
    IngredientProcessed(this, ingredient);
  }
  // For the wires of whoever hands one on.
  void Receive(Ref<IIngredient> ingredient) {
    if (ingredient) ProcessIngredient(*ingredient);
  }

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override {
    if (!_data) return;
    _ingredientID.empty() ? _data->Remove(IngredientKey) : _data->Set(IngredientKey, _ingredientID);
  }

 protected:
  void OnWake() override {
    const std::string kept = _data ? _data->Get<std::string>(IngredientKey) : std::string();
    if (!kept.empty()) Receive(FetchIngredient(kept));
  }

 private:
  TagComparison _receivableIngredients;
  std::string _ingredientID;
  std::shared_ptr<IGenericData> _data;
};

class IngredientTransferInput : public Component, public ITransferInput {
  DESCRIBED;

 public:
  std::shared_ptr<const TransferData> GetTransferData() override {
    std::string id = _ingredientReceiver ? _ingredientReceiver->IngredientID() : std::string();
    if (id.empty() && _ingredientProvider) id = _ingredientProvider->ID();
    return id.empty() ? nullptr : std::make_shared<IngredientTransferData>(id);
  }

 private:
  void Author(Authoring& authoring) {
    authoring.Default(_ingredientReceiver, GetComponent<IIngredientReceiver>());
    authoring.Default(_ingredientProvider, GetComponent<IIngredientProvider>());
  }
  Ref<IIngredientReceiver> _ingredientReceiver;
  Ref<IIngredientProvider> _ingredientProvider;  // asked if nothing was received
};

class IngredientTransferOutput : public Component, public ITransferOutput {
  DESCRIBED;

 public:
  Event<Ref<IIngredient>> IngredientProcessed;
  void ProcessData(const std::shared_ptr<const TransferData>& data) override {
    const auto own = std::dynamic_pointer_cast<const IngredientTransferData>(data);
    const Ref<IIngredient> ingredient = own ? FetchIngredient(own->IngredientID) : nullptr;
    if (ingredient) IngredientProcessed(ingredient);
  }
};

TYPE(IngredientProvider, "Vantor.VIX.Ingredients.IngredientProvider") {
  type.Base<Component>();
  type.Field("ID", &IngredientProvider::_id);
}
TYPE(IngredientReceiver, "Vantor.VIX.Ingredients.IngredientReceiver") {
  type.Base<Component>();
  type.Field("ReceivableIngredients", &IngredientReceiver::_receivableIngredients);
  type.Event("IngredientProcessed", &IngredientReceiver::IngredientProcessed);
  type.Method("Receive", &IngredientReceiver::Receive);
}
TYPE(IngredientTransferInput, "Vantor.VIX.Ingredients.IngredientTransferInput") {
  type.Base<Component>();
  type.Field("IngredientReceiver", &IngredientTransferInput::_ingredientReceiver);
  type.Field("IngredientProvider", &IngredientTransferInput::_ingredientProvider);
  type.Authoring(&IngredientTransferInput::Author);
}
TYPE(IngredientTransferOutput, "Vantor.VIX.Ingredients.IngredientTransferOutput") {
  type.Base<Component>();
  type.Event("IngredientProcessed", &IngredientTransferOutput::IngredientProcessed);
}
