#include "assets/asset_fixture.h"
#include "assets/data_asset.h"
#include "assets/loader.h"
#include "tools/bench/bench.h"

namespace {
struct Shelf : AssetFixture {
  explicit Shelf(int count) {
    for (int i = 0; i < count; ++i) Add<DataAsset>("props/thing_" + std::to_string(i), "{}");
    Use();
  }
};
}  // namespace

BENCH("opening a catalogue of 5,000 assets") {
  const Shelf shelf(5000);
  bench.Microseconds(10000, [&] {
    const Session session;
    Files::UsePackaged(shelf.Folder);
    KeepResult(Catalogue::Get());
  });
}

BENCH("1,000 loads of assets that are there") {
  const Session session;
  const Shelf shelf(1000);
  const auto held = Packaged::FindAll<DataAsset>("props");
  std::vector<std::string> paths;
  for (const Handle<DataAsset>& asset : held) paths.push_back("props/" + asset->Name());
  bench.Microseconds(1000, [&] {
    std::vector<Request<Handle<DataAsset>>> loads;
    for (const std::string& path : paths) loads.push_back(Assets::Load<DataAsset>(path));
    FrameLoop::RunFrame(0);
    KeepResult(loads.back().Result());
  });
}
