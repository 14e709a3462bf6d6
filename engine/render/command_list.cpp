#include "render/command_list.h"

#include <algorithm>

#include "render/frame/camera_render.h"
#include "render/frame/command_run.h"
#include "render/frame/plain_materials.h"
#include "render/frame/screen_image.h"
#include "render/processor/fingerprint.h"
#include "render/renderer.h"
#include "render/screen.h"
#include "scene/scene_object.h"

static uint64_t s_commandsRecorded = 0;

void CommandList::Record(std::function<void(CommandRun&)> command) {
  _commands.push_back(std::move(command));
  _number = ++s_commandsRecorded;
}

void CommandList::Temporary(NameHash name, const TargetInfo& info) {
  Record([=](CommandRun& run) { run.Temporary(name, info); });
}
void CommandList::Release(NameHash name) {
  Record([=](CommandRun& run) { run.Release(name); });
}
void CommandList::SetTarget(DrawTarget color, std::optional<DrawTarget> depthOf) {
  Record([=](CommandRun& run) { run.SetTarget(color, depthOf); });
}
void CommandList::Clear(std::optional<Color> color, std::optional<float> depth) {
  Record([=](CommandRun& run) { run.Clear(color, depth); });
}
void CommandList::SetView(const Mat4& view, const Mat4& projection) {
  Record([=](CommandRun& run) { run.SetView(view, projection); });
}
void CommandList::SetGlobal(NameHash property, const ShaderValue& value) {
  Record([=](CommandRun&) { Shaders::SetGlobal(property, value); });
}
void CommandList::SetKeyword(Handle<Material> material, std::string keyword, bool on) {
  Record([=](CommandRun&) {
    if (material) material->SetKeyword(keyword, on);
  });
}
void CommandList::Draw(Ref<Renderer> renderer, Handle<Material> material, int subMesh) {
  _looks.push_back(material);
  if (std::find(_drawn.begin(), _drawn.end(), renderer) == _drawn.end()) _drawn.push_back(renderer);
  Record([=](CommandRun& run) {
    if (renderer && material) run.Draw(*renderer, *material, subMesh);
  });
}
void CommandList::Draw(Handle<Mesh> mesh, const Mat4& pose, Handle<Material> material, int subMesh) {
  _looks.push_back(material);
  Record([=](CommandRun& run) {
    if (mesh && material) run.Draw(*mesh, pose, *material, subMesh);
  });
}
void CommandList::Blit(DrawTarget from, DrawTarget to, Handle<Material> material, const PropertyBlock& block) {
  _looks.push_back(material);
  _read.push_back(from.Texture);
  Record([=](CommandRun& run) { run.Blit(from, to, material.Get(), block); });
}

void CommandList::Describe(Fingerprint& into) const {
  into << _number;
  for (const Handle<Material>& look : _looks)
    if (look) look->Describe(into);
  for (const Handle<RenderTexture>& texture : _read)
    if (texture) texture->Describe(into);
}

void CommandList::Run() const {
  CommandRun run(nullptr);
  run.Replay(*this);
}

CommandRun::CommandRun(CameraRender* camera) : _camera(camera ? camera : CameraRender::Current()) {
  if (_camera) {
    _own = Handle<RenderTexture>(&_camera->Image());
    _view = _camera->View();
    _light = _camera->Light();
  } else {
    _own = RenderTexture::Active() ? Handle<RenderTexture>(RenderTexture::Active()) : Screen::Image();
  }
  _color = _own;
}

CommandRun::~CommandRun() {
  for (auto& [name, texture] : _temporaries) Shaders::RemoveGlobal(name);
  if (_camera) {
    Painter::Get().WithinScale = Vec2(1);
    _camera->BindImage();
    Painter::Get().SetView(_camera->View(), _camera->Light());
  }
}

void CommandRun::Replay(const CommandList& list) {
  Bind();
  Painter::Get().SetView(_view, _light);
  for (const auto& command : list._commands) command(*this);
  EndBorrowing();
}

Handle<RenderTexture> CommandRun::Find(const DrawTarget& target) const {
  if (target.Texture) return target.Texture;
  if (target.Temporary == NameHash()) return _own;
  auto known = _temporaries.find(target.Temporary);
  if (known != _temporaries.end()) return known->second;
  const ShaderValue* global = Shaders::Global(target.Temporary);
  Handle<RenderTexture> texture = global ? global->Get<Handle<Texture>>().As<RenderTexture>() : nullptr;
  if (!texture) throw ArgumentError("target", "There is no temporary texture of that name");
  return texture;
}

Rect CommandRun::PixelsOf(const RenderTexture& target) const {
  if (_camera && &target == _own.Get()) return _camera->Pixels();
  Rect whole{0, 0, float(target.Width()), float(target.Height())};
  return _camera && target.Info().FollowsScale ? Scaled(whole, _camera->Scale()) : whole;
}

void CommandRun::Temporary(NameHash name, TargetInfo info) {
  Rect full = _camera ? _camera->Owner().PixelRect() : PixelsOf(*_own);
  if (info.Width == 0) info.Width = int(full.Width);
  if (info.Height == 0) info.Height = int(full.Height);
  Handle<RenderTexture> texture = RenderTexture::Temporary(info);
  _temporaries[name] = texture;
  Shaders::SetGlobal(name, texture);
}

void CommandRun::Release(NameHash name) {
  if (_temporaries.erase(name)) Shaders::RemoveGlobal(name);
}

void CommandRun::Bind() {
  RenderTexture& color = _standIn ? *_standIn : *_color;
  Gl::BindTarget(_depthOf ? color.DeviceTargetWithDepthOf(*_depthOf) : color.DeviceTarget());
  const Rect pixels = PixelsOf(_depthOf ? *_depthOf : color);
  Gl::SetViewport(pixels);
  // A smaller picture of the camera's own is drawn where its parts are.
  if (_camera)
    Painter::Get().WithinScale =
        Vec2(pixels.Width, pixels.Height) / Vec2(_camera->Pixels().Width, _camera->Pixels().Height);
}

void CommandRun::EndBorrowing() {
  Handle<RenderTexture> lender = std::exchange(_depthOf, nullptr), standIn = std::exchange(_standIn, nullptr);
  if (!standIn) return;
  Bind();
  Painter::Get().Copy(*standIn, PixelsOf(*lender));
}

void CommandRun::SetTarget(const DrawTarget& color, const std::optional<DrawTarget>& depthOf) {
  EndBorrowing();
  _color = Find(color);
  Handle<RenderTexture> lender = depthOf ? Find(*depthOf) : nullptr;
  if (lender && lender != _color && lender->Info().DepthBits > 0 && !IsOnImage()) {
    _depthOf = lender;
    if (lender->Width() != _color->Width() || lender->Height() != _color->Height() ||
        PixelsOf(*lender) != PixelsOf(*_color))
      _standIn = RenderTexture::Temporary(
          {.Width = lender->Width(), .Height = lender->Height(), .Format = _color->Info().Format});
  }
  Bind();
}

void CommandRun::Clear(const std::optional<Color>& color, const std::optional<float>& depth) {
  if (IsOnImage()) return _camera->Clear(color ? &*color : nullptr, depth ? &*depth : nullptr);
  Bind();
  Gl::Clear(color ? &*color : nullptr, depth ? &*depth : nullptr);
}

void CommandRun::SetView(const Mat4& view, const Mat4& projection) {
  Mat4 back = glm::inverse(view);
  _view = {view, projection, Vec3(back[3]), Normalized(-Vec3(back[2])), projection[3][3] == 0};
  Painter::Get().SetView(_view, _light);
}

void CommandRun::Draw(Renderer& renderer, const Material& material, int subMesh) {
  std::vector<DrawItem> parts;
  RenderWorld& world = RenderWorld::Get();
  world.PartsOf(renderer, parts);
  renderer.Face(_view);
  // The same pixels as in the camera's picture.
  if (_camera) world.ChooseForms(parts, _camera->Owner(), _view);
  for (DrawItem& part : parts) {
    if (part.SubMesh != subMesh) continue;
    const DrawItem* item = &part;
    Bind();
    Painter::Get().Prepare({&item, 1});
    Painter::Get().Draw(part, material);
    return;  // extra materials do not count
  }
}

void CommandRun::Draw(const Mesh& mesh, const Mat4& pose, const Material& material, int subMesh) {
  if (!IsFinite(Vec3(pose * Vec4(1)))) return;
  DrawItem item;
  item.Shape = &mesh;
  item.SubMesh = subMesh;
  item.Look = &material;
  item.Pose = pose;
  Bind();
  Painter::Get().Draw(item, material);
}

void CommandRun::Blit(const DrawTarget& from, const DrawTarget& to, const Material* material,
                      const PropertyBlock& block) {
  EndBorrowing();
  Handle<RenderTexture> source = Find(from);
  _color = Find(to);
  PropertyBlock values = block;
  if (!values.FindTiling("_MainTex")) {
    Rect part = PixelsOf(*source);
    Vec2 whole(std::max(1, source->Width()), std::max(1, source->Height()));
    values.SetTiling("_MainTex", Vec2(part.Width, part.Height) / whole, Vec2(part.X, part.Y) / whole);
  }
  if (source == _color) {  // reading while writing: through a copy
    source = RenderTexture::Temporary(
        {.Width = _color->Width(), .Height = _color->Height(), .Format = _color->Info().Format});
    _color->CopyInto(*source);
  }
  Bind();
  Painter::Get().Fill(material ? *material : PlainMaterials::Copy(), source.Get(), &values);
}
