// What stands on canvases as scripts see it, and text:"Play": whatever shows just these words.
#include "app/play/target.h"
#include "canvas/canvas.h"
#include "canvas/label.h"
#include "render/camera.h"
#include "scene/scenes.h"
#include "text/world_text.h"

namespace {
std::optional<Rect> MeasureGraphics(const SceneObject& object) {
  Vec2 low(Unlimited), high(-Unlimited);
  for (const Ref<Graphic>& graphic : object.GetAllBelow<Graphic>()) {
    Ref<Canvas> canvas = Canvas::Above(graphic->OwnObject());
    if (!canvas || !graphic->IsEnabled()) continue;
    Ref<Camera> camera = canvas->EventCamera();
    for (Vec3 corner : graphic->Rectangle().Corners()) {
      Vec2 at = camera ? camera->WorldToScreen(corner) : corner;
      low = glm::min(low, at), high = glm::max(high, at);
    }
  }
  if (high.x < low.x) return {};
  return Rect{low.x, low.y, high.x - low.x, high.y - low.y};
}
const PlayShape s_graphics(&MeasureGraphics);

std::u32string Letters(const std::string& text, bool isRich) {
  RichText read;
  read.Read(std::u32string(text.begin(), text.end()), isRich, {});  // bytes are as good as letters to compare
  return read.Letters;
}

std::vector<Ref<SceneObject>> FindText(const std::string& text) {
  std::vector<Ref<SceneObject>> found;
  std::u32string wanted = Letters(text, false);
  for (const Ref<Label>& label : Scenes::FindAll<Label>())
    if (label->IsEnabled() && Letters(label->Text(), label->Style().Rich) == wanted)
      found.emplace_back(label->OwnObject());
  for (const Ref<WorldText>& sign : Scenes::FindAll<WorldText>())
    if (sign->IsEnabled() && Letters(sign->Text(), sign->Rich) == wanted) found.emplace_back(sign->OwnObject());
  return found;
}
const PlayPrefix s_text("text", &FindText);
}  // namespace
