#include "game/visuals/outlines/outline_post_process.h"

#include <algorithm>

#include "game/core/services/game_event_dispatcher.h"
#include "game/visuals/outlines/outline_effect.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(OutlinePostProcess, "Vantor.Game.Outlines.Behaviours.OutlinePostProcess") {
  type.Base<Component>();
  type.Field("Blur", &OutlinePostProcess::_blur);
  type.Field("Color1", &OutlinePostProcess::_color1);
  type.Field("Color2", &OutlinePostProcess::_color2);
}

namespace {
void DrawWhole(CommandList& commands, const std::vector<Ref<Renderer>>& renderers, const Handle<Material>& look) {
  for (const Ref<Renderer>& renderer : renderers) {
    std::vector<DrawItem> parts;
    renderer->Parts(parts);
    int count = 0;
    for (const DrawItem& part : parts) count = std::max(count, part.SubMesh + 1);
    for (int subMesh = 0; subMesh < count; ++subMesh) commands.Draw(renderer, look, subMesh);
  }
}
}  // namespace

void OutlinePostProcess::SetOutlineColor(Color color1, Color color2) {
  _outlineMaterial->Set("_Color1", color1);
  _outlineMaterial->Set("_Color2", color2);
}

void OutlinePostProcess::OnWake() {
  _camera = GetComponent<Camera>();
  _outlineMaterial = Material::Make("outline");
  SetOutlineColor(_color1, _color2);
  GameEventDispatcher::AddEventHandler<OutlineGameEvent>(this, &OutlinePostProcess::OnOutlineUpdated);
}

void OutlinePostProcess::OnDestroyed() {
  GameEventDispatcher::RemoveEventHandler<OutlineGameEvent>(this, &OutlinePostProcess::OnOutlineUpdated);
  _activeRenderers.clear();
  Refresh();
}

void OutlinePostProcess::OnOutlineUpdated(const OutlineGameEvent& event) {
  for (const Ref<Renderer>& renderer : event.Effect->Renderers()) {
    std::erase(_activeRenderers, renderer);
    if (renderer && event.Type == OutlineGameEvent::Added) _activeRenderers.push_back(renderer);
  }
  Refresh();
}

// Parts of a thing come and go while it has its rim, and the window changes its size.
void OutlinePostProcess::OnLateUpdate() {
  if (!_activeRenderers.empty()) Refresh();
}

void OutlinePostProcess::Refresh() {
  if (!_camera) return;
  std::vector<Ref<Renderer>> shown;
  std::ranges::copy_if(_activeRenderers, std::back_inserter(shown),
                       [](const auto& renderer) { return renderer && renderer->IsActiveAndEnabled(); });
  const Rect picture = _camera->PixelRect();
  const Int2 size(picture.Width, picture.Height);
  if (shown == _drawnRenderers && size == _bufferSize) return;
  _drawnRenderers = std::move(shown);
  _bufferSize = size;
  if (_outlineCommand) _camera->Detach(CameraMoment::AfterTransparent, _outlineCommand);
  _outlineCommand = _drawnRenderers.empty() ? nullptr : MakeCommands();
  if (_outlineCommand) _camera->Attach(CameraMoment::AfterTransparent, _outlineCommand);
}

// A mask of what can be seen of the things is blurred and laid over the picture, all but the things themselves.
std::shared_ptr<CommandList> OutlinePostProcess::MakeCommands() const {
  const Int2 small = glm::max(_bufferSize / std::max(_blur.Downscale, 1), Int2(1));
  const auto grey = [](Int2 size) {
    return TargetInfo{.Width = size.x, .Height = size.y, .Format = PixelFormat::R8, .FollowsScale = true};
  };
  const Handle<Material> mask = Material::Make("outline_mask"), mark = Material::Make("outline_mark");
  auto commands = std::make_shared<CommandList>();
  commands->Name = "Outline";
  commands->Reach = _blur.Reach(small);
  commands->Temporary("StencilRead", grey(_bufferSize));
  commands->SetTarget("StencilRead", DrawTarget());
  commands->Clear(Color{1, 0, 0, 1});
  DrawWhole(*commands, _drawnRenderers, mask);
  commands->SetTarget({});
  DrawWhole(*commands, _drawnRenderers, mark);
  for (const char* name : {"_BlurTex0", "_BlurTex1"}) commands->Temporary(name, grey(small));
  commands->Blit("StencilRead", "_BlurTex0");
  commands->Blit(_blur.Record(*commands, "_BlurTex0", "_BlurTex1", small), {}, _outlineMaterial);
  for (const char* name : {"_BlurTex0", "_BlurTex1", "StencilRead"}) commands->Release(name);
  return commands;
}
