// What testers see of the statistics: the tab in which they choose, and the overlay in the game.
#include <algorithm>
#include <cmath>
#include <deque>
#include <numeric>
#include <regex>

#include "canvas/label.h"
#include "canvas/text_field.h"
#include "canvas/toggle.h"
#include "data/files.h"
#include "data/text.h"
#include "game/core/services/format.h"
#include "game/dashboard/dashboard.h"
#include "game/dashboard/tabs/statistics.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/screen.h"
#include "scene/scenes.h"

class StatisticsTabLayout : public Component {
  DESCRIBED;

 public:
  void OnEnableOnLaunchValueChanged(bool flag);
  void OnStatisticUIButtonHit();
  void OnSetDefaultProfilersButtonHit();
  void Hide();

 protected:
  void OnWake() override;

 private:
  void OnButtonToggled(bool isToggled, const std::string& id);
  void ShowInGame();

  Ref<SceneObject> _row, _button;  // switched off: each recorder has a copy of the button, and two of them share a row
  Ref<TextField> _setSamplingSize;
  Ref<Toggle> _showStatsOnLaunch;
  std::vector<std::string> _watchedProfilers;
};

class StatisticsOverlay : public Component {
  DESCRIBED;

 public:
  void OnSnapShotButtonPressed();

 protected:
  void OnUpdate() override;

 private:
  void UpdateVisuals();
  void ShowAverage();

  Ref<SceneObject> _dataLabel;  // switched off: "Name", and beside it "Number"
  Ref<Label> _averageFps;
  std::vector<std::string> _ids;  // that are shown
  std::vector<Ref<Label>> _numbers;
  std::deque<float> _fpsValuesOverTime;
  int _counter = 0;  // of the next picture
};

TYPE(StatisticsTabLayout, "Vantor.Debugging.Dashboard.StatisticsTabLayout") {
  type.Base<Component>();
  type.Field("Row", &StatisticsTabLayout::_row);
  type.Field("Button", &StatisticsTabLayout::_button);
  type.Field("SetSamplingSize", &StatisticsTabLayout::_setSamplingSize);
  type.Field("ShowStatsOnLaunch", &StatisticsTabLayout::_showStatsOnLaunch);
  type.Method("OnEnableOnLaunchValueChanged", &StatisticsTabLayout::OnEnableOnLaunchValueChanged);
  type.Method("OnStatisticUIButtonHit", &StatisticsTabLayout::OnStatisticUIButtonHit);
  type.Method("OnSetDefaultProfilersButtonHit", &StatisticsTabLayout::OnSetDefaultProfilersButtonHit);
  type.Method("Hide", &StatisticsTabLayout::Hide);
}
TYPE(StatisticsOverlay, "Vantor.Debugging.Dashboard.Statistics.StatisticsOverlay") {
  type.Base<Component>();
  type.Field("DataLabel", &StatisticsOverlay::_dataLabel);
  type.Field("AverageFps", &StatisticsOverlay::_averageFps);
  type.Method("OnSnapShotButtonPressed", &StatisticsOverlay::OnSnapShotButtonPressed);
}

void StatisticsTabLayout::OnWake() {
  const Ref<StatisticsTab> tab = Dashboard::GetContent<StatisticsTab>();
  _showStatsOnLaunch->SetQuietly(tab && tab->GetPrewarmState());
  _setSamplingSize->SetQuietly(std::to_string(Statistics::SamplingSize));
  _watchedProfilers = Statistics::GetProfilerIds();
  static const std::regex s_newWord("([a-z])([A-Z])");
  Ref<SceneObject> row;
  for (const Statistics::Recorder& recorder : Statistics::Recorders()) {
    const std::string id = recorder.FullName();
    if (!row || row->ChildCount() == 2) row = Copy(*_row, {.Parent = _row->Parent()});
    row->SetActive(true);
    SceneObject& button = Copy(*_button, {.Parent = row});
    button.SetName(recorder.ClassName);
    button.GetBelow<Label>(Inactive::Include)->SetText(std::regex_replace(recorder.ClassName, s_newWord, "$1 $2"));
    const Ref<Toggle> toggle = button.GetComponent<Toggle>();
    toggle->SetQuietly(std::ranges::count(_watchedProfilers, id) > 0);
    toggle->ValueChanged.Add(this, [this, id](bool isToggled) { OnButtonToggled(isToggled, id); });
    button.SetActive(true);
  }
}

void StatisticsTabLayout::OnButtonToggled(bool isToggled, const std::string& id) {
  std::erase(_watchedProfilers, id);
  if (isToggled) _watchedProfilers.push_back(id);
}

void StatisticsTabLayout::OnEnableOnLaunchValueChanged(bool flag) {
  const Ref<StatisticsTab> tab = Dashboard::GetContent<StatisticsTab>();
  if (!tab) return;
  if (!flag) return tab->ClearLaunchValues();
  if (!_watchedProfilers.empty()) tab->SetLaunchValues(_watchedProfilers);
}

void StatisticsTabLayout::OnStatisticUIButtonHit() {
  Statistics::UpdateProfilerList(_watchedProfilers);
  ShowInGame();
}

void StatisticsTabLayout::OnSetDefaultProfilersButtonHit() {
  Statistics::EnableDefaultOptions();
  ShowInGame();
}

void StatisticsTabLayout::Hide() {
  Statistics::StopAllProfilers();
  Statistics::DestroyVisuals();
}

void StatisticsTabLayout::ShowInGame() {
  Statistics::SetSamplingSize(_setSamplingSize->Text());
  Statistics::SetupVisualOverlay();
  if (_showStatsOnLaunch->IsOn()) OnEnableOnLaunchValueChanged(true);
  Dashboard::Current()->Deactivate();
}

void StatisticsOverlay::UpdateVisuals() {
  if (_ids == Statistics::GetProfilerIds()) return;
  _ids = Statistics::GetProfilerIds();
  for (const Ref<Label>& number : std::exchange(_numbers, {})) DestroyLater(number->OwnObject().Parent());
  for (const Statistics::Recorder& recorder : Statistics::Recorders()) {
    if (!std::ranges::count(_ids, recorder.FullName())) continue;
    SceneObject& row = Copy(*_dataLabel, {.Parent = _dataLabel->Parent()});
    row.SetName(recorder.ClassName);
    row.Find("Name")->GetComponent<Label>()->SetText(recorder.Key + std::string(recorder.IsMemory ? " (MB)" : ""));
    _numbers.push_back(row.Find("Number")->GetComponent<Label>());
    row.SetActive(true);
  }
}

void StatisticsOverlay::OnUpdate() {
  UpdateVisuals();
  for (const Ref<Label>& number : _numbers)
    number->SetText(Statistics::GetUpdatedDataForId("Vantor.Debugging.Dashboard.Statistics.Profilers." +
                                                    number->OwnObject().Parent()->Name()));
  ShowAverage();
}

void StatisticsOverlay::ShowAverage() {
  if (Time::RawDelta() <= 0) return;
  _fpsValuesOverTime.push_back(1 / Time::RawDelta());
  while (_fpsValuesOverTime.size() > 1 && _fpsValuesOverTime.size() >= size_t(Statistics::SamplingSize))
    _fpsValuesOverTime.pop_front();
  const double sum = std::accumulate(_fpsValuesOverTime.begin(), _fpsValuesOverTime.end(), 0.0);
  const double average = sum / double(_fpsValuesOverTime.size());
  _averageFps->SetText(NumberText(std::nearbyint(average * 1000) / 1000));
}

// Pictures of earlier runs stay.
void StatisticsOverlay::OnSnapShotButtonPressed() {
  const auto name = [&] { return Format("StatisticsSnapShot_{0}_{1}.png", Scenes::Active().Name(), _counter); };
  while (Files::Exists(Files::JoinInside(Files::Path(Folder::Persistent), name()))) ++_counter;
  Screen::Save(name());
  ++_counter;
}
