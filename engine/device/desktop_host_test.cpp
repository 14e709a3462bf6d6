#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <sstream>

#include "canvas/canvas_fixture.h"
#include "data/files.h"
#include "data/json.h"
#include "data/picture.h"
#include "device/analytics_file.h"
#include "device/crash_file.h"
#include "device/host.h"
#include "device/overlay.h"
#include "device/photo.h"
#include "input/input.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "net/network.h"
#include "render/screen.h"

namespace {
void Frame() { FrameLoop::RunFrame(1 / 60.0f); }

void Tap(Vec2 place) {
  Input::Feed({.Is = DeviceEvent::TouchBegan, .Position = place, .Finger = 1});
  Input::Feed({.Is = DeviceEvent::TouchEnded, .Position = place, .Finger = 1});
}
}  // namespace

TEST(Overlay, ShowsButtonsInOrderAndTakesTheFinger) {
  Session session;
  Overlay overlay;
  std::vector<std::optional<int>> answers;
  overlay.Show({"Space", "There is little space left", true, {{2, "Later"}, {0, "Yes"}, {1, "No"}}},
               [&](std::optional<int> button) { answers.push_back(button); });
  Frame(), Frame();
  const Vec2 yes = *overlay.PlaceOf("Yes"), no = *overlay.PlaceOf("No"), later = *overlay.PlaceOf("Later");
  EXPECT_LT(yes.x, no.x);
  EXPECT_LT(no.x, later.x);
  EXPECT_NEAR(no.y, 300, 200);
  const Picture picture = Screen::Read();
  EXPECT_GT(picture.Pixels[(size_t(no.y) * 1280 + size_t(no.x) - 30) * 4 + 2], 80) << "nothing was drawn";

  Tap(no);
  EXPECT_TRUE(answers.empty());
  for (int i = 0; i < 4; ++i) {
    Frame();
    EXPECT_TRUE(Input::Touches().empty()) << "the game feels the finger";
  }
  EXPECT_THAT(answers, testing::ElementsAre(1));
  Tap(no);
  Frame();
  EXPECT_FALSE(Input::Touches().empty()) << "the game is cut off";
}

TEST(Overlay, OnlyANewTapAnswersAndOnlyOnce) {
  Session session;
  Screen::SetSize({400, 300});
  Overlay overlay;
  std::string told;
  const auto ask = [&](bool isCancellable) {
    overlay.Show({"", "Really?", isCancellable, {{0, "Yes"}}},
                 [&](std::optional<int> button) { told += button ? "yes " : "none "; });
  };
  const auto later = [&] {
    for (int i = 0; i < 8; ++i) Frame();
    return std::exchange(told, {});
  };
  ask(true);
  ask(false);
  later();
  Tap({5, 5});
  Input::Feed({.Is = DeviceEvent::KeyPressed, .Pressed = Key::Back});
  EXPECT_EQ(later(), "");
  for (int i = 0; i < 2; ++i) Tap(*overlay.PlaceOf("Yes"));
  EXPECT_EQ(later(), "yes ") << "the one below was never seen";
  Tap({5, 5});
  EXPECT_EQ(later(), "none ");
  for (const std::string second : {"No", ""}) {  // Enter is for what leaves no choice
    std::map<int, std::string> buttons{{0, "Yes"}};
    if (!second.empty()) buttons[1] = second;
    overlay.Show({"", "Really?", false, buttons}, [&](std::optional<int>) { told += "answered "; });
    Input::Feed({.Is = DeviceEvent::KeyPressed, .Pressed = Key::Enter});
    EXPECT_EQ(later(), second.empty() ? "answered " : "");
  }
}

TEST(Overlay, WritesEveryLanguage) {
  Session session;
  Screen::SetSize({200, 100});
  Overlay overlay;
  const auto picture = [&](const char* message) {
    const int dialog = overlay.Show({"", message, true, {}}, {});
    for (int i = 0; i < 3; ++i) Frame();
    overlay.Hide(dialog);
    return Screen::Read().Pixels;
  };
  for (const auto& [one, other] : {std::pair{"猫", "熊"}, {"가", "나"}, {"क", "ख"}, {"ก", "ข"}})
    EXPECT_TRUE(picture(one) != picture(other)) << "the same box for " << one << " and " << other;
}

TEST(Overlay, IsSeenWholeInAnUprightWindow) {
  Session session;
  Screen::SetSize({450, 950});
  Overlay overlay;
  overlay.Show({"", "Not enough free space. Until there is more, nothing new can be saved.", false, {{0, "OK"}}}, {});
  Frame(), Frame();
  constexpr size_t AtTheEdge = 475 * 450 + 440;
  EXPECT_LT(Screen::Read().Pixels[AtTheEdge * 4], 100) << "its paper has no room for its words";
}

TEST(DesktopHost, APageLeavesTheButtonsOfTheGameAlive) {
  CanvasFixture canvas(true);
  const std::string path = std::getenv("PATH");
  setenv("PATH", Files::Profile().c_str(), 1);  // no browser
  Network::Pretend(Network::Quality::On);
  Host::Use(MakeDesktopHost(BuildSettings()));
  IWebPages& pages = *Host::Current().WebPages;
  Button& button = canvas.Add<Image>("Button", canvas.Root(), {0, 0, 400, 300}).OwnObject().AddComponent<Button>();
  std::string told;
  button.Clicked.Add(&button, [&] { told += "click "; });
  pages.Reported.Add(&button, [&](PageReport report) { told += report == PageReport::Close ? "close " : "timeout "; });

  canvas.Touch(DeviceEvent::TouchBegan, {10, 10});  // rests while the page opens, and lifts below it
  pages.Open("https://example.org");
  canvas.Touch(DeviceEvent::TouchEnded, {10, 10});
  canvas.Tap({10, 10});
  Frame();
  EXPECT_EQ(told, "");
  canvas.Tap({130, 135});  // "Close"
  Frame(), Frame();
  EXPECT_EQ(told, "close ");
  canvas.Tap({10, 10});
  EXPECT_EQ(told, "close click ");
  setenv("PATH", path.c_str(), 1);
}

TEST(DesktopHost, RemembersPermissionsAndEndsPagesOnce) {
  Session session;
  Network::Pretend(Network::Quality::Off);
  Host::Use(MakeDesktopHost(BuildSettings()));
  Host& host = Host::Current();
  Object owner;
  std::vector<PageReport> reports;
  host.WebPages->Reported.Add(&owner, [&](PageReport report) { reports.push_back(report); });
  host.WebPages->Open("https://example.org");
  host.WebPages->Close();
  for (int i = 0; i < 3; ++i) Frame();
  EXPECT_EQ(std::count(reports.begin(), reports.end(), PageReport::Close), 1);

  auto first = host.Permissions->Ask(Permission::Camera);
  Frame(), Frame();
  EXPECT_FALSE(first.IsDone());
  Host::Use(nullptr);
  Files::WriteText(Files::Profile() + "/device.json", R"({"permission 0":"granted"})");
  Host::Use(MakeDesktopHost(BuildSettings()));
  EXPECT_TRUE(Host::Current().Permissions->IsGranted(Permission::Camera));
  auto second = Host::Current().Permissions->Ask(Permission::Camera);
  Frame(), Frame();
  EXPECT_TRUE(second.Result());
  Host::Current().Analytics->Log("Launch", {{"a", 1}});
  EXPECT_THAT(*Files::ReadText(Files::Path(Folder::Persistent) + "/analytics.jsonl"), testing::HasSubstr("\"Launch\""));
}

// A counter grows every five seconds, and each time the file is told of all sixty properties.
TEST(AnalyticsFile, HoldsAnAfternoonOfPlay) {
  Session session;
  const std::string path = Files::Path(Folder::Persistent) + "/afternoon.jsonl";
  AnalyticsFile file(path);
  ValueMap properties{{"SESSION_PLAYTIME_SECONDS", "0"}};
  for (int i = 0; i < 60; ++i) properties.Set("TOTAL_PLAYTIME_IN_SOME_ROOM_" + std::to_string(i), "0");
  constexpr int Seconds = 4 * 60 * 60;
  for (int second = 0; second < Seconds; second += 5) {
    properties.Set("SESSION_PLAYTIME_SECONDS", std::to_string(second));
    file.ReplaceProperties(properties);
    if (second % 20 == 0) file.Log("ExitRoom", {{"duration", std::to_string(second)}});
  }
  properties.Remove("TOTAL_PLAYTIME_IN_SOME_ROOM_7");
  file.ReplaceProperties(properties);

  std::vector<std::string> told;
  ValueMap known;
  std::istringstream lines(*Files::ReadText(path));
  for (std::string line; std::getline(lines, line);) {
    const ValueMap call = *ParseJson(line).Get<ValueMap>();
    const ValueMap& values = *call.Find("values")->Get<ValueMap>();
    if (*call.Find("call") == Value("event")) told.push_back(*values.Find("duration")->Get<std::string>());
    if (*call.Find("call") == Value("properties"))
      for (const auto& [name, value] : values) known.Set(name, value);
  }
  ASSERT_EQ(told.size(), Seconds / 20);
  for (size_t i = 0; i < told.size(); ++i) ASSERT_EQ(told[i], std::to_string(20 * i));
  EXPECT_EQ(*known.Find("SESSION_PLAYTIME_SECONDS"), Value(std::to_string(Seconds - 5)));
  EXPECT_EQ(*known.Find("TOTAL_PLAYTIME_IN_SOME_ROOM_8"), Value("0"));
  EXPECT_EQ(*known.Find("TOTAL_PLAYTIME_IN_SOME_ROOM_7"), Value());
}

static int CallWithoutEnd(const volatile int& depth) {
  volatile char frame[1000];
  frame[0] = 1;
  return depth < 0 ? 0 : CallWithoutEnd(depth) + frame[0];
}

TEST(CrashFile, TellsOfCallsWithoutEnd) {
  Session session;
  const std::string path = Files::Path(Folder::Cache) + "/crash.txt";
  const pid_t child = fork();
  if (child == 0) {
    CrashFile crash(path);
    crash.Start({}, {{"version", "1.0"}});
    const volatile int depth = 0;
    _exit(CallWithoutEnd(depth));
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_EQ(WTERMSIG(status), SIGSEGV);
  EXPECT_THAT(Files::ReadText(path).value_or(""), testing::HasSubstr("version: 1.0\n"));
}

TEST(CrashFile, IsWrittenInTheCrash) {
  Session session;
  const std::string path = Files::Path(Folder::Cache) + "/crash.txt";
  const pid_t child = fork();
  if (child == 0) {
    CrashFile crash(path);
    crash.AddProvider([] { return ICrashReports::Texts{{"view", "KITCHEN"}}; });
    crash.Start({.HasBreadcrumbs = true}, {{"version", "1.0"}});
    crash.AddBreadcrumb("opened the fridge", 0, {});
    FrameLoop::RunFrame(1.5f);
    crash.AddBreadcrumb("took the milk", 0, {});
    abort();
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_EQ(WTERMSIG(status), SIGABRT);
  const std::string text = Files::ReadText(path).value_or("");
  EXPECT_THAT(text, testing::HasSubstr("version: 1.0\nview: KITCHEN\n"));
  EXPECT_THAT(text, testing::ContainsRegex("opened the fridge\n.*took the milk\n"));
}

TEST(Photo, IsMadeSmallerWhenItIsTooLarge) {
  Session session;
  const std::string path = Files::Path(Folder::Cache) + "/photo.png";
  Files::Write(path, EncodePicture({100, 50, 4, Bytes(100 * 50 * 4, 200)}, PictureFormat::Png));
  EXPECT_EQ(ReadPhoto(path, 100), Files::Read(path));
  const auto small = DecodePicture(ReadPhoto(path, 40));
  EXPECT_EQ(small->Width, 33);
  EXPECT_EQ(small->Height, 16);
  EXPECT_TRUE(ReadPhoto("", 40).empty());
}
