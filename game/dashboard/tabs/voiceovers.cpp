// The tab "Voiceover": all lines of the narrator to listen to, one after the other or as they come, in any language;
// which map names each; how many wait; those that were heard; and the name of the one in play over every screen.
#include <algorithm>

#include "assets/assets.h"
#include "assets/template.h"
#include "audio/audio_source.h"
#include "canvas/drop_down.h"
#include "canvas/label.h"
#include "canvas/toggle.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/audio_video/voiceovers/voiceover_maps.h"
#include "game/audio_video/voiceovers/voiceover_player.h"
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
  void Previous() { Step(_all->Previous()); }
  void Next() { Step(_all->Next()); }
  void PlayAny();
  void TakeAllBack();
  void ForgetAll();

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  struct Line {
    Handle<VoiceoverResource> Voiceover;
    Ref<SceneObject> Shown, Checkmark;
    bool WasHeard = false;    // before it was said last
    Ref<AudioSource> Source;  // that speaks it now
  };
  void ShowPlayer(bool isShown);
  void AddHistory(const VoiceoverHistory::HistoryData& data);
  void OnVoiceoverStarted(const ManagedVoiceover& voiceover);
  void Tap(const VoiceoverResource& voiceover);
  void Play(Line& line);
  void Step(const Handle<VoiceoverResource>& next);
  Line* Find(const VoiceoverResource& voiceover);
  void OnSpoken(Ref<VoiceoverResource> voiceover);
  static void SetProgress(const Line& line, float share);

  Ref<Button> _playerButton, _historyButton;
  Ref<SceneObject> _voPlayer, _voHistory, _playerTemplate, _historyTemplate;
  Ref<DropDown> _dropdown;
  Ref<Label> _playingText;
  Ref<Toggle> _historyToggle, _osdToggle;
  std::string _selectedLanguage;  // none: the game's
  std::vector<Line> _lines;
  Handle<VoiceoverSequence> _all = MakeAsset<VoiceoverSequence>("All lines");
  Ref<Label> _waitingText;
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
  type.Field("WaitingText", &VoiceoverTabController::_waitingText);
  type.Field("HistoryToggle", &VoiceoverTabController::_historyToggle);
  type.Field("OSDToggle", &VoiceoverTabController::_osdToggle);
  type.Method("PlayerButtonPressed", &VoiceoverTabController::PlayerButtonPressed);
  type.Method("HistoryButtonPressed", &VoiceoverTabController::HistoryButtonPressed);
  type.Method("OnHistoryToggleChanged", &VoiceoverTabController::OnHistoryToggleChanged);
  type.Method("OnOSDToggleChanged", &VoiceoverTabController::OnOSDToggleChanged);
  type.Method("DropdownValueChanged", &VoiceoverTabController::DropdownValueChanged);
  type.Method("Previous", &VoiceoverTabController::Previous);
  type.Method("Next", &VoiceoverTabController::Next);
  type.Method("PlayAny", &VoiceoverTabController::PlayAny);
  type.Method("TakeAllBack", &VoiceoverTabController::TakeAllBack);
  type.Method("ForgetAll", &VoiceoverTabController::ForgetAll);
}

// The names of the maps that it stands in.
template <class Map>
static std::string MapsOf(const VoiceoverResource& line, const std::vector<Handle<Map>>& maps) {
  std::string names;
  for (const Handle<Map>& map : maps)
    if (map->Contains(line)) names += map->Name() + " ";
  return names;
}

void VoiceoverTabController::OnWake() {
  _historyToggle->SetQuietly(History().IsTracking);
  _osdToggle->SetQuietly(bool(s_onScreenDisplay));
  std::vector<std::string> locales{"Default"};
  if (const auto localization = CoreServices::Get<ILocalizationService>())
    for (const Locale& locale : localization->SupportedLocales()) locales.push_back(locale.ID());
  _dropdown->SetOptions(std::move(locales));

  const auto tagMaps = Packaged::FindAll<TagVoiceoverMapAsset>("");
  const auto intMaps = Packaged::FindAll<IntVoiceoverMapAsset>("");
  for (const Handle<VoiceoverResource>& voiceover : Packaged::FindAll<VoiceoverResource>("Voiceovers")) {
    if (dynamic_cast<VoiceoverResourceCollection*>(voiceover.Get())) continue;
    SceneObject& shown = Copy(*_playerTemplate, {.Parent = _playerTemplate->Parent()});
    shown.SetName(voiceover->Name());
    shown.Find("Word")->GetComponent<Label>()->SetText(voiceover->Name());
    shown.Find("Map")->GetComponent<Label>()->SetText(MapsOf(*voiceover, tagMaps) + MapsOf(*voiceover, intMaps));
    shown.GetComponent<Button>()->Clicked.Add(this, [this, voiceover] { Tap(*voiceover); });
    const Ref<SceneObject> checkmark = shown.Find("Heard");
    checkmark->SetActive(History().Contains(voiceover->Name()));
    shown.SetActive(true);
    _lines.push_back({voiceover, shown, checkmark});
    _all->Voiceovers.push_back(voiceover);
  }
  _all->Previous();  // the first step leads to the first line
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

VoiceoverTabController::Line* VoiceoverTabController::Find(const VoiceoverResource& voiceover) {
  const auto line = std::ranges::find_if(_lines, [&](const Line& one) { return one.Voiceover->Equals(voiceover); });
  return line == _lines.end() ? nullptr : &*line;
}

void VoiceoverTabController::OnVoiceoverStarted(const ManagedVoiceover& voiceover) {
  Line* line = Find(*voiceover.Resource);
  if (!line) return;
  line->WasHeard = line->Checkmark->IsActive();
  if (voiceover.IsIgnored()) return;
  line->Checkmark->SetActive(true);
  line->Source = voiceover.Source();
  VoiceoverManager::Instance().AddCallback(voiceover.Clip()->Name(),
                                           {.OnEnd = {this, &VoiceoverTabController::OnSpoken}});
}

// Whoever waits is taken back.
void VoiceoverTabController::Tap(const VoiceoverResource& voiceover) {
  VoiceoverManager& manager = VoiceoverManager::Instance();
  Line& line = *Find(voiceover);
  if (std::ranges::count(manager.Waiting(), line.Voiceover) == 0) return Play(line);
  manager.CancelDelayed(voiceover);
  manager.CancelQueued(voiceover);
}

void VoiceoverTabController::Play(Line& line) {
  _all->SetCurrent(*line.Voiceover);
  VoiceoverManager& manager = VoiceoverManager::Instance();
  manager.Play(line.Voiceover,
               {// This says nothing about the game.
                .OnStart = {this, [&line] { line.Checkmark->SetActive(line.WasHeard); }},
                // It may be played again at once.
                .OnEnd = {this, [&manager, &line] { manager.ClearSpecificVOFromCache(*line.Voiceover); }},
                .Locale = _selectedLanguage});
}

void VoiceoverTabController::OnSpoken(Ref<VoiceoverResource> voiceover) {
  Line& line = *Find(*voiceover);
  line.Source = nullptr;
  SetProgress(line, 0);
}

void VoiceoverTabController::Step(const Handle<VoiceoverResource>& next) {
  if (!next) return;
  VoiceoverManager::Instance().Stop();
  Play(*Find(*next));
}

void VoiceoverTabController::PlayAny() {
  std::vector<Handle<AddressedVoiceover>> lines;
  for (const Line& line : _lines)
    if (const auto addressed = line.Voiceover.As<AddressedVoiceover>()) lines.push_back(addressed);
  if (const auto line = VoiceoverIntegrationUtilities::PlayRandomVO(lines)) _playingText->SetText(line->Name());
}

void VoiceoverTabController::TakeAllBack() {
  VoiceoverManager::Instance().ClearDelayed();
  VoiceoverManager::Instance().ClearQueued();
}

void VoiceoverTabController::ForgetAll() {
  VoiceoverManager::Instance().UnloadAllVoiceovers(true);
  for (Line& line : _lines) {
    line.Source = nullptr;
    SetProgress(line, 0);
  }
}

void VoiceoverTabController::OnUpdate() {
  _waitingText->SetText("Take back: " + std::to_string(VoiceoverManager::Instance().Waiting().size()));
  for (const Line& line : _lines) {
    const Handle<AudioClip> clip = line.Source ? line.Source->Clip() : Handle<AudioClip>();
    if (clip && clip->Length() > 0) SetProgress(line, float(line.Source->Time() / clip->Length()));
  }
}

void VoiceoverTabController::SetProgress(const Line& line, float share) {
  line.Shown->Find("Fill")->GetComponent<CanvasRect>()->SetAnchorMax({share, 1});
}
