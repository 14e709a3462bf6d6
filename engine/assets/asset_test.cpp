#include "assets/asset.h"

#include <gtest/gtest.h>

#include "loop/frame_loop.h"
#include "loop/session.h"

namespace {
std::string s_told;
class Cloth : public Asset {
 public:
  Handle<Cloth> Lining;

 private:
  void OnLoaded() override { s_told += "loaded "; }
  void OnUnloaded() override {
    Handle<Cloth> self(this);
    s_told += "unloaded ";
  }
  void OnDestroyed() override { s_told += Name() + " "; }
};
}  // namespace

TEST(Asset, StaysWhileItIsHeldAndGoesInTheDestructionStep) {
  Session session;
  s_told.clear();
  Handle<Cloth> coat = MakeAsset<Cloth>("Coat");
  coat->Lining = MakeAsset<Cloth>("Silk");
  Ref<Cloth> seen = coat;
  Handle<Asset> second = coat;
  coat = nullptr;
  FrameLoop::RunFrame(0.1f);
  EXPECT_TRUE(seen);
  second = nullptr;
  EXPECT_TRUE(seen);
  FrameLoop::RunFrame(0.1f);
  EXPECT_FALSE(seen);
  EXPECT_EQ(s_told, "loaded loaded unloaded Coat unloaded Silk ");
}

TEST(Asset, UnloadingEmptiesHandlesAtOnce) {
  Session session;
  Handle<Cloth> coat = MakeAsset<Cloth>("Coat");
  AssetLife::Unload(*coat);
  EXPECT_FALSE(coat);
  EXPECT_THROW(coat->Name(), MissingObjectError);
}
