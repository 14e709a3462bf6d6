#include "render/counters.h"

#include <map>

#include "render/painter.h"
#include "render/quality.h"

namespace {
constexpr int FramesWatched = 60;

struct Counter {
  std::function<double()> Measure;
  double Value = 0;
  int Unread = FramesWatched;  // frames
};

// As the last frame left them.
Painter::Numbers s_drawn;
Gl::Holdings s_held;

double HeldBytes() { return double(s_held.TextureBytes + s_held.TargetBytes + s_held.BufferBytes); }

double OwnBytes();

std::map<std::string, Counter, std::less<>>& All() {
  static std::map<std::string, Counter, std::less<>> s_all = {
      {"Draw Calls Count", {[] { return double(s_drawn.Draws + s_drawn.ShadowDraws); }}},
      {"Total Batches Count", {[] { return double(s_drawn.Draws); }}},
      {"Material Switch Count", {[] { return double(s_drawn.ProgramChanges); }}},
      {"Shadow Casters Count", {[] { return double(s_drawn.ShadowDraws); }}},
      {"Triangles Count", {[] { return double(s_drawn.Triangles); }}},
      {"Vertices Count", {[] { return double(s_drawn.Vertices); }}},
      {"Shadow Vertices Count", {[] { return double(s_drawn.ShadowVertices); }}},
      {"Pixels Count", {[] { return double(s_drawn.Pixels); }}},
      {"Smoothed Pixels Count", {[] { return double(s_drawn.SmoothedPixels); }}},
      {"Samples Per Pixel", {[] { return double(Quality::SamplesDrawn()); }}},
      {"Used Textures Count", {[] { return double(s_held.Textures); }}},
      {"Used Textures Bytes", {[] { return double(s_held.TextureBytes); }}},
      {"Render Textures Count", {[] { return double(s_held.Targets); }}},
      {"Render Textures Bytes", {[] { return double(s_held.TargetBytes); }}},
      {"Render Textures Changes Count", {[] { return double(s_held.TargetChanges); }}},
      {"Used Buffers Count", {[] { return double(s_held.Buffers); }}},
      {"Used Buffers Bytes", {[] { return double(s_held.BufferBytes); }}},
      {"Vertex Buffer Upload In Frame Count", {[] { return double(s_held.VertexUploads); }}},
      {"Vertex Buffer Upload In Frame Bytes", {[] { return double(s_held.VertexBytes); }}},
      {"Index Buffer Upload In Frame Count", {[] { return double(s_held.IndexUploads); }}},
      {"Index Buffer Upload In Frame Bytes", {[] { return double(s_held.IndexBytes); }}},
      {"Graphics Used Memory", {&HeldBytes}},
      {"Graphics Reserved Memory", {&HeldBytes}},
      {"Profiler Used Memory", {&OwnBytes}},
      {"Profiler Reserved Memory", {&OwnBytes}},
  };
  return s_all;
}

double OwnBytes() {
  constexpr size_t links = 4 * sizeof(void*);  // of an entry to its neighbours
  size_t bytes = 0;
  for (const auto& [name, counter] : All()) bytes += links + sizeof(name) + sizeof(counter) + name.capacity();
  return double(bytes);
}
}  // namespace

void Counters::Add(std::string name, std::function<double()> measure) { All()[std::move(name)] = {std::move(measure)}; }

void Counters::EndFrame() {
  s_drawn = Painter::Get().Frame;
  Gl::Holdings& held = Gl::Held;
  s_held = held;
  held.Uploads = held.VertexUploads = held.IndexUploads = held.TargetChanges = 0;
  held.VertexBytes = held.IndexBytes = 0;
  for (auto& [name, counter] : All())
    if (counter.Unread < FramesWatched) {
      ++counter.Unread;
      counter.Value = counter.Measure();
    }
}

std::optional<double> Counters::LastFrame(std::string_view name) {
  auto known = All().find(name);
  if (known == All().end()) return {};
  Counter& counter = known->second;
  if (counter.Unread >= FramesWatched) counter.Value = counter.Measure();
  counter.Unread = 0;
  return counter.Value;
}
