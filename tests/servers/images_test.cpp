/*
 * Checks how ContentProvider downloads pictures from a server on this machine, keeps them in a
 * folder, turns them into textures and deletes them. The fixture prepares one good picture and two
 * bad files, and counts callbacks and the completed and failed events. Its helpers run game
 * frames, since results arrive only while frames run. Many tests then list the folder of kept
 * files, because what stays on disk decides what a later run finds.
 */
#include <gmock/gmock.h>

#include "data/files.h"
#include "device/host.h"
#include "game/content/images/content_provider.h"
#include "game/core/game_run_fixture.h"
#include "game/platform/hardware/hardware_service.h"
#include "tests/servers/content_server.h"

namespace {
struct ImagesTest : testing::Test {
  GameRun Game;
  std::string Served = Files::Path(Folder::Cache) + "/served", Kept = Files::Path(Folder::Persistent) + "/kept";
  Handle<HardwareInitializer> Hardware = MakeAsset<HardwareInitializer>();
  int Callbacks = 0, Completed = 0, Failed = 0;

  ImagesTest() {
    Hardware->Initialize();
    // Three by two pixels of four bytes are the 24 bytes given. The space in the name makes
    // addresses need %20.
    Files::Write(Served + "/icons/star mask.png", EncodePicture({3, 2, 4, Bytes(24, 200)}, PictureFormat::Png));
    Files::WriteText(Served + "/empty.png", "");
    Files::WriteText(Served + "/page.webm", "\n<html>Sign in to this network</html>");
  }
  void ListenTo(ContentProvider& images) {
    images.DownloadCompleted.Add(&images, [this] { ++Completed; });
    images.DownloadFailed.Add(&images, [this] { ++Failed; });
  }
  // Waits for one more callback, whoever asked for it, for at most 1200 frames. The two frames
  // after it let events and other callbacks of the same download arrive before a test counts them.
  void Download(ContentProvider& images, const std::string& uri) {
    const int before = Callbacks;
    images.Download(uri, [this] { ++Callbacks; });
    for (int i = 0; i < 1200 && Callbacks == before; ++i) Game.Frames(1);
    Game.Frames(2);
  }
  // Gives a null handle when there is no picture to show, but the request has to be done within
  // three frames either way.
  Handle<Texture> Load(const ContentProvider& images, const std::string& uri) {
    const Request<Handle<Texture>> load = images.GetTextureForUri(uri);
    Game.Frames(3);
    EXPECT_TRUE(load.IsDone());
    return load.Result();
  }
};
}  // namespace

TEST_F(ImagesTest, AreShownAgainWithoutTheServer) {
  // Outlives the first server, because its port is part of the address and the second round asks
  // for the same one.
  std::string uri;
  for (const bool hasServer : {true, false}) {
    std::unique_ptr<ContentServer> server;
    if (hasServer) {
      server = std::make_unique<ContentServer>(Served);
      uri = server->Url() + "icons/star%20mask.png?size=2";
    }
    ContentProvider images(Kept);
    ListenTo(images);
    // Fails in the second round too, although the file is kept already: a new provider shows a
    // picture only after a download was asked for, which then completes from the kept file.
    EXPECT_FALSE(Load(images, uri));
    Download(images, uri);
    EXPECT_TRUE(images.IsAssetAvailable(uri));
    const Handle<Texture> texture = Load(images, uri);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->Width(), 3);
    EXPECT_TRUE(texture->IsMask());
  }
  EXPECT_EQ(Completed, 2);
  EXPECT_EQ(Callbacks, 2);
}

TEST_F(ImagesTest, FailOnceAndLeaveNothingBehind) {
  ContentServer server(Served);
  ContentProvider images(Kept);
  ListenTo(images);
  // The encoded dots stand for "../../stolen.png", a path out of the folder. The callback comes
  // after a failure as well as a success, so only the events tell them apart.
  for (const char* path : {"nothing.png", "empty.png", "page.webm", "%2e%2e/%2e%2e/stolen.png", ""}) {
    Failed = Callbacks = 0;
    Download(images, server.Url() + path);
    EXPECT_EQ(Failed, 1) << path;
    EXPECT_EQ(Callbacks, 1) << path;
  }
  Host::Current().Device->FreeSpace.Fix(1'000'000);
  Download(images, server.Url() + "icons/star%20mask.png");
  // One failure is left from the last path of the loop, which resets the count only at its start;
  // the second is this one.
  EXPECT_EQ(Failed, 2) << "there is no room";
  EXPECT_EQ(Completed, 0);
  EXPECT_TRUE(Files::List(Kept, true).empty());
  EXPECT_THROW(images.Download("no address"), ArgumentError);
}

// There are two checks. The JSON answer is turned down on download and never kept. The damaged
// file begins like a PNG, so it is kept and counts as available until loading it fails, which
// deletes it.
TEST_F(ImagesTest, WhatIsNoPictureDoesNotStay) {
  Files::WriteText(Served + "/damaged.png", "\x89PNG, and no more");
  Files::WriteText(Served + "/answer.png", "{ \"error\": 7 }");
  ContentServer server(Served);
  ContentProvider images(Kept);
  Download(images, server.Url() + "answer.png");
  EXPECT_TRUE(Files::List(Kept, true).empty());
  const std::string uri = server.Url() + "damaged.png";
  Download(images, uri);
  EXPECT_TRUE(images.IsAssetAvailable(uri));
  EXPECT_FALSE(Load(images, uri));
  Game.Frames(2);
  EXPECT_FALSE(images.IsAssetAvailable(uri));
}

// The picture kept first makes "icons" a folder among the kept files. Asking for that folder as if
// it were a picture has to fail without removing what is in it.
TEST_F(ImagesTest, AFolderIsNoPictureAndStays) {
  ContentServer server(Served);
  ContentProvider images(Kept);
  ListenTo(images);
  Download(images, server.Url() + "icons/star%20mask.png");
  EXPECT_EQ(Completed, 1);
  for (const char* path : {"icons", "icons/", "icons////"}) {
    Failed = 0;
    Download(images, server.Url() + path);
    EXPECT_EQ(Failed, 1) << path;
  }
  EXPECT_EQ(Files::List(Kept, true).size(), 1u);
}

TEST_F(ImagesTest, AreDeletedWhenNobodyNeedsThemAnyMore) {
  for (const char* name : {"/prod/old.png", "/prod/needed.png", "/prod/other/old.png", "/old.png"})
    Files::WriteText(Kept + name, "from an earlier run");
  Files::WriteText(Served + "/prod/used.png", "\x89PNG");
  Files::WriteText(Served + "/prod/shown.png", "\x89PNG");
  ContentServer server(Served);
  ContentProvider images(Kept);
  const std::string base = server.Url() + "prod/";
  images.RequiresCachedAssetCleanup();
  images.RequiresCachedAssetCleanup();
  images.QueueCachedAssetsCleanup({.BaseUri = base + "{0}", .Uri = base + "needed.png"});
  images.QueueCachedAssetsCleanup({.BaseUri = base + "{0}"});
  Download(images, base + "shown.png");
  EXPECT_TRUE(Files::Exists(Kept + "/prod/old.png")) << "somebody has not answered yet";

  images.Download(
      base + "used.png", [this] { ++Callbacks; }, ContentProvider::CleanupCacheRequestInfo{base + "{0}"});
  images.QueueCachedAssetsCleanup({.BaseUri = base + "{0}"});
  Files::Finish();
  EXPECT_TRUE(Files::Exists(Kept + "/prod/old.png")) << "an image is on its way";
  // The two callbacks are those of shown.png and used.png.
  for (int i = 0; i < 1200 && Callbacks < 2; ++i) Game.Frames(1);
  Game.Frames(2);
  Files::Finish();
  // Only prod/old.png is gone. The file needed.png was named in a cleanup, shown.png and used.png
  // were downloaded in this run, and the other two old ones do not lie directly in the folder of
  // the base address.
  EXPECT_THAT(Files::List(Kept, true), testing::UnorderedElementsAre("old.png", "prod/needed.png", "prod/other/old.png",
                                                                     "prod/shown.png", "prod/used.png"));
}

TEST_F(ImagesTest, ThoseWhoWantTheSameOneShareItsDownload) {
  ContentServer server(Served);
  ContentProvider images(Kept);
  ListenTo(images);
  const std::string uri = server.Url() + "icons/star%20mask.png";
  // Not waited for, so the next download of the same address finds this one under way: two
  // callbacks, but one event and one request at the server.
  images.Download(uri, [this] { ++Callbacks; });
  Download(images, uri);
  EXPECT_EQ(Callbacks, 2);
  EXPECT_EQ(Completed, 1);
  EXPECT_EQ(server.Requests().size(), 1u);
}
