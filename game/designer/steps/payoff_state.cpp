#include "game/designer/steps/payoff_state.h"

#include "animation/timeline.h"
#include "canvas/canvas_rect.h"
#include "canvas/graphic.h"
#include "device/app.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/characters/character_instance.h"
#include "game/characters/icons/designer_icon_renderer.h"
#include "game/designer/designer_ui.h"
#include "game/designer/stage.h"
#include "game/designer/steps/garment_picture.h"
#include "game/designer/widgets/tap_handler.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/type.h"
#include "render/particles.h"
#include "scene/template.h"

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

PayoffState::PayoffState(ClothingDesignerContext& context)
    : ClothingDesignerState(ClothingDesignerSteps::Payoff, context),
      _payoff(context.Screen->GetBelow<ClothingDesignerPayoff>(Inactive::Include)) {
  _celebration.Completed.Add(this, &PayoffState::OnCelebrated);
}

void PayoffState::Enter() {
  ClothingDesignerState::Enter();
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  Context.UI->SetConfirmButtonClickedOverride([this] { HangUp(); });
  Context.UI->ResizeToFill();
  Context.UI->ResetModelRotation();
  Context.UI->SetRotationSliderActive(true);
  Context.CameraHandler->ZoomOut();
  if (Context.CharacterModel)
    if (const auto animators = Context.CharacterModel->Root()->GetComponent<AnimatorHandler>())
      animators->SetTrigger("ClothingDesignerPayoff");
  if (_payoff) _payoff->OwnObject().SetActive(false);  // until the garment is hung up
  if (_payoff && _payoff->IdleVFX) _payoff->IdleVFX->Play();
  if (_payoff && _payoff->EmojiStream) _payoff->EmojiStream->PlaySequential();
  if (_payoff && _payoff->TapHandler) _payoff->TapHandler->OnTapped.Add(this, &PayoffState::OnTapped);
  _celebration.Start();
  App::Paused.Add(this, [this](bool isPaused) {
    if (isPaused) KeepAtOnce();
  });
  App::Quitting.Add(this, &PayoffState::KeepAtOnce);
}

void PayoffState::OnCelebrated() {
  Context.UI->SetCancelButtonActive(true);
  Context.UI->SetConfirmButtonActive(true);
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
  _studios = Requests::WhenAll({Context.OutfitIconRenderer->Loaded(), Context.TrayIconRenderer->Loaded()});
  _studios.Completed().Add(this, &PayoffState::OnStudiosReady);
}

// Without a studio there is no picture, and the garment is kept all the same.
void PayoffState::OnStudiosReady() {
  const Handle<Texture> picture = Context.Picture = PictureOfGarment(Context, IconParts::Picture).Picture;
  if (!picture || !_payoff || !_payoff->Outfit || !_payoff->Timeline) return Context.StepForward();
  _payoff->Outfit->SetPicture(Sprite::Make(picture));
  _payoff->Outfit->GetComponent<CanvasRect>()->SetPivot({0.5f, UpperEdge(*picture)});
  _payoff->Timeline->OwnObject().SetActive(true);
  _payoff->Timeline->Stopped.Add(this, &PayoffState::OnHung);
  _payoff->Timeline->Play();
}

void PayoffState::OnHung() { Context.StepForward(); }

// Who is called away from a finished garment may never come back to hang it up.
void PayoffState::KeepAtOnce() {
  Context.Picture = PictureOfGarment(Context, IconParts::Picture).Picture;
  Context.StepForward();
}

void PayoffState::Exit() {
  App::Paused.RemoveAll(this);
  App::Quitting.RemoveAll(this);
  _celebration.Stop();
  _studios.Release();
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  Context.UI->SetConfirmButtonClickedOverride(nullptr);
  if (_payoff && _payoff->Timeline) _payoff->Timeline->Stopped.Remove(this, &PayoffState::OnHung);
  if (_payoff && _payoff->IdleVFX) _payoff->IdleVFX->Stop();
  if (_payoff && _payoff->TapHandler) _payoff->TapHandler->OnTapped.Remove(this, &PayoffState::OnTapped);
  if (NextState && NextState->Name() == ClothingDesignerSteps::Decals) Context.CameraHandler->ZoomIn();
  ClothingDesignerState::Exit();
}
