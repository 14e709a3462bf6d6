#include "render/models/coarse_forms.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include <meshoptimizer.h>

namespace {
using Triangles = std::vector<uint32_t>;

// How much area a shape has, and how much of it in which colours: the simplifier knows places only, and would take the
// stripes off a cup, or half of a cherry.
using Look = std::array<float, 7>;

Look LookOf(const Mesh& mesh, const Triangles& triangles) {
  const std::vector<Vec3>& places = mesh.Vertices();
  const bool isPainted = mesh.Colors().size() == places.size();
  Look look{};
  for (size_t i = 0; i < triangles.size(); i += 3) {
    const Vec3 a = places[triangles[i]], b = places[triangles[i + 1]], c = places[triangles[i + 2]];
    const float part = glm::length(glm::cross(b - a, c - a)) / 6;  // of each corner
    for (size_t corner = i; corner < i + 3; ++corner) {
      const Color color = isPainted ? mesh.Colors()[triangles[corner]] : Color{};
      const Vec3 seen = Vec3(color.R, color.G, color.B) * color.A;
      look[0] += part;
      for (size_t k = 0; k < 3; ++k) {
        look[1 + k] += part * seen[int(k)];
        look[4 + k] += part * seen[int(k)] * seen[int(k)];
      }
    }
  }
  return look;
}

// `isThin`: a stalk of few pixels, which may get some narrower, but must keep its colours.
bool IsAlike(const Look& a, const Look& b, bool isThin) {
  if (std::abs(a[0] - b[0]) > (isThin ? 0.2f : 0.06f) * a[0]) return false;
  const float size = isThin ? b[0] / std::max(a[0], 1e-12f) : 1, visible = isThin ? 0.045f : 0.06f;
  for (size_t i = 1; i < a.size(); ++i)
    if (std::abs(a[i] * size - b[i]) > visible * a[0]) return false;
  return true;
}

// What hangs together, and the coarsest of its forms so far.
struct Piece {
  Triangles Exact, Coarse;
  Look Seen{};
  float Error = 0;              // metres
  float Thickness = Unlimited;  // of the box around it, where that is flattest
  float Room = 0;               // half of it lies at least so far from all else, and from its own other side
  // Its own vertices alone: the simplifier takes time for each that it is given.
  std::vector<uint32_t> Vertices;
  std::vector<Vec3> Places;
  Triangles Own;

  void TakeVertices(const Mesh& mesh) {
    Vertices = Exact;
    std::sort(Vertices.begin(), Vertices.end());
    Vertices.erase(std::unique(Vertices.begin(), Vertices.end()), Vertices.end());
    for (const uint32_t vertex : Vertices) Places.push_back(mesh.Vertices()[vertex]);
    for (const uint32_t vertex : Exact)
      Own.push_back(uint32_t(std::lower_bound(Vertices.begin(), Vertices.end(), vertex) - Vertices.begin()));
  }
};

std::vector<Piece> PiecesOf(const Mesh& mesh, const Triangles& triangles) {
  // The first vertex at each place stands for all of them; each points towards one of its piece.
  std::map<std::array<float, 3>, uint32_t> first;
  std::vector<uint32_t> towards;
  for (const Vec3& place : mesh.Vertices())
    towards.push_back(first.try_emplace({place.x, place.y, place.z}, uint32_t(towards.size())).first->second);
  const auto end = [&](uint32_t vertex) {
    while (towards[vertex] != vertex) vertex = towards[vertex] = towards[towards[vertex]];
    return vertex;
  };
  for (size_t i = 0; i < triangles.size(); ++i) towards[end(triangles[i])] = end(triangles[i / 3 * 3]);
  std::map<uint32_t, Piece> pieces;
  for (size_t i = 0; i < triangles.size(); ++i) pieces[end(triangles[i / 3 * 3])].Exact.push_back(triangles[i]);
  std::vector<Piece> all;
  for (auto& [vertex, piece] : pieces) {
    piece.Coarse = piece.Exact;
    piece.Seen = LookOf(mesh, piece.Exact);
    piece.TakeVertices(mesh);
    all.push_back(std::move(piece));
  }
  return all;
}

// The point of a triangle that lies next to `from`, as parts of its corners.
Vec3 Nearest(Vec3 from, Vec3 a, Vec3 b, Vec3 c) {
  const Vec3 ab = b - a, ac = c - a, normal = glm::cross(ab, ac);
  const float area = glm::dot(normal, normal);
  const float ofB = glm::dot(glm::cross(from - a, ac), normal) / std::max(area, 1e-20f);
  const float ofC = glm::dot(glm::cross(ab, from - a), normal) / std::max(area, 1e-20f);
  if (area > 0 && ofB >= 0 && ofC >= 0 && ofB + ofC <= 1) return {1 - ofB - ofC, ofB, ofC};
  const auto along = [&](Vec3 begin, Vec3 edge) {
    return std::clamp(glm::dot(from - begin, edge) / std::max(glm::dot(edge, edge), 1e-20f), 0.0f, 1.0f);
  };
  const float onAb = along(a, ab), onAc = along(a, ac), onBc = along(b, c - b);
  Vec3 best(1, 0, 0);
  float least = Unlimited;
  for (const Vec3& parts : {Vec3(1 - onAb, onAb, 0), Vec3(1 - onAc, 0, onAc), Vec3(0, 1 - onBc, onBc)}) {
    const Vec3 way = parts.x * a + parts.y * b + parts.z * c - from;
    if (const float squared = glm::dot(way, way); squared < least) least = squared, best = parts;
  }
  return best;
}

struct Spot {
  float Distance = Unlimited;  // squared
  size_t Triangle = 0;
  Vec3 Parts{0};
};

template <class F>
void FindNearest(const Mesh& mesh, Vec3 from, const Triangles& all, Spot& spot, F counts) {
  const std::vector<Vec3>& places = mesh.Vertices();
  for (size_t i = 0; i < all.size(); i += 3) {
    if (!counts(i)) continue;
    const Vec3 a = places[all[i]], b = places[all[i + 1]], c = places[all[i + 2]];
    const Vec3 parts = Nearest(from, a, b, c), way = parts.x * a + parts.y * b + parts.z * c - from;
    if (const float squared = glm::dot(way, way); squared < spot.Distance) spot = {squared, i, parts};
  }
}

// A face that is painted on a cup must not sink into it, nor its inside show through its outside.
void MeasureRoom(const Mesh& mesh, std::vector<std::vector<Piece>>& subMeshes, float most) {
  constexpr size_t samples = 24;
  const std::vector<Vec3>& places = mesh.Vertices();
  const auto normalOf = [&](const Triangles& all, size_t i) {
    return Normalized(glm::cross(places[all[i + 1]] - places[all[i]], places[all[i + 2]] - places[all[i]]));
  };
  std::vector<std::pair<Piece*, Bounds>> pieces;
  for (std::vector<Piece>& some : subMeshes)
    for (Piece& piece : some) {
      Bounds box{piece.Places[0], Vec3(0)};
      for (const Vec3& place : piece.Places) box.Include(place);
      piece.Thickness = 2 * std::min({box.Extents.x, box.Extents.y, box.Extents.z});
      pieces.emplace_back(&piece, Bounds{box.Center, box.Extents + most});
    }
  for (const auto& [piece, box] : pieces) {
    std::vector<float> distances;
    const size_t count = piece->Exact.size() / 3;
    for (size_t i = 0; i < std::min(count, samples); ++i) {
      const size_t at = i * count / std::min(count, samples) * 3;
      const Vec3 normal = normalOf(piece->Exact, at);
      const Vec3 from = (places[piece->Exact[at]] + places[piece->Exact[at + 1]] + places[piece->Exact[at + 2]]) / 3.0f;
      Spot spot{most * most};
      for (const auto& [other, otherBox] : pieces)
        if (otherBox.Contains(from))
          FindNearest(mesh, from, other->Exact, spot,
                      [&](size_t k) { return other != piece || glm::dot(normalOf(other->Exact, k), normal) < -0.3f; });
      distances.push_back(std::sqrt(spot.Distance));
    }
    const auto middle = distances.begin() + ptrdiff_t(distances.size() / 2);
    std::nth_element(distances.begin(), middle, distances.end());
    piece->Room = *middle;
  }
}

// Whether colours and shading are still where they were.
bool LooksTheSame(const Mesh& mesh, const Piece& piece, const Triangles& coarse, bool isThin) {
  constexpr size_t samples = 48;
  const size_t count = std::min(samples, piece.Vertices.size());
  const bool isPainted = mesh.Colors().size() == mesh.Vertices().size();
  const bool hasNormals = mesh.Normals().size() == mesh.Vertices().size();
  float colour = 0, shade = 0;
  for (size_t i = 0; i < count; ++i) {
    const uint32_t vertex = piece.Vertices[i * piece.Vertices.size() / count];
    Spot spot;
    FindNearest(mesh, mesh.Vertices()[vertex], coarse, spot, [](size_t) { return true; });
    if (spot.Distance == Unlimited) return false;
    const auto mixed = [&](auto valueOf) {
      Vec3 sum(0);
      for (int corner = 0; corner < 3; ++corner)
        sum += spot.Parts[corner] * valueOf(coarse[spot.Triangle + size_t(corner)]);
      return sum;
    };
    const auto colourOf = [&](uint32_t at) {
      const Color& color = mesh.Colors()[at];
      return Vec3(color.R, color.G, color.B) * color.A;
    };
    const auto normalOf = [&](uint32_t at) { return mesh.Normals()[at]; };
    if (isPainted) colour += glm::distance(mixed(colourOf), colourOf(vertex));
    if (hasNormals) shade += glm::distance(Normalized(mixed(normalOf)), Normalized(normalOf(vertex)));
  }
  return colour < 0.06f * float(count) && (isThin || shade < 0.14f * float(count));
}

// Whether bones carry it along as they carry the exact form. A skirt is straight at rest; where it bends over the legs
// of its doll, it would cast a shadow on itself if a row were gone.
bool BendsTheSame(const Mesh& mesh, const Piece& piece, const Triangles& coarse, float error) {
  constexpr float turn = 0.5f;  // radians
  constexpr float near = 0.1f;  // metres from its joint, skin hardly strays
  std::vector<Vec3> joints;
  for (const Mat4& pose : mesh.BindPoses()) joints.emplace_back(glm::inverse(pose)[3]);
  float strayed = 0;
  for (const uint32_t vertex : piece.Vertices) {
    const Vec3 place = mesh.Vertices()[vertex];
    Spot spot;
    FindNearest(mesh, place, coarse, spot, [](size_t) { return true; });
    if (spot.Distance == Unlimited) return false;
    std::map<size_t, float> shares;  // how much more it has of each bone
    const auto add = [&](uint32_t at, float part) {
      const BoneWeights& own = mesh.Weights()[at];
      for (size_t i = 0; i < own.Bones.size(); ++i) shares[own.Bones[i]] += part * own.Weights[i];
    };
    add(vertex, -1);
    for (int corner = 0; corner < 3; ++corner) add(coarse[spot.Triangle + size_t(corner)], spot.Parts[corner]);
    for (const auto& [bone, share] : shares)
      strayed += std::abs(share) * turn * std::max(glm::distance(place, joints[bone]) - near, 0.0f);
  }
  return strayed < error * float(piece.Vertices.size());
}

// Coarser by `error`, in metres. False: somebody would see more of it than that.
bool Simplify(const Mesh& mesh, Piece& piece, float error, float seen) {
  const float* places = &piece.Places[0].x;
  const size_t count = piece.Places.size();
  const float size = std::max(meshopt_simplifyScale(places, count, sizeof(Vec3)), 1e-6f);
  Triangles coarse(piece.Own.size());
  float erred = 0;
  coarse.resize(meshopt_simplify(coarse.data(), piece.Own.data(), piece.Own.size(), places, count, sizeof(Vec3), 0,
                                 error / size, 0, &erred));
  for (uint32_t& vertex : coarse) vertex = piece.Vertices[vertex];
  if (coarse.size() >= piece.Coarse.size()) return true;  // what was good enough for a smaller error
  const bool isThin = piece.Thickness < seen * 10;
  if (!IsAlike(piece.Seen, LookOf(mesh, coarse), isThin)) return false;
  if (error > seen && !LooksTheSame(mesh, piece, coarse, isThin)) return false;
  if (!mesh.Weights().empty() && !BendsTheSame(mesh, piece, coarse, seen)) return false;
  piece.Coarse = std::move(coarse);
  piece.Error = erred * size * seen / error;
  return true;
}

// Where only the outline of a piece can show its errors, it may err more.
void Simplify(const Mesh& mesh, Piece& piece, float seen) {
  constexpr float most = 3, step = 1.45f;
  for (float error = std::min(piece.Room / 2, seen * most); error > seen; error /= step)
    if (Simplify(mesh, piece, error, seen)) return;
  Simplify(mesh, piece, seen, seen);
}
}  // namespace

std::vector<CoarseForm> MakeCoarseForms(const Mesh& mesh) {
  constexpr float smallestError = 0.004f, largestError = 0.1f;  // of the mesh's size
  const size_t vertices = mesh.Vertices().size();
  if (vertices == 0) return {};
  const float size = meshopt_simplifyScale(&mesh.Vertices()[0].x, vertices, sizeof(Vec3));
  std::vector<std::vector<Piece>> subMeshes;
  size_t last = 0;  // indices of the form before
  for (int i = 0; i < mesh.SubMeshCount(); ++i) {
    Triangles exact;
    for (const int index : mesh.Indices(i)) exact.push_back(uint32_t(index + mesh.BaseVertex(i)));
    if (exact.size() % 3 != 0) return {};  // lines
    last += exact.size();
    subMeshes.push_back(PiecesOf(mesh, exact));
  }

  // What dolls wear and have on their faces lies too near to other meshes to get any leeway.
  if (mesh.Weights().empty()) MeasureRoom(mesh, subMeshes, largestError * size);

  std::vector<CoarseForm> forms;
  for (float error = smallestError; error < largestError; error *= 1.15f) {
    CoarseForm form;
    size_t count = 0;
    for (std::vector<Piece>& pieces : subMeshes) {
      Triangles all;
      for (Piece& piece : pieces) {
        Simplify(mesh, piece, error * size);
        form.Error = std::max(form.Error, piece.Error);
        all.insert(all.end(), piece.Coarse.begin(), piece.Coarse.end());
      }
      meshopt_optimizeVertexCache(all.data(), all.data(), all.size(), vertices);
      form.SubMeshes.emplace_back(all.begin(), all.end());
      count += all.size();
    }
    if (count * 8 > last * 7) continue;  // not worth its memory
    last = count;
    forms.push_back(std::move(form));
  }
  return forms;
}
