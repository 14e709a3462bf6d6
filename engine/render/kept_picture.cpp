#include "render/kept_picture.h"

#include <algorithm>

#include "object/guard.h"
#include "object/log.h"
#include "render/quality.h"
#include "render/screen.h"

int KeptPicture::CheckedEvery = 0;

// What the first camera has drawn is kept without its depths: later ones clear them.
static bool CanBeDrawnInParts(const std::vector<Ref<Camera>>& cameras) {
  return !cameras.empty() && !Quality::HasGraphicsChip() && Gl::Has("GL_NV_read_depth") &&
         Quality::SamplesDrawn() == 1 && Quality::RenderScale() == Vec2(1) && cameras[0]->Clear == ClearMode::Color &&
         std::ranges::all_of(cameras, [](const Ref<Camera>& camera) {
           return camera->Clear != ClearMode::Nothing && CameraRender::IsPredictable(*camera);
         });
}

PictureParts KeptPicture::DrawAnew(const std::vector<Ref<Camera>>& cameras) {
  _views.clear();
  for (const Ref<Camera>& camera : cameras)
    if (camera) Guarded(camera, [&] { camera->Render(); });
  PictureParts all(Screen::Size());
  all.MarkAll();
  return all;
}

PictureParts KeptPicture::Draw(const std::vector<Ref<Camera>>& cameras) {
  const Handle<RenderTexture> image = Screen::Image();
  const bool isAsLeft = _image.Get() == image.Get() && _version == image->Version();  // others may draw there, too
  _image = image;
  if (cameras.empty() && isAsLeft) return PictureParts(Screen::Size());  // the old picture stays
  if (!CanBeDrawnInParts(cameras)) {
    PictureParts all = DrawAnew(cameras);
    _version = image->Version();
    return all;
  }
  for (const Ref<Camera>& camera : cameras)
    if (camera) CameraRender::Announce(*camera);
  std::vector<CameraRender> renders;
  for (const Ref<Camera>& camera : cameras)
    if (camera && camera->IsActiveAndEnabled()) renders.emplace_back(*camera);
  // Texts of a later camera may fill the page of letters anew, which moves those of an earlier one.
  const auto plan = [&] {
    const uint64_t before = Texture::PicturesSet();
    for (size_t i = 0; i < renders.size(); ++i) {
      renders[i].Plan();
      for (CameraRender& earlier : std::span(renders).first(i)) earlier.ReadShadowAs(renders[i]);
    }
    return Texture::PicturesSet() == before;
  };
  const auto planAll = [&] {
    if (!plan()) plan();
  };
  if (!Guarded({}, planAll)) return DrawAnew(cameras);

  PictureParts first(Screen::Size()), changed(Screen::Size());  // what the first of them shows otherwise, and all
  if (!isAsLeft || _views.size() > renders.size()) changed.MarkAll();  // a camera that has gone leaves its picture
  _views.resize(renders.size());
  int reach = 0;
  for (const CameraRender& render : renders) reach += render.Reach();
  for (size_t i = 0; i < renders.size(); ++i) _views[i].Find(renders[i], reach, i == 0 ? first : changed);
  changed.Mark(first);

  constexpr float most = 0.8f;
  if (changed.Share() > most) {
    changed.MarkAll();
    for (size_t i = 0; i < renders.size(); ++i) {
      if (i == 1) image->CopyInPlace(*Prepared(_first, 0), changed.Boxes());
      renders[i].Draw();
    }
  } else if (!changed.IsEmpty()) {
    DrawParts(renders, first, changed, reach);
    if (CheckedEvery > 0 && ++_drawnInParts % CheckedEvery == 0) Check(renders);
  }
  _version = image->Version();
  return changed;
}

RenderTexture* KeptPicture::Prepared(Handle<RenderTexture>& picture, int depthBits) {
  const Int2 size = Screen::Size();
  if (!picture || picture->Width() != size.x || picture->Height() != size.y)
    picture = RenderTexture::Temporary({.Width = size.x, .Height = size.y, .DepthBits = depthBits});
  return picture.Get();
}

void KeptPicture::DrawParts(std::span<CameraRender> renders, const PictureParts& first, const PictureParts& changed,
                            int reach) {
  RenderTexture& work = *Prepared(_work, 24);
  const auto around = [&](const PictureParts& parts) {
    PictureParts all(parts.Size());
    for (const PixelBox& part : parts.Boxes()) all.Mark(part.Grown(reach));
    return all.Boxes();
  };
  if (!first.IsEmpty()) renders[0].DrawInto(_work, around(first));
  if (renders.size() > 1) {
    const std::vector<PixelBox> drawn = around(changed);
    work.CopyInPlace(*_first, first.Boxes());
    _first->CopyInPlace(work, drawn);
    for (CameraRender& render : renders.subspan(1)) render.DrawInto(_work, drawn);
  }
  work.CopyInPlace(*Screen::Image(), changed.Boxes());
}

void KeptPicture::Check(std::vector<CameraRender>& renders) {
  const Handle<RenderTexture>& image = Screen::Image();
  const Handle<RenderTexture> whole =
      RenderTexture::Temporary({.Width = image->Width(), .Height = image->Height(), .DepthBits = 24});
  for (CameraRender& render : renders) render.DrawInto(whole, {});
  const Picture kept = image->Pixels(), anew = whole->Pixels();
  int count = 0;
  PixelBox where;
  for (int y = 0; y < kept.Height; ++y)
    for (int x = 0; x < kept.Width; ++x) {
      const size_t at = (size_t(y) * size_t(kept.Width) + size_t(x)) * 4;
      if (std::equal(&kept.Pixels[at], &kept.Pixels[at] + 4, &anew.Pixels[at])) continue;
      ++count;
      where.Include({{x, y}, {x + 1, y + 1}});
    }
  if (count == 0) return;
  const auto text = [](Int2 place) { return std::to_string(place.x) + ", " + std::to_string(place.y); };
  Log::Error("A picture that was drawn in parts differs from the whole one in " + std::to_string(count) +
             " pixels between " + text(where.Low) + " and " + text(where.High));
}
