#include "game/props/serving/serving_bowl.h"

#include <algorithm>

#include "animation/tween.h"
#include "authored/authoring.h"
#include "game/props/serving/bowl_content.h"
#include "game/props/serving/serving_data.h"
#include "object/type.h"

TYPE(ServingBowl, "Vantor.VIX.Content.Bowl.ServingBowl") {
  type.Base<Component>();
  type.Field("SegmentLayout", &ServingBowl::_segmentLayout);
  type.Field("SegmentIngredientTag", &ServingBowl::_segmentIngredientTag);
  type.Field("ShrinkTweenDuration", &ServingBowl::_shrinkTweenDuration).NonNegative();
  type.Field("BowlContents", &ServingBowl::_bowlContents);
  type.Authoring(&ServingBowl::Author);
}

namespace {
constexpr const char* IngredientsSaveKey = "Ingredients";
constexpr const char* ContentTypeSaveKey = "ContentType";
constexpr const char* NoContentType = "None";
}  // namespace

void ServingBowl::Author(Authoring& authoring) {
  authoring.Default(_segmentLayout, GetBelow<SegmentLayout>(Inactive::Include));
  authoring.Default(_bowlContents, GetAllBelow<BowlContent>(Inactive::Include));
}

std::string ServingBowl::ContentID() const { return _bowlContent ? _bowlContent->ID() : std::string(); }

bool ServingBowl::CanFill(const ServingData& serving) const {
  if (serving.Ingredients.empty()) return false;  // out of an empty pot comes nothing, and it takes nothing away
  if (!_bowlContent || _ingredients.empty()) return true;
  return serving.BowlContentID == _bowlContent->ID() &&
         !std::ranges::equal(serving.Ingredients, _ingredients,
                             [](const auto& a, const auto& b) { return a && b && a->ID() == b->ID(); });
}

void ServingBowl::ProcessData(const std::shared_ptr<const TransferData>& data) {
  const auto serving = std::dynamic_pointer_cast<const ServingData>(data);
  if (!serving) return;
  Serve(serving->BowlContentID, serving->Ingredients);
  if (_bowlContent) _bowlContent->PlayNewServing();
}

void ServingBowl::Serve(const std::string& contentID, std::span<const Ref<IIngredient>> ingredients) {
  Clear();
  SetContentType(contentID);
  for (const Ref<IIngredient>& ingredient : ingredients) AddIngredient(ingredient);
}

// The last one whose name is a part of that.
void ServingBowl::SetContentType(const std::string& contentID) {
  Ref<BowlContent> wanted;
  for (const Ref<BowlContent>& content : _bowlContents)
    if (content && !content->ID().empty() && contentID.find(content->ID()) != contentID.npos) wanted = content;
  if (wanted == _bowlContent) return;
  if (_bowlContent) _bowlContent->UnloadContent();
  _bowlContent = wanted;
  if (wanted) wanted->LoadContent();
}

void ServingBowl::AddIngredient(Ref<IIngredient> ingredient) {
  if (!ingredient) return;
  _ingredients.push_back(ingredient);
  if (_bowlContent) _bowlContent->UpdateContent(*ingredient);
  const auto piece = ingredient->GetData<ChunkIngredientData>();
  if (piece && _segmentLayout) _segmentLayout->AssignAsset(piece->GetChunkAsset(_segmentIngredientTag));
}

void ServingBowl::Clear() {
  _ingredients.clear();
  if (_segmentLayout) _segmentLayout->Clear();
  if (_bowlContent) _bowlContent->UnloadContent();
  _bowlContent = {};
}

std::vector<Ref<SceneObject>> ServingBowl::Shown() const {
  std::vector<Ref<SceneObject>> shown;
  if (_segmentLayout) shown.emplace_back(_segmentLayout->OwnObject());
  for (const Ref<BowlContent>& content : _bowlContents)
    if (content) shown.emplace_back(content->OwnObject());
  return shown;
}

void ServingBowl::OnConsumptionStarted() {
  for (const Ref<SceneObject>& part : Shown()) Tweens::Scale(part, {}, _shrinkTweenDuration);
}

void ServingBowl::OnConsumptionEnded() {
  Clear();
  for (const Ref<SceneObject>& part : Shown()) {
    Tweens::StopAll(part);
    part->SetLocalScale({1, 1, 1});
  }
}

void ServingBowl::OnWake() {
  if (!_data) return;
  SetContentType(_data->Get<std::string>(ContentTypeSaveKey));
  for (const std::string& id : _data->Get<std::vector<std::string>>(IngredientsSaveKey))
    AddIngredient(IngredientNamed(id));
}

void ServingBowl::DataOutOfScope() {
  if (!_data) return;
  std::vector<std::string> ids;
  for (const Ref<IIngredient>& ingredient : _ingredients) ids.push_back(ingredient->ID());
  _data->Set(IngredientsSaveKey, ids);
  _data->Set(ContentTypeSaveKey, _bowlContent ? _bowlContent->ID() : std::string(NoContentType));
}

void ServingBowl::OnDestroyed() { Clear(); }
