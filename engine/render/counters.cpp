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
  static std::map<std::string, Counter, std::less<>> s_all = [] {
    std::map<std::string, Counter, std::less<>> all;
    all["Draw Calls Count"] = {[] { return double(Painter::Get().Frame.Draws + Painter::Get().Frame.ShadowDraws); }};
    all["Total Batches Count"] = {[] { return double(Painter::Get().Frame.Draws); }};
    all["SetPass Calls Count"] = {[] { return double(Painter::Get().Frame.ProgramChanges); }};
    all["Triangles Count"] = {[] { return double(Painter::Get().Frame.Triangles); }};
    all["Vertices Count"] = {[] { return double(Painter::Get().Frame.Triangles) * 3; }};
    return all;
  }();
  return s_all;
}
}  // namespace

void Counters::Add(std::string name, std::function<double()> measure) { All()[std::move(name)] = {std::move(measure)}; }

void Counters::EndFrame() {
  constexpr int framesWatched = 60;
  for (auto& [name, counter] : All())
    if (counter.Unread++ < framesWatched) counter.Value = counter.Measure();
}

std::optional<double> Counters::LastFrame(std::string_view name) {
  auto known = All().find(name);
  if (known == All().end()) return {};
  if (known->second.Unread > 60) known->second.Value = known->second.Measure();
  known->second.Unread = 0;
  return known->second.Value;
}
