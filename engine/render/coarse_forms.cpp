#include "render/coarse_forms.h"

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

bool IsAlike(const Look& a, const Look& b) {
  constexpr float visible = 0.06f;
  for (size_t i = 0; i < a.size(); ++i)
    if (std::abs(a[i] - b[i]) > visible * a[0]) return false;
  return true;
}

// What hangs together, and the coarsest of its forms so far.
struct Piece {
  Triangles Exact, Coarse;
  Look Seen{};
  float Error = 0;  // metres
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

void Simplify(const Mesh& mesh, Piece& piece, float error) {
  const float* places = &piece.Places[0].x;
  const size_t count = piece.Places.size();
  const float size = std::max(meshopt_simplifyScale(places, count, sizeof(Vec3)), 1e-6f);
  Triangles coarse(piece.Own.size());
  float erred = 0;
  coarse.resize(meshopt_simplify(coarse.data(), piece.Own.data(), piece.Own.size(), places, count, sizeof(Vec3), 0,
                                 error / size, 0, &erred));
  for (uint32_t& vertex : coarse) vertex = piece.Vertices[vertex];
  if (!IsAlike(piece.Seen, LookOf(mesh, coarse))) return;
  piece.Coarse = std::move(coarse);
  piece.Error = erred * size;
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
