#pragma once
// Hands draws to the device: for one view, one thing after another.
#include <span>
#include <unordered_map>
#include <vector>

#include "render/draw_list.h"
#include "render/frame/frustum.h"
#include "render/frame/view_light.h"
#include "render/gl.h"
#include "render/processor/posed_shapes.h"

class RenderTexture;
struct ShaderProgram;

struct ViewPoint {
  Mat4 View{1}, Projection{1};
  Vec3 Eye;
  Vec3 Forward{0, 0, 1};
  bool IsPerspective = true;
};

class Painter {
 public:
  static Painter& Get();

  void SetView(const ViewPoint& view, const ViewLight& light);
  // Bones of all that will be drawn, in one upload.
  void Prepare(std::span<const DrawItem* const> items);
  void Draw(const DrawItem& item, const Material& material);
  void DrawDepth(const DrawItem& item, float error = 0);  // for shadow maps; metres that its shape may err
  void DrawShape(const DrawItem& item, int form, const FixedState& state);  // nothing but where it is

  // Covers the bound target. `source` is seen as "_MainTex".
  void Fill(const Material& material, const Texture* source, const PropertyBlock* block = nullptr);
  void Copy(const Texture& source, const Rect& part);  // these pixels of it, as they are

  // Unless this is empty, only these parts of the picture are drawn. Something in several of them may be drawn once,
  // and then also between them.
  std::span<const PixelBox> Within;
  Int2 WithinSize{1};                          // of the picture
  Vec2 WithinScale{1};                         // a target's size by the picture's
  bool IsWithin(const PixelBox& place) const;  // something that lies there is drawn
  template <class F>
  void ForEachPart(const PixelBox& place, int vertices, F draw) const;  // of what lies there; with the part's box

  struct Numbers {
    int Draws = 0, Triangles = 0, Vertices = 0, ShadowDraws = 0, ShadowVertices = 0, ProgramChanges = 0;
    int Pixels = 0, SmoothedPixels = 0;  // each of several samples is one
  };
  Numbers Frame;  // since it was last reset
  PosedShapes Posed;
  static void Reset();

 private:
  bool TryDraw(const DrawItem& item, const Material& material);  // false: its shader is missing or broken
  void Bind(const DrawItem& item, ShaderProgram& program, const Shader& shader, const Material& material);
  void Submit(const DrawItem& item, int form, GLuint posed, bool isPartly = false);
  void SubmitSeen(const DrawItem& item, const MeshStore::Part& part, const Frustum& frustum);
  void BindPose(const DrawItem& item);
  Mat4 Raised(const DrawItem& item, Mat4 pose) const;
  static FixedState StateOf(const Shader& shader, const Material& material, const DrawExtras& extras);

  GLuint _frameBlock = 0, _poseBlock = 0;
  std::unordered_map<const void*, GLintptr> _poses;
  std::vector<Vec4> _poseRows;
  ShaderProgram* _program = nullptr;
  ViewPoint _view;
  const Harmonics* _ambient = nullptr;  // the view's
};

template <class F>
void Painter::ForEachPart(const PixelBox& place, int vertices, F draw) const {
  constexpr int pixelsPerVertex = 8;  // take as long
  if (Within.empty()) return draw(PixelBox());
  const auto drawIn = [&](const PixelBox& pixels) {
    const Vec2 low = Vec2(pixels.Low) * WithinScale, high = Vec2(pixels.High) * WithinScale;
    Gl::DrawOnlyWithin(PixelBox::Around({low.x, low.y, high.x - low.x, high.y - low.y}));
    draw(pixels);
  };
  int parts = 0;
  int64_t pixels = 0;
  PixelBox all, around;
  for (const PixelBox& part : Within) {
    const PixelBox seen = part.Within(place);
    if (seen.IsEmpty()) continue;
    ++parts;
    pixels += seen.Pixels();
    all.Include(seen), around.Include(part);
  }
  if (parts > 1 && all.Pixels() - pixels < int64_t(parts - 1) * vertices * pixelsPerVertex) return drawIn(around);
  for (const PixelBox& part : Within)
    if (!part.Within(place).IsEmpty()) drawIn(part);
}
