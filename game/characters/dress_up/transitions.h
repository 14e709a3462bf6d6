#pragma once
// The way between a room and the wardrobe: one flight of a camera, there and back. While it flies, the room behind the
// doll is a blurred picture of itself.
#include "animation/tween.h"
#include "assets/asset_ref.h"
#include "game/characters/character_instance.h"
#include "game/characters/dress_up/stage_doll.h"
#include "game/characters/editor/preview_rotator.h"
#include "game/core/time/state_machine.h"
#include "game/scene/theatre/stage_probe_toggle.h"
#include "game/visuals/backdrops/blur_screenshot_controller.h"
#include "render/camera.h"

class AppearanceEditorService;
class Template;

// What the two transitions share: the parts of the screen, and the room that it covers.
struct DressUpStage {
  Ref<::Camera> RoomCamera, Camera;  // of the room, and of the wardrobe
  Ref<SceneObject> CharacterAnchor, LightShaft;
  Ref<BlurScreenshotController> Blur;
  Ref<CharacterPreviewRotator> Rotator;  // may be missing
  Handle<Template> Puff;                 // behind which a doll that sat stands up, and sits down again
  std::unique_ptr<StageDoll> Doll;
  std::optional<StageProbeToggle> Room;  // on devices with little memory: its things, which are put away meanwhile
  std::shared_ptr<AppearanceEditorService> Editor;

  Ref<ICharacterInstance> Character() const;
  void CoverChange() const;  // if the doll in the room has another pose

  // The wardrobe's camera flies to where another one stands, or back to its own place.
  struct View {
    Vec3 Position;
    Quat Rotation;
    float FieldOfView;
  };
  static View ViewOf(const ::Camera& camera);
  void See(const View& view);
  void Fly(std::function<View()> view, Handler<> arrived);  // asked in each frame: the screen may turn meanwhile

 private:
  Tween _flight;
};

class DressUpTransitionIn : public State {
 public:
  explicit DressUpTransitionIn(DressUpStage& stage) : State("CharacterEditorTransitionIn"), _stage(stage) {}
  void Enter() override;
  void Exit() override;
  std::string Update() override;
  void OnCharacterLoaded(const ICharacterInstance& character);

 private:
  bool IsDone() const;
  DressUpStage::View OwnView() const;

  DressUpStage& _stage;
  DressUpStage::View _ownView{};
  bool _isBlurShown = false, _isFlying = false, _hasArrived = false;
};

class DressUpTransitionOut : public State {
 public:
  explicit DressUpTransitionOut(DressUpStage& stage) : State("CharacterEditorTransitionOut"), _stage(stage) {}
  void Enter() override;
  void Exit() override;  // raises Exited when the room can be seen
  std::string Update() override;

 private:
  DressUpStage& _stage;
  bool _hasArrived = false, _isLeaving = false;
};
