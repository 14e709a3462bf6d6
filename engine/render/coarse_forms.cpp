#include "render/coarse_forms.h"

#include <algorithm>

#include <meshoptimizer.h>

std::vector<CoarseForm> MakeCoarseForms(const Mesh& mesh) {
  constexpr float largestError = 0.2f;  // of the mesh's size
  constexpr size_t fewestIndices = 180;
  const std::vector<Vec3>& vertices = mesh.Vertices();
  if (vertices.empty()) return {};
  const float* places = &vertices[0].x;
  const float size = meshopt_simplifyScale(places, vertices.size(), sizeof(Vec3));

  std::vector<CoarseForm> forms;
  size_t last = 0;  // indices of the form before
  for (int i = 0; i < mesh.SubMeshCount(); ++i) last += mesh.Indices(i).size();
  for (const float part : {0.4f, 0.15f, 0.05f}) {
    CoarseForm form;
    size_t count = 0;
    for (int i = 0; i < mesh.SubMeshCount(); ++i) {
      std::vector<uint32_t> exact;
      for (const int index : mesh.Indices(i)) exact.push_back(uint32_t(index + mesh.BaseVertex(i)));
      if (exact.size() % 3 != 0) return {};  // lines
      std::vector<uint32_t> coarse(exact.size());
      const size_t wanted = std::max(size_t(float(exact.size()) * part) / 3 * 3, std::min(fewestIndices, exact.size()));
      float error = 0;
      coarse.resize(meshopt_simplify(coarse.data(), exact.data(), exact.size(), places, vertices.size(), sizeof(Vec3),
                                     wanted, largestError, 0, &error));
      meshopt_optimizeVertexCache(coarse.data(), coarse.data(), coarse.size(), vertices.size());
      form.Error = std::max(form.Error, error * size);
      form.SubMeshes.emplace_back(coarse.begin(), coarse.end());
      count += coarse.size();
    }
    if (count * 4 > last * 3) continue;  // hardly less than before
    last = count;
    forms.push_back(std::move(form));
  }
  return forms;
}
