// Where a film's pictures are seen.
#include <algorithm>

#include "render/camera.h"
#include "render/command_list.h"
#include "render/renderer.h"
#include "video/video_player.h"

namespace {
Vec2 ScaleOf(VideoAspect fit, Vec2 picture, Vec2 screen) {  // 1 fills it
  const Vec2 natural = picture / screen;
  const Vec2 upright = natural / natural.y, wide = natural / natural.x;  // as high, as wide as the screen
  switch (fit) {
    case VideoAspect::None: return natural;
    case VideoAspect::FitVertically: return upright;
    case VideoAspect::FitHorizontally: return wide;
    case VideoAspect::FitInside: return upright.x > 1 ? wide : upright;
    case VideoAspect::FitOutside: return upright.x > 1 ? upright : wide;
    case VideoAspect::Stretch: break;
  }
  return Vec2(1);
}

CameraMoment MomentOf(bool inFront) { return inFront ? CameraMoment::Last : CameraMoment::First; }
}  // namespace

std::shared_ptr<CommandList> VideoPlayer::Drawing(Vec2 scale, bool inFront, const Handle<RenderTexture>& target) const {
  static constexpr float Nearest = -0.001f, Farthest = -0.999f, Soft = 0.08f;  // of its height, at each edge
  const bool fades = !target && Narrowest > 0 && scale.y < 1;
  std::vector<Vec3> corners;
  std::vector<Vec2> uvs;
  std::vector<Color> colors;
  for (const float up : {0.0f, Soft, 1 - Soft, 1.0f})
    for (const float across : {0.0f, 1.0f}) {
      corners.emplace_back(2 * across - 1, 2 * up - 1, 0);
      uvs.emplace_back(across, up);
      colors.push_back({1, 1, 1, fades && (up == 0 || up == 1) ? 0.0f : 1.0f});
    }
  const Handle<Mesh> quad = MakeAsset<Mesh>("Film");
  quad->SetVertices(std::move(corners));
  quad->SetUvs(0, std::move(uvs));
  quad->SetColors(std::move(colors));
  quad->SetIndices(0, {0, 2, 3, 0, 3, 1, 2, 4, 5, 2, 5, 3, 4, 6, 7, 4, 7, 5});
  const Handle<Material> material = Material::Make("sprite");
  material->Set("_MainTex", _texture);
  material->Set("_Color", Color{1, 1, 1, target ? 1 : _alpha});
  auto list = std::make_shared<CommandList>();
  list->Name = "Film";
  if (target) list->SetTarget(DrawTarget(target));
  list->SetView(Mat4(1), glm::ortho(-1.0f, 1.0f, -1.0f, 1.0f, 0.0f, 1.0f));
  const Mat4 place = glm::translate(Mat4(1), Vec3(0, 0, inFront ? Nearest : Farthest));
  list->Draw(quad, glm::scale(place, Vec3(scale, 1)), material);
  return list;
}

void VideoPlayer::ShowOnCamera(Ref<Camera> camera, bool inFront, float alpha) {
  LeaveCamera();
  _camera = camera;
  _isInFront = inFront;
  _alpha = alpha;
  if (_isPrepared) FitToCamera();
}

void VideoPlayer::ShowOnTexture(Handle<RenderTexture> texture) {
  _target = std::move(texture);
  if (_isPrepared) DrawOnTarget();
}

void VideoPlayer::ShowOnRenderer(Ref<Renderer> renderer, NameHash property) {
  if (!renderer) return;
  PropertyBlock block = renderer->Block().value_or(PropertyBlock());
  block.Set(property, _texture);
  renderer->SetBlock(block);
}

void VideoPlayer::Show(FilmPicture& picture) {
  constexpr int SureToFit = 2048;  // on any device
  const Int2 size(picture.Pixels.Width, picture.Pixels.Height);
  if (size != Int2(_texture->Width(), _texture->Height()) && std::max(size.x, size.y) <= SureToFit) {
    std::vector<Picture> only;  // a copy into fresh memory would hold up the frame
    only.push_back(std::move(picture.Pixels));
    _texture->SetPictures(std::move(only), true);
  } else {
    _texture->SetPicture(picture.Pixels);
  }
  _shownTime = picture.Time;
  DrawOnTarget();
  FitToCamera();
}

void VideoPlayer::DrawOnTarget() const {
  if (_target) Drawing(Vec2(1), true, _target)->Run();
}

void VideoPlayer::FitToCamera() {
  if (!_camera) return;
  const Rect screen = _camera->PixelRect();
  const float used = Narrowest > 0 ? std::min(1.0f, screen.Width / screen.Height / Narrowest) : 1;  // of its height
  const Vec2 picture(_texture->Width(), _texture->Height());
  const Vec2 scale = ScaleOf(Fit, picture, {screen.Width, screen.Height * used}) * Vec2(1, used);
  if (_onCamera && scale == _scaleOnCamera) return;
  LeaveCamera();
  _scaleOnCamera = scale;
  _onCamera = Drawing(scale, _isInFront, {});
  _camera->Attach(MomentOf(_isInFront), _onCamera);
}

void VideoPlayer::LeaveCamera() {
  if (_camera && _onCamera) _camera->Detach(MomentOf(_isInFront), _onCamera);
  _onCamera = nullptr;
}
