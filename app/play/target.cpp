// Whatever takes a target takes any of these:
//   "Door", "Model/Door"       the end of an object's path; the second one of that name: "Door"#2
//   0.5,0.3                    of the screen, from the bottom left
//   spot "Sofa" 0.3,0.5,0      a point in the sofa's own metres, wherever it stands; without one, its origin
#include "app/play/target.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "app/play/player.h"
#include "game/core/house_layers.h"
#include "game/touch/components/button_component.h"
#include "game/touch/components/touchable_components.h"
#include "input/event_system.h"
#include "physics/collider.h"
#include "physics/physics.h"
#include "render/camera.h"
#include "render/particles/particles.h"
#include "render/renderer.h"
#include "render/screen.h"
#include "scene/scenes.h"

namespace {
auto& Shapes() {
  static std::vector<std::optional<Rect> (*)(const SceneObject&)> shapes;
  return shapes;
}
auto& Prefixes() {
  static std::map<std::string, std::vector<Ref<SceneObject>> (*)(const std::string&)> prefixes;
  return prefixes;
}

// "Kitchen/Oven" is the end of the object's path, whole names only.
bool HasPathEnd(const SceneObject& object, std::string_view path) {
  size_t slash = path.rfind('/');
  if (object.Name() != path.substr(slash == std::string_view::npos ? 0 : slash + 1)) {
    return object.Name() == path;  // a name may contain a slash
  }
  if (slash == std::string_view::npos) return true;
  Ref<SceneObject> parent = object.Parent();
  return parent && HasPathEnd(*parent, path.substr(0, slash));
}

void Collect(const SceneObject& object, const std::function<bool(const SceneObject&)>& test,
             std::vector<Ref<SceneObject>>& found) {
  if (!object.IsActive()) return;
  if (test(object)) found.push_back(const_cast<SceneObject&>(object));
  for (int i = 0; i < object.ChildCount(); ++i) Collect(object.Child(i), test, found);
}

Ref<Camera> CameraOf(int layer) {  // the frontmost that draws the layer on the screen
  Ref<Camera> found;
  for (const Ref<Camera>& camera : Camera::AllEnabled())
    if (!camera->Target() && (camera->Mask.Bits >> layer & 1)) found = camera;
  return found;
}

void Include(std::optional<Rect>& all, Rect one) {
  if (!all) {
    all = one;
    return;
  }
  float left = std::min(all->X, one.X), low = std::min(all->Y, one.Y);
  all = Rect{left, low, std::max(all->Right(), one.Right()) - left, std::max(all->Top(), one.Top()) - low};
}

// What has WorldBounds: renderers, and the colliders by which fingers find things that nobody sees.
template <class T>
std::optional<Rect> MeasureAll(const SceneObject& object) {
  std::optional<Rect> all;
  for (const Ref<T>& part : object.GetAllBelow<T>()) {
    Ref<Camera> camera = CameraOf(part->OwnObject().Layer());
    if (!camera || !part->IsEnabled() || part.template As<ParticleSystem>()) continue;  // no finger takes steam
    Bounds bounds = part->WorldBounds();
    for (int corner = 0; corner < 8; ++corner) {
      Vec3 sides(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
      Vec3 point = camera->WorldToScreen(bounds.Center + bounds.Extents * sides);
      if (point.z > 0) Include(all, {point.x, point.y, 0, 0});
    }
  }
  return all;
}
const PlayShape s_renderers(&MeasureAll<Renderer>);
const PlayShape s_colliders(&MeasureAll<Collider>);

std::optional<Rect> Measure(const SceneObject& object) {
  std::optional<Rect> all;
  for (auto shape : Shapes())
    if (std::optional<Rect> one = shape(object)) Include(all, *one);
  return all;
}

PointerHit HitAt(Vec2 point) {
  Ref<EventSystem> system = EventSystem::Current();
  if (!system) return {};
  auto event = std::make_shared<PointerEvent>();
  event->Position = event->PressPosition = point;
  std::vector<PointerHit> hits;
  system->Raycast(event, hits);
  return hits.empty() ? PointerHit() : hits.front();
}

bool IsWidget(const SceneObject& object) {
  return Plays<Vantor::TouchInput::IButton>(object) || Plays<ITouchable>(object) || Plays<ITappable>(object);
}

Ref<SceneObject> TouchHandlerOf(Ref<SceneObject> object) {
  if (const Ref<SceneObject> handler = HandlerOf<IPointerDown>(object)) return handler;
  if (const Ref<SceneObject> handler = HandlerOf<IPointerClick>(object)) return handler;
  while (object && !IsWidget(*object)) object = object->Parent();
  return object;
}

// The finger meets it, a part of it, or what answers touches for it: a label's button, but not the doll that holds it.
bool Meets(Ref<SceneObject> hit, SceneObject& target) {
  if (!hit) return false;
  if (hit->IsBelow(target)) return true;
  const Ref<SceneObject> handler = TouchHandlerOf(hit);
  return handler && handler == TouchHandlerOf(target);
}

struct Met {
  std::vector<Vec2> Points;   // where a finger meets it
  std::vector<Vec2> Own;      // where it answers itself, not what lies on it
  Ref<SceneObject> InTheWay;  // else, what lies over its middle
};
Met ReachOf(SceneObject& object) {
  constexpr int Steps = 11;
  Met met;
  std::optional<Rect> shape = Measure(object);
  if (!shape) return met;
  Vec2 screen(Screen::Size());
  Vec2 low = glm::max(Vec2(shape->X, shape->Y), Vec2(0)), high = glm::min(Vec2(shape->Right(), shape->Top()), screen);
  if (low.x > high.x || low.y > high.y) return met;
  const Ref<SceneObject> itself = object;
  for (int y = 0; y < Steps; ++y)
    for (int x = 0; x < Steps; ++x) {
      Vec2 point = low + (high - low) * (Vec2(float(x), float(y)) + 0.5f) / float(Steps);
      Ref<SceneObject> hit = HitAt(point).Object;
      if (Meets(hit, object)) met.Points.push_back(point);
      if (hit && TouchHandlerOf(hit) == itself) met.Own.push_back(point);
      if (x == Steps / 2 && y == Steps / 2) met.InTheWay = hit;
    }
  return met;
}

// 0.5,0.3 or 0.3,0.5,0
std::vector<float> ReadNumbers(const Word& word) {
  std::vector<float> numbers;
  if (word.IsQuoted || !word.Prefix.empty()) return numbers;
  std::istringstream parts(word.Text);
  for (std::string part; std::getline(parts, part, ',');) {
    const std::optional<double> number = AsNumber({.Text = part});
    if (!number) return {};
    numbers.push_back(float(*number));
  }
  return numbers;
}

// The shortest end of its path that means it alone.
std::string ShortNameOf(const SceneObject& object) {
  std::string name = object.Name();
  for (Ref<SceneObject> above = object.Parent(); above; above = above->Parent()) {
    const Target target{{.Text = name, .IsQuoted = true}, {}, {}};
    if (target.FindAll().size() == 1) break;
    name = above->Name() + "/" + name;
  }
  return name;
}

Vec2 MiddleOf(const std::vector<Vec2>& points) {
  Vec2 middle;
  for (Vec2 point : points) middle += point / float(points.size());
  return *std::ranges::min_element(points, {}, [&](Vec2 point) { return glm::distance(point, middle); });
}
}  // namespace

PlayShape::PlayShape(std::optional<Rect> (*measure)(const SceneObject&)) { Shapes().push_back(measure); }
PlayPrefix::PlayPrefix(const char* prefix, std::vector<Ref<SceneObject>> (*find)(const std::string& text)) {
  Prefixes()[prefix] = find;
}

std::string PathOf(const SceneObject& object) {
  Ref<SceneObject> parent = object.Parent();
  return parent ? PathOf(*parent) + "/" + object.Name() : object.Name();
}

Target Target::Read(Words& words) {
  if (words.Take("spot")) {
    Target target = Read(words);
    target.Spot = Vec3(0);
    const Word* next = words.Peek();
    if (const std::vector<float> at = next ? ReadNumbers(*next) : std::vector<float>(); at.size() == 3) {
      target.Spot = Vec3(at[0], at[1], at[2]);
      words.Next("a point");
    }
    return target;
  }
  Target target{words.Next("a target"), {}, {}};
  const Word& said = target.Said;
  if (said.IsQuoted && said.Prefix.empty()) return target;
  if (!said.Prefix.empty()) {
    if (!Prefixes().count(said.Prefix))
      throw ScriptError(words.Line().Place() + ": no target begins with \"" + said.Prefix + ":\"");
    return target;
  }
  const std::vector<float> at = ReadNumbers(said);
  if (at.size() != 2) throw ScriptError(words.Line().Place() + ": expected a target, found " + said.Shown);
  target.Point = Vec2(at[0], at[1]);
  return target;
}

std::vector<Ref<SceneObject>> Target::FindAll() const {
  if (!Said.Prefix.empty()) return Prefixes().at(Said.Prefix)(Said.Text);
  std::vector<Ref<SceneObject>> found;
  for (const Ref<SceneObject>& root : Scenes::Roots())
    Collect(
        *root, [this](const SceneObject& object) { return HasPathEnd(object, Said.Text); }, found);
  return found;
}

Ref<SceneObject> Target::Find() const {
  auto found = FindAll();
  size_t wanted = size_t(std::max(Said.Index, 1));
  return found.size() >= wanted ? found[wanted - 1] : Ref<SceneObject>();
}

Ref<SceneObject> Target::Need() const {
  Ref<SceneObject> found = Find();
  if (!found) throw PlayFailure("there is no " + Said.Shown);
  return found;
}

Vec2 Target::Touch() const { return Reach(false); }
Vec2 Target::Grip() const { return Reach(true); }

Vec2 Target::Reach(bool isGrip) const {
  if (Point) return *Point * Vec2(Screen::Size());
  Ref<SceneObject> object = Need();
  if (Spot) {
    const Ref<Camera> camera = CameraOf(object->Layer());
    const Vec3 seen = camera ? camera->WorldToScreen(Vec3(object->ToWorld() * glm::vec4(*Spot, 1))) : Vec3();
    if (seen.z <= 0 || !Rect{0, 0, float(Screen::Size().x), float(Screen::Size().y)}.Contains(Vec2(seen)))
      throw PlayFailure("this spot of " + PathOf(*object) + " is out of sight");
    return Vec2(seen);
  }
  if (!EventSystem::Current()) throw PlayFailure("nothing listens to fingers now");
  const Met met = ReachOf(*object);
  if (met.Points.empty())
    throw PlayFailure("a finger cannot reach " + Said.Shown + " (" + PathOf(*object) + ")" +
                      (met.InTheWay ? ": " + PathOf(*met.InTheWay) + " is in the way" : ": it is out of sight"));
  return MiddleOf(isGrip && !met.Own.empty() ? met.Own : met.Points);
}

std::optional<Vec2> TouchPoint(SceneObject& object) {
  const Met met = ReachOf(object);
  return met.Points.empty() ? std::optional<Vec2>() : MiddleOf(met.Points);
}

Ref<SceneObject> TakerAt(Vec2 pixel) { return TouchHandlerOf(HitAt(pixel).Object); }

std::vector<Ref<SceneObject>> ListenersToFingers() {
  std::vector<Ref<SceneObject>> takers;
  for (const Ref<SceneObject>& root : Scenes::Roots())
    Collect(
        *root,
        [](const SceneObject& object) {
          return Plays<IPointerDown>(object) || Plays<IPointerClick>(object) || Plays<IDrag>(object) ||
                 IsWidget(object);
        },
        takers);
  return takers;
}

std::string SpotAt(Vec2 point) {
  const Vec2 pixel = point * Vec2(Screen::Size());
  const PointerHit hit = HitAt(pixel);
  if (!hit) return "nothing";
  const Ref<SceneObject> handler = TouchHandlerOf(hit.Object);
  Ref<SceneObject> object = handler ? handler : hit.Object;
  Vec3 place = hit.Point;
  // Floors and walls answer to no finger. What does is the view, far behind them.
  const Ref<Camera> camera = Camera::Main();
  if (camera && CameraOf(hit.Object->Layer()) == camera)
    if (const RayHit surface = Physics::Raycast(camera->ScreenRay(pixel), {HouseLayers::UnderFinger});
        surface && surface.Distance < hit.Distance)
      object = surface.Hit->OwnObject(), place = surface.Point;
  const Vec3 at(glm::inverse(object->ToWorld()) * glm::vec4(place, 1));
  char text[64];
  std::snprintf(text, sizeof text, "\" %.2f,%.2f,%.2f", at.x, at.y, at.z);
  return "spot \"" + ShortNameOf(*object) + text;
}

std::vector<std::pair<std::string, Vec2>> TouchableThings() {
  std::vector<std::pair<std::string, Vec2>> things;
  for (const Ref<SceneObject>& object : ListenersToFingers()) {
    const std::optional<Vec2> point = TouchPoint(*object);
    if (!point) continue;
    things.emplace_back(ShortNameOf(*object), *point / Vec2(Screen::Size()));
  }
  return things;
}
