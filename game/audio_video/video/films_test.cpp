#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/bundle.h"
#include "assets/container.h"
#include "assets/scene_source.h"
#include "data/crypto.h"
#include "data/preferences.h"
#include "device/app.h"
#include "game/audio_video/video/vantor_video_player.h"
#include "game/audio_video/video/video_player_controls.h"
#include "game/audio_video/video/video_targets.h"
#include "game/core/game_run_fixture.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/flow/flow_manager.h"
#include "object/log.h"
#include "scene/scenes.h"
#include "video/film_fixture.h"

namespace {
constexpr int Pictures = 45;
constexpr const char* Views = "Intro_ViewCount";

// A screen that shows a film and leads on to a menu.
class FilmScreens : public ::testing::Test, public AssetFixture {
 protected:
  FilmScreens() {
    Add<VideoResource>("Intro", R"({ "Source": "Url", "Url": ")" + FilmFile() + "\" }");
    AddScreen("Intro", R"("VideoView": { "ResourceReference": ")" + GuidOfPath("Intro").Digits() +
                           R"(", "FlowActionOnClosed": "GO_TO_MENU" })");
    AddScreen("Menu", R"("View": {})");
    AddScreen("Player", R"("VideoPlayer": {}, "VantorVideoPlayer": { "Player": "." },
      "VideoPlayerButton": {}, "VideoPlayerControls": { "FullscreenButton": "." },
      "VideoPlayerView": { "Player": ".", "Controls": "." })");
    Use({"scenes/Intro", "scenes/Menu", "scenes/Player"});
    VantorTelemetry::AddEventHandler(Ref<IEventHandler>(Reports));
    Log::Written.Add(&_listener, [this](const LogLine& line) { Complaints += line.Kind != LogKind::Message; });
  }
  ~FilmScreens() override { Log::Written.RemoveAll(&_listener); }

  std::string FilmFile() const { return Folder + "/film.webm"; }
  void Start(const std::string& parameters = {}) {
    FlowDefinitions definitions;
    definitions.Add(R"(<flow><view key="INTRO" name="Intro">)" + parameters + R"(</view><view key="MENU" name="Menu"/>
      <view key="VIDEO_PLAYER" name="Player"/><action key="GO_TO_MENU" view="MENU"/><action key="CLOSE"/>
      <action key="PLAY_VIDEO" view="VIDEO_PLAYER" popup="true" overlay="false"/></flow>)");
    FlowManager& flow = FlowManager::Instance();
    flow.SetDefinitions(std::move(definitions));
    flow.Initialize("", "", "INTRO");
    flow.Launch();
  }
  static std::string Screen() {
    const Ref<View> current = FlowManager::Instance().CurrentView();
    return current ? current->Key : "";
  }
  static bool WaitFor(const std::string& screen, float seconds) {
    for (int i = 0; i < int(seconds * 60) && Screen() != screen; ++i) Frame();
    return Screen() == screen;
  }

  struct EventListener : Object, IEventHandler {
    std::vector<std::string> Names;
    void OnEventLogged(const std::string& name, const TelemetryParameters&) override { Names.push_back(name); }
  };

  GameRun game;
  int Complaints = 0;
  EventListener Reports;

 private:
  void AddScreen(const std::string& name, const std::string& components) {
    Add<SceneSource>("scenes/" + name,
                     R"({ "objects": [{ "name": ")" + name + R"(", "components": {)" + components + "} }] }");
  }
  Object _listener;
};

struct FilmCase {
  const char* Name;
  Bytes (*Make)();
  int Views;
  bool IsWrong;
};
class AnyFilm : public FilmScreens, public ::testing::WithParamInterface<FilmCase> {};

Bytes CutInHalf() {
  Bytes film = FilmFixture::Encode(Pictures, {"eng"});
  film.resize(film.size() / 2);
  return film;
}
const FilmCase Films[] = {
    {"Good", [] { return FilmFixture::Encode(Pictures, {"eng"}); }, 1, false},
    {"Silent", [] { return FilmFixture::Encode(Pictures); }, 1, false},
    {"CutInHalf", &CutInHalf, 1, true},
    {"NoFilm", [] { return Bytes(5000, 'x'); }, 0, true},
    {"Empty", [] { return Bytes(); }, 0, true},
    {"Missing", nullptr, 0, true},
};
}  // namespace

INSTANTIATE_TEST_SUITE_P(Films, AnyFilm, ::testing::ValuesIn(Films), [](const auto& film) { return film.param.Name; });

TEST_P(AnyFilm, LeadsOnToTheMenu) {
  if (GetParam().Make) Files::Write(FilmFile(), GetParam().Make());
  Start();
  ASSERT_TRUE(WaitFor("VIDEO_PLAYER", 1));
  ASSERT_TRUE(WaitFor("MENU", float(Pictures) / FilmFixture::Rate + 2));
  EXPECT_EQ(FlowManager::Instance().CurrentView()->FromViewKey, "INTRO");
  EXPECT_EQ(Preferences::Get<int32_t>(Views, 0), GetParam().Views);
  EXPECT_EQ(Complaints > 0, GetParam().IsWrong);
  EXPECT_EQ(std::ranges::count(Reports.Names, "Intro.Game_Completed"), GetParam().Views) << "as seen, only if it was";
}

TEST_F(FilmScreens, WithoutAFilmTheScreenLeadsOn) {
  Start(R"(<parameter key="VIDEO_RESOURCE_REFERENCE">lost</parameter>)");
  EXPECT_TRUE(WaitFor("MENU", 1));
}

TEST_F(FilmScreens, OnlyAFilmThatWasSeenCanBeSkipped) {
  Files::Write(FilmFile(), FilmFixture::Encode(Pictures));
  for (const int seen : {0, 1}) {
    Preferences::Set<int32_t>(Views, seen);
    Start();
    ASSERT_TRUE(WaitFor("VIDEO_PLAYER", 1));
    Frame(10);
    const auto screen = Scenes::FindAll<VideoPlayerButton>()[0];
    screen->Released();
    Frame(20);
    EXPECT_EQ(Screen(), "VIDEO_PLAYER") << "the first tap shows the buttons";
    screen->Released();
    Frame(20);
    EXPECT_EQ(Screen(), seen ? "MENU" : "VIDEO_PLAYER");
    EXPECT_TRUE(WaitFor("MENU", 4));
    EXPECT_EQ(Preferences::Get<int32_t>(Views, 0), 1) << "skipping is not seeing";
  }
}

TEST_F(FilmScreens, OnlyLosingTheFocusHoldsAFilm) {
  Files::Write(FilmFile(), FilmFixture::Encode(Pictures));
  Start();
  ASSERT_TRUE(WaitFor("VIDEO_PLAYER", 1));
  Frame(10);
  const auto player = Scenes::FindAll<VantorVideoPlayer>()[0];
  App::FocusChanged(true);
  EXPECT_TRUE(player->IsPlaying()) << "its window was late";
  App::FocusChanged(false);
  EXPECT_TRUE(player->IsPaused());
  App::FocusChanged(true);
  EXPECT_TRUE(player->IsPlaying());
}

TEST(VideoResourceTest, FindsTheTrackOfALanguage) {
  GameRun game;
  const Handle<VideoResource> film = MakeAsset<VideoResource>("Own");
  EXPECT_EQ(film->ViewCountKey(), "Own_ViewCount");
  film->SetClip(VideoClip::Make("Film", MediaFile::Of(FilmFixture::Encode(3, {"eng", "fre", "eng"}))));
  EXPECT_EQ(film->ViewCountKey(), "Film_ViewCount");
  EXPECT_EQ(film->GetAudioLanguageIndex("ENG"), 2);
  EXPECT_EQ(film->GetAudioLanguageIndex("fre"), 1);
  EXPECT_EQ(film->GetAudioLanguageIndex("ger"), VideoResource::IndexNotFound);
}

// What came later counts before what came with the game.
TEST(VideoResourceTest, FindsAFilmInItsBundle) {
  AssetFixture assets;
  assets.Add<AssetBundleVideoResource>("Film", R"({ "AssetBundlePath": "films/autumn.bundle", "AssetKey": "Autumn" })");
  assets.Use();
  GameRun game;
  Handle<VideoResource> film = Packaged::Find<VideoResource>("Film");
  EXPECT_FALSE(film->GetVideoClip());
  const Bytes pictures = FilmFixture::Encode(3);
  ContainerIndex index{.Name = "autumn.bundle",
                       .Assets = {{.Path = "films/Autumn",
                                   .Identity = {GuidOfPath("films/Autumn"), "Vantor.Engine.VideoClip"},
                                   .IsRaw = true}}};
  ContainerWriter::Write(Files::Path(Folder::Persistent) + "/films/autumn.bundle", index, {pictures});
  const Ref<VideoClip> clip = film->GetVideoClip();
  ASSERT_TRUE(clip);
  EXPECT_GT(clip->Length(), 0);
  Packaged::Forget(*film);
  film = nullptr;
  game.Frames(1);
  EXPECT_FALSE(clip);
  EXPECT_TRUE(AssetBundle::OpenBundles().empty());
}

TEST(VideoTargetsTest, PicturesFitTheirTargets) {
  const Vec2 film(1920, 1080), screen(1024, 768);
  EXPECT_EQ(ScaledSize(VideoAspect::FitInside, film, screen), Vec2(1024, 576));
  EXPECT_NEAR(ScaledSize(VideoAspect::FitOutside, film, screen).x, 1365.33f, 0.01f);
  EXPECT_NEAR(ScaledSize(VideoAspect::FitVertically, film, screen).x, 1365.33f, 0.01f);
  EXPECT_EQ(ScaledSize(VideoAspect::FitHorizontally, film, screen), Vec2(1024, 576));
  EXPECT_EQ(ScaledSize(VideoAspect::Stretch, film, screen), screen);
  EXPECT_EQ(ScaledSize(VideoAspect::FitOutside, film, Vec2(0)), Vec2(0));
}
