#include "game/visuals/displays/template_display.h"

#include "assets/template.h"
#include "game/visuals/outlines/visual_handler.h"
#include "render/renderer.h"

void TemplateDisplay::Show(const AssetRef<Template>& reference, Ref<SceneObject> parent, Ref<VisualHandler> outlined) {
  if (reference.HasKey() && reference.Id() == _reference.Id()) return;
  Clear();
  if (!reference.HasKey()) return;
  _reference = reference;
  _outlined = outlined;
  _making = reference.Instantiate({.Parent = parent});
  _making.Completed().Add(this, &TemplateDisplay::OnMade);
}

void TemplateDisplay::OnMade(Request<> making) {
  if (making != _making) return;
  if (const Ref<SceneObject> shown = Shown(); shown && _outlined) {
    _renderers = shown->GetAllBelow<Renderer>(Inactive::Include);
    _outlined->AddRenderers(_renderers);
  }
  Arrived(Shown());
}

void TemplateDisplay::Clear() {
  if (_outlined) _outlined->RemoveRenderers(_renderers);
  _renderers.clear();
  _making.Release();  // also one that is still to come
  _making = {};
  _reference = {};
}
