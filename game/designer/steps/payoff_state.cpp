#include "game/designer/steps/payoff_state.h"

#include "animation/timeline.h"
#include "assets/template.h"
#include "canvas/canvas_rect.h"
#include "canvas/graphic.h"
#include "device/app.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/characters/character_instance.h"
#include "game/characters/designs/saved_designs.h"
#include "game/characters/icons/designer_icon_renderer.h"
#include "game/core/scene/pictures.h"
#include "game/core/time/update_runner.h"
#include "game/designer/begun_design.h"
#include "game/designer/designer_ui.h"
#include "game/designer/records.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/stage.h"
#include "game/designer/steps/garment_picture.h"
#include "game/designer/steps/height_adaptor.h"
#include "game/designer/widgets/tap_handler.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/type.h"
#include "render/particles/particles.h"

TYPE(ClothingDesignerPayoff, "Vantor.VIX.ClothingDesigner.ClothingDesignerPayoff") {
  type.Base<Component>();
  type.Field("IdleVFX", &ClothingDesignerPayoff::IdleVFX);
  type.Field("TapVFX", &ClothingDesignerPayoff::TapVFX);
  type.Field("Outfit", &ClothingDesignerPayoff::Outfit);
  type.Field("Timeline", &ClothingDesignerPayoff::Timeline);
  type.Field("TapHandler", &ClothingDesignerPayoff::TapHandler);
  type.Field("EmojiStream", &ClothingDesignerPayoff::EmojiStream);
  type.Field("EmojiBat", &ClothingDesignerPayoff::EmojiBat);
}

static constexpr float BeforeTheDoll = 3.6f;  // metres from the camera to where confetti bursts

PayoffState::PayoffState(ClothingDesignerContext& context, int maxItemCount)
    : ClothingDesignerState(ClothingDesignerSteps::Payoff, context),
      _payoff(context.Screen->GetBelow<ClothingDesignerPayoff>(Inactive::Include)),
      _maxItemCount(maxItemCount) {
  _celebration.Completed.Add(this, &PayoffState::OnCelebrated);
}

void PayoffState::Enter() {
  ClothingDesignerState::Enter();
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  Context.UI->SetConfirmButtonClickedOverride([this] { HangUp(); });
  Context.UI->ResizeToFill();
  Context.UI->ResetModelRotation();
  Context.UI->SetRotationSliderActive(false);  // all must see it rejoice
  Context.CameraHandler->ZoomOut();
  FinishGarment();
  if (_payoff) _payoff->OwnObject().SetActive(false);  // until the garment is hung up
  if (_payoff && _payoff->IdleVFX) _payoff->IdleVFX->Play();
  if (_payoff && _payoff->EmojiStream) _payoff->EmojiStream->PlaySequential();
  if (_payoff && _payoff->TapHandler) _payoff->TapHandler->OnTapped.Add(this, &PayoffState::OnTapped);
  _celebration.Start();
}

// Each picture takes some milliseconds, so they come one a frame. The doll stands still for them.
void PayoffState::FinishGarment() {
  Context.Finished = nullptr;
  if (!Context.Template || !Context.ClothingBuilder) return Rejoice();
  Context.Finished = std::make_shared<SavedDesigns::New>();
  Context.Finished->CharacterID = Context.Character;
  Context.Finished->Sketch = BegunDesign::File;
  for (const auto& character : Context.Data->CharacterData)
    Context.Finished->Pieces.Set(character.Name, Context.Template->PiecesFor(character.Name));
  _pictures = {
      [this] { Context.Finished->Thumbnail = PictureOfGarment(Context, IconParts::Picture); },
      [this] {
        CapturedIcon& icon = Context.Finished->Thumbnail;
        if (icon.Picture) icon.Outline = PictureOfGarment(Context, IconParts::Outline).Outline;
      },
      [this] { Context.Finished->Garment = Pictures::Encode(Context.ClothingBuilder->ExportDiffuseMap()); },
      [this] { Context.Finished->Doll = PictureOfDoll(Context, IconParts::Picture); },
      [this] {
        CapturedIcon& icon = Context.Finished->Doll;
        if (icon.Picture) icon.Outline = PictureOfDoll(Context, IconParts::Outline).Outline;
      },
      [this] { Secure(); },
      [this] { Rejoice(); },
  };
  UpdateRunner::UpdateCallback.Add(this, &PayoffState::OnUpdate);
  App::Paused.Add(this, &PayoffState::TakeAllPictures);
  App::Quitting.Add(this, &PayoffState::TakeAllPictures);
}

// Where another one must go first, it is still being made: the next visit comes to that question again.
void PayoffState::Secure() {
  if (std::ssize(SavedDesigns::All()) < _maxItemCount) SavedDesigns::Secure(*Context.Finished);
}

void PayoffState::OnUpdate() {
  const bool areStudiosOpen =
      Context.OutfitIconRenderer->Loaded().IsDone() && Context.TrayIconRenderer->Loaded().IsDone();
  if (areStudiosOpen) TakeNextPicture();
}

void PayoffState::TakeNextPicture() {
  if (_pictures.empty()) return;
  const auto take = std::move(_pictures.front());
  _pictures.pop_front();
  take();
}

void PayoffState::TakeAllPictures() {
  while (!_pictures.empty()) TakeNextPicture();
}

void PayoffState::Rejoice() {
  if (!Context.CharacterModel) return;
  if (const auto animators = Context.CharacterModel->Root()->GetComponent<AnimatorHandler>())
    animators->SetTrigger("ClothingDesignerPayoff");
}

void PayoffState::OnCelebrated() {
  Context.UI->SetCancelButtonActive(true);
  Context.UI->SetConfirmButtonActive(true);
  Context.UI->SetConfirmHintActive(true);
  Context.UI->SetRotationSliderActive(true);
  if (const auto heights = _payoff ? _payoff->GetComponent<PayoffAnimationHeightAdaptor>() : nullptr)
    heights->ApplyScaleByCharacterID(Context.Character);
}

void PayoffState::OnTapped(Vec2 screen) {
  const Ray ray = Context.CameraHandler->FingerRay(screen);
  ShowPassingEffect(_payoff->TapVFX, ray.Origin + ray.Direction * BeforeTheDoll);
  if (_payoff->EmojiBat) _payoff->EmojiBat->PlaySequential();
}

// Where the garment ends in its picture, from 0, the lower edge, to 1: wide ones leave much room above them.
static float UpperEdge(const Texture& garment) {
  const Picture picture = garment.Pixels();
  size_t end = picture.Pixels.size();
  while (end > 0 && picture.Pixels[end - 1] < 128) end -= 4;
  return float(end) / float(picture.Pixels.size());
}

void PayoffState::HangUp() {
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  Context.UI->SetRotationSliderActive(false);
  Context.UI->ResetModelRotation();
  TakeAllPictures();
  const Handle<Texture> picture = Context.Finished ? Context.Finished->Thumbnail.Picture : nullptr;
  if (!picture || !_payoff || !_payoff->Outfit || !_payoff->Timeline) return Context.StepForward();
  _payoff->Outfit->SetPicture(Sprite::Make(picture));
  _payoff->Outfit->GetComponent<CanvasRect>()->SetPivot({0.5f, UpperEdge(*picture)});
  _payoff->Timeline->OwnObject().SetActive(true);
  _payoff->Timeline->Stopped.Add(this, &PayoffState::OnHung);
  _payoff->Timeline->Play();
}

void PayoffState::OnHung() { Context.StepForward(); }

void PayoffState::Exit() {
  App::Paused.RemoveAll(this);
  App::Quitting.RemoveAll(this);
  _celebration.Stop();
  UpdateRunner::UpdateCallback.RemoveAll(this);
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  Context.UI->SetConfirmButtonClickedOverride(nullptr);
  if (_payoff && _payoff->Timeline) _payoff->Timeline->Stopped.Remove(this, &PayoffState::OnHung);
  if (_payoff && _payoff->IdleVFX) _payoff->IdleVFX->Stop();
  if (_payoff && _payoff->TapHandler) _payoff->TapHandler->OnTapped.Remove(this, &PayoffState::OnTapped);
  if (NextState && NextState->Name() == ClothingDesignerSteps::Decals) {
    Context.CameraHandler->ZoomIn();
    SavedDesigns::Forget();  // it changes once more, and an accident must not bring back what it was before
  }
  ClothingDesignerState::Exit();
}
