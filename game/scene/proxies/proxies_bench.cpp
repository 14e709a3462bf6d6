// A furnished room is saved while the child plays: no frame may show it.
#include <algorithm>
#include <ctime>
#include <thread>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "data/crypto.h"
#include "game/core/services/generic_data.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/proxies/composite_object_proxy.h"
#include "object/type.h"
#include "tools/bench/bench.h"

namespace {
class BenchFilling : public Component, public IGenericDataReceiver {
 public:
  float Level = 0;
  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override {
    _data->Set("Level", Level);
    _data->Set("Colour", std::string("7A4B2A"));
    _data->Set("IsOpen", Level > 0.5f);
    _data->Set("Ingredients", std::vector<std::string>{"Egg", "Flour"});
  }

 private:
  std::shared_ptr<IGenericData> _data;
};

struct FurnishedRoom : AssetFixture {
  static constexpr int Count = 100;

  FurnishedRoom() {
    Files::UseProfile(Folder + "/profile");
    const std::string id = GuidOfPath("prop").Digits(), content = GuidOfPath("prop.content").Digits();
    Add<Template>("prop", R"({ "components": { "CompositeObjectProxy": { "AssetReference": ")" + content +
                              R"(", "PrefabReference": ")" + id + R"(" } } })");
    Add<Template>("prop.content", R"({ "active": false, "components": { "CompositeObject": { "Components":
        ["BenchFilling"] }, "BenchFilling": {} } })");
    Use();
    for (int i = 0; i < Count; ++i) {
      const Request<Ref<SceneObject>> made = Assets::Instantiate("prop");
      while (!made.IsDone()) Frame();
      _things.push_back(made.Result()->GetComponent<ObjectProxy>());
      _things.back()->LoadAssets();
      _things.back()->Activate();
    }
    const auto isShown = [](const Ref<ObjectProxy>& thing) { return thing->IsActive(); };
    while (!std::all_of(_things.begin(), _things.end(), isShown)) Frame();
  }

  void TouchAll() {
    _step += 0.01f;
    for (const Ref<ObjectProxy>& thing : _things) {
      thing->AssetInstance()->SetPosition({_step, 1, 0});
      thing->AssetInstance()->GetComponent<BenchFilling>()->Level = _step;
    }
  }

 private:
  Session _session{{.Stepped = false}};
  std::vector<Ref<ObjectProxy>> _things;
  float _step = 0;
};

double OwnMilliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
}  // namespace

TYPE(BenchFilling, "Bench.Proxies.BenchFilling") { type.Base<Component>(); }

BENCH("filling and encoding 100 changed records") {
  FurnishedRoom room;
  bench.Microseconds(2000, [&] {
    room.TouchAll();
    RecordStore::Committing();
  });
}

BENCH("the longest frame of a save with 100 changed things") {
  FurnishedRoom room;
  double longest = 0;
  for (int save = 0; save < (bench.IsOnce() ? 1 : 10); ++save) {
    room.TouchAll();
    double start = OwnMilliseconds();
    const Request<> safe = RecordStore::Commit();
    for (int frame = 0; frame < 30; ++frame) {
      FrameLoop::RunFrame(1 / 60.0f);
      longest = std::max(longest, OwnMilliseconds() - start);
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      start = OwnMilliseconds();
    }
  }
  bench.Amount(8, "ms", longest);
}
