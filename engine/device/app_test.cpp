#include "device/app.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "data/files.h"
#include "data/preferences.h"
#include "device/host.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"

namespace {
struct Listener : Object {
  std::string Heard;
  Listener() {
    App::Paused.Add(this, [this](bool isPaused) { Heard += isPaused ? "paused " : "resumed "; });
    App::FocusChanged.Add(this, [this](bool hasFocus) { Heard += hasFocus ? "focus " : "blur "; });
    App::Quitting.Add(this, [this] { Heard += "quit "; });
  }
  std::string AfterFrame() {
    FrameLoop::RunFrame(1 / 60.0f);
    return std::exchange(Heard, {});
  }
};
}  // namespace

TEST(App, TellsLeavingAndComingBackInOrder) {
  Session session;
  Listener listener;
  using enum App::Report;
  App::Tell(Left);
  App::Tell(LostFocus);  // some window managers say both, in either order
  EXPECT_EQ(listener.Heard, "");
  EXPECT_EQ(listener.AfterFrame(), "blur paused ");
  EXPECT_TRUE(App::IsPaused());
  App::Tell(GainedFocus);
  App::Tell(CameBack);
  EXPECT_EQ(listener.AfterFrame(), "resumed focus ");
  App::Tell(LostFocus);
  EXPECT_EQ(listener.AfterFrame(), "blur ");
  App::Tell(Left);
  EXPECT_EQ(listener.AfterFrame(), "paused ");
}

TEST(App, RunsNoFrameUntilItComesBack) {
  Session session;
  Listener listener;
  using enum App::Report;
  std::vector<App::Report> toCome{CameBack, GainedFocus, LostFocus};  // one by one, from the last
  App::SetEventSource({.Gather = [&](bool wait) {
    if (!wait) return;
    App::Tell(toCome.back());
    toCome.pop_back();
  }});
  App::Paused.Add(&listener, [](bool isPaused) {
    if (!isPaused) App::Quit();
  });
  int frameOfReturn = 0;
  App::FocusChanged.Add(&listener, [&] { frameOfReturn = Time::Frame(); });
  App::Tell(Left);
  App::Run();
  App::SetEventSource({});
  EXPECT_EQ(listener.Heard, "blur paused resumed focus quit ");
  EXPECT_EQ(frameOfReturn, 2);
}

TEST(App, QuitsOnceAndAnErrorDoesNotStopIt) {
  Session session;
  Listener listener;
  App::Quitting.Add(&listener, [] { throw Error("while quitting"); });
  App::Quit();
  App::Quit();
  EXPECT_EQ(listener.AfterFrame(), "quit ");
  EXPECT_EQ(listener.AfterFrame(), "");
  App::Run();  // has quit: returns
}

TEST(App, WhatHandlersLeaveIsOnDiskWhenTheGameIsPausedOrQuits) {
  using enum App::Report;
  for (const auto report : {Left, WantsToQuit}) {
    Session session;
    Object owner;
    const std::string file = Files::Path(Folder::Persistent) + "/room";
    const auto save = [&] {
      Preferences::Set("saved", 1);
      Files::WriteAsync(file, {1});
    };
    App::Paused.Add(&owner, save);
    App::Quitting.Add(&owner, save);
    App::Tell(report);
    FrameLoop::RunFrame(1 / 60.0f);
    EXPECT_TRUE(std::filesystem::exists(file));
    EXPECT_TRUE(std::filesystem::exists(Files::Profile() + "/preferences.json"));
  }
}

TEST(App, TellsOfLittleMemoryOnceUntilThereIsPlenty) {
  Session session;
  Object owner;
  int told = 0;
  App::LowMemory.Add(&owner, [&] { ++told; });
  Device& device = *Host::Current().Device;
  device.Memory.Fix(1000);
  for (const auto& [available, expected] : {std::pair{60, 0}, {40, 1}, {60, 1}, {40, 1}, {200, 1}, {40, 2}}) {
    device.AvailableMemory.Fix(available);
    FrameLoop::RunFrame(1);
    EXPECT_EQ(told, expected) << available;
  }
}
