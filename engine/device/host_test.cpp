#include "device/host.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/files.h"
#include "device/recording_host.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/error.h"

using testing::Contains;
using testing::ElementsAre;

namespace {
struct HostTest : testing::Test {
  Session Run;
  RecordingHost& Device = RecordingHost::Current();
  static void Frame() { FrameLoop::RunFrame(1 / 60.0f); }
};
}  // namespace

TEST_F(HostTest, ADialogsButtonsKeepTheirNumbersAndAnswerInALaterFrame) {
  auto question = Device.Dialogs->Show({"Space", "Too little", true, {{2, "c"}, {0, "a"}, {1, "b"}}});
  EXPECT_THAT(Device.Calls, ElementsAre("Dialogs.Show Space: Too little [a] [b] [c]"));
  EXPECT_THROW(Device.Answer("d"), ArgumentError);
  Device.Answer("b");
  EXPECT_FALSE(question.IsDone());
  Frame();
  EXPECT_EQ(question.Result(), 1);

  Device.Answer("later");  // before the dialog comes
  auto second = Device.Dialogs->Show({"", "", false, {{5, "later"}}});
  auto third = Device.Dialogs->Show({"third", "", true, {}});
  third.Release();
  EXPECT_EQ(Device.OpenDialog(), nullptr);
  EXPECT_EQ(Device.Calls.back(), "Dialogs.Hide");
  Frame();
  EXPECT_EQ(second.Result(), 5);
}

TEST_F(HostTest, APageEndsInExactlyOneClose) {
  Object owner;
  std::vector<PageReport> reports;
  Device.WebPages->Reported.Add(&owner, [&](PageReport report) { reports.push_back(report); });
  Device.WebPages->Open("https://example.org");
  Device.EndPage(PageReport::Timeout);
  Device.WebPages->Close();
  EXPECT_TRUE(reports.empty());
  Frame();
  EXPECT_THAT(reports, ElementsAre(PageReport::Timeout, PageReport::Close));
}

TEST_F(HostTest, FactsAreFixedByNameAndSettingsByPair) {
  Device.Device->Fix("battery_level", "0.25");
  Device.Device->Fix("safe_area", "40 0 0 10");
  EXPECT_EQ(Device.Device->BatteryLevel(), 0.25f);
  const Display display = Device.Device->Displays().at(0);
  EXPECT_EQ(display.SafeArea, (Rect{40, 0, 1240, 710}));
  EXPECT_EQ(display.Cutouts.size(), 2u);
  EXPECT_THROW(Device.Device->Fix("no_such_fact", "1"), ArgumentError);
  EXPECT_THROW(Device.Device->Fix("memory", "much"), ArgumentError);

  BuildSettings settings;
  const std::string file = Files::Path(Folder::Cache) + "/settings";
  Files::WriteText(file, "# ours\n\n app_name = My House \nkey=a=b\n");
  settings.Load(file);
  settings.SetPair("app_version=2.5");
  EXPECT_EQ(settings.Get("key"), "a=b");
  EXPECT_EQ(settings.Get("none", "x"), "x");
  const ::Device device(settings);
  EXPECT_EQ(device.AppName() + " " + device.AppVersion(), "My House 2.5");
  Files::WriteText(file, "a=1\nsecret\n");
  EXPECT_THROW(settings.Load(file), FormatError);
}

TEST_F(HostTest, TheMachineAnswersForItself) {
  const ::Device machine{BuildSettings()};
  EXPECT_EQ(machine.SystemFamily(), "Linux");
  EXPECT_GE(machine.UniqueId().size(), 10u);
  EXPECT_EQ(machine.UniqueId(), ::Device(BuildSettings()).UniqueId());
  EXPECT_GT(machine.FreeSpace(), 0);
  EXPECT_GE(machine.TotalSpace(), machine.FreeSpace());
  EXPECT_GT(machine.Memory(), machine.OwnMemory());
  EXPECT_GT(machine.OwnMemory(), 1 << 20);
  setenv("LC_ALL", "de_DE.UTF-8", 1);
  EXPECT_EQ(machine.Locale(), "de-DE");
  setenv("LC_ALL", "C", 1);
  EXPECT_EQ(machine.Locale(), "");
  unsetenv("LC_ALL");
}

TEST_F(HostTest, TheClockFollowsTheFramesAndCanBeMoved) {
  const DateTime start = DateTime::Now();
  EXPECT_EQ(start.Format("yyyy-MM-dd HH:mm"), "2026-06-06 10:00");
  FrameLoop::RunFrame(2);
  Device.Device->MoveClock(3 * 3600);
  FrameLoop::RunFrame(1);
  EXPECT_NEAR(DateTime::Now() - start, 3 * 3600 + 3, 1e-3);
}
