#include <gmock/gmock.h>

#include <filesystem>

#include "assets/container.h"
#include "data/crypto.h"
#include "data/json.h"
#include "device/app.h"
#include "device/host.h"
#include "game/content/downloads/asset_downloader.h"
#include "game/content/downloads/asset_files.h"
#include "game/content/downloads/bundle_location.h"
#include "game/content/downloads/content_layout.h"
#include "game/content/downloads/manifest_manager.h"
#include "game/core/game_run_fixture.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/platform/hardware/hardware_service.h"
#include "net/network.h"
#include "tests/servers/content_server.h"
#include "tests/servers/eventually.h"

using testing::ElementsAre;
using testing::IsEmpty;
using enum FailReason;

namespace {
// A device, and the content server with what it lists.
struct DownloadsTest : testing::Test {
  static constexpr const char* Film = "films/autumn.mp4";
  static constexpr int64_t Plenty = 5'000'000'000;
  GameRun Game;
  std::string Served = Files::Path(Folder::Cache) + "/served", Content = AssetFiles::PersistentAssets.Path() + "/";
  Handle<HardwareInitializer> Hardware = MakeAsset<HardwareInitializer>();
  ContentServer Server{Served};
  ValueMap Listed;

  DownloadsTest() {
    Hardware->Initialize();
    Host::Current().Device->FreeSpace.Fix(Plenty);
    Host::Current().Settings.Set("content_server", Server.Url());
  }
  static Bytes Of(char letter) { return Bytes(3'000'000, uint8_t(letter)); }
  void Serve(const std::string& path, const Bytes& data) {
    Files::Write(Served + "/" + path, data);
    List(path, ToHex(Hash(Digest::Md5, data)));
  }
  void List(const std::string& path, const std::string& hash) {
    Listed.Set(path, ValueMap{{"hash", hash}});
    Files::WriteText(Served + "/Manifest.json", WriteJson(Listed));
  }

  // As the next start of the game finds them.
  static ManifestManager& Manifests() { return ManifestManager::Instance(); }
  static void LoadManifests() {
    DestroyNow(Manifests().OwnObject());
    Manifests().InitializeManifest();
    ASSERT_TRUE(Eventually([] { return Manifests().IsInitialized(); }, 0.001f));
  }
  static FailReason Update(const std::string& path = Film) {
    const auto list = Manifests().UpdateFiles({path});
    EXPECT_TRUE(Eventually([&] { return list->IsComplete(); }, 0.001f));
    return list->FailReason();
  }
  std::optional<Bytes> Here(const std::string& path = Film) const { return Files::Read(Content + path); }
  bool IsAnyUnfinished() const { return !Files::List(Content + "Temp", true).empty(); }
};
}  // namespace

TEST_F(DownloadsTest, WhatBreaksOffGoesOnWhereItStopped) {
  Bytes film = Of('a');
  Serve(Film, film);
  LoadManifests();
  Server.Misbehave({.CutAt = 1'000'000});
  EXPECT_EQ(Update(), CannotConnectToInternet);
  EXPECT_EQ(Here(), std::nullopt);
  EXPECT_EQ(Files::Size(Content + "Temp/" + Film), 1'000'000u);

  Server.Misbehave({});
  std::fill_n(film.begin(), 1'000'000, uint8_t('?'));  // nobody asks for these again
  Files::Write(Served + "/" + Film, film);
  LoadManifests();
  EXPECT_THAT(Manifests().GetOutdatedFiles(), ElementsAre(Film));
  float first = 1;
  const auto list = Manifests().UpdateFiles({Film});
  list->ProgressUpdated.Add(list.get(),
                            [&](const AssetDownloadRequest& one) { first = std::min(first, one.Progress()); });
  EXPECT_TRUE(Eventually([&] { return list->IsComplete(); }));
  EXPECT_EQ(list->FailReason(), None);
  EXPECT_GT(first, 0.3f);
  EXPECT_EQ(Here(), Of('a'));
  EXPECT_FALSE(IsAnyUnfinished());
  EXPECT_THAT(Manifests().GetOutdatedFiles(), IsEmpty());
}

TEST_F(DownloadsTest, AFailedUpdateLeavesWhatWorkedAndTheNextOneBringsTheNew) {
  Serve(Film, Of('a'));
  LoadManifests();
  ASSERT_EQ(Update(), None);
  const struct {
    const char* What;
    Trouble Problem;
    FailReason Reason;
    std::function<void()> Before;
    bool GoesOn = false;  // what has come is kept
  } cases[] = {
      {"nothing there", {.Status = 404}, InvalidResponse},
      {"a broken server", {.Status = 500}, InvalidResponse},
      {"a page instead", {.Status = 200}, InvalidResponse},
      {"anything, and far too much", {.Size = 9'000'000}, InvalidResponse},
      {"a cut", {.CutAt = 70'000}, CannotConnectToInternet, {}, true},
      {"no room", {}, DiskFull, [] { Host::Current().Device->FreeSpace.Fix(102'000'000); }},
      {"another version", {}, InvalidResponse, [this] { Files::Write(Served + "/" + Film, Of('?')); }},
      {"the end of another version",
       {},
       InvalidResponse,
       [this] { Files::Write(Content + "Temp/" + Film, Bytes(500, uint8_t('?'))); }},
      {"more than there is",
       {},
       None,
       [this] { Files::Write(Content + "Temp/" + Film, Bytes(4'000'000, uint8_t('?'))); }},
      {"all of it, not yet in its place",
       {.Status = 416},
       None,
       [this] { Files::Write(Content + "Temp/" + Film, Of('z')); }},
      {"the whole file when asked for a part",
       {},
       None,
       [this] {
         Files::Write(Content + "Temp/" + Film, Bytes(500, uint8_t('?')));
         Server.IgnoreRanges();
       }},
  };
  char version = 'b';
  for (const auto& one : cases) {
    SCOPED_TRACE(one.What);
    const std::optional<Bytes> old = Here();
    const Bytes fresh = Of(one.Problem.Status == 416 ? 'z' : version++);
    Serve(Film, fresh);
    LoadManifests();
    EXPECT_THAT(Manifests().GetOutdatedFiles(), ElementsAre(Film));
    if (one.Before) one.Before();
    Server.Misbehave(one.Problem);
    EXPECT_EQ(Update(), one.Reason);
    EXPECT_EQ(Here(), one.Reason == None ? fresh : old);
    EXPECT_EQ(IsAnyUnfinished(), one.GoesOn);

    Server.Misbehave({});
    Server.IgnoreRanges(false);
    Host::Current().Device->FreeSpace.Fix(Plenty);
    Files::Write(Served + "/" + Film, fresh);
    LoadManifests();
    if (one.Reason == None) continue;
    EXPECT_THAT(Manifests().GetOutdatedFiles(), ElementsAre(Film));
    EXPECT_EQ(Update(), None);
    EXPECT_EQ(Here(), fresh);
  }
}

TEST_F(DownloadsTest, FilesArriveFromOrdinaryServersEachOnce) {
  const struct {
    const char* Tag;
    bool Length;
  } servers[] = {{"time", true}, {"none", true}, {"none", false}, {"", false}};
  char version = 'a';
  for (const auto& server : servers) {
    SCOPED_TRACE(std::string(server.Tag) + (server.Length ? "" : ", no length"));
    Server.Tell(server.Tag, server.Length);
    const Bytes fresh = Of(version++);
    Serve(Film, fresh);
    const std::string note = std::string("note") + version + ".txt";
    Serve(note, fresh);
    List(note, "");  // nobody says what it should be
    LoadManifests();
    EXPECT_EQ(Update(), None);
    EXPECT_EQ(Here(), fresh);
    EXPECT_EQ(Update(note), None);
    EXPECT_EQ(Here(note), fresh);
    const auto fetches = [this] {
      return std::ranges::count_if(Server.Requests(), [](const std::string& one) { return one.starts_with("GET"); });
    };
    const auto before = fetches();
    EXPECT_EQ(Update(note), None);
    EXPECT_EQ(Update(), None);
    EXPECT_EQ(fetches(), before) << "each once";
    Server.Misbehave({.Status = 200});
    EXPECT_EQ(Update("film.mp4"), InvalidResponse) << "a page came instead";
    EXPECT_EQ(Update("words.xml"), InvalidResponse);
    Server.Misbehave({});
    const std::string list = Files::ReadText(Served + "/Manifest.json").value();
    Files::WriteText(Served + "/Manifest.json", list.substr(0, list.rfind('}')) + ",}");  // a comma too many
    LoadManifests();
    EXPECT_TRUE(Manifests().ServerManifest().Find(Film));
    if (*server.Tag) {
      Files::WriteText(Served + "/Manifest.json", "<html>busy</html>");
      LoadManifests();
      EXPECT_TRUE(Manifests().ServerManifest().Find(Film)) << "the old list stays";
    }
  }
}

TEST_F(DownloadsTest, ATagThatOnlyLooksLikeAHashKeepsNothingAway) {
  Server.Tell("digest");
  Serve("note.txt", {'a'});
  List("note.txt", "");
  LoadManifests();
  EXPECT_TRUE(Manifests().ServerManifest().Find("note.txt"));
  EXPECT_EQ(Update("note.txt"), None);
  EXPECT_EQ(Here("note.txt"), Bytes{'a'});
  Server.Misbehave({.Status = 200});
  EXPECT_EQ(Update("other.txt"), InvalidResponse);
}

TEST(DownloadsElsewhere, DISABLED_Fetches) {
  const ProfileRun game(OtherProcess::Profile());
  Host::Current().Settings.Set("content_server", std::getenv("SERVER"));
  ManifestManager& manifests = ManifestManager::Instance();
  manifests.InitializeManifest();
  ASSERT_TRUE(Eventually([&] { return manifests.IsInitialized(); }));
  const auto list = manifests.UpdateFiles({DownloadsTest::Film});
  list->ProgressUpdated.Add(list.get(),
                            [](const AssetDownloadRequest& one) { OtherProcess::Report(int(100 * one.Progress())); });
  ASSERT_TRUE(Eventually([&] { return list->IsComplete(); }));
  ASSERT_EQ(list->FailReason(), None);
}

TEST_F(DownloadsTest, KillsCostNothingThatHadCome) {
  const KeptProfile other;
  const std::string content = other.Folder + "/persistent/Content/", place = content + Film;
  const Bytes old = Of('a');
  Bytes film(40'000'000);
  for (size_t i = 0; i < film.size(); ++i) film[i] = uint8_t(i * i >> 13);
  Files::Write(place, old);
  Serve(Film, film);
  const auto fetch = [&] { return OtherProcess("DownloadsElsewhere.*", other.Folder, {"SERVER=" + Server.Url()}); };
  for (int kill = 1; kill <= 5; ++kill) {
    const auto begun = int(100 * Files::Size(content + "Temp/" + Film).value_or(0) / film.size());
    OtherProcess fetching = fetch();
    for (int percent = 0; percent < 15 * kill;) {
      const std::optional<int> told = fetching.Hear();
      ASSERT_TRUE(told);
      EXPECT_GE(*told, begun);
      percent = *told;
    }
    fetching.End(SIGKILL);
    EXPECT_EQ(Files::Read(place), old);
  }
  EXPECT_EQ(fetch().End(), 0);
  EXPECT_EQ(Files::Read(place), film);
}

TEST_F(DownloadsTest, ADiskThatFillsUpEndsIt) {
  Serve(Film, Of('a'));
  LoadManifests();
  Server.Misbehave({.BytesPerSecond = 1'000'000});
  const auto list = Manifests().UpdateFiles({Film});
  ASSERT_TRUE(Eventually([&] { return list->Progress() > 0.1f; }, 0.001f));
  Host::Current().Device->FreeSpace.Fix(99'000'000);
  ASSERT_TRUE(Eventually([&] { return list->IsComplete(); }, 0.001f));
  EXPECT_EQ(list->FailReason(), DiskFull);
  EXPECT_FALSE(IsAnyUnfinished());
}

TEST_F(DownloadsTest, AListTouchesNothingButContent) {
  const std::string room = Files::Path(Folder::Persistent) + "/room";
  Files::WriteText(room, "mine");
  for (const char* path : {"../room", "/etc/passwd", "Local.json", "Manifest.json", "Temp/a.txt", "local.json",
                           "./a.txt", "a//b.txt", "a/../../room", "temp", ""})
    List(path, "0");
  Serve("good.txt", {'g'});
  Serve("unknown.exe", {'x'});
  LoadManifests();
  EXPECT_EQ(Manifests().ServerManifest().Files.size(), 2u);
  EXPECT_EQ(Update("../room"), InvalidRequest);
  EXPECT_EQ(Update("unknown.exe"), InvalidRequest);
  EXPECT_EQ(Update("good.txt"), None);
  EXPECT_EQ(DownloadedContent::GetText("good.txt"), "g");
  EXPECT_EQ(Files::ReadText(room), "mine");
}

TEST_F(DownloadsTest, ADamagedListOfItsOwnKeepsNobodyWaiting) {
  Serve("a.txt", {'a'});
  Serve("b.txt", {'b'});
  LoadManifests();
  ASSERT_EQ(Update("a.txt"), None);
  const std::string file = Content + AssetFiles::LocalManifest, whole = Files::ReadText(file).value();
  for (size_t length = 0; length < whole.size(); ++length) {
    Files::WriteText(file, whole.substr(0, length));
    LoadManifests();
    ASSERT_EQ(Update("b.txt"), None) << length;
  }
  Files::WriteText(file, R"({"a.txt":{"exists":"perhaps"},"b.txt":{"exists":"TRUE","hash":"old"}})");
  LoadManifests();
  EXPECT_THAT(Manifests().GetOutdatedFiles(), ElementsAre("b.txt"));
}

TEST_F(DownloadsTest, WithoutAServersListTheLastOneCounts) {
  Serve(Film, Of('a'));
  LoadManifests();
  ASSERT_EQ(Update(), None);
  for (const Trouble& trouble : {Trouble{.Status = 503}, Trouble{.Status = 200}, Trouble{.CutAt = 3}}) {
    Server.Misbehave(trouble);
    LoadManifests();
    EXPECT_TRUE(Manifests().ServerManifest().Find(Film));
  }
  Server.Misbehave({});
  Files::WriteText(Served + "/Manifest.json", "{}");  // what it no longer lists stays as it is
  LoadManifests();
  EXPECT_THAT(Manifests().GetOutdatedFiles(), IsEmpty());
  Network::Pretend(Network::Quality::Off);
  LoadManifests();
  EXPECT_EQ(Here(), Of('a'));
}

TEST_F(DownloadsTest, AFileThatNamesItsContentBringsThat) {
  const auto name = [&](const std::string& content, const Bytes& data) {
    const std::string text =
        WriteJson(ValueMap{{"RelativePath", content}, {"AssetFileHash", ToHex(Hash(Digest::Md5, data))}});
    Serve("now.manifest", {text.begin(), text.end()});
    LoadManifests();
    return Update("now.manifest");
  };
  Serve("a.txt", {'a'});
  EXPECT_EQ(name("a.txt", {'a'}), None);
  EXPECT_EQ(DownloadedContent::GetText("a.txt"), "a");
  const std::string toy = "Bundles/Linux/toy.bundle";
  ContainerIndex index{.Name = "toy.bundle", .Stamp = {}, .Assets = {}};
  std::filesystem::create_directories(Served + "/Bundles/Linux");
  ContainerWriter::Write(Served + "/" + toy, index, {});
  const Bytes bundle = Files::Read(Served + "/" + toy).value();
  Serve(toy, bundle);
  EXPECT_EQ(name("toy.bundle", bundle), None);
  EXPECT_EQ(Here(toy), bundle) << "each platform has its own";
  Server.Misbehave({.Status = 500});
  EXPECT_EQ(Update("now.manifest"), None) << "all of it is here";
  Server.Misbehave({});
  EXPECT_EQ(name("../b.txt", {}), ManifestOfflineRequiresDownload);
  EXPECT_EQ(name("now.manifest", {}), ManifestOfflineRequiresDownload) << "it would go round in circles";
}

TEST_F(DownloadsTest, TakeTurnsAndEndWithAPause) {
  AssetDownloader& downloader = AssetDownloader::Instance();
  std::vector<AssetDownloader::RequestHandle> requests;
  for (const char* path : {"1.txt", "2.txt", "3.txt", "4.txt", "5.txt", "6.txt"}) Serve(path, {1});
  LoadManifests();
  EXPECT_THROW(downloader.SetMaxConcurrentRequests(0), ArgumentError);
  EXPECT_THROW(downloader.Download("a.exe"), NotSupportedError);
  EXPECT_THROW(std::make_shared<AssetDownloadRequest>("")->StartDownload(), NullArgumentError);
  downloader.SetMaxConcurrentRequests(2);
  std::string ended;
  for (const char* path : {"1.txt", "2.txt", "3.txt"}) {
    requests.push_back(downloader.Download(path));
    requests.back()->Succeeded.Add(&downloader,
                                   [&](const AssetDownloadRequest& one) { ended += one.RelativePath()[0]; });
  }
  EXPECT_EQ(downloader.Download("3.txt"), requests[2]);
  ASSERT_TRUE(Eventually([&] { return requests[2]->IsComplete(); }, 0.001f));
  EXPECT_EQ(ended.back(), '3');
  EXPECT_FALSE(downloader.IsDownloading());

  downloader.SetMaxConcurrentRequests(1);
  const auto list = BulkRequest::CreateOrGetRequest("two", {"5.txt", "6.txt"});
  list->StartDownload();
  EXPECT_EQ(BulkRequest::CreateOrGetRequest("two", {"5.txt", "6.txt"}), list);
  EXPECT_NE(BulkRequest::CreateOrGetRequest("two", {"5.txt"}), list);
  const auto queued = downloader.Download("6.txt");  // waits for the list, which waits for it
  ASSERT_TRUE(Eventually([&] { return list->IsComplete(); }, 0.001f));
  EXPECT_EQ(queued->FailReason(), None);
  EXPECT_FALSE(downloader.IsDownloading());
  const auto aborted = BulkRequest::CreateOrGetRequest("aborted", {"5.txt", "6.txt"});
  aborted->OnChildRequestSucceeded.Add(&downloader, [&] { downloader.AbortRequest(aborted); });
  aborted->StartDownload();
  ASSERT_TRUE(Eventually([&] { return aborted->IsComplete(); }, 0.001f));
  EXPECT_EQ(aborted->FailReason(), Cancelled);
  EXPECT_THAT(downloader.ActiveDownloadRequests(), IsEmpty()) << "no other file of it begins";

  requests = {downloader.Download("1.txt"), downloader.Download("2.txt"), downloader.Download("3.txt")};
  EXPECT_EQ(downloader.GetRequestState("1.txt"), AssetDownloadState::Downloading);
  EXPECT_EQ(downloader.GetRequestState("none.txt"), AssetDownloadState::NotStarted);
  EXPECT_TRUE(downloader.RemoveQueuedRequest(requests[2]));
  EXPECT_FALSE(downloader.RemoveQueuedRequest(requests[0]));
  EXPECT_EQ(requests[2]->FailReason(), Cancelled);
  const auto waiting = downloader.Download("4.txt");
  downloader.ClearRequestQueue();
  EXPECT_EQ(waiting->FailReason(), Cancelled);
  downloader.SetMaxConcurrentRequests(-1);
  EXPECT_TRUE(Eventually([&] { return requests[0]->IsComplete(); }, 0.001f));
  EXPECT_EQ(requests[1]->FailReason(), Cancelled);

  downloader.YieldNewRequests();
  requests = {downloader.Download("4.txt")};
  Game.Frames(5);
  EXPECT_FALSE(downloader.IsDownloading());
  EXPECT_EQ(downloader.GetRequestState("4.txt"), AssetDownloadState::Yielded);
  downloader.ResumeYieldedRequests();
  EXPECT_TRUE(downloader.IsDownloading());
  App::Paused(true);
  EXPECT_EQ(requests[0]->FailReason(), Cancelled);
  EXPECT_FALSE(downloader.IsDownloading());
}

TEST_F(DownloadsTest, NothingOfAnAbortedFileArrivesLater) {
  Serve(Film, Of('a'));
  LoadManifests();
  const auto arrived = [this] { return Files::Size(Content + "Temp/" + Film).value_or(0); };
  for (const uint64_t wanted : {0, 1}) {  // before its first byte, and after it
    Server.Misbehave({.HoldAt = 1'000'000});
    const auto film = AssetDownloader::Instance().Download(Film);
    ASSERT_TRUE(Eventually([&] { return arrived() >= wanted; }));
    AssetDownloader::Instance().AbortRequest(film);
    EXPECT_EQ(film->FailReason(), Cancelled);
    Server.Misbehave({});
    int frames = 0;
    Eventually([&] { return ++frames > 300; });
    EXPECT_LE(arrived(), 1'000'000u);
    EXPECT_FALSE(Here());
  }
}

TEST_F(DownloadsTest, ARequestAsksWithoutFetchingAndStartsAgain) {
  Serve("a.txt", Of('a'));
  LoadManifests();
  const auto request = AssetDownloadRequest::CreateRequest("a.txt");
  const auto answer = [](const auto& asked) {
    EXPECT_TRUE(Eventually([&] { return asked.IsDone(); }, 0.001f));
    return asked.Result();
  };
  EXPECT_EQ(answer(request->RequestContentLength()), 3'000'000);
  EXPECT_EQ(answer(request->RequestServerHash()), ToHex(Hash(Digest::Md5, Of('a'))));
  EXPECT_EQ(answer(request->RequestHeader("content-length")), "3000000");
  EXPECT_EQ(answer(request->RequestHeader(RequestHeader::Via)), "");
  EXPECT_TRUE(answer(request->ValidateServer()));
  EXPECT_FALSE(answer(AssetDownloadRequest::CreateRequest("b.txt")->ValidateServer()));
  EXPECT_TRUE(answer(request->ValidateUpToDate())) << "it is not here";
  EXPECT_FALSE(Here("a.txt"));

  Server.Misbehave({.Status = 500});
  int ends = 0;
  request->Completed.Add(&Manifests(), [&] { ++ends; });
  EXPECT_EQ(request->StartDownload(), request);
  ASSERT_TRUE(Eventually([&] { return request->IsComplete(); }, 0.001f));
  EXPECT_EQ(request->GetFailingRequest(), request);
  Server.Misbehave({});
  request->StartDownload();
  EXPECT_FALSE(request->IsComplete());
  ASSERT_TRUE(Eventually([&] { return request->IsComplete(); }, 0.001f));
  EXPECT_EQ(request->GetFailingRequest(), nullptr);
  EXPECT_EQ(ends, 1) << "who listened to the first try hears of no other";
  EXPECT_FALSE(answer(request->ValidateUpToDate()));
  Serve("a.txt", Of('b'));
  LoadManifests();
  EXPECT_TRUE(answer(request->ValidateUpToDate()));
}

TEST_F(DownloadsTest, APictureMayHaveAnotherInItsPlace) {
  const auto fetch = [&](const std::string& path, const Handle<Texture>& fallback) {
    const auto request = AssetDownloadRequest::CreateRequest(path);
    request->SetFallbackTexture(fallback);
    request->StartDownload();
    EXPECT_TRUE(Eventually([&] { return request->IsComplete(); }, 0.001f));
    EXPECT_EQ(request->FailReason(), None);
    const auto load = DownloadedContent::GetTexture(*request);
    EXPECT_TRUE(Eventually([&] { return load.IsDone(); }, 0.001f));
    return load.Result();
  };
  Picture drawn{4, 2};
  drawn.Pixels.resize(32, 255);
  Serve("card.png", EncodePicture(drawn, PictureFormat::Png));
  Serve("page.png", {'<', 'a', '>'});
  LoadManifests();
  const Handle<Texture> none = MakeAsset<Texture>("none yet");
  EXPECT_EQ(fetch("missing.png", none), none);
  EXPECT_EQ(fetch("card.png", none)->Width(), 4);
  EXPECT_EQ(fetch("page.png", none), none);
  Game.Frames(2);
  EXPECT_FALSE(Here("page.png")) << "it was none";
}

TEST_F(DownloadsTest, DevelopersTakeBundlesFromFoldersOfTheirOwn) {
  const std::string project = Files::Path(Folder::Cache) + "/project";
  std::filesystem::create_directories(project + "/build/data");
  Files::UsePackaged(project + "/build/data");
  EXPECT_THAT(EditorUtils::GetBundleUrl("a/rooms.bundle"), testing::StartsWith(Server.Url()));
  AssetDownloaderPlayerSettings::Set(BundleLocation::Config);
  EXPECT_EQ(EditorUtils::GetBundleUrl("a/rooms.bundle"), "file://rooms.bundle") << "nobody has named a folder";
  Files::WriteText(project + "/config.json",
                   R"({"STICKERS_BUNDLE_PATH": "/s", "ZONE_BUNDLE_PATH": "/z/", "ACTIVITIES_BUNDLE_PATH": "/a"})");
  for (const auto& [path, url] : {std::pair("a/rooms.bundle", "file:///a/rooms.bundle"),
                                  {"zone/stickers_zone.bundle", "file:///s/stickers_zone.bundle"},
                                  {"stickers/zone_1.bundle", "file:///z/zone_1.bundle"}})
    EXPECT_EQ(EditorUtils::GetBundleUrl(path), url);
}

TEST_F(DownloadsTest, NamesFollowTheLanguageAndLeadBack) {
  EXPECT_EQ(AssetDownloader::GetLocalizedBundleName("rooms.pack", "EN"), "rooms_en.pack");
  EXPECT_EQ(AssetDownloader::GetLocalizedBundleName("v1.0/rooms", "es-MX"), "v1.0/rooms_es-mx");
  Files::WriteText(Content + "Bundles/Linux/a.bundle", "a");
  Files::WriteText(Content + "Bundles/b.txt", "b");
  const AssetDirectory& here = AssetFiles::PersistentAssets;
  EXPECT_THAT(here.GetFileListing("Bundles", "*.bundle", true), ElementsAre(Content + "Bundles/Linux/a.bundle"));
  EXPECT_THAT(here.GetFileListing("Bundles", "*.bundle", false), IsEmpty());
  EXPECT_EQ(here.AbsoluteToRelativePath(Content + "Bundles/b.txt"), "/Bundles/b.txt");
  EXPECT_EQ(AssetFiles::GetAssetLocationOnDisk("Bundles/b.txt"), DownloadAssetLocation::PersistentData);
  AssetDownloader::DeleteBundle("a.bundle");
  EXPECT_TRUE(Eventually([&] { return !AssetFiles::Exists("Bundles/Linux/a.bundle"); }));

  AssetDownloadRequestHeaders headers;
  for (const char* value : {"de", "en", "de"}) headers.Add("Accept-Language", value);
  for (const char* value : {"a=1", "b=2"}) headers.Add("Cookie", value);
  EXPECT_EQ(headers.GetHeaders().at("Accept-Language"), "de,en");
  EXPECT_EQ(headers.GetHeaders().at("Cookie"), "a=1;b=2");
  headers.Remove("Cookie", "a=1");
  headers.Remove("Cookie", "b=2");
  EXPECT_EQ(headers.GetHeaders().size(), 1u);
}
