#include "render/processor/picture_changes.h"

#include <algorithm>
#include <cstring>
#include <optional>

#include "render/light.h"
#include "render/material.h"
#include "render/mesh.h"
#include "render/models/mesh_store.h"
#include "render/processor/fingerprint.h"
#include "render/quality.h"

namespace {
constexpr PixelBox s_everywhere{Int2(0), Int2(1 << 20)};

// Where a box may be seen. One that reaches behind the eye may be seen anywhere.
PixelBox PlaceOf(const Bounds& box, const Mat4& toClip, Int2 size) {
  constexpr float margin = 2;  // pixels: coarse forms lie a little beside the true ones
  const Vec4 middle = toClip * Vec4(box.Center, 1);
  const Vec4 x = toClip[0] * box.Extents.x, y = toClip[1] * box.Extents.y, z = toClip[2] * box.Extents.z;
  Vec2 low(Unlimited), high(-Unlimited);
  for (int corner = 0; corner < 8; ++corner) {
    const Vec4 at = middle + (corner & 1 ? x : -x) + (corner & 2 ? y : -y) + (corner & 4 ? z : -z);
    if (!(at.w > 1e-3f)) return s_everywhere;
    low = glm::min(low, Vec2(at) / at.w), high = glm::max(high, Vec2(at) / at.w);
  }
  const Vec2 far(2);  // beyond the edges of the picture, where numbers may be too large for whole ones
  low = (glm::clamp(low, -far, far) * 0.5f + 0.5f) * Vec2(size) - margin;
  high = (glm::clamp(high, -far, far) * 0.5f + 0.5f) * Vec2(size) + margin;
  return {Int2(glm::floor(low)), Int2(glm::ceil(high))};
}

bool IsEmpty(const DrawItem& item) { return !item.Shape || item.SubMesh >= item.Shape->SubMeshCount(); }

// In its own space, which for posed shapes is the world. None: nobody knows.
std::optional<Bounds> BoxOf(const DrawItem& item) {
  if (item.InstanceCount || item.Look->MovesVertices()) return {};
  if (item.Bones) return Painter::Get().Posed.BoxOf(item);
  const Bounds box = item.Shape->LocalBounds();
  return box.Extents == Vec3(0) ? std::nullopt : std::optional(box);
}

uint64_t LookOf(const DrawItem& item, const ViewLight& light) {
  Fingerprint look;
  look << item.Shape->InstanceId() << item.Shape->Version() << item.SubMesh << item.Form << item.IsSmall << item.Pose;
  if (item.Bones) look.Add(item.Bones->data(), item.Bones->size() * sizeof(Mat4));
  item.Look->Describe(look);
  if (item.Light) look << *item.Light;
  for (size_t i = 0; i < light.Others.size(); ++i)
    if (item.Lights >> i & 1) look << light.Others[i];
  if (item.Lightmap >= 0 && size_t(item.Lightmap) < Lighting::Lightmaps().size()) {
    look << item.LightmapPlace;
    if (const Handle<Texture>& map = Lighting::Lightmaps()[size_t(item.Lightmap)].Colors) map->Describe(look);
  }
  const DrawExtras& extras = item.Extras;
  if (extras.Block) extras.Block->Describe(look);
  if (extras.MainTexture) extras.MainTexture->Describe(look);
  if (extras.Clip) look << *extras.Clip;
  if (extras.Stencil) look << *extras.Stencil;
  if (extras.ColorWrite) look << *extras.ColorWrite;
  look << bool(extras.Block) << bool(extras.MainTexture) << bool(extras.Clip) << bool(extras.Stencil)
       << bool(extras.ColorWrite);
  return look.Value();
}

// Calls back with all that is in only one of the lists, or stands elsewhere in the order than the others.
template <class T, class F>
void ForEachDifference(const std::vector<T>& before, const std::vector<T>& now, F call) {
  const auto sorted = [](const std::vector<T>& all) {
    std::vector<std::pair<uint64_t, int>> looks;
    looks.reserve(all.size());
    for (const T& one : all) looks.emplace_back(one.Look, int(looks.size()));
    std::sort(looks.begin(), looks.end());
    return looks;
  };
  const auto old = sorted(before), fresh = sorted(now);
  std::vector<int> from(now.size(), -1);  // where each stood before
  for (size_t i = 0, k = 0; i < old.size() || k < fresh.size();) {
    if (k == fresh.size() || (i < old.size() && old[i].first < fresh[k].first)) {
      call(before[size_t(old[i++].second)]);
    } else if (i == old.size() || fresh[k].first < old[i].first) {
      call(now[size_t(fresh[k++].second)]);
    } else {
      from[size_t(fresh[k++].second)] = old[i++].second;
    }
  }
  // As many as possible count as having stayed: the longest row that still rises.
  std::vector<int> ends, previous(now.size(), -1);  // of rows of each length, by where they end lowest
  for (int i = 0; i < int(now.size()); ++i) {
    if (from[size_t(i)] < 0) continue;
    const auto at = std::lower_bound(ends.begin(), ends.end(), from[size_t(i)],
                                     [&](int end, int value) { return from[size_t(end)] < value; });
    if (at != ends.begin()) previous[size_t(i)] = *(at - 1);
    at == ends.end() ? ends.push_back(i) : void(*at = i);
  }
  for (int i = ends.empty() ? -1 : ends.back(); i >= 0; i = previous[size_t(i)]) from[size_t(i)] = -1;
  for (size_t i = 0; i < now.size(); ++i)
    if (from[i] >= 0) call(now[i]);
}

// A part of the shadow map, with the depths at which it has become light or dark.
struct Shade {
  Vec3 Low, High;
  bool Reaches(const Bounds& box) const {
    const Vec3 low = box.Min(), high = box.Max();
    return low.x < High.x && high.x > Low.x && low.y < High.y && high.y > Low.y && low.z < High.z && high.z > Low.z;
  }
  Bounds On(const Bounds& box) const {  // what of it may lie in the shade
    return Bounds::FromCorners(glm::max(Low, box.Min()), glm::min(High, box.Max()));
  }
};

std::vector<Shade> ShadesBetween(const std::vector<uint16_t>& before, const std::vector<uint16_t>& now, int size) {
  constexpr int block = 8, reach = 3;  // pixels of the map; so far away from a place they may darken it
  constexpr float deepest = 65535, close = 1e-4f;
  std::vector<Shade> shades;
  for (int y = 0; y < size; y += block)
    for (int x = 0; x < size; x += block) {
      int low = int(deepest), high = 0;
      for (int row = y; row < std::min(y + block, size); ++row) {
        const size_t at = size_t(row) * size_t(size) + size_t(x), count = size_t(std::min(block, size - x));
        if (std::memcmp(&before[at], &now[at], count * sizeof(uint16_t)) == 0) continue;
        for (size_t i = at; i < at + count; ++i) {
          if (before[i] == now[i]) continue;
          low = std::min<int>({low, before[i], now[i]}), high = std::max<int>({high, before[i], now[i]});
        }
      }
      if (high == 0) continue;
      shades.push_back({Vec3(Vec2(x - reach, y - reach) / float(size), float(low) / deepest - close),
                        Vec3(Vec2(x + block + reach, y + block + reach) / float(size),
                             high == int(deepest) ? Unlimited : float(high) / deepest + close)});
    }
  return shades;
}

void MarkShades(std::span<const DrawItem> items, std::span<const Shade> shades, const ViewPoint& view,
                const ViewLight& light, int reach, PictureParts& changed) {
  const Mat4 toClip = view.Projection * view.View, mapToClip = toClip * glm::inverse(light.ShadowFromWorld);
  std::vector<Shade> near;
  const auto mark = [&](const Bounds& inMap, const PixelBox& place) {
    for (const Shade& shade : near)
      if (shade.Reaches(inMap))
        changed.Mark(PlaceOf(shade.On(inMap), mapToClip, changed.Size()).Within(place).Grown(reach));
  };
  for (const DrawItem& item : items) {
    const Shader* shader = item.Look->GetShader().Get();
    if (!shader || !shader->IsLit() || IsEmpty(item)) continue;
    const std::optional<Bounds> box = BoxOf(item);
    if (!box) return changed.MarkAll();
    const Mat4 toWorld = item.Bones ? Mat4(1) : item.Pose, toMap = light.ShadowFromWorld * toWorld;
    const Bounds inMap = BoundsThrough(*box, toMap);
    near.clear();
    for (const Shade& shade : shades)
      if (shade.Reaches(inMap)) near.push_back(shade);
    if (near.empty()) continue;
    if (item.IsSmall && shader->HasCoarseForm()) {  // lit at its vertices
      changed.Mark(item.Place.Grown(reach));
      continue;
    }
    const std::vector<Bounds>& cells = item.Shape->Store().PartOf(item, item.Form).Cells;
    if (cells.empty()) mark(inMap, item.Place);
    for (const Bounds& cell : cells) {
      const Bounds cellInMap = BoundsThrough(cell, toMap);
      if (std::ranges::any_of(near, [&](const Shade& shade) { return shade.Reaches(cellInMap); }))
        mark(cellInMap, PlaceOf(cell, toClip * toWorld, changed.Size()));
    }
  }
}
}  // namespace

void PictureChanges::Find(CameraRender& view, int reach, PictureParts& changed) {
  const Camera& camera = view.Owner();
  const ViewLight& light = view.Light();
  Fingerprint whole;
  whole << changed.Size() << reach << camera.InstanceId() << camera.Clear << camera.Background << light.Sun
        << light.SunColor << light.ShadowFromWorld << light.ShadowMap << light.ShadowTexel << light.MoreOcclusion;
  if (light.Ambient) whole << *light.Ambient;
  view.DescribeLists(whole);
  const std::vector<DrawItem> byHand = view.DrawnByHand();
  Find(view.Items(), byHand, view.View(), light, whole, reach, changed);
}

void PictureChanges::Find(std::span<DrawItem> items, const ViewPoint& view, PictureParts& changed) {
  Fingerprint whole;
  whole << changed.Size();
  Find(items, {}, view, {}, whole, 0, changed);
}

void PictureChanges::Find(std::span<DrawItem> items, std::span<const DrawItem> byHand, const ViewPoint& view,
                          const ViewLight& light, Fingerprint whole, int reach, PictureParts& changed) {
  whole << view.View << view.Projection << Quality::SkippedMips << Quality::MaxShaderDetail;
  Shaders::DescribeGlobals(whole);
  const bool isAnew = std::exchange(_whole, whole.Value()) != _whole;
  if (isAnew) _isKnown = false;
  if (std::exchange(_wasAnew, isAnew) && isAnew) return changed.MarkAll();  // the view glides: it is not worth a look
  const Mat4 toClip = view.Projection * view.View;
  std::vector<Thing> things;
  things.reserve(items.size() + byHand.size());
  const auto note = [&](const DrawItem& item) {
    if (IsEmpty(item)) return things.push_back({});
    const std::optional<Bounds> box = BoxOf(item);
    const Mat4 toWorld = item.Bones ? Mat4(1) : item.Pose;
    things.push_back({LookOf(item, light), box ? PlaceOf(*box, toClip * toWorld, changed.Size()) : s_everywhere});
  };
  for (DrawItem& item : items) {
    note(item);
    item.Place = things.back().Place;
  }
  for (const DrawItem& item : byHand) note(item);
  std::swap(_things, things);  // the old ones
  const bool hasNewShadow = std::exchange(_shadowVersion, light.ShadowVersion) != light.ShadowVersion;
  std::vector<uint16_t> depths;  // the old ones
  if (hasNewShadow) depths = std::exchange(_depths, Gl::ReadDepths(light.ShadowTarget, light.ShadowSize()));
  if (!std::exchange(_isKnown, true)) return changed.MarkAll();

  ForEachDifference(things, _things, [&](const Thing& thing) { changed.Mark(thing.Place.Grown(reach)); });
  if (!hasNewShadow) return;
  const std::vector<Shade> shades = ShadesBetween(depths, _depths, light.ShadowSize());
  if (!shades.empty()) MarkShades(items, shades, view, light, reach, changed);
}
