// The tab "Voiceover": all lines of the narrator to listen to, in any language, those that were heard, and the name of
// the one in play over every screen.
#include <algorithm>

#include "assets/assets.h"
#include "assets/template.h"
#include "audio/audio_source.h"
#include "canvas/drop_down.h"
#include "canvas/label.h"
#include "canvas/toggle.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "loop/session.h"
#include "object/date_time.h"
#include "object/type.h"
#include "scene/scenes.h"

// What was said since somebody wanted to know. It works on while no tab is open.
struct VoiceoverHistory : Object {
  struct HistoryData {
    std::string Name, LocaleOverride, TimeString;
  };
  std::vector<HistoryData> HistoryDatas;
  Event<const HistoryData&> VoiceoverAdded;
  bool IsTracking = false;

  void SetTracking(bool isTracking);
  bool Contains(const std::string& name) const {
    return std::ranges::count(HistoryDatas, name, &HistoryData::Name) > 0;
  }

 private:
  void OnVoiceoverStarted(const ManagedVoiceover& voiceover);
};

namespace {
std::unique_ptr<VoiceoverHistory> s_history;
Ref<SceneObject> s_onScreenDisplay;
const SessionReset s_historyReset([] {
  s_history.reset();
  s_onScreenDisplay = nullptr;
});

VoiceoverHistory& History() {
  if (!s_history) s_history = std::make_unique<VoiceoverHistory>();
  return *s_history;
}
}  // namespace

void VoiceoverHistory::SetTracking(bool isTracking) {
  IsTracking = isTracking;
  isTracking ? VoiceoverManager::VoiceoverStarted.Add(this, &VoiceoverHistory::OnVoiceoverStarted)
             : VoiceoverManager::VoiceoverStarted.Remove(this, &VoiceoverHistory::OnVoiceoverStarted);
}

void VoiceoverHistory::OnVoiceoverStarted(const ManagedVoiceover& voiceover) {
  HistoryDatas.push_back(
      {voiceover.Resource->Name(), voiceover.LocaleOverride(), DateTime::Now().ToLocal().Format("h:mm:ss tt")});
  VoiceoverAdded(HistoryDatas.back());
}

class VoiceoverTabController : public Component {
  DESCRIBED;

 public:
  void PlayerButtonPressed() { ShowPlayer(true); }
  void HistoryButtonPressed() { ShowPlayer(false); }
  void OnHistoryToggleChanged(bool isOn) { History().SetTracking(isOn); }
  void OnOSDToggleChanged(bool isOn);
  void DropdownValueChanged(int option);

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  struct Line {
    Handle<VoiceoverResource> Voiceover;
    Ref<SceneObject> Shown, Checkmark;
    int Asked = 0, Playing = 0;  // by its button: requests that have not ended, and those that have begun
  };
  void ShowPlayer(bool isShown);
  void AddHistory(const VoiceoverHistory::HistoryData& data);
  void OnVoiceoverStarted(const ManagedVoiceover& voiceover);
  void Play(size_t line);
  void OnEnd(Line& line);
  static void SetProgress(const Line& line, float share);

  Ref<Button> _playerButton, _historyButton;
  Ref<SceneObject> _voPlayer, _voHistory, _playerTemplate, _historyTemplate;
  Ref<DropDown> _dropdown;
  Ref<Label> _playingText;
  Ref<Toggle> _historyToggle, _osdToggle;
  std::string _selectedLanguage;  // none: the game's
  std::vector<Line> _lines;
};

class VoiceoverOnScreenDisplay : public Component {
 protected:
  void OnWake() override {
    VoiceoverManager::VoiceoverStarted.Add(this, &VoiceoverOnScreenDisplay::OnStarted);
    VoiceoverManager::VoiceoverEnded.Add(this, &VoiceoverOnScreenDisplay::OnEnded);
  }

 private:
  void OnStarted(const ManagedVoiceover& voiceover) { GetBelow<Label>()->SetText(voiceover.Resource->Name()); }
  void OnEnded() { GetBelow<Label>()->SetText(""); }
};

TYPE(VoiceoverOnScreenDisplay, "Vantor.Voiceovers.Debugging.VoiceoverOnScreenDisplay") { type.Base<Component>(); }
TYPE(VoiceoverTabController, "Vantor.Voiceovers.Debugging.VoiceoverTabController") {
  type.Base<Component>();
  type.Field("PlayerButton", &VoiceoverTabController::_playerButton);
  type.Field("HistoryButton", &VoiceoverTabController::_historyButton);
  type.Field("VoPlayer", &VoiceoverTabController::_voPlayer);
  type.Field("VoHistory", &VoiceoverTabController::_voHistory);
  type.Field("PlayerTemplate", &VoiceoverTabController::_playerTemplate);
  type.Field("HistoryTemplate", &VoiceoverTabController::_historyTemplate);
  type.Field("Dropdown", &VoiceoverTabController::_dropdown);
  type.Field("PlayingText", &VoiceoverTabController::_playingText);
  type.Field("HistoryToggle", &VoiceoverTabController::_historyToggle);
  type.Field("OSDToggle", &VoiceoverTabController::_osdToggle);
  type.Method("PlayerButtonPressed", &VoiceoverTabController::PlayerButtonPressed);
  type.Method("HistoryButtonPressed", &VoiceoverTabController::HistoryButtonPressed);
  type.Method("OnHistoryToggleChanged", &VoiceoverTabController::OnHistoryToggleChanged);
  type.Method("OnOSDToggleChanged", &VoiceoverTabController::OnOSDToggleChanged);
  type.Method("DropdownValueChanged", &VoiceoverTabController::DropdownValueChanged);
}

void VoiceoverTabController::OnWake() {
  _historyToggle->SetQuietly(History().IsTracking);
  _osdToggle->SetQuietly(bool(s_onScreenDisplay));
  std::vector<std::string> locales{"Default"};
  if (const auto localization = CoreServices::Get<ILocalizationService>())
    for (const Locale& locale : localization->SupportedLocales()) locales.push_back(locale.ID());
  _dropdown->SetOptions(std::move(locales));

  for (const Handle<VoiceoverResource>& voiceover : Packaged::FindAll<VoiceoverResource>("Voiceovers")) {
    if (dynamic_cast<VoiceoverResourceCollection*>(voiceover.Get())) continue;
    SceneObject& shown = Copy(*_playerTemplate, {.Parent = _playerTemplate->Parent()});
    shown.SetName(voiceover->Name());
    shown.Find("Word")->GetComponent<Label>()->SetText(voiceover->Name());
    shown.GetComponent<Button>()->Clicked.Add(this, [this, line = _lines.size()] { Play(line); });
    const Ref<SceneObject> checkmark = shown.Find("Heard");
    checkmark->SetActive(History().Contains(voiceover->Name()));
    shown.SetActive(true);
    _lines.push_back({voiceover, shown, checkmark});
  }
  for (const VoiceoverHistory::HistoryData& data : History().HistoryDatas) AddHistory(data);
  History().VoiceoverAdded.Add(this, &VoiceoverTabController::AddHistory);
  VoiceoverManager::VoiceoverStarted.Add(this, &VoiceoverTabController::OnVoiceoverStarted);
  ShowPlayer(false);
}

// The button of what is shown cannot be pressed.
void VoiceoverTabController::ShowPlayer(bool isShown) {
  _voPlayer->SetActive(isShown);
  _voHistory->SetActive(!isShown);
  _playerButton->SetInteractable(!isShown);
  _historyButton->SetInteractable(isShown);
}

void VoiceoverTabController::AddHistory(const VoiceoverHistory::HistoryData& data) {
  SceneObject& shown = Copy(*_historyTemplate, {.Parent = _historyTemplate->Parent()});
  shown.SetIndex(0);
  const std::string locale = data.LocaleOverride.empty() ? "" : "   [" + data.LocaleOverride + "]";
  shown.Find("Word")->GetComponent<Label>()->SetText(data.Name + locale);
  shown.Find("Time")->GetComponent<Label>()->SetText(data.TimeString);
  shown.SetActive(true);
  _playingText->SetText(data.Name + " (" + (data.LocaleOverride.empty() ? "Default" : data.LocaleOverride) + ")");
}

void VoiceoverTabController::OnOSDToggleChanged(bool isOn) {
  if (s_onScreenDisplay) DestroyNow(s_onScreenDisplay);
  const Handle<Template> display =
      isOn ? Packaged::Find<Template>("UI/Dashboard/VoiceoverDisplay") : Handle<Template>();
  if (!display) return;
  s_onScreenDisplay = Copy(display->Root());
  Scenes::KeepAcrossLoads(*s_onScreenDisplay);
}

void VoiceoverTabController::DropdownValueChanged(int option) {
  _selectedLanguage = option == 0 ? "" : _dropdown->Options()[size_t(option)];
}

// One that was started here says nothing about the game.
void VoiceoverTabController::OnVoiceoverStarted(const ManagedVoiceover& voiceover) {
  for (const Line& line : _lines)
    if (line.Asked == 0 && line.Voiceover->Name() == voiceover.Resource->Name()) line.Checkmark->SetActive(true);
}

void VoiceoverTabController::Play(size_t line) {
  ++_lines[line].Asked;
  VoiceoverManager::Instance().Play(_lines[line].Voiceover,
                                    {.OnStart = {this, [this, line] { ++_lines[line].Playing; }},
                                     .OnEnd = {this, [this, line] { OnEnd(_lines[line]); }},
                                     .Locale = _selectedLanguage});
}

void VoiceoverTabController::OnEnd(Line& line) {
  VoiceoverManager::Instance().ClearSpecificVOFromCache(*line.Voiceover);  // it may be played again at once
  --line.Asked;
  line.Playing = std::max(line.Playing - 1, 0);
  SetProgress(line, 0);
}

void VoiceoverTabController::OnUpdate() {
  const Ref<AudioSource> narrator = AudioManager::Instance().NarratorAudioSource();
  const Handle<AudioClip> clip = narrator ? narrator->Clip() : Handle<AudioClip>();
  if (!clip || clip->Length() <= 0) return;
  for (const Line& line : _lines)
    if (line.Playing > 0) SetProgress(line, float(narrator->Time() / clip->Length()));
}

void VoiceoverTabController::SetProgress(const Line& line, float share) {
  line.Shown->Find("Fill")->GetComponent<CanvasRect>()->SetAnchorMax({share, 1});
}
