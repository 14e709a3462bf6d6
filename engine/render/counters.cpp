#include "render/counters.h"

#include <map>

#include "render/painter.h"

namespace {
struct Counter {
  std::function<double()> Measure;
  double Value = 0;
  int Unread = 1000;  // frames
};

std::map<std::string, Counter, std::less<>>& All() {
  const Painter::Numbers& frame = Painter::Get().Frame;
  const Gl::Holdings& held = Gl::Held;
  static std::map<std::string, Counter, std::less<>> s_all = {
      {"Draw Calls Count", {[&] { return double(frame.Draws + frame.ShadowDraws); }}},
      {"Total Batches Count", {[&] { return double(frame.Draws); }}},
      {"Material Switch Count", {[&] { return double(frame.ProgramChanges); }}},
      {"Shadow Casters Count", {[&] { return double(frame.ShadowDraws); }}},
      {"Triangles Count", {[&] { return double(frame.Triangles); }}},
      {"Vertices Count", {[&] { return double(frame.Triangles) * 3; }}},
      {"Used Textures Count", {[&] { return double(held.Textures); }}},
      {"Used Textures Bytes", {[&] { return double(held.TextureBytes); }}},
      {"Render Textures Count", {[&] { return double(held.Targets); }}},
      {"Render Textures Bytes", {[&] { return double(held.TargetBytes); }}},
      {"Render Textures Changes Count", {[&] { return double(held.TargetChanges); }}},
      {"Used Buffers Count", {[&] { return double(held.Buffers); }}},
      {"Used Buffers Bytes", {[&] { return double(held.BufferBytes); }}},
      {"Vertex Buffer Upload In Frame Count", {[&] { return double(held.Uploads); }}},
      {"Vertex Buffer Upload In Frame Bytes", {[&] { return double(held.UploadedBytes); }}},
      {"Index Buffer Upload In Frame Count", {[] { return 0.0; }}},  // indices come with their vertices
      {"Index Buffer Upload In Frame Bytes", {[] { return 0.0; }}},
      {"Graphics Used Memory", {[&] { return double(held.TextureBytes + held.TargetBytes + held.BufferBytes); }}},
      {"Graphics Reserved Memory", {[&] { return double(held.TextureBytes + held.TargetBytes + held.BufferBytes); }}},
  };
  return s_all;
}
}  // namespace

void Counters::Add(std::string name, std::function<double()> measure) { All()[std::move(name)] = {std::move(measure)}; }

void Counters::EndFrame() {
  constexpr int framesWatched = 60;
  for (auto& [name, counter] : All())
    if (counter.Unread++ < framesWatched) counter.Value = counter.Measure();
  Gl::Held.Uploads = Gl::Held.TargetChanges = 0;
  Gl::Held.UploadedBytes = 0;
}

std::optional<double> Counters::LastFrame(std::string_view name) {
  auto known = All().find(name);
  if (known == All().end()) return {};
  if (known->second.Unread > 60) known->second.Value = known->second.Measure();
  known->second.Unread = 0;
  return known->second.Value;
}
