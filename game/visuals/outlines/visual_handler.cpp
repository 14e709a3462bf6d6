#include "game/visuals/outlines/visual_handler.h"

#include "authored/authoring.h"
#include "game/core/services/core_services.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/registry/registry_service.h"
#include "game/visuals/casters/shadow_caster.h"
#include "game/visuals/outlines/outline_effect.h"
#include "game/visuals/outlines/outline_post_process.h"
#include "object/log.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(VisualHandler, "Vantor.VIX.Visuals.VisualHandler") {
  type.Base<Component>();
  type.Field("OutlineEffect", &VisualHandler::_outlineEffect);
  type.Authoring(&VisualHandler::Author);
}

void VisualHandler::Author(Authoring& authoring) { authoring.Default(_outlineEffect, GetComponent<OutlineEffect>()); }

void VisualHandler::OnWake() {
  if (!PostProcess()) Log::Error("Could not fetch OutlinePostProcess", this);
  if (_outlineEffect) _outlineEffect->SetEnabled(false);
}

Ref<OutlinePostProcess> VisualHandler::PostProcess() {
  if (_outlinePostProcess) return _outlinePostProcess;
  if (const Ref<Camera> camera = RoomCamera()) _outlinePostProcess = camera->GetComponent<OutlinePostProcess>();
  return _outlinePostProcess;
}

void VisualHandler::AddRenderers(const std::vector<Ref<Renderer>>& renderers) {
  if (_outlineEffect) _outlineEffect->AddRenderers(renderers);
}
void VisualHandler::RemoveRenderers(const std::vector<Ref<Renderer>>& renderers) {
  if (_outlineEffect) _outlineEffect->RemoveRenderers(renderers);
}

void VisualHandler::EnableOutline(bool outlineStatus, bool applyToStack) {
  if (_outlineEffect) _outlineEffect->SetEnabled(outlineStatus);
  if (applyToStack) SetStackOutline(outlineStatus);
}

void VisualHandler::SetStackOutline(bool status) {
  if (!_composite) return;
  _composite->ForEachCachedComponent<IAnchor>([status](const Ref<IAnchor>& anchor) {
    for (const Ref<IAttachment>& attachment : anchor->Attachments()) {
      const Ref<SceneObject> root = attachment ? attachment->Root() : nullptr;
      const Ref<CompositeObject> prop = root ? root->GetComponent<CompositeObject>() : nullptr;
      const Ref<VisualHandler> handler = prop ? prop->GetCachedComponent<VisualHandler>() : nullptr;
      if (handler) handler->EnableOutline(status, true);
    }
  });
}

void VisualHandler::SetOutlineColor(InteractionColor interactionColor, bool applyToStack) {
  const auto service = CoreServices::Get<InteractionVisualsService>();
  if (!service || !service->Controls()) return;
  const ColorPair colors = service->Controls()->GetColor(interactionColor);
  if (const Ref<OutlinePostProcess> process = PostProcess())
    process->SetOutlineColor(colors.FirstColor, colors.SecondColor);
  EnableOutline(true, applyToStack);
}

void VisualHandler::SetShadowStatus(bool showShadow) {
  const auto caster = _composite ? _composite->GetCachedComponent<ShadowCaster>() : GetComponent<ShadowCaster>();
  if (caster) showShadow ? caster->Show() : caster->Hide();
}
