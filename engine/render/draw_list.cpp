#include "render/draw_list.h"

#include <algorithm>
#include <cstring>

#include "loop/session.h"
#include "render/material.h"

// A number that sorts like the float.
static uint32_t Sortable(float value) {
  uint32_t bits;
  std::memcpy(&bits, &value, sizeof bits);
  return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
}

static Handle<Material> s_grey;
static const EnginePart s_part(
    80, [] {}, [] { s_grey = nullptr; });

static const Material& PlainGrey() {
  if (!s_grey) {
    s_grey = Material::Make("surface");
    s_grey->Set("_Color", Color{0.6f, 0.6f, 0.6f, 1});
  }
  return *s_grey;
}

void DrawList::Add(const Mesh& mesh, int subMesh, const Material& material, const Mat4& pose, const DrawOrder& order,
                   const DrawExtras& extras) {
  DrawItem item;
  item.Shape = &mesh;
  item.SubMesh = subMesh;
  item.Look = &material;
  item.Pose = pose;
  item.Order = order;
  item.Extras = extras;
  Add(item);
}

void DrawList::Add(const DrawItem& item) { AddKept(_own.emplace_back(item), item.Order, item.Order.Depth); }

void DrawList::AddKept(const DrawItem& item, const DrawOrder& order, float reach) {
  const Shader* shader = item.Look ? item.Look->GetShader().Get() : nullptr;
  if (!shader) {  // plain grey, so that the thing can still be seen and touched
    if (!item.Look || !PlainGrey().GetShader()) return;
    DrawItem& grey = _own.emplace_back(item);
    grey.Look = &PlainGrey();
    return AddKept(grey, order, reach);
  }
  if (shader->GetQueue() == Queue::Opaque) {
    _opaqueEntries.push_back({Sortable(reach), &item});
    return;
  }
  auto part = [](int value) { return uint64_t(std::clamp(value, -32768, 32767) + 32768); };
  uint64_t layer = shader->GetQueue() == Queue::Overlay ? 0xFFFF : part(order.Layer);
  _transparentEntries.push_back({layer << 48 | part(order.Order) << 32 | uint32_t(~Sortable(order.Depth)), &item});
}

void DrawList::Sort() {
  auto sorted = [](std::vector<Entry>& entries, std::vector<const DrawItem*>& into) {
    std::stable_sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) { return a.Key < b.Key; });
    into.clear();
    into.reserve(entries.size());
    for (const Entry& entry : entries) into.push_back(entry.Item);
  };
  sorted(_opaqueEntries, _opaque);
  sorted(_transparentEntries, _transparent);
}
