// MagicalIngredientReceiver: a potion bottle that takes a feather or a mushroom: it is seen in the bottle, and the
// bubbles take its shape. The last one counts, is saved, and goes on into what the bottle is mixed into.
//
//   "MagicalIngredientReceiver": { "ModelParent": "Inside", "Bubbles": "Bubbles", "AudioPlayer": "." }
#include <algorithm>

#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/potions/potion_data.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/core/services/generic_data.h"
#include "game/scene/tags/prop_tags.h"
#include "game/visuals/displays/template_display.h"
#include "game/visuals/outlines/visual_handler.h"
#include "game/visuals/swaps/loaded_swap.h"
#include "object/log.h"
#include "object/type.h"

struct MagicalIngredientTransferData : TransferData {
  explicit MagicalIngredientTransferData(std::string id) : IngredientID(std::move(id)) {}
  const std::string IngredientID;
};

class MagicalIngredientReceiver : public Component,
                                  public IIngredientReceiver,
                                  public IGenericDataReceiver,
                                  public ITransferInput,
                                  public ITransferOutput {
  DESCRIBED;

 public:
  static constexpr const char* MagicalIngredientKey = "MagicalIngredient";
  Event<Ref<IIngredientReceiver>, Ref<IIngredient>> IngredientProcessed;

  std::string IngredientID() const override { return _ingredientID; }
  bool CanProcessIngredient(const IIngredient& ingredient) const override {
    return IsActiveAndEnabled() && std::ranges::find(ingredient.IngredientTags(), Tag(PropTags::PotionIngredient)) !=
                                       ingredient.IngredientTags().end();
  }
  void ProcessIngredient(IIngredient& ingredient) override {
    Apply(ingredient);
    const auto data = ingredient.GetData<PotionIngredientData>();
    if (_audioPlayer && data && data->PotionCombineAudio()) _audioPlayer->PlayResource(data->PotionCombineAudio());
    IngredientProcessed(this, ingredient);
  }

  std::shared_ptr<const TransferData> GetTransferData() override {
    std::string id = _data ? _data->Get<std::string>(MagicalIngredientKey) : std::string();
    return id.empty() ? nullptr : std::make_shared<MagicalIngredientTransferData>(std::move(id));
  }
  // Two different ones spoil each other: the bottle has none then.
  void ProcessData(const std::shared_ptr<const TransferData>& data) override {
    const auto own = std::dynamic_pointer_cast<const MagicalIngredientTransferData>(data);
    if (!own || own->IngredientID == _ingredientID) return;
    if (!_ingredientID.empty()) return Purge();
    if (const Ref<IIngredient> ingredient = IngredientNamed(own->IngredientID)) Apply(*ingredient);
  }

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override { Save(); }

 protected:
  // What is only found again is silent.
  void OnWake() override {
    const std::string kept = _data ? _data->Get<std::string>(MagicalIngredientKey) : std::string();
    if (kept.empty()) return;
    const Ref<IIngredient> ingredient = IngredientNamed(kept);
    if (!ingredient) return Log::Error("There is no ingredient " + kept + " any more: the bottle has lost it", this);
    Apply(*ingredient);
    IngredientProcessed(this, ingredient);
  }
  void OnDestroyed() override { Clear(); }

 private:
  void Apply(const IIngredient& ingredient) {
    _ingredientID = ingredient.ID();
    Save();
    const auto data = ingredient.GetData<PotionIngredientData>();
    if (!data) return Clear();
    data->Model().HasKey() ? _model.Show(data->Model(), _modelParent, GetComponent<VisualHandler>()) : _model.Clear();
    if (!data->Texture().HasKey()) return ClearBubbles();
    _texture.Load(*this, data->Texture(), [this](const Handle<Texture>& shape) {
      if (!_bubbles) return;
      PropertyBlock block;
      block.Set("_MainTex", shape);
      _bubbles->SetBlock(block);
    });
  }

  void Purge() {
    _ingredientID.clear();
    Save();
    Clear();
  }

  void Clear() {
    _model.Clear();
    ClearBubbles();
  }
  void ClearBubbles() {
    _texture.Release();
    if (_bubbles) _bubbles->SetBlock({});
  }

  void Save() const {
    if (!_data) return Log::Error("No data available to save magical ingredient!?", this);
    _data->Set(MagicalIngredientKey, _ingredientID);
  }

  Ref<SceneObject> _modelParent;
  Ref<Renderer> _bubbles;
  Ref<AudioPlayer> _audioPlayer;
  TemplateDisplay _model;
  LoadedSwap<Texture> _texture;
  std::string _ingredientID;  // empty: none
  std::shared_ptr<IGenericData> _data;
};

TYPE(MagicalIngredientReceiver, "Vantor.VIX.Potions.MagicalIngredientReceiver") {
  type.Base<Component>();
  type.Field("ModelParent", &MagicalIngredientReceiver::_modelParent);
  type.Field("Bubbles", &MagicalIngredientReceiver::_bubbles);
  type.Field("AudioPlayer", &MagicalIngredientReceiver::_audioPlayer);
  type.Event("IngredientProcessed", &MagicalIngredientReceiver::IngredientProcessed);
}
