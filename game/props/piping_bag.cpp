// PipingBag: takes any food, and gives it as icing to whatever cake it is held over.
//
//   "IngredientReceiver": { ... }, "PipingBag": { "Pivot": "Model", "DragRotation": [180, 0, 0] }
//   "wire": [{ "on": "IngredientReceiver.IngredientProcessed", "call": "PipingBag.IngredientProcessed" }]
//
// It remembers what is in it, as the receiver does. What comes out bears the bag's tags too: by them a cake knows icing
// from food.
#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/core/services/generic_data.h"
#include "game/props/held_tool.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/visuals/paint/paintable.h"
#include "object/type.h"
#include "render/particles/particles.h"

// What is in the bag, in its own colours.
class PipingBagIngredient : public Object, public IIngredient {
 public:
  void Wrap(Ref<IIngredient> ingredient, const std::vector<Tag>& bagTags) {
    _internalIngredient = ingredient;
    _tags = ingredient->IngredientTags();
    _tags.insert(_tags.end(), bagTags.begin(), bagTags.end());
    std::erase(_tags, Tag(PropTags::BagIcingItem));
  }
  bool IsEmpty() const { return !_internalIngredient; }

  const std::string& ID() const override { return _internalIngredient->ID(); }
  const std::vector<Tag>& IngredientTags() const override { return _tags; }
  const std::vector<Handle<IngredientDataAsset>>& IngredientDatas() const override {
    return _internalIngredient->IngredientDatas();
  }
  Color GetColor(const std::string& purpose) const override { return _internalIngredient->GetColor(purpose); }

 private:
  Ref<IIngredient> _internalIngredient;
  std::vector<Tag> _tags;
};

class PipingBag : public HeldTool, public IIngredientProvider, public IIngredientTool, public IGenericDataReceiver {
  DESCRIBED;

 public:
  std::string ID() const override { return _ingredient.IsEmpty() ? std::string() : _ingredient.ID(); }
  Ref<IIngredient> GetIngredient() override {
    return _ingredient.IsEmpty() ? Ref<IIngredient>() : Ref<IIngredient>(_ingredient);
  }
  void IngredientProcessed(Ref<IIngredientReceiver>, Ref<IIngredient> ingredient) {
    if (!ingredient) return;
    const auto tags = GetComponent<SceneObjectTags>();
    _ingredient.Wrap(ingredient, tags ? tags->Tags() : std::vector<Tag>());
    const Color color = ingredient->GetColor(_ingredientColorOverride);
    if (_paintable) _paintable->SetPaint({}, color);
    if (_icingParticles) _icingParticles->StartColor = ParticleColor::Of(color);
  }

  // A squeeze. It flows until the bag leaves the cake.
  void Play() override {
    _bagUsed();
    if (_icingParticles) _icingParticles->Play();
    if (!_pivot) return;
    Take(Current());
    Begin(Tweens::PunchPosition(_pivot, {0, -0.03f, 0}, 0.5f, 3, 0.4f));
  }
  void Stop() override {
    if (_icingParticles) _icingParticles->Stop();
  }
  // At rest at once.
  void Interrupt() {
    Take(Current());
    Stop();
    if (_icingParticles) _icingParticles->Clear();
  }

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override {
    if (_data) _data->Set(KeyOfIngredient(), ID());
  }

 protected:
  void OnWake() override {
    HeldTool::OnWake();
    if (_data) Fill(_data->Get<std::string>(KeyOfIngredient()));
  }
  void OnStart() override {
    if (_ingredient.IsEmpty()) Fill(_startingIngredient);
  }

 private:
  std::string KeyOfIngredient() const { return _uniqueComponentIdentifier + "Ingredient"; }
  void Fill(const std::string& id) { IngredientProcessed({}, IngredientNamed(id)); }
  void Author(Authoring& authoring) {
    authoring.Default(_paintable, GetBelow<PaintableTarget>(Inactive::Include));
    if (_icingParticles) _icingParticles->PlayOnActivation = false;
  }

  std::string _startingIngredient, _ingredientColorOverride, _uniqueComponentIdentifier = "PipingBag";
  std::shared_ptr<IGenericData> _data;
  Ref<PaintableTarget> _paintable;
  Ref<ParticleSystem> _icingParticles;
  Event<> _bagUsed;
  PipingBagIngredient _ingredient;
};

TYPE(PipingBag, "Vantor.VIX.Content.PipingBag.PipingBag") {
  type.Base<HeldTool>();
  type.Field("StartingIngredient", &PipingBag::_startingIngredient);
  type.Field("IngredientColorOverride", &PipingBag::_ingredientColorOverride);
  type.Field("Paintable", &PipingBag::_paintable);
  type.Field("IcingParticles", &PipingBag::_icingParticles);
  type.Field("UniqueComponentIdentifier", &PipingBag::_uniqueComponentIdentifier);
  type.Event("BagUsed", &PipingBag::_bagUsed);
  type.Method("IngredientProcessed", &PipingBag::IngredientProcessed);
  type.Method("Play", &PipingBag::Play);
  type.Method("Interrupt", &PipingBag::Interrupt);
  type.Authoring(&PipingBag::Author);
}
