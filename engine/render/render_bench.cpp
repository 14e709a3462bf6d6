#include <deque>
#include <filesystem>
#include <set>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "render/by_hand_fixture.h"
#include "render/frame/world.h"
#include "render/light.h"
#include "render/loose_model.h"
#include "render/models/mesh_store.h"
#include "render/painter.h"
#include "render/particles/particles.h"
#include "render/quality.h"
#include "render/render_fixture.h"
#include "scene/scenes.h"
#include "tools/bench/bench.h"

namespace {
// A furnished kitchen with eight dolls and a hundred props.
struct Room {
  explicit Room(int props) {
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.FieldOfView = 30;
    camera.Near = 0.1f, camera.Far = 60;
    camera.OwnObject().SetPosition({0, 1.25f, -5.4f});
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    sun.Kind = LightKind::Directional;
    sun.Shadow = ShadowKind::Soft;
    sun.OwnObject().SetAngles({38, 32, 0});
    SceneObject& kitchen = LoadLooseModel("assets/rooms/kitchen/kitchen.glb");
    kitchen.SetAngles({0, 180, 0});
    for (const Ref<Renderer>& renderer : kitchen.GetAllBelow<Renderer>()) renderer->CastsShadows = false;
    int place = 0;
    for (const auto& doll : std::filesystem::directory_iterator("assets/dolls")) {
      const std::filesystem::path model = doll.path() / (doll.path().filename().string() + ".glb");
      if (!exists(model)) continue;  // a folder is what all dolls share
      SceneObject& one = LoadLooseModel(model.string());
      one.SetPosition({float(place++) * 0.45f - 1.6f, 0, 0.3f});
      one.SetAngles({0, 180, 0});
      Dolls.emplace_back(one);
    }
    for (int i = 0; i < props; ++i)
      LoadLooseModel("assets/props/mug/mug.glb")
          .SetPosition({float(i % 20) * 0.18f - 1.7f, 0.02f + 0.2f * float(i / 20), 0.9f});
  }
  // Dolls always move, and their shadows with them.
  void Breathe() {
    for (const Ref<SceneObject>& doll : Dolls) doll->SetAngles({0, doll->Angles().y > 180 ? 179.9f : 180.1f, 0});
  }
  Session Run;
  std::vector<Ref<SceneObject>> Dolls;
};

// What a bare program would send for the same picture: the same triangles through one plain program, and the same
// casters into a shadow map; no light, no order, nothing else.
class BareRoom {
 public:
  BareRoom() {
    RenderWorld& world = RenderWorld::Get();
    Ref<Camera> camera = Camera::AllEnabled()[0];
    _view = {camera->View(), camera->Projection(), camera->OwnObject().Position()};
    Frustum frustum(_view.Projection * _view.View);
    for (SeenThing& thing : world.Things())
      if (frustum.Sees(thing.Box)) {
        for (DrawItem& part : thing.Parts) _items.push_back(&Whole(part));
        if (thing.Owner->CastsShadows && dynamic_cast<SkinnedMeshRenderer*>(thing.Owner))
          for (DrawItem& part : thing.Parts) _casters.push_back(&Whole(part));
      }
    _target = RenderTexture::Make({.Width = 1280, .Height = 720, .DepthBits = 24, .Samples = 4});
    _shadow = RenderTexture::Make({.Width = 512, .Height = 512, .DepthBits = 16});
    for (const DrawItem* item : _items) {
      Handle<Texture> texture = item->Look->Get<Handle<Texture>>("_MainTex");
      Handle<Material> plain = Material::Make("unlit");
      plain->Set("_MainTex", texture);
      _plain.push_back(plain);
    }
  }

  void Draw() {
    const float far = 1;
    Painter& painter = Painter::Get();
    painter.SetView(_view, {});
    painter.Posed.IsOn = false;  // bones are left to the vertex stage
    painter.Prepare(_items);
    Gl::BindTarget(_shadow->DeviceTarget());
    Gl::SetViewport(0, 0, 512, 512);
    Gl::Apply({.ColorWrite = 0});
    Gl::Clear(nullptr, &far);
    for (const DrawItem* item : _casters) painter.DrawDepth(*item);
    Gl::BindTarget(_target->DeviceTarget());
    Gl::SetViewport(0, 0, 1280, 720);
    const Color grey{0.5f, 0.5f, 0.5f, 1};
    Gl::Clear(&grey, &far);
    for (size_t i = 0; i < _items.size(); ++i) painter.Draw(*_items[i], *_plain[i]);
    painter.Posed.IsOn = true;
    _target->DeviceSource();
    glFinish();
  }

 private:
  const DrawItem& Whole(const DrawItem& part) {
    DrawItem& whole = _whole.emplace_back(part);
    whole.Form = 0;
    return whole;
  }

  ViewPoint _view;
  std::deque<DrawItem> _whole;
  std::vector<const DrawItem*> _items, _casters;
  std::vector<Handle<Material>> _plain;
  Handle<RenderTexture> _target, _shadow;
};
}  // namespace

// Without a graphics chip; with one, both draw four samples.
BENCH("the furnished room") {
  Room room(bench.IsOnce() ? 5 : 100);
  for (int i = 0; i < 2; ++i) FrameLoop::RunFrame(1 / 30.0f);
  BareRoom bare;
  bench.Ratio(
      Quality::SmoothsEdges() ? 0.6 : 1.3,
      [&] {
        room.Breathe();
        Camera::AllEnabled()[0]->Render();
        Screen::Image()->DeviceSource();
        glFinish();
      },
      [&] { bare.Draw(); });
}

// Looking for changes must not cost anything where everything changes.
BENCH("a frame while the view glides") {
  Room room(bench.IsOnce() ? 5 : 100);
  Camera& camera = *Camera::AllEnabled()[0];
  const auto draw = [&] {
    camera.OwnObject().SetPosition({camera.OwnObject().Position().x > 0 ? -0.01f : 0.01f, 1.25f, -5.4f});
    FrameLoop::RunFrame(1 / 30.0f);
    glFinish();
  };
  const auto list = std::make_shared<CommandList>();  // may change anything: nothing is compared
  list->SetGlobal("_Unused", 1.0f);
  bench.Ratio(1.05, draw, [&] {
    camera.Attach(CameraMoment::First, list);
    draw();
    camera.Detach(CameraMoment::First, list);
  });
}

// The screen's own image, 33 MB with its samples, is there with or without a room.
BENCH("memory of a room") {
  const Gl::Holdings before = Gl::Held;
  Room room(0);
  for (const auto& file : std::filesystem::recursive_directory_iterator("assets/props")) {
    const std::string kind = file.path().parent_path().filename().string();
    const bool isInKitchen = std::set<std::string>{"baking",    "crockery",         "dining_table", "fridge", "fruit",
                                                   "household", "kitchen_cupboard", "mug",          "oven",   "pans",
                                                   "plants",    "small_furniture",  "vegetables"}
                                 .contains(kind);
    if (isInKitchen && file.path().extension() == ".glb" && !bench.IsOnce()) LoadLooseModel(file.path().string());
  }
  for (const Ref<SceneObject>& root : Scenes::Roots()) Drawing::Prepare(*root);
  Camera& camera = *Camera::AllEnabled()[0];
  camera.Attach(CameraMoment::AfterTransparent,
                ByHand::Outline(camera, room.Dolls[0]->GetAllBelow<Renderer>(), {}, {}));
  SceneObject::Create("Mirror").AddComponent<Camera>().SetTarget(
      RenderTexture::Make({.Width = 512, .Height = 512, .DepthBits = 8, .Format = PixelFormat::HalfRgba}));
  FrameLoop::RunFrame(1 / 30.0f);
  const Gl::Holdings& held = Gl::Held;
  bench.Amount(120, "MB textures", double(held.TextureBytes - before.TextureBytes) / 1e6);
  bench.Amount(20, "MB meshes", double(held.BufferBytes - before.BufferBytes) / 1e6);
  bench.Amount(25, "MB targets", double(held.TargetBytes - before.TargetBytes - Screen::Image()->DeviceBytes()) / 1e6);
}

BENCH("icon with outline, 512 x 1024") {
  RenderFixture fixture;
  fixture.Eye->SetEnabled(false);
  fixture.Eye->OrthographicSize = 0.75f;
  SceneObject& doll = LoadLooseModel("assets/dolls/velvetine/velvetine.glb");
  doll.SetWorldPose({{0, -0.7f, 0}, FromAngles({0, 180, 0}), Vec3(1)});
  SceneObject::Create("Sun").AddComponent<Light>().Kind = LightKind::Directional;
  bench.Microseconds(50000, [&] {
    KeepResult(ByHand::CaptureIcon(*fixture.Eye, doll.GetAllBelow<Renderer>(), {512, 1024}, 2));
  });
}

BENCH("cull, sort and fill 1,000 renderers") {
  RenderFixture fixture;
  Handle<Mesh> quad = RenderFixture::Quad(0.02f);
  Handle<Material> paint = RenderFixture::Paint({1, 0, 0, 1});
  std::vector<Ref<SceneObject>> things;
  for (int i = 0; i < 1000; ++i)
    things.emplace_back(
        RenderFixture::Put(quad, paint, {float(i % 40) * 0.05f - 1, float(i / 40) * 0.05f - 0.6f, float(i % 7)})
            .OwnObject());
  RenderWorld& world = RenderWorld::Get();
  ViewPoint view{fixture.Eye->View(), fixture.Eye->Projection(), fixture.Eye->OwnObject().Position(), {0, 0, 1}, false};
  auto fill = [&] {
    world.Refresh();
    DrawList list(view.Eye, view.Forward);
    world.Collect(*fixture.Eye, view, {}, list);
    list.Sort();
    KeepResult(list.Opaque().size());
  };
  fill();
  bench.Microseconds(100, fill);
  float shift = 0;
  bench.Microseconds(300, [&] {
    shift = 0.001f - shift;
    for (const Ref<SceneObject>& thing : things) thing->SetLocalPosition(thing->LocalPosition() + Vec3(0, 0, shift));
    fill();
  });
}

BENCH("10,000 particles") {
  RenderFixture fixture;
  ParticleSystem& snow = SceneObject::Create("Snow").AddComponent<ParticleSystem>();
  snow.MaxCount = 10000;
  snow.StartLife = 1e6f;
  snow.Emit(10000);
  if (snow.Count() != 10000) throw InvalidOperationError("The particles are gone");
  std::vector<DrawItem> parts;
  snow.Parts(parts);
  ViewPoint view{fixture.Eye->View(), fixture.Eye->Projection(), fixture.Eye->OwnObject().Position()};
  bench.Microseconds(1000, [&] {
    snow.Advance(0.001f);
    snow.Face(view);
  });
  const int before = Gl::Held.Uploads;
  fixture.Eye->Render();
  const int first = Gl::Held.Uploads - before;  // with the picture of a particle
  fixture.Eye->Render();
  bench.Amount(1, "uploads", Gl::Held.Uploads - before - first);
}
