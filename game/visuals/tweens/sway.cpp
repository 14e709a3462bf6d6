#include "game/visuals/tweens/sway.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <numeric>
#include <tuple>

#include "loop/time.h"
#include "object/type.h"

TYPE(SwayManner, "Vantor.Game.Tweening.SwayManner") {
  using enum SwayManner;
  type.Member("Cloth", Cloth);
  type.Member("Flags", Flags);
  type.Member("Sign", Sign);
  type.Member("Rug", Rug);
}
TYPE(Sway, "Vantor.Game.Tweening.Sway") {
  type.Base<Component>();
  type.Field("Of", &Sway::_of);
  type.Field("Manner", &Sway::_manner);
  type.Field("Center", &Sway::_center);
  type.Field("Size", &Sway::_size).NonNegative();
  type.Field("Strength", &Sway::_strength).NonNegative();
  type.Method("Touch", &Sway::Touch);
}

namespace {
constexpr float SwingSeconds = 2.2f;  // until all is still
constexpr size_t MostPushes = 4;

// How far out of its rest something is, -1 to 1, so long after the push reached it: it gives way, swings back and
// further, less each time.
float SwingAfter(float seconds, float turnsPerSecond) {
  if (seconds <= 0 || seconds >= SwingSeconds) return 0;
  const float left = 1 - seconds / SwingSeconds;
  return std::min(seconds / 0.1f, 1.0f) * left * left * std::exp(-seconds) *
         std::sin(2 * std::numbers::pi_v<float> * turnsPerSecond * seconds);
}

// Which vertices hang together: those of one triangle, and those in one place.
std::vector<int> PieceOfEach(const Mesh& mesh) {
  const std::vector<Vec3>& vertices = mesh.Vertices();
  std::vector<int> next(vertices.size());
  std::iota(next.begin(), next.end(), 0);
  const auto first = [&](int at) {
    while (next[size_t(at)] != at) at = next[size_t(at)] = next[size_t(next[size_t(at)])];
    return at;
  };
  const auto join = [&](int one, int other) { next[size_t(first(one))] = first(other); };
  std::map<std::tuple<int, int, int>, int> places;  // tenths of a millimetre
  for (size_t i = 0; i < vertices.size(); ++i) {
    const glm::ivec3 place(glm::round(vertices[i] * 1e4f));
    join(int(i), places.try_emplace({place.x, place.y, place.z}, int(i)).first->second);
  }
  for (int part = 0; part < mesh.SubMeshCount(); ++part) {
    const std::vector<int> corners = mesh.Indices(part);
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
      join(corners[i] + mesh.BaseVertex(part), corners[i + 1] + mesh.BaseVertex(part));
      join(corners[i] + mesh.BaseVertex(part), corners[i + 2] + mesh.BaseVertex(part));
    }
  }
  for (size_t i = 0; i < next.size(); ++i) next[i] = first(int(i));
  return next;
}

// A copy with those triangles alone whose piece is wanted.
template <class Wanted>
Handle<Mesh> Filtered(const Mesh& mesh, Wanted isWanted) {
  const auto keep = [&](const std::vector<int>& corners, int base) {
    std::vector<int> kept;
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
      if (isWanted(corners[i] + base)) kept.insert(kept.end(), {corners[i], corners[i + 1], corners[i + 2]});
    return kept;
  };
  std::vector<CoarseForm> forms = mesh.Forms();
  for (CoarseForm& form : forms)
    for (std::vector<int>& part : form.SubMeshes) part = keep(part, 0);
  const Handle<Mesh> copy = mesh.Copy();
  for (int part = 0; part < mesh.SubMeshCount(); ++part) {
    const int base = mesh.BaseVertex(part);
    copy->SetIndices(part, keep(mesh.Indices(part), base), Topology::Triangles, base, false);
  }
  copy->SetForms(std::move(forms));
  return copy;
}
}  // namespace

void Sway::Touch(const Ref<PointerTrigger>&, const PointerPtr& finger) {
  if (!_of || !_of->GetMesh()) return;
  if (!_mesh) TakeOutOfRoom();
  const Vec3 point = finger->Hit ? finger->Hit.Point : OwnObject().Position();
  _pushes.push_back({Vec3(glm::inverse(_of->OwnObject().ToWorld()) * Vec4(point, 1))});
  if (_pushes.size() > MostPushes) _pushes.erase(_pushes.begin());
}

void Sway::TakeOutOfRoom() {
  const Mesh& room = *_of->GetMesh();
  const Mat4 toBox = glm::inverse(OwnObject().ToWorld()) * _of->OwnObject().ToWorld();
  const std::vector<int> pieces = PieceOfEach(room);
  std::map<int, Bounds> around;  // each piece, in the room's own space
  std::map<int, bool> isInside;
  for (size_t i = 0; i < pieces.size(); ++i) {
    const Vec3 vertex = room.Vertices()[i];
    around.try_emplace(pieces[i], Bounds{vertex, Vec3(0)}).first->second.Include(Bounds{vertex, Vec3(0)});
    const Vec3 off = glm::abs(Vec3(toBox * Vec4(vertex, 1)) - _center) * 2.0f;
    const bool isHere = glm::all(glm::lessThanEqual(off, _size));
    isInside.try_emplace(pieces[i], true).first->second &= isHere;
  }
  const auto isTaken = [&](int vertex) { return isInside.at(pieces[size_t(vertex)]); };

  // Only what is used of it, with the materials that it has in the room.
  const Handle<Mesh> taken = Filtered(room, isTaken);
  std::vector<MeshPart> parts;
  std::vector<Handle<Material>> materials;
  for (int part = 0; part < taken->SubMeshCount(); ++part) {
    if (taken->Indices(part).empty()) continue;
    parts.push_back({taken, part});
    materials.push_back(_of->Materials()[std::min(size_t(part), _of->Materials().size() - 1)]);
  }
  _mesh = Mesh::Combine(parts, true);
  std::map<std::tuple<float, float, float>, int> pieceAt;
  for (size_t i = 0; i < pieces.size(); ++i)
    pieceAt[{room.Vertices()[i].x, room.Vertices()[i].y, room.Vertices()[i].z}] = pieces[i];
  const Bounds all = _mesh->LocalBounds();
  for (const Vec3& vertex : _mesh->Vertices()) {
    const Bounds& own = _manner == SwayManner::Flags ? around.at(pieceAt.at({vertex.x, vertex.y, vertex.z})) : all;
    const Vec3 hook = _manner == SwayManner::Rug ? own.Center : own.Center + Vec3(0, own.Extents.y, 0);
    _corners.push_back({vertex, hook, (hook.y - vertex.y) / std::max(2 * own.Extents.y, 1e-4f)});
  }

  SceneObject& cloth = SceneObject::Create("Cloth", _of->OwnObject());
  cloth.SetLayer(_of->OwnObject().Layer());
  MeshRenderer& renderer = cloth.AddComponent<MeshRenderer>();
  renderer.CastsShadows = _of->CastsShadows;
  renderer.UsesProbes = _of->UsesProbes;
  renderer.SetMaterials(std::move(materials));
  renderer.SetMesh(_mesh);
  _of->SetMesh(Filtered(room, [&](int vertex) { return !isTaken(vertex); }));
}

void Sway::OnUpdate() {
  if (_pushes.empty()) return;
  for (Push& push : _pushes) push.Seconds += Time::Delta();
  std::erase_if(_pushes, [](const Push& push) { return push.Seconds > SwingSeconds + 1; });  // the far end begins later
  std::vector<Vec3> vertices;
  vertices.reserve(_corners.size());
  for (const Corner& corner : _corners) vertices.push_back(Moved(corner));
  _mesh->SetVertices(std::move(vertices));
}

Vec3 Sway::Moved(const Corner& corner) const {
  constexpr float Pace = 3;  // metres a second, from the finger outwards
  const auto swing = [&](float across, float turns) {
    float all = 0;
    for (const Push& push : _pushes) all += SwingAfter(push.Seconds - std::abs(across - push.From.x) / Pace, turns);
    return all * _strength;
  };
  const Vec3 arm = corner.Rest - corner.Hook;
  switch (_manner) {
    case SwayManner::Cloth: {
      const float bend = std::pow(corner.Loose, 1.4f), out = swing(corner.Rest.x, 1.1f);
      return corner.Rest + Vec3(0.09f * bend * out, 0, 0.05f * bend * std::abs(out));  // never into the wall
    }
    case SwayManner::Flags:
    case SwayManner::Sign: {
      const bool isFlag = _manner == SwayManner::Flags;
      const float lean = glm::radians(isFlag ? 34.0f : 12.0f) * swing(corner.Hook.x, isFlag ? 1.9f : 1.3f);
      return corner.Hook + glm::angleAxis(lean, Vec3(0, 0, 1)) * arm;
    }
    case SwayManner::Rug: {
      const float reach = glm::length(Vec2(arm.x, arm.z));
      float all = 0;
      for (const Push& push : _pushes) all += SwingAfter(push.Seconds - reach / Pace, 2.2f);
      return corner.Rest + Vec3(arm.x, 0, arm.z) * (0.07f * all * _strength);
    }
  }
  return corner.Rest;
}
