// Things that arrive with others on them.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "game/core/authored_object_fixture.h"
#include "game/dollhouse/prop_arrangement.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachment.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/scene/proxies/object_proxy.h"

namespace {
class TrayShop : public AssetFixture {
 public:
  explicit TrayShop(const std::string& manner = "") {
    const auto id = [](const std::string& path) { return '"' + GuidOfPath(path).Digits() + '"'; };
    for (const std::string kind : {"tray", "cup"})
      Add<Template>(kind, R"({ "components": { "CompositeObjectProxy": { "AssetReference": )" + id(kind + ".content") +
                              R"(, "PrefabReference": )" + id(kind) + " } } }");
    Add<Template>("cup.content", R"({ "active": false, "components": { "CompositeObject": {}, "ProxyAssetSync": {},
        "Body": {}, "Attachment": {} } })");
    const std::string place = R"({ "components": { "Anchor": { "Rigidbody": "..",
        "AttachingHandler": { "type": "PropArrangementAttachingHandler" } } } })";
    Add<Template>("tray.content", R"({ "active": false, "components": { "Body": {}, "ProxyAssetSync": {},
        "CompositeObject": { "Components": ["PropArrangement", "A/Anchor", "B/Anchor"] },
        "PropArrangement": { )" + manner +
                                      R"("AnchorSets": [{ "AssetReference": )" + id("cup") +
                                      R"(, "Anchors": ["A", "B"] }] } },
        "children": { "A": )" + place +
                                      ", \"B\": " + place + " } }");
    Use();
  }
};
}  // namespace

// Also when it is put away while they are still coming.
TEST(PropArrangementTest, BringsItsThingsOnce) {
  const TrayShop shop;
  for (int frames = 0; frames < 25; ++frames) {
    SCOPED_TRACE(frames);
    const KeptProfile profile;
    const ProfileRun game(profile.Folder);
    const Request<Ref<SceneObject>> made = Assets::Instantiate("tray");
    while (!made.IsDone()) game.Frames(1);
    const Ref<ObjectProxy> tray = made.Result()->GetComponent<ObjectProxy>();
    for (const int seen : {frames, 40, 40}) {
      tray->LoadAssets();
      tray->Activate();
      game.Frames(seen);
      if (seen == 40) {
        ASSERT_EQ(tray->Children().size(), 2u);
        for (const char* name : {"A", "B"})
          EXPECT_EQ(tray->AssetInstance()->Find(name)->GetComponent<Anchor>()->Attachments().size(), 1u);
      }
      tray->UnloadAssets();
      game.Frames(20);
    }
    RecordStore::Finish();
    EXPECT_EQ(RecordStore::List("ObjectProxyData/").size(), 1u);
  }
}

TEST(PropArrangementTest, KeepsItsThingsOutOfSightUntilItIsOpened) {
  const TrayShop shop(R"("ActivateProxiesImmediately": false, )");
  const KeptProfile profile;
  const ProfileRun game(profile.Folder);
  const Request<Ref<SceneObject>> made = Assets::Instantiate("tray");
  while (!made.IsDone()) game.Frames(1);
  const Ref<ObjectProxy> tray = made.Result()->GetComponent<ObjectProxy>();
  tray->LoadAssets();
  tray->Activate();
  const auto seen = [&] { return tray->AssetInstance()->GetAllBelow<Attachment>().size(); };
  for (int i = 0; i < 60; ++i) {
    game.Frames(1);
    ASSERT_EQ(tray->AssetInstance() ? seen() : 0u, 0u) << i;
  }
  tray->AssetInstance()->GetComponent<PropArrangement>()->ActivateProxies();
  game.Frames(10);
  EXPECT_EQ(seen(), 2u);
  for (const char* name : {"A", "B"})
    EXPECT_EQ(tray->AssetInstance()->Find(name)->GetComponent<Anchor>()->Attachments().size(), 1u);
}

TEST(PropArrangementTest, FilledPlacesMoveForward) {
  const GameRun game;
  for (const auto& [before, after] : {std::pair("FEF", "FFE"), {"EEFF", "FFEE"}, {"EFF", "FEF"}}) {
    std::vector<Ref<Anchor>> anchors;
    for (const char* place = before; *place; ++place) {
      SceneObject& anchor = PutObject("Anchor", R"({ "components": { "Anchor": { "AttachingHandler": {
          "type": "AnchoringHandler" } } } })");
      anchor.SetPosition({float(anchors.size()), 0, 0});
      anchors.push_back(anchor.GetComponent<Anchor>());
      if (*place == 'F')
        anchors.back()->AddAttachment(
            *PutObject("Cup", R"({ "components": { "CompositeObject": {}, "Attachment": {} } })")
                 .GetComponent<Attachment>());
    }
    PropArrangement::DoReleaseOrderCheck(anchors);
    std::string found;
    for (const Ref<Anchor>& anchor : anchors) {
      EXPECT_EQ(anchor->OwnObject().Position().x, float(found.size()));
      found += anchor->Attachments().empty() ? 'E' : 'F';
    }
    EXPECT_EQ(found, after);
  }
}
