#include "game/designer/designer_view.h"

#include <algorithm>

#include "assets/assets.h"
#include "assets/scene_source.h"
#include "assets/template.h"
#include "canvas/canvas.h"
#include "data/text.h"
#include "game/characters/designs/saved_designs.h"
#include "game/characters/icons/designer_icon_renderer.h"
#include "game/core/services/core_services.h"
#include "game/designer/begun_design.h"
#include "game/designer/designer_ui.h"
#include "game/designer/records.h"
#include "game/designer/stage.h"
#include "game/designer/steps/characters_state.h"
#include "game/designer/steps/colors_state.h"
#include "game/designer/steps/decals_state.h"
#include "game/designer/steps/inventory_state.h"
#include "game/designer/steps/patterns_state.h"
#include "game/designer/steps/payoff_state.h"
#include "game/designer/steps/templates_state.h"
#include "game/persistence/records/record_store.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/loading/loading_transitions.h"
#include "object/type.h"

TYPE(ClothingDesignerView, "Vantor.VIX.ClothingDesigner.ClothingDesignerView") {
  type.Base<View>();
  type.Field("Data", &ClothingDesignerView::_data);
  type.Field("TrayIconCaptureSceneReference", &ClothingDesignerView::_trayIconCaptureSceneReference);
  type.Field("OutfitIconCaptureSceneReference", &ClothingDesignerView::_outfitIconCaptureSceneReference);
  type.Field("UI", &ClothingDesignerView::_ui);
  type.Field("CameraHandler", &ClothingDesignerView::_cameraHandler);
  type.Field("AudioManager", &ClothingDesignerView::_audioManager);
  type.Field("Sparkles", &ClothingDesignerView::_sparkles);
  type.Field("StepPips", &ClothingDesignerView::_stepPips);
  type.Field("CanvasGroup", &ClothingDesignerView::_canvasGroup);
  type.Field("CharacterParent", &ClothingDesignerView::_characterParent);
  type.Field("LightShaft", &ClothingDesignerView::_lightShaft);
  type.Field("Poof", &ClothingDesignerView::_poof);
  type.Field("LoadingScreenID", &ClothingDesignerView::_loadingScreenID);
  type.Field("OmittedRendererTag", &ClothingDesignerView::_omittedRendererTag);
  type.Field("InventoryCapacity", &ClothingDesignerView::_inventoryCapacity).NonNegative();
  type.Field("InventoryExitDelay", &ClothingDesignerView::_inventoryExitDelay).NonNegative();
  type.Method("OnBackButtonReleased", &ClothingDesignerView::OnBackButtonReleased);
}

namespace {
// The curtain falls at once. Behind it the way back waits until the design is safe, or is known to be lost.
class DesignerTransition : public LoadingScreenTransitionOperation {
 public:
  explicit DesignerTransition(const Request<>& kept) : _kept(kept) {}
  static bool Execute(std::string action, FlowParameters parameters, const std::string& screenID,
                      const Request<>& kept) {
    return Run(std::make_unique<DesignerTransition>(kept), std::move(action), std::move(parameters), screenID);
  }

 private:
  void OnLoadingScreenShown() override {
    _kept.IsValid() ? _kept.Completed().Add(this, &DesignerTransition::OnKept) : TriggerAction();
  }
  void OnKept(const Request<>& kept) {
    _parameters.Set("CLOTHING_DESIGNER_SUCCESS", !kept.Error());
    TriggerAction();
  }
  Request<> _kept;
};
}  // namespace

// ---- The way in ----

void ClothingDesignerView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  const auto* revertAction = parameters.Find<std::string>("REVERT_ACTION");
  _closeFlowAction = revertAction && !revertAction->empty() ? *revertAction : "CLOSE";

  _context.Character = _data->DefaultCharacter;
  bool isCharacterGiven = false;
  if (const auto* id = parameters.Find<std::string>("CHARACTER_ID"))
    for (const auto& character : _data->CharacterData)
      if (!id->empty() && Compare(character.Name, *id, TextOrder::IgnoreCase) == 0) {
        _context.Character = character.Name;
        isCharacterGiven = true;
      }
  _context.Begun = BegunDesign::Find(*_data);
  if (_context.Begun && !isCharacterGiven) _context.Character = _context.Begun->Character();
  RecordStore::Committing.Add(this, &ClothingDesignerView::KeepBegun);
  _context.GarmentChanged.Add(this, [this] {
    if (!_keeping.IsStarted()) _keeping.Start();
  });
  _keeping.Completed.Add(this, [] { RecordStore::Commit(); });
  BuildDesigner(isCharacterGiven);
}

// Until it is kept as a whole. What was given up does not come back.
void ClothingDesignerView::KeepBegun() const {
  if (_context.ClothingBuilder && _context.Kept.State() != RequestState::Succeeded) {
    BegunDesign(_context).Keep();
  } else if (_context.HasBegun) {
    BegunDesign::Forget();
  }
}

void ClothingDesignerView::BuildDesigner(bool isCharacterGiven) {
  _context.Data = _data;
  _context.UI = _ui;
  _context.CameraHandler = _cameraHandler;
  _context.AudioManager = _audioManager;
  _context.Sparkles = _sparkles;
  _context.CharacterParent = _characterParent;
  _context.Screen = OwnObject();
  _context.OmittedRendererTag = _omittedRendererTag;
  _context.StepForward = [this] { StepForward(); };
  _context.InventoryFull.Add(this, [this] { InventoryFull(); });
  _context.TrayIconRenderer = std::make_shared<ClothingDesignerIconRenderer>(_trayIconCaptureSceneReference);
  _context.OutfitIconRenderer = std::make_shared<ClothingDesignerIconRenderer>(_outfitIconCaptureSceneReference);

  _machine = std::make_unique<StateMachine>(this);
  _machine->SetName("ClothingDesigner");
  AddStep(std::make_shared<ExitState>(ClothingDesignerSteps::Entrance, _context, [this] { Close(); }));
  const auto characters = std::make_shared<CharactersState>(_context, _lightShaft, _poof);
  if (isCharacterGiven) {
    characters->SkipForward = [this] { StepForward(); };
    characters->SkipBackward = [this] { StepBack(); };
  }
  AddStep(characters, !isCharacterGiven);
  AddStep(std::make_shared<TemplatesState>(_context), true);
  AddStep(std::make_shared<ColorsState>(_context), true);
  AddStep(std::make_shared<PatternsState>(_context), true);
  AddStep(std::make_shared<DecalsState>(_context), true);
  AddStep(std::make_shared<PayoffState>(_context, _inventoryCapacity));
  AddStep(std::make_shared<InventoryState>(_context, _inventoryCapacity, _inventoryExitDelay));
  AddStep(std::make_shared<ExitState>(ClothingDesignerSteps::Exit, _context, [this] { Close(); }));
  _designer = std::make_unique<ClothingDesigner>(*_machine);
  _stepPips->SetStepCount(int(_completableSteps.size()));

  _machine->StateEntered.Add(this, [this](Ref<IState> step) { StateEntered(this, step); });
  _machine->StateExited.Add(this, [this](Ref<IState> step) { StateExited(this, step); });
  _ui->ConfirmButtonClicked.Add(this, &ClothingDesignerView::OnConfirmButtonClicked);
  _ui->CancelButtonClicked.Add(this, &ClothingDesignerView::StepBack);
  _ui->HomeButtonClicked.Add(this, &ClothingDesignerView::Close);
  _designer->SetState(ClothingDesignerSteps::Characters);
}

void ClothingDesignerView::AddStep(std::shared_ptr<ClothingDesignerState> step, bool isCompletable) {
  if (isCompletable) _completableSteps.insert(step->Name());
  _machine->Add(std::move(step));
}

void ClothingDesignerView::OnViewOpened() {
  View::OnViewOpened();
  _previousScene = Scenes::Active();
  Scenes::SetActive(OwnObject().GetScene());
  Assets::ReleaseUnused(Assets::FreedMemory::Returned);  // while the curtain is down: the room needed much more
  const auto screens = CoreServices::Get<ILoadingScreensService>();
  if (!screens) return;
  screens->LoadingScreenHidden.Add(this, &ClothingDesignerView::OnLoadingScreenHidden);
  screens->HideScreen();
}

void ClothingDesignerView::OnLoadingScreenHidden() {
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenHidden.Remove(this, &ClothingDesignerView::OnLoadingScreenHidden);
  if (_designer) ViewEntered(*_designer);
}

// ---- From step to step ----

void ClothingDesignerView::OnConfirmButtonClicked() {
  StateConfirmButtonClicked(_designer->CurrentStateName());
  StepForward();
}

// Each step that lies behind the child lights its pip. The one that is being left is still the current one.
void ClothingDesignerView::Step(bool (ClothingDesigner::*move)()) {
  const auto& steps = _machine->States();
  const auto from = std::ranges::find(steps, _designer->CurrentStateName(), [](auto& step) { return step->Name(); });
  const auto to = from + (move == &ClothingDesigner::TryGoToNextState ? 1 : -1);
  if (!(_designer.get()->*move)()) return Close();
  const auto isDone = [this](const auto& step) { return _completableSteps.contains(step->Name()); };
  _stepPips->UpdatePips(int(std::count_if(steps.begin(), to, isDone)));
  RecordStore::Commit();  // however the game ends, what is done so far comes back
}

void ClothingDesignerView::OnBackButtonReleased() {
  if (IsLoadingScreenActive()) return;
  if (_context.CloseDialog) return _context.CloseDialog();
  if (_ui->IsCancelButtonActive() || _ui->IsHomeButtonActive()) StepBack();
}

// ---- The way out ----

void ClothingDesignerView::Close() {
  FlowParameters result{
      {"RELOAD_PROBE_POSITION", true}, {"CLOTHING_DESIGNER_SUCCESS", false}, {"CHARACTER_ID", _context.Character}};
  if (DesignerTransition::Execute(_closeFlowAction, std::move(result), _loadingScreenID, _context.Kept))
    _canvasGroup->SetInteractable(false);
}

// Whoever reports on the visit looks at the garment while the screen closes: all of it goes after that.
void ClothingDesignerView::OnViewClosed() {
  View::OnViewClosed();
  if (_previousScene) Scenes::SetActive(_previousScene);
  const bool hasBegun = _context.HasBegun;
  End();
  SavedDesigns::Forget();  // whatever has closed the screen: outfits change from now on
  if (hasBegun) BegunDesign::Forget();
  RecordStore::Commit();
}

void ClothingDesignerView::OnDestroyed() {
  View::OnDestroyed();
  End();
}

void ClothingDesignerView::End() {
  RecordStore::Committing.RemoveAll(this);
  _designer = nullptr;
  _machine = nullptr;
  _context = {};
}
