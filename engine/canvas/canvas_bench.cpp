/*
 * Measures what canvases cost in time, allocations, uploads, draws and memory, and hands each
 * result to bench beside a figure to compare it with. Each bench builds a Sheet, which is a
 * session with one canvas, and fills it with graphics; this preparation stays outside what is
 * timed. The first bench sets the engine's drawing against the same quads drawn by plain OpenGL.
 */
#include <malloc.h>

#include <chrono>

#include "canvas/canvas_painter.h"
#include "canvas/canvas_raycaster.h"
#include "canvas/fitters.h"
#include "canvas/label.h"
#include "canvas/scroll_view.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "render/camera.h"
#include "render/gl.h"
#include "render/screen.h"
#include "text/glyph_page.h"
#include "tools/bench/bench.h"

namespace {
// Turns drawing off while it lives; a bench that needs drawn frames turns it on again. Run is
// declared before Top, so the session exists before the canvas is made.
struct Sheet {
  Sheet() {
    Screen::IsDrawn = false;
    Top = SceneObject::Create("Canvas").AddComponent<Canvas>();
    Top->OwnObject().AddComponent<CanvasRaycaster>();
  }
  ~Sheet() { Screen::IsDrawn = true; }

  template <class T>
  T& Add(SceneObject& parent, Rect place) {
    SceneObject& object = SceneObject::Create("Part", parent);
    CanvasRect& rect = object.AddComponent<CanvasRect>();
    rect.SetSizeDelta({place.Width, place.Height});
    rect.SetAnchoredPosition({place.X, place.Y});
    return object.AddComponent<T>();
  }
  // Forty to a row, 30 by 28 apart, so nothing overlaps: number 41 stands in column 1 of row 1, at
  // (-570, -322). The step at the end keeps the first layout and painting out of what is measured.
  void Fill(int count) {
    for (int i = 0; i < count; ++i)
      Add<Image>(Top->OwnObject(), {float(i % 40) * 30 - 600, float(i / 40) * 28 - 350, 26, 24});
    Canvas::UpdateAll();
  }
  Session Run;
  Ref<Canvas> Top;
};

// The same quads with nothing but OpenGL.
class BareQuads {
 public:
  // Calls OpenGL at once, so a context must be current. Each four corners give two triangles: 4000
  // corners make 6000 indices.
  explicit BareQuads(const std::vector<StreamVertex>& corners) : _count(GLsizei(corners.size() / 4 * 6)) {
    std::vector<uint32_t> indices;
    for (uint32_t corner = 0; corner < corners.size(); corner += 4)
      for (uint32_t i : {0, 1, 2, 0, 2, 3}) indices.push_back(corner + i);
    _program = glCreateProgram();
    // Dividing by half of 1280 by 720 brings places counted from the middle into the range -1 to
    // 1. The locations 0, 2 and 3 must match the calls of read below.
    Attach(GL_VERTEX_SHADER, R"(#version 300 es
layout(location = 0) in vec3 a_Place;
layout(location = 2) in vec4 a_Tint;
layout(location = 3) in vec2 a_Uv;
out vec4 v_Tint;
out vec2 v_Uv;
void main() {
  gl_Position = vec4(a_Place.xy / vec2(640.0, 360.0), 0.0, 1.0);
  v_Tint = a_Tint;
  v_Uv = a_Uv;
})");
    Attach(GL_FRAGMENT_SHADER, R"(#version 300 es
precision highp float;
uniform sampler2D Picture;
in vec4 v_Tint;
in vec2 v_Uv;
out vec4 o_Color;
void main() { o_Color = texture(Picture, v_Uv) * v_Tint; })");
    glLinkProgram(_program);
    glGenVertexArrays(1, &_array);
    GLuint buffers[2];
    glGenBuffers(2, buffers);
    // Bound first, because the vertex array records the index buffer and the attributes that are
    // set while it is bound.
    Gl::BindVertices(_array);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof(StreamVertex)), corners.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    // Bytes are normalized, so a tint of 255 reaches the shader as 1.0; floats pass as they are.
    auto read = [](GLuint at, GLint parts, GLenum type, size_t offset) {
      glEnableVertexAttribArray(at);
      glVertexAttribPointer(at, parts, type, type == GL_UNSIGNED_BYTE, sizeof(StreamVertex),
                            reinterpret_cast<const void*>(offset));
    };
    read(0, 3, GL_FLOAT, offsetof(StreamVertex, Position));
    read(2, 4, GL_UNSIGNED_BYTE, offsetof(StreamVertex, Tint));
    read(3, 2, GL_FLOAT, offsetof(StreamVertex, Uv));
    _white->WrapMode = Wrap::Clamp;
  }

  void Draw(RenderTexture& target) {
    const Color clear{0, 0, 0, 0};
    const float far = 1;
    Gl::BindTarget(target.DeviceTarget());
    Gl::SetViewport(0, 0, 1280, 720);
    Gl::Clear(&clear, &far);
    FixedState state;
    state.Cull = 0, state.DepthWrite = 0;
    state.SrcBlend = uint8_t(BlendFactor::SrcAlpha), state.DstBlend = uint8_t(BlendFactor::OneMinusSrcAlpha);
    Gl::Apply(state);
    Gl::UseProgram(_program);
    Gl::BindTexture(0, _white->DeviceTexture());
    Gl::BindVertices(_array);
    glDrawElements(GL_TRIANGLES, _count, GL_UNSIGNED_INT, nullptr);
  }

 private:
  void Attach(GLenum kind, const char* text) {
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(_program, shader);
  }
  GLuint _program = 0, _array = 0;
  GLsizei _count;
  Handle<Texture> _white = Texture::Make(1, 1);
};
}  // namespace

BENCH("drawing 1000 graphics") {
  Sheet sheet;
  Camera& eye = SceneObject::Create("Eye").AddComponent<Camera>();
  eye.IsOrthographic = true;
  // Half the height of the target, so that Canvas::Fit gets a scale of 720 / 720 = 1 and a unit
  // covers one pixel.
  eye.OrthographicSize = 360;
  eye.Background = {0, 0, 0, 0};
  Handle<RenderTexture> target = RenderTexture::Make({.Width = 1280, .Height = 720, .DepthBits = 24});
  eye.SetTarget(target);
  sheet.Top->SetMode(CanvasMode::ScreenSpaceCamera);
  sheet.Top->SetWorldCamera(eye);
  sheet.Fill(1000);
  Gl::Need();
  CanvasMesh mesh;
  for (const CanvasPainter::Piece& piece : sheet.Top->Painter().Pieces())
    mesh.Add({piece.Box.x, piece.Box.y, piece.Box.z - piece.Box.x, piece.Box.w - piece.Box.y}, {0, 0, 1, 1}, ~0u);
  BareQuads bare(mesh.Corners);
  bench.Ratio(
      1.3,
      [&] {
        eye.Render();
        // Without this the clock could stop once the commands are handed over, not when they are
        // carried out.
        glFinish();
      },
      [&] {
        bare.Draw(*target);
        glFinish();
      });
}

BENCH("still screen of 1000 graphics") {
  Sheet sheet;
  const Handle<Texture> atlas = Texture::Make(4, 4);
  sheet.Fill(900);
  // All images share one texture and were added before the labels, which use the glyph page. So
  // two draws are enough for the thousand.
  for (const Ref<Image>& image : sheet.Top->GetAllBelow<Image>()) image->SetPicture(Sprite::Make(atlas));
  for (int i = 0; i < 100; ++i) sheet.Add<Label>(sheet.Top->OwnObject(), {0, float(i), 100, 20}).SetText("Owl");
  Screen::IsDrawn = true;
  for (int i = 0; i < 2; ++i) FrameLoop::RunFrame(1 / 60.0f);
  bench.Microseconds(20, [] { Canvas::UpdateAll(); });
  const int64_t allocations = AllocationCount();
  Canvas::UpdateAll();
  bench.Amount(0, "allocations", double(AllocationCount() - allocations));

  const int uploads = Gl::Held.Uploads;
  DrawList list({}, {0, 0, 1});
  sheet.Top->CollectOverlay(list);
  list.Sort();
  for (const DrawItem* item : list.Transparent()) item->Extras.MainTexture->DeviceTexture();
  bench.Amount(0, "uploads", double(Gl::Held.Uploads - uploads));
  bench.Amount(2, "draws", double(list.Transparent().size()));
}

BENCH("one changed label among 1000 graphics") {
  Sheet sheet;
  sheet.Fill(999);
  Label& label = sheet.Add<Label>(sheet.Top->OwnObject(), {0, 0, 200, 40});
  int number = 0;
  bench.Microseconds(100, [&] {
    // Each text differs from the one before, so every round has a real change; after "Points: 99"
    // it starts again at 0.
    label.SetText("Points: " + std::to_string(number++ % 100));
    Canvas::UpdateAll();
  });
}

BENCH("scrolling tray of 60 tiles, laid out each frame") {
  Sheet sheet;
  SceneObject& view = sheet.Add<Image>(sheet.Top->OwnObject(), {0, 0, 800, 200}).OwnObject();
  view.AddComponent<RectMask>();
  SceneObject& content = SceneObject::Create("Content", view);
  CanvasRect& rect = content.AddComponent<CanvasRect>();
  content.AddComponent<LinearLayout>().SetSpacing(10);
  // 60 tiles of 150 with 59 gaps of 10 come to 9590 units, far wider than the view of 800.
  content.AddComponent<SizeFitter>().SetHorizontal(Fit::Preferred);
  for (int i = 0; i < 60; ++i) {
    SceneObject& tile = sheet.Add<Image>(content, {0, 0, 150, 150}).OwnObject();
    tile.AddComponent<LayoutElement>().SetPreferred({150, 150});
    sheet.Add<Image>(tile, {0, 0, 100, 100});
  }
  Canvas::UpdateAll();
  float at = 0;
  bench.Microseconds(300, [&] {
    at = at > 2000 ? 0 : at + 3;
    rect.SetAnchoredPosition({-at, 0});
    Layout::Rebuild(rect);
    Canvas::UpdateAll();
  });
}

BENCH("finger over 1000 graphics") {
  Sheet sheet;
  sheet.Fill(1000);
  SceneObject& events = SceneObject::Create("Events");
  PointerModule& module = events.AddComponent<PointerModule>();
  events.AddComponent<EventSystem>();
  bench.Microseconds(0.1, [&] { module.Process(); });  // no finger: nothing is looked at
  // On a screen of 1280 by 720, counted from the lower left, this is 14 below the middle, where
  // image 500 stands: column 20 gives x = 0, and row 12 gives 12 * 28 - 350 = -14.
  Input::Feed({.Is = DeviceEvent::TouchBegan, .Position = {640, 346}});
  for (int i = 0; i < 2; ++i) FrameLoop::RunFrame(1 / 60.0f);
  if (!module.Pointers().at(0)->Hit) throw InvalidOperationError("The finger is on nothing");
  bench.Microseconds(50, [&] { module.Process(); });
}

// New labels, and no letter on the glyph page. The empty page itself is made once in a run, and not counted.
BENCH("first screen of 300 labels") {
  // The fastest round counts, since disturbances from outside only add time.
  double fastest = Unlimited;
  for (int round = 0; round < (bench.IsOnce() ? 1 : 20); ++round) {
    Sheet sheet;
    GlyphPage::Get().Picture();
    for (int i = 0; i < 300; ++i)
      sheet.Add<Label>(sheet.Top->OwnObject(), {float(i % 10) * 120 - 600, float(i / 10) * 24 - 350, 110, 22})
          .SetText("Little house " + std::to_string(i * 7));
    // Making the labels is not timed, only the step that lays them out and paints them for the
    // first time.
    const auto start = std::chrono::steady_clock::now();
    Canvas::UpdateAll();
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
    fastest = std::min(fastest, taken.count());
  }
  bench.Amount(8, "ms", fastest);
}

// With the device's copy of the glyph page, which the software renderer keeps in the same memory.
BENCH("memory of 300 labels in all scripts") {
  const auto takenAtRest = [] {
    for (int i = 0; i < 4; ++i) {  // the renderer lets go of what it has drawn some frames later
      FrameLoop::RunFrame(1 / 60.0f);
      glFinish();
    }
    // uordblks counts what is in use on the heap, hblkhd the large blocks that malloc maps on
    // their own; the sum is given in units of 2^20 bytes.
    return double(mallinfo2().uordblks + mallinfo2().hblkhd) / (1 << 20);
  };
  const char* const texts[] = {"Good night, <b>little house</b>",
                               "Спокойной ночи, <b>домик</b>",
                               "晚安，<b>小房子</b>。",
                               "おやすみ、小さなおうち",
                               "잘 자, 작은 집",
                               "शुभ रात्रि, <b>छोटा घर</b>",
                               "ราตรีสวัสดิ์ <b>บ้านน้อย</b>",
                               "تصبح على خير",
                               "לילה טוב"};
  Sheet sheet;
  // One image, there before the first reading, keeps the general cost of a canvas out of the
  // difference.
  sheet.Fill(1);
  Screen::IsDrawn = true;
  const double before = takenAtRest();
  for (int i = 0; i < 300; ++i) {
    Label& label = sheet.Add<Label>(sheet.Top->OwnObject(), {0, 0, 600, 200});
    // Integer division gives four labels to each size, except that none is left over: 0 to 3 get
    // 12, and 296 to 299 get 12 + 74 = 86. That makes 75 sizes of letters.
    label.SetStyle({.Size = float(12 + i / 4)});
    label.SetText(texts[size_t(i) % std::size(texts)]);
  }
  bench.Amount(16, "MB", takenAtRest() - before);
}
