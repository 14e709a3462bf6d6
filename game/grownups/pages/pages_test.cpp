/*
 * Runs the web view manager against a recording host instead of a real device. One test follows
 * several pages through opening, timeout, end and destruction, and watches who is told and when
 * input comes back. The other checks how the two domain lists decide about an address. Reports
 * reach the manager as frames pass, so the first test lets some run before it looks.
 */
#include <gmock/gmock.h>

#include "device/recording_host.h"
#include "game/core/game_run_fixture.h"
#include "game/grownups/pages/native_web_view_manager.h"
#include "input/event_system.h"
#include "input/input.h"

using ::testing::ElementsAre;

TEST(NativeWebView, EachPageTellsItsOwnEndAndTheLastOneGivesTheScreensBack) {
  GameRun game;
  EventSystem& screens = SceneObject::Create("Screens").AddComponent<EventSystem>();
  Object listener;
  std::vector<std::string> heard;
  // The handlers write into heard by reference, so it has to outlive them; each keeps its own
  // label.
  const auto note = [&](const char* what) { return Handler<>(&listener, [&heard, what] { heard.push_back(what); }); };
  NativeWebViewManager& pages = NativeWebViewManager::Instance();
  using Option = NativeWebViewOption;
  pages.OpenNativeWebView("", {Option::OnClose(note("never"))});
  EXPECT_TRUE(screens.IsEnabled()) << "nothing was opened";

  pages.OpenNativeWebView("https://example.org/a", {Option::OnClose(note("a"))});
  pages.OpenNativeWebView("https://example.org/b",
                          {Option::OnClose(note("b")), Option::OnTimeout(note("late")), Option::Javascript("go();")});
  EXPECT_EQ(RecordingHost::Current().Calls.back(), "WebPages.Open https://example.org/b go();");
  // Opening b ends a, whose report is heard within these frames. As b is still open, input must
  // stay off.
  game.Frames(3);
  EXPECT_THAT(heard, ElementsAre("a")) << "the second one took its place";
  EXPECT_TRUE(!screens.IsEnabled() && !Input::MultiTouch);
  // One timeout leads to two calls for the same page: first "late", then "b" for its end.
  RecordingHost::Current().EndPage(PageReport::Timeout);
  game.Frames(3);
  EXPECT_THAT(heard, ElementsAre("a", "late", "b"));
  EXPECT_TRUE(screens.IsEnabled() && Input::MultiTouch);

  pages.OpenNativeWebView("https://example.org/c");
  // Page c is still open here, so its end cannot give input back; the manager's destruction has
  // to.
  DestroyNow(pages.OwnObject());
  EXPECT_TRUE(screens.IsEnabled() && Input::MultiTouch);
}

TEST(NativeWebView, AWhiteListWinsOverABlackOne) {
  GameRun game;
  const struct {
    const char *Lists, *Address;
    bool IsAllowed;
  } cases[] = {
      {R"({})", "https://a.example.org/x", true},
      {R"({ "Blacklist": ["example.org"] })", "https://a.example.org/x", false},
      {R"({ "Blacklist": ["example.org"] })", "https://badexample.org", true},
      {R"({ "Blacklist": ["Example.ORG"] })", "https://a.EXAMPLE.org/x", false},
      {R"({ "Whitelist": ["example.org"], "Blacklist": ["example.org"] })", "https://example.org", true},
      {R"({ "Whitelist": ["example.org"] })", "https://example.com", false},
  };
  for (const auto& [lists, address, isAllowed] : cases) {
    // A fresh configuration for each row, so that no list is carried over from the row before.
    const auto configuration = DynamicConfiguration::Create<NativeWebViewConfiguration>();
    const Handle<JsonFile> file = MakeAsset<JsonFile>();
    file->ParseFromString(lists);
    configuration->Reload(file);
    EXPECT_EQ(configuration->Allows(address), isAllowed) << lists << address;
  }
}
