#include "game/characters/dress_up/transitions.h"

#include <array>

#include "assets/template.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/scene/theatre/narrow_picture.h"
#include "game/ui/elements/ui_service.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/cameras/narrow_screen_view.h"
#include "game/visuals/particles/passing_effect.h"

namespace {
constexpr float FlightTime = 0.5f;
constexpr const char* Idle = "CharacterEditorIdle";

// What appears once the doll stands before its wardrobe.
constexpr std::array Elements = {"CharacterEditTray", "CharacterPreview", "CharacterPreviewRotator",
                                 "CloseCharacterEditor", "ClothingDesignerCharacterEditor"};
}  // namespace

// ---- The flight ----

Ref<ICharacterInstance> DressUpStage::Character() const { return Editor ? Editor->Character() : nullptr; }

void DressUpStage::CoverChange() const {
  if (Doll->IsHeld()) ShowPassingEffect(Puff, Doll->PoseInRoom()->Position);
}

DressUpStage::View DressUpStage::ViewOf(const ::Camera& camera) {
  const SceneObject& place = camera.OwnObject();
  return {place.Position(), place.Rotation(), camera.FieldOfView};
}

void DressUpStage::See(const View& view) {
  Camera->OwnObject().SetPosition(view.Position);
  Camera->OwnObject().SetRotation(view.Rotation);
  Camera->FieldOfView = view.FieldOfView;
}

void DressUpStage::Fly(std::function<View()> view, Handler<> arrived) {
  const View from = ViewOf(*Camera);
  _flight.Stop();
  _flight =
      Tweens::Value(0.0f, 1.0f, FlightTime,
                    {Camera.Get(),
                     [=, this, view = std::move(view)](float way) {
                       const View to = view();
                       See({glm::mix(from.Position, to.Position, way), glm::slerp(from.Rotation, to.Rotation, way),
                            glm::mix(from.FieldOfView, to.FieldOfView, way)});
                     }})
          .Then(std::move(arrived));
}

// ---- To the wardrobe ----

void DressUpTransitionIn::Enter() {
  if (const auto ui = CoreServices::Get<IUIService>()) ui->HideAll();
  _ownView = DressUpStage::ViewOf(*_stage.Camera);
  if (const Ref<SceneObject> doll = _stage.Doll->Doll()) {
    ChangeLayersRecursively(*doll, HouseLayers::OverlayPlusOne);  // before the picture, sharp
    SceneObject& stand = *_stage.Camera->OwnObject().Parent();
    stand.SetPosition(stand.Position() + doll->Position() - _stage.CharacterAnchor->Position());
    _ownView = DressUpStage::ViewOf(*_stage.Camera);
    _stage.See(DressUpStage::ViewOf(*_stage.RoomCamera));
  }
  _stage.Camera->SetEnabled(true);
  _stage.Blur->Shown.Add(this, [this] { _isBlurShown = true; });
  _stage.Blur->PrepareBlur(*_stage.RoomCamera);
  _stage.Blur->Show();
  if (const Ref<ICharacterInstance> character = _stage.Character()) OnCharacterLoaded(*character);
  State::Enter();
}

DressUpStage::View DressUpTransitionIn::OwnView() const {
  DressUpStage::View view = _ownView;
  if (const auto fitted = _stage.Camera->GetComponent<NarrowScreenView>()) {
    view.FieldOfView = fitted->FieldOfView();
    view.Position = fitted->Place();
  }
  return view;
}

// In one frame the doll of the room gives way to its likeness, which then turns to the child.
void DressUpTransitionIn::OnCharacterLoaded(const ICharacterInstance& character) {
  if (std::exchange(_isFlying, true)) return;
  if (const Ref<SceneObject> doll = _stage.Doll->Doll()) {
    character.Root()->SetRotation(doll->Rotation());
    Tweens::TurnLocal(character.Root(), {}, FlightTime);
    character.Root()->SetLocalScale(Vec3(1));  // as large as the one whose place it takes
    Tweens::Scale(character.Root(), _stage.Editor->PlaceAtAnchor().Scale, FlightTime);
    doll->SetActive(false);
    _stage.CoverChange();
  }
  _stage.RoomCamera->Mask.Bits &= ~HouseLayers::OverlayPlusOne.Bits;
  _stage.Fly([this] { return OwnView(); }, {this, [this] {
                                              _hasArrived = true;
                                              if (_stage.LightShaft) _stage.LightShaft->SetActive(true);
                                            }});
}

// A doll without a body never comes; then there is nothing to wait for.
bool DressUpTransitionIn::IsDone() const {
  const bool isExpected = _stage.Character() || _stage.Editor->IsCharacterLoading();
  return _isBlurShown && (_hasArrived || !isExpected);
}

std::string DressUpTransitionIn::Update() {
  if (_isBlurShown && _isFlying) _stage.Doll->PutAway();
  State::Update();
  return IsDone() ? Idle : Name();
}

void DressUpTransitionIn::Exit() {
  _stage.RoomCamera->Mask = _stage.RoomCamera->Mask | HouseLayers::OverlayPlusOne;
  _stage.RoomCamera->SetEnabled(false);
  if (_stage.Room) _stage.Room->DeactivateProbes();
  if (const auto ui = CoreServices::Get<IUIService>())
    for (const char* id : Elements)
      if (const Ref<IUIElement> element = ui->Get(id)) element->Show();
  State::Exit();
}

// ---- Back into the room ----

void DressUpTransitionOut::Enter() {
  _stage.RoomCamera->SetEnabled(true);
  if (_stage.Room) _stage.Room->ActivateProbes();
  if (const auto ui = CoreServices::Get<IUIService>()) ui->HideAll();
  if (_stage.LightShaft) _stage.LightShaft->SetActive(false);
  if (_stage.Rotator) _stage.Rotator->OnQuit();
  if (const Ref<ICharacterInstance> character = _stage.Character()) {
    if (const auto animators = character->Root()->GetComponent<AnimatorHandler>()) animators->SetTrigger("DressUp");
    if (const std::optional<Pose> inRoom = _stage.Doll->PoseInRoom())
      Tweens::Turn(character->Root(), ToAngles(inRoom->Rotation), FlightTime);
    Tweens::Scale(character->Root(), Vec3(1), FlightTime);
    character->Root()->SetLocalPosition({});
  }
  if (const std::optional<Pose>& inRoom = _stage.Doll->PoseInRoom()) BringIntoPicture(inRoom->Position);
  _stage.Doll->BringBack();
  _stage.Fly([this] { return DressUpStage::ViewOf(*_stage.RoomCamera); }, {this, [this] { _hasArrived = true; }});
  State::Enter();
}

std::string DressUpTransitionOut::Update() {
  State::Update();
  const bool isRoomBack = _stage.Doll->IsBack() && (!_stage.Room || _stage.Room->ProbesActivated());
  return !_isLeaving && _hasArrived && isRoomBack ? Idle : Name();
}

void DressUpTransitionOut::Exit() {
  _isLeaving = true;
  _stage.Blur->Hidden.Add(this, [this] { State::Exit(); });
  _stage.Blur->Hide();
}
