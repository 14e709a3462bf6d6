#include "game/dashboard/tabs/statistics.h"

#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <fstream>

#include "assets/assets.h"
#include "audio/audio.h"
#include "data/text.h"
#include "game/persistence/saves/save_manager.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"
#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"
#include "render/counters.h"
#include "render/quality.h"
#include "scene/scenes.h"
#include "video/film_feed.h"

TYPE(StatisticsTab, "Vantor.Debugging.Dashboard.StatisticsTab") { type.Base<ContentTab>(); }

namespace Statistics {
int SamplingSize = 500;

namespace {
constexpr Recorder All[] = {
    {"AudioReservedMemoryRecorder", "Audio Reserved Memory", true},
    {"AudioUsedMemoryRecorder", "Audio Used Memory", true},
    {"DrawCallsCountRecorder", "Draw Calls Count"},
    {"GcReservedMemoryRecorder", "Heap Reserved Memory", true},
    {"GcUsedMemoryRecorder", "Heap Used Memory", true},
    {"GfxReservedMemoryRecorder", "Graphics Reserved Memory", true},
    {"GfxUsedMemoryRecorder", "Graphics Used Memory", true},
    {"IndexBufferUploadInFrameBytesRecorder", "Index Buffer Upload In Frame Bytes"},
    {"IndexBufferUploadInFrameCountRecorder", "Index Buffer Upload In Frame Count"},
    {"ProfilerReservedMemoryRecorder", "Profiler Reserved Memory", true},
    {"ProfilerUsedMemoryRecorder", "Profiler Used Memory", true},
    {"RenderTexturesBytesRecorder", "Render Textures Bytes"},
    {"RenderTexturesChangesCountRecorder", "Render Textures Changes Count"},
    {"RenderTexturesCountRecorder", "Render Textures Count"},
    {"MaterialSwitchCountRecorder", "Material Switch Count"},
    {"ShadowCastersCountRecorder", "Shadow Casters Count"},
    {"SystemUsedMemoryRecorder", "System Used Memory", true},
    {"TotalBatchesCountRecorder", "Total Batches Count"},
    {"TotalReservedMemoryRecorder", "Total Reserved Memory", true},
    {"TotalUsedMemoryRecorder", "Total Used Memory", true},
    {"TrianglesCountRecorder", "Triangles Count"},
    {"UsedBuffersBytesRecorder", "Used Buffers Bytes"},
    {"UsedBuffersCountRecorder", "Used Buffers Count"},
    {"UsedTexturesBytesRecorder", "Used Textures Bytes"},
    {"UsedTexturesCountRecorder", "Used Textures Count"},
    {"VertexBufferUploadInFrameBytesRecorder", "Vertex Buffer Upload In Frame Bytes"},
    {"VertexBufferUploadInFrameCountRecorder", "Vertex Buffer Upload In Frame Count"},
    {"VerticesCountRecorder", "Vertices Count"},
    {"VideoReservedMemoryRecorder", "Video Reserved Memory", true},
    {"VideoUsedMemoryRecorder", "Video Used Memory", true},
};

std::vector<std::string> s_profilers;
bool s_areStopped = false;
Ref<SceneObject> s_overlay;
const SessionReset s_statisticsReset([] {
  s_profilers.clear();
  s_areStopped = false;
  s_overlay = nullptr;
  SamplingSize = 500;
});

double HeapUsed() {
  const struct mallinfo2 heap = mallinfo2();
  return double(heap.uordblks + heap.hblkhd);
}
double HeapReserved() {
  const struct mallinfo2 heap = mallinfo2();
  return double(heap.arena + heap.hblkhd);
}
double SystemUsed() {
  size_t pages = 0;
  std::ifstream("/proc/self/statm") >> pages >> pages;  // the second one: what lies in memory
  return double(pages) * double(sysconf(_SC_PAGESIZE));
}
// Without a graphics chip its memory is a part of the heap.
double OnChip() { return Quality::HasGraphicsChip() ? Counters::LastFrame("Graphics Used Memory").value_or(0) : 0; }

// What the engine does not count itself.
void AddCounters() {
  static const bool s_isAdded = [] {
    Counters::Add("Heap Used Memory", &HeapUsed);
    Counters::Add("Heap Reserved Memory", &HeapReserved);
    Counters::Add("System Used Memory", &SystemUsed);
    Counters::Add("Total Used Memory", [] { return HeapUsed() + OnChip(); });
    Counters::Add("Total Reserved Memory", [] { return HeapReserved() + OnChip(); });
    for (const char* name : {"Audio Used Memory", "Audio Reserved Memory"})
      Counters::Add(name, [] { return double(Audio::BytesInUse()); });
    Counters::Add("Video Used Memory", [] { return double(FilmFeed::BytesHeld(false)); });
    Counters::Add("Video Reserved Memory", [] { return double(FilmFeed::BytesHeld(true)); });
    return true;
  }();
  (void)s_isAdded;
}

const Recorder* Find(std::string_view id) {
  const auto found = std::ranges::find(All, id, &Recorder::FullName);
  return found == std::end(All) ? nullptr : found;
}
}  // namespace

std::string Recorder::FullName() const {
  return std::string("Vantor.Debugging.Dashboard.Statistics.Profilers.") + ClassName;
}

std::span<const Recorder> Recorders() { return All; }

void SetSamplingSize(std::string_view text) {
  if (const std::optional<double> size = ParseNumber(text, NumberStyle::Any))
    SamplingSize = int(std::clamp(*size, 2.0, 1e6));
}

const std::vector<std::string>& GetProfilerIds() { return s_profilers; }

void UpdateProfilerList(const std::vector<std::string>& ids) {
  AddCounters();
  s_areStopped = false;
  s_profilers.clear();
  std::string unknown;
  for (const std::string& id : ids) {
    if (!Find(id)) {
      unknown += " \"" + id + '"';
    } else if (!std::ranges::count(s_profilers, id)) {
      s_profilers.push_back(id);
    }
  }
  if (!unknown.empty()) Log::Warning("There are no statistics called" + unknown);
}

void EnableDefaultOptions() {
  std::vector<std::string> ids;
  for (const char* key : {"Vertices Count", "Triangles Count", "Total Used Memory"})
    ids.push_back(std::ranges::find(All, std::string_view(key), &Recorder::Key)->FullName());
  UpdateProfilerList(ids);
}

std::string GetUpdatedDataForId(std::string_view id) {
  const Recorder* recorder = Find(id);
  if (!recorder) return {};
  const double value = s_areStopped ? 0 : Counters::LastFrame(recorder->Key).value_or(0);
  const double shown = recorder->IsMemory ? value / 1024 / 1024 : value;
  return NumberText(std::nearbyint(shown * 100) / 100);
}

void SetupVisualOverlay() {
  if (s_overlay) return;
  const Handle<Template> overlay = Packaged::Find<Template>("UI/Dashboard/StatisticsOverlay");
  if (!overlay) return Log::Error("There is no overlay for statistics");
  s_overlay = Copy(overlay->Root());
  Scenes::KeepAcrossLoads(*s_overlay);
}

void DestroyVisuals() {
  if (s_overlay) DestroyLater(std::exchange(s_overlay, nullptr));
}

void StopAllProfilers() { s_areStopped = true; }
}  // namespace Statistics

namespace {
constexpr const char* StatisticsTabSaveKey = "StatisticsSaveTabData";
}

void StatisticsTab::Load() {
  ContentTab::Load();
  if (!GetPrewarmState()) return;
  const Value saved = VantorJson::JSONDecode(SaveManager::Instance().Load(StatisticsTabSaveKey, ""));
  const auto ids = saved.IsNone() ? std::nullopt : ConvertValue<std::vector<std::string>>(saved);
  if (!ids) {
    ClearLaunchValues();
    return Log::Warning("The saved list of statistics could not be read, and is gone");
  }
  Statistics::UpdateProfilerList(*ids);
  Statistics::SetupVisualOverlay();
}

void StatisticsTab::SetLaunchValues(const std::vector<std::string>& valuesToSave) {
  ValueList names(valuesToSave.begin(), valuesToSave.end());
  SaveManager::Instance().Save(StatisticsTabSaveKey, *VantorJson::JSONEncode(Value(std::move(names))));
  UpdatePrewarmState(true);
}

void StatisticsTab::ClearLaunchValues() {
  UpdatePrewarmState(false);
  SaveManager::Instance().Remove(StatisticsTabSaveKey);
}
