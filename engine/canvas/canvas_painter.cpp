#include "canvas/canvas_painter.h"

#include <algorithm>
#include <cmath>

#include "loop/session.h"
#include "object/guard.h"
#include "render/camera.h"
#include "text/font.h"
#include "text/glyph_page.h"

namespace {
constexpr float s_far = 1e30f;
constexpr int s_mostMasks = 0x7F;

Handle<Material> s_maskMaterial;
const EnginePart s_canvasPainterPart(
    PartOrder::Graphics, [] {}, [] { s_maskMaterial = nullptr; });
const Handle<Material>& MaskMaterial() {
  if (!s_maskMaterial) s_maskMaterial = Material::Make("canvas_mask");
  return s_maskMaterial;
}

Vec4 BoxOf(const Rect& local, const Pose& at) {
  Vec2 low(s_far), high(-s_far);
  for (Vec2 corner : {Vec2(local.X, local.Y), Vec2(local.X, local.Top()), Vec2(local.Right(), local.Top()),
                      Vec2(local.Right(), local.Y)}) {
    Vec2 point = at.ToWorld(Vec3(corner, 0));
    low = glm::min(low, point), high = glm::max(high, point);
  }
  return {low, high};
}

bool Overlap(Vec4 a, Vec4 b) { return a.x < b.z && b.x < a.z && a.y < b.w && b.y < a.w; }

uint32_t Multiply(uint32_t packed, const std::array<uint32_t, 4>& by) {  // each 0 to 256
  uint32_t result = 0;
  for (int i = 0; i < 4; ++i) result |= (((packed >> (8 * i) & 255) * by[size_t(i)]) >> 8) << (8 * i);
  return result;
}
}  // namespace

void CanvasPainter::LetGo() {
  for (const Piece& piece : _pieces)
    if (piece.Shown && piece.Shown->_painter == this) piece.Shown->_painter = nullptr;
  _pieces.clear();
}

void CanvasPainter::Clear() {
  LetGo();
  _drawn.clear();
  _batches.clear();
  _watched.clear();
  TreeChanged();
}

void CanvasPainter::NoticeSilentChanges() {
  constexpr float tolerance = 0.04f;  // a canvas in the room is shown at another size whenever the camera moves
  Lettering now{GlyphPage::Get().Version(), Font::LanguageVersion(), _canvas.PixelsPerUnit()};
  if (std::abs(now.PixelsPerUnit - _lettering.PixelsPerUnit) < tolerance * now.PixelsPerUnit)
    now.PixelsPerUnit = _lettering.PixelsPerUnit;
  if (std::exchange(_lettering, now) != now) LookChanged();

  if (std::all_of(_watched.begin(), _watched.end(), [](const Handle<Asset>& asset) { return bool(asset); })) return;
  for (const Piece& piece : _pieces)
    if (piece.Shown) piece.Shown->_isMeshOld = true;
  LookChanged();
}

void CanvasPainter::WalkIfNeeded() {
  if (!_isTreeOld) return;
  _isTreeOld = false;
  _isLookOld = true;
  LetGo();
  _drawn.clear();
  _clips.clear();
  _masks.clear();
  State state = _outside;
  state.At = {};
  Walk(_canvas.OwnObject(), state);
}

void CanvasPainter::Walk(SceneObject& object, State state) {
  CanvasRect* rect = object.GetComponent<CanvasRect>().Get();
  bool isMasking = false;
  if (rect) {
    rect->Sync();
    if (rect->_canvas && rect->_canvas != &_canvas && rect->_canvas->HasOwnOrder())
      return rect->_canvas->Painter().StandInside(state);
    if (CanvasGroup* group = rect->_group) {
      state.Alpha *= group->Alpha();
      state.StopsFingers &= group->BlocksRaycasts();
    }
    if (rect->_rectMask) AddClip(*rect, state);
    if (Graphic* graphic = rect->_graphic) {
      isMasking = rect->_shapeMask && state.Depth < s_mostMasks;
      if (isMasking) {
        AddPiece(*graphic, state, Use::BeginMask);
        _masks.push_back({graphic, state.At, state.Mask});
        state.Mask = int(_masks.size()) - 1;
        ++state.Depth;
      }
      AddPiece(*graphic, state, Use::Show);
      _pieces.back().IsHidden = isMasking && !rect->_shapeMask->ShowGraphic();
    }
  }
  for (int i = 0; i < object.ChildCount(); ++i) {
    SceneObject& child = object.Child(i);
    if (!child.IsActiveItself()) continue;
    State below = state;
    below.At = state.At * child.LocalPose();
    Walk(child, below);
  }
  if (!isMasking) return;
  --state.Depth;
  AddPiece(*rect->_graphic, state, Use::EndMask);
}

// The canvas lies below another one, and is drawn and touched on its own. Masks around it do not cut it: so a list
// opens out of a page that scrolls.
void CanvasPainter::StandInside(const State& state) {
  const State before = std::exchange(_outside, state);
  _outside.Clip = _outside.Mask = -1;
  _outside.Depth = 0;
  if (before.Alpha != state.Alpha || before.StopsFingers != state.StopsFingers) TreeChanged();
}

void CanvasPainter::AddClip(const CanvasRect& rect, State& state) {
  Vec4 clip = BoxOf(rect.Local(), state.At);
  if (state.Clip >= 0) {
    Vec4 outer = _clips[size_t(state.Clip)];
    clip = {glm::max(Vec2(clip), Vec2(outer)), glm::min(Vec2(clip.z, clip.w), Vec2(outer.z, outer.w))};
  }
  _clips.push_back(clip);
  state.Clip = int(_clips.size()) - 1;
}

void CanvasPainter::AddPiece(Graphic& graphic, const State& state, Use use) {
  graphic._painter = this;
  Piece& piece = _pieces.emplace_back();
  piece.Shown = graphic;
  piece.At = state.At;
  piece.Box = BoxOf(graphic.Rectangle().Local(), state.At);
  piece.Alpha = state.Alpha;
  piece.Clip = state.Clip;
  piece.Mask = state.Mask;
  piece.For = use;
  piece.Depth = state.Depth;
  piece.Layer = uint8_t(graphic.OwnObject().Layer());
  piece.StopsFingers = state.StopsFingers;
}

void CanvasPainter::Update() {
  WalkIfNeeded();
  NoticeSilentChanges();
  if (!_isLookOld) return;
  _isLookOld = false;
  for (const Piece& piece : _pieces)
    if (piece.Shown && piece.For != Use::EndMask) Guarded(piece.Shown, [&] { Renew(piece); });
  Merge();
}

void CanvasPainter::Renew(const Piece& piece) const {
  Graphic& graphic = *piece.Shown;
  Color tint = graphic._tint;
  tint.A *= piece.Alpha;
  if (graphic._lettering != _lettering) {
    graphic._lettering = _lettering;
    graphic._isMeshOld |= graphic.ShowsLetters();
  }
  if (!graphic._isMeshOld && graphic._shownAt == piece.At && graphic._shownTint == tint) return;
  if (graphic._isMeshOld) {
    graphic._isMeshOld = false;
    graphic._mesh.Clear();
    graphic.BuildMesh(graphic._mesh);
  }
  graphic._shownAt = piece.At;
  graphic._shownTint = tint;
  ++graphic._shownVersion;
  std::vector<StreamVertex>& shown = graphic._shown;
  shown.assign(graphic._mesh.Corners.begin(), graphic._mesh.Corners.end());
  glm::mat3 turn = glm::mat3_cast(piece.At.Rotation);
  Vec3 right = turn[0] * piece.At.Scale.x, up = turn[1] * piece.At.Scale.y, away = turn[2] * piece.At.Scale.z;
  std::array<uint32_t, 4> by;
  const float parts[] = {tint.R, tint.G, tint.B, tint.A};
  for (size_t i = 0; i < 4; ++i) by[i] = uint32_t(std::clamp(parts[i], 0.0f, 1.0f) * 256 + 0.5f);
  bool isTinted = by != std::array<uint32_t, 4>{256, 256, 256, 256};
  for (StreamVertex& corner : shown) {
    Vec3 at = corner.Position;
    corner.Position = piece.At.Position + right * at.x + up * at.y + away * at.z;
    if (isTinted) corner.Tint = Multiply(corner.Tint, by);
  }
}

void CanvasPainter::Watch(Handle<Asset> asset) {
  if (asset && (_watched.empty() || _watched.back() != asset)) _watched.push_back(std::move(asset));
}

bool CanvasPainter::IsInSight(const Piece& piece) const {
  const Graphic& graphic = *piece.Shown;
  if (piece.IsHidden || graphic._shown.empty()) return false;
  if (piece.For == Use::Show && graphic._shownTint.A <= 0) return false;
  if (piece.Clip < 0) return true;
  Vec4 box{s_far, s_far, -s_far, -s_far};  // of what it draws: texts may stand out of their rectangle
  for (const StreamVertex& corner : graphic._shown) {
    box.x = std::min(box.x, corner.Position.x), box.y = std::min(box.y, corner.Position.y);
    box.z = std::max(box.z, corner.Position.x), box.w = std::max(box.w, corner.Position.y);
  }
  return Overlap(box, _clips[size_t(piece.Clip)]);
}

void CanvasPainter::Merge() {
  constexpr size_t mostCorners = 65536;  // keeps each upload small
  std::vector<Batch> before = std::move(_batches);
  _batches.clear();
  _drawn.clear();
  _watched.clear();
  size_t corners = 0;
  for (const Piece& piece : _pieces) {
    if (!piece.Shown) continue;
    const Graphic& graphic = *piece.Shown;
    Watch(graphic.MeshSource());
    if (!IsInSight(piece)) continue;
    Batch next;
    next.Look = piece.For == Use::Show ? graphic.GetMaterial() : MaskMaterial();
    next.Picture = graphic.GetTexture();
    if (piece.Clip >= 0) next.Clip = _clips[size_t(piece.Clip)];
    next.For = piece.For;
    next.Depth = piece.Depth;
    next.Layer = piece.Layer;
    Batch* last = _batches.empty() ? nullptr : &_batches.back();
    bool fits = last && last->Look == next.Look && last->Picture == next.Picture && last->For == next.For &&
                last->Depth == next.Depth && last->Layer == next.Layer &&
                corners + graphic._shown.size() <= mostCorners && last->Clip == next.Clip;
    if (!fits) {
      corners = 0;
      next.First = _drawn.size();
      _batches.push_back(std::move(next));
      last = &_batches.back();
    }
    corners += graphic._shown.size();
    _drawn.push_back(&piece);
    last->End = _drawn.size();
    last->Content =
        last->Content * 1099511628211u + (uint64_t(uint32_t(graphic.InstanceId())) << 32) + graphic._shownVersion + 1;
  }
  for (size_t i = 0; i < _batches.size(); ++i) {
    Fill(_batches[i], before, i);
    Watch(_batches[i].Picture);
  }
}

void CanvasPainter::Fill(Batch& batch, std::vector<Batch>& before, size_t index) {
  // A changed picture shifts the list by a few places at most.
  constexpr size_t reach = 3;
  size_t from = index < reach ? 0 : index - reach, to = std::min(index + reach + 1, before.size());
  for (size_t i = from; i < to; ++i) {
    if (before[i].Corners.empty() || before[i].Content != batch.Content) continue;
    batch.Shape = std::move(before[i].Shape);
    batch.Corners = std::exchange(before[i].Corners, {});
    batch.IsUploaded = before[i].IsUploaded;
    return;
  }
  if (index < before.size()) {  // its storage
    batch.Shape = std::move(before[index].Shape);
    batch.Corners = std::exchange(before[index].Corners, {});
  }
  batch.Corners.clear();
  for (size_t i = batch.First; i < batch.End; ++i) {
    const std::vector<StreamVertex>& shown = _drawn[i]->Shown->_shown;
    batch.Corners.insert(batch.Corners.end(), shown.begin(), shown.end());
  }
}

// Only here, because many runs never draw.
void CanvasPainter::Upload(Batch& batch) {
  if (batch.IsUploaded) return;
  batch.IsUploaded = true;
  if (!batch.Shape) batch.Shape = MakeAsset<Mesh>("Canvas");
  Vec3 low(s_far), high(-s_far);
  for (const StreamVertex& corner : batch.Corners)
    low = glm::min(low, corner.Position), high = glm::max(high, corner.Position);
  batch.Shape->StreamQuads(batch.Corners, Bounds::FromCorners(low, high));
}

void CanvasPainter::Hand(DrawList& list, const Camera* camera, const DrawOrder& order) {
  if (_lettering.Page != GlyphPage::Get().Version()) Update();  // letters in the room have filled it since the step
  Mat4 pose = _canvas.OwnObject().ToWorld();
  for (Batch& batch : _batches) {
    if (camera && !camera->Mask.Has(batch.Layer)) continue;
    Upload(batch);
    if (batch.Shape->LocalBounds().Extents == Vec3(0)) continue;  // shrunk to a point, as a bubble that begins to grow
    DrawExtras extras;
    extras.MainTexture = batch.Picture.Get();
    extras.Clip = batch.Clip;
    if (batch.For != Use::Show) {
      bool begins = batch.For == Use::BeginMask;
      extras.Stencil = StencilUse{
          .Reference = begins ? batch.Depth : batch.Depth + 1, .WriteMask = s_mostMasks, .Pass = begins ? 3 : 4};
      extras.ColorWrite = 0;
    } else if (batch.Depth > 0) {
      extras.Stencil = StencilUse{.Reference = batch.Depth};
    }
    const Handle<Material>& look = batch.Look ? batch.Look : Graphic::SharedMaterial();
    list.Add(*batch.Shape, 0, *look, pose, order, extras);
  }
}
