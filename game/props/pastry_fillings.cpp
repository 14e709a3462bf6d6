// CakeIngredientTransfer, BunIngredientTransfer, PieIngredientTransfer: what a pastry was made with, slot by slot: its
// flavour or crust, its filling, its icing. It stays in it when it is baked and cut.
//
//   "CakeIngredientTransfer": { "TagComparison": { "Tags": ["PipingBag"], "Mode": "Or" } }      // what counts as icing
//   "wire": [{ "on": "CakeIngredientTransfer.IcingIngredientProcessed", "call": "IcingLayer.IngredientProcessed" }]
//
// PieFillingTransferInput, PieCustardTransferInput: on what a recipe turns into a pie.
//
// CakeSliceVisual: beside the former; a piece isn't seen before it has got what it keeps.
#include <algorithm>
#include <typeinfo>

#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/core/services/generic_data.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/log.h"
#include "object/type.h"
#include "render/renderer.h"

// All slots of a pastry, for others of its kind.
struct PastryTransferData : TransferData {
  PastryTransferData(const std::type_info& kind, std::vector<std::string> ids)
      : Kind(kind), IngredientIDs(std::move(ids)) {}
  const std::type_info& Kind;
  const std::vector<std::string> IngredientIDs;
};

class PastryFillings : public Component,
                       public IGenericDataReceiver,
                       public IIngredientReceiver,
                       public ITransferInput,
                       public ITransferOutput {
  DESCRIBED;

 public:
  using ProcessedEvent = Event<Ref<IIngredientReceiver>, Ref<IIngredient>>;

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override {
    _data = std::move(data);
    for (Slot& slot : _slots) slot.ID = _data ? _data->Get<std::string>(slot.Key) : std::string();
    if (_isSeen) Show();
  }
  void DataOutOfScope() override {
    for (const Slot& slot : _slots)
      if (_data) _data->Set(slot.Key, slot.ID);
  }

  bool CanProcessIngredient(const IIngredient& ingredient) const override {
    return IsActiveAndEnabled() && SlotFor(ingredient) >= 0;
  }
  void ProcessIngredient(IIngredient& ingredient) override {
    const int place = SlotFor(ingredient);
    if (place < 0) return Log::Error("Ingredient failed to process.", OwnObject());
    if (_slots[place].ID == ingredient.ID()) return;
    _slots[place].ID = ingredient.ID();
    (*_slots[place].Processed)(this, ingredient);
  }

  std::shared_ptr<const TransferData> GetTransferData() override {
    std::vector<std::string> ids;
    for (const Slot& slot : _slots) ids.push_back(slot.ID);
    if (std::ranges::all_of(ids, &std::string::empty)) return nullptr;
    return std::make_shared<PastryTransferData>(typeid(*this), std::move(ids));
  }
  void ProcessData(const std::shared_ptr<const TransferData>& data) override {
    const auto pastry = std::dynamic_pointer_cast<const PastryTransferData>(data);
    const auto food = std::dynamic_pointer_cast<const IngredientTransferData>(data);
    if (pastry && pastry->Kind == typeid(*this))
      for (size_t i = 0; i < _slots.size(); ++i) _slots[i].ID = pastry->IngredientIDs[i];
    else if (food)
      _slots.front().ID = food->IngredientID;
    else
      return;
    Show();
  }

 protected:
  struct Slot {
    const char* Key;
    ProcessedEvent* Processed;
    std::string ID = {};
  };
  explicit PastryFillings(std::vector<Slot> slots) : _slots(std::move(slots)) {}
  void OnWake() override {
    _isSeen = true;
    Show();
  }

  virtual int SlotFor(const IIngredient& ingredient) const = 0;  // -1: it does not take that
  bool IsSlotFilled(int place) const { return !_slots[place].ID.empty(); }
  const std::string& IngredientOf(int place) const { return _slots[place].ID; }

 private:
  void Show() {
    for (const Slot& slot : _slots)
      if (const Ref<IIngredient> ingredient = IngredientNamed(slot.ID)) (*slot.Processed)(this, ingredient);
  }

  std::vector<Slot> _slots;
  std::shared_ptr<IGenericData> _data;
  bool _isSeen = false;
};

class CakeSliceVisual : public Component {
  DESCRIBED;

 public:
  void EnableModelRenderer(bool isEnabled) {
    for (const Ref<Renderer>& renderer : _cakeSliceRenderers)
      if (renderer) renderer->SetEnabled(isEnabled);
  }

 private:
  std::vector<Ref<Renderer>> _cakeSliceRenderers;
};

// Any icing; the flavour comes with the dough.
class CakeIngredientTransfer : public PastryFillings {
  DESCRIBED;

 public:
  CakeIngredientTransfer() : PastryFillings({{"FlavourIngredient", &_flavour}, {"IcingIngredient", &_icing}}) {}
  std::string IngredientID() const override { return IngredientOf(1); }
  void SetData(std::shared_ptr<IGenericData> data) override {
    if (const auto slice = GetComponent<CakeSliceVisual>()) slice->EnableModelRenderer(true);
    PastryFillings::SetData(std::move(data));
  }

 protected:
  int SlotFor(const IIngredient& ingredient) const override {
    return _tagComparison.AreTagsMatching(ingredient.IngredientTags()) ? 1 : -1;
  }

 private:
  TagComparison _tagComparison;
  ProcessedEvent _flavour, _icing;
};

// The same, but a bun hands nothing on: its sauce stays on it.
class BunIngredientTransfer : public CakeIngredientTransfer {
  DESCRIBED;

 public:
  std::shared_ptr<const TransferData> GetTransferData() override { return nullptr; }
};

// One filling, from a hand or from a piping bag, then icing.
class PieIngredientTransfer : public PastryFillings {
  DESCRIBED;

 public:
  PieIngredientTransfer()
      : PastryFillings({{"CrustIngredient", &_crust}, {"FillingIngredient", &_filling}, {"IcingIngredient", &_icing}}) {
  }
  std::string IngredientID() const override { return IngredientOf(1); }

 protected:
  int SlotFor(const IIngredient& ingredient) const override {
    const bool isIcing = _icingBagTagComparison.AreTagsMatching(ingredient.IngredientTags());
    const bool takesFilling = _allowReplacingFilling || !IsSlotFilled(1);
    if (takesFilling && (isIcing || _fillingTagComparison.AreTagsMatching(ingredient.IngredientTags()))) return 1;
    return isIcing ? 2 : -1;
  }

 private:
  bool _allowReplacingFilling = false;
  TagComparison _fillingTagComparison, _icingBagTagComparison;
  ProcessedEvent _crust, _filling, _icing;
};

// On food that becomes the filling of a pie which a recipe makes.
class PieFillingTransferInput : public Component, public ITransferInput {
  DESCRIBED;

 public:
  std::shared_ptr<const TransferData> GetTransferData() override {
    if (!_ingredientProvider) return nullptr;
    return std::make_shared<PastryTransferData>(typeid(PieIngredientTransfer),
                                                std::vector<std::string>{"", Filling(*_ingredientProvider), ""});
  }

 protected:
  virtual std::string Filling(const IIngredientProvider& food) const { return food.ID(); }

 private:
  void Author(Authoring& authoring) { authoring.Default(_ingredientProvider, GetComponent<IIngredientProvider>()); }
  Ref<IIngredientProvider> _ingredientProvider;
};

// Such a pie begins empty, whatever else goes into it.
class PieCustardTransferInput : public PieFillingTransferInput {
  std::string Filling(const IIngredientProvider&) const override { return {}; }
};

TYPE(PastryFillings, "Vantor.VIX.Content.PastryFillings") { type.Base<Component>(); }
TYPE(CakeSliceVisual, "Vantor.VIX.Content.Cake.CakeSliceVisual") {
  type.Base<Component>();
  type.Field("CakeSliceRenderers", &CakeSliceVisual::_cakeSliceRenderers);
}
TYPE(CakeIngredientTransfer, "Vantor.VIX.Content.Cake.CakeIngredientTransfer") {
  type.Base<PastryFillings>();
  type.Field("TagComparison", &CakeIngredientTransfer::_tagComparison);
  type.Event("FlavourIngredientProcessed", &CakeIngredientTransfer::_flavour);
  type.Event("IcingIngredientProcessed", &CakeIngredientTransfer::_icing);
}
TYPE(BunIngredientTransfer, "Vantor.VIX.Content.HamburgerBun.BunIngredientTransfer") {
  type.Base<CakeIngredientTransfer>();
}
TYPE(PieIngredientTransfer, "Vantor.VIX.Content.Pie.PieIngredientTransfer") {
  type.Base<PastryFillings>();
  type.Field("AllowReplacingFilling", &PieIngredientTransfer::_allowReplacingFilling);
  type.Field("FillingTagComparison", &PieIngredientTransfer::_fillingTagComparison);
  type.Field("IcingBagTagComparison", &PieIngredientTransfer::_icingBagTagComparison);
  type.Event("CrustIngredientProcessed", &PieIngredientTransfer::_crust);
  type.Event("FillingIngredientProcessed", &PieIngredientTransfer::_filling);
  type.Event("IcingIngredientProcessed", &PieIngredientTransfer::_icing);
}
TYPE(PieFillingTransferInput, "Vantor.VIX.Content.Pie.PieFillingTransferInput") {
  type.Base<Component>();
  type.Field("IngredientProvider", &PieFillingTransferInput::_ingredientProvider);
  type.Authoring(&PieFillingTransferInput::Author);
}
TYPE(PieCustardTransferInput, "Vantor.VIX.Content.Pie.PieCustardTransferInput") {
  type.Base<PieFillingTransferInput>();
}
