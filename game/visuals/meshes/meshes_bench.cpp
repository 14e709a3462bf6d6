/*
 * Times RemovePolygons on a fresh copy of an index list against the copy alone.
 */
#include "game/visuals/meshes/mesh_data.h"
#include "tools/bench/bench.h"

BENCH("cutting out what clothes hide, beside a copy of the list") {
  // The indices are all 0, as only their places matter: 6666 triangles, of which 3000 go.
  const std::vector<int> body(20000);
  PolygonIndexList shirt, trousers;
  for (int first = 3000; first < 9000; first += 3) shirt.Indices.push_back(first);
  for (int first = 12000; first < 15000; first += 3) trousers.Indices.push_back(first);
  bench.Ratio(
      4,
      [&] {
        std::vector<int> seen = body;
        RemovePolygons(seen, {&shirt, &trousers});
        KeepResult(seen);
      },
      [&] {
        const std::vector<int> copy = body;
        KeepResult(copy);
      });
}
