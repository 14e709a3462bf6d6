#include "render/draw_list.h"

#include <algorithm>
#include <cstring>

#include "render/material.h"

// A number that sorts like the float.
static uint32_t Sortable(float value) {
  uint32_t bits;
  std::memcpy(&bits, &value, sizeof bits);
  return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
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

bool DrawItem::IsOnFace() const { return Bones && Look && !Look->Get<Handle<Texture>>("_MainTex"); }

static Queue QueueOf(const Material& material) {
  return material.GetShader() ? material.GetShader()->GetQueue() : Queue::Opaque;
}

void DrawList::Add(const DrawItem& item) {
  if (item.Look) Add(_own.emplace_back(item), QueueOf(*item.Look), item.Order, item.Order.Depth);
}

void DrawList::AddKept(std::span<const DrawItem> parts, const DrawOrder& order, float reach) {
  Queue ofFirst = Queue::Opaque;
  for (const DrawItem& part : parts) {
    if (!part.Look) continue;
    Queue queue = QueueOf(*part.Look);
    if (part.SubMesh == 0) queue = ofFirst = std::max(ofFirst, queue);  // a sticker never comes before what it lies on
    Add(part, queue, order, reach);
  }
}

void DrawList::Add(const DrawItem& item, Queue queue, const DrawOrder& order, float reach) {
  if (queue == Queue::Opaque) {
    _opaqueEntries.push_back({Sortable(reach), &item});
    return;
  }
  auto part = [](int value) { return uint64_t(std::clamp(value, -32768, 32767) + 32768); };
  uint64_t layer = queue == Queue::Overlay ? 0xFFFF : part(order.Layer);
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
