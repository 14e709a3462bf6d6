/*
 * Tries dialogs, the back button, the platform and store services and both staff checks on a
 * recording host instead of a real device. Each test begins with a GameRun, and the services are
 * published by their own initializers, as in the game. Answers and key events are fed in,
 * game.Frames lets the loop deliver them, and the outcome is read from a trace, from the services
 * or from the calls that the host recorded.
 */
#include <gmock/gmock.h>

#include "data/crypto.h"
#include "data/files.h"
#include "device/recording_host.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/platform/system/authentication_service.h"
#include "game/platform/system/back_button.h"
#include "game/platform/system/distribution_service.h"
#include "game/platform/system/platform_service.h"
#include "input/input.h"

using ::testing::ElementsAre;

TEST(NativeDialog, LivesUntilItIsAnsweredAndRunsThatAction) {
  const GameRun game;
  MakeAsset<PlatformsInitializer>()->Initialize();
  std::string trace;
  const auto show = [&](bool isCancellable) {
    const std::shared_ptr<NativeDialog> dialog = CoreServices::Get<PlatformService>()->CreateNativeDialog();
    dialog->SetTitle("Space");
    dialog->SetMessage("There is little left.");
    if (isCancellable) dialog->SetCancellable(true);
    // Added out of order, since the map has to sort them by index. The fourth, without a text,
    // must be missing from the recorded call.
    for (const int index : {2, 0, 1})
      dialog->AddButton({index, std::to_string(index), [&trace, index] { trace += std::to_string(index); }});
    dialog->AddButton({3, "", {}});
    dialog->Show();
    // The last shared pointer here ends with this call, so only the list of shown dialogs keeps
    // this one alive. That it has expired later shows that the list let it go.
    return std::weak_ptr(dialog);
  };
  RecordingHost& host = RecordingHost::Current();
  const std::weak_ptr<NativeDialog> first = show(false);
  EXPECT_EQ(host.Calls.back(), "Dialogs.Show Space: There is little left. [0] [1] [2]");
  host.CancelDialog();
  game.Frames(2);
  ASSERT_TRUE(host.OpenDialog()) << "it must be answered";
  host.Answer("1");
  // The action does not run within Answer but in a frame after it.
  game.Frames(2);
  EXPECT_EQ(trace, "1");
  EXPECT_TRUE(first.expired());

  const std::weak_ptr<NativeDialog> second = show(true);
  host.CancelDialog();
  game.Frames(2);
  // Still "1": a cancelled dialog brings no button, so no action is run, yet the dialog is let go
  // all the same.
  EXPECT_EQ(trace, "1");
  EXPECT_TRUE(second.expired());

  // The pointer from lock lasts until the end of the statement, so the dialog outlives its removal
  // from the list inside Hide.
  show(false).lock()->Hide();
  EXPECT_FALSE(host.OpenDialog());
}

TEST(BackButton, AShortPressIsPressedThenReleased) {
  const GameRun game;
  BackButton& back = BackButton::Create();
  std::string trace;
  back.Pressed.Add(&back, [&] { trace += 'p'; });
  back.Released.Add(&back, [&] { trace += 'r'; });
  const auto press = [&] {
    // Both edges are fed before any frame runs. The press has to show in the first frame, which
    // the dot closes, and the release in the two after it, hence "p.r".
    Input::Feed({.Is = DeviceEvent::KeyPressed, .Pressed = Key::Back});
    Input::Feed({.Is = DeviceEvent::KeyReleased, .Pressed = Key::Back});
    game.Frames(1);
    trace += '.';
    game.Frames(2);
  };
  press();
  EXPECT_EQ(trace, "p.r");
  back.SetEnabled(false);
  press();
  // Called directly, it meets the same check as the key does, so the second round adds nothing but
  // its dot.
  back.Release();
  EXPECT_EQ(trace, "p.r.");
}

TEST(PlatformService, KnowsTheGameAndOpensItsStorePage) {
  const GameRun game;
  MakeAsset<PlatformsInitializer>()->Initialize();
  Device& device = *Host::Current().Device;
  const Ref<PlatformService> platform = CoreServices::Get<PlatformService>();
  // A single number such as "14" is no version, so there the service gives none.
  for (const auto& [release, version] : {std::pair{"8.1.0", "8.1.0"}, {"14", "none"}}) {
    device.SystemRelease.Fix(release);
    EXPECT_EQ(platform->Version() ? platform->Version()->Text() : "none", version);
  }
  const Ref<IApplicationService> application = CoreServices::Get<IApplicationService>();
  device.AppRevision.Fix("-1");
  EXPECT_EQ(application->Revision(), "0");
  const std::string packaged = Files::Path(Folder::Packaged);
  // The profile's folder stands in for the packaged one, so that the test can write a file into
  // it; the former path is put back after the loop.
  Files::UsePackaged(Files::Profile());
  Files::WriteText(Files::Profile() + "/videos/intro.webm", "");
  // The same file is found by its short and by its whole path. The last two lead out of the folder
  // and have to give false even where something lies there.
  for (const auto& [path, isThere] : {std::pair<std::string, bool>{"videos/intro.webm", true},
                                      {Files::Profile() + "/videos/intro.webm", true},
                                      {"videos/outro.webm", false},
                                      {"../" + Files::Profile().substr(5), false},
                                      {"/etc/hostname", false}})
    EXPECT_EQ(application->StreamingAssets().FileExists(path), isThere) << path;
  Files::UsePackaged(packaged);

  // The caller's "id" gives way to the app's but keeps its first place, the space is escaped, and
  // "a" is repeated for its two values.
  CoreServices::Get<DistributionService>()->OpenProductPage("org.doll house", {{"id", {"other"}}, {"a", {"1", "2"}}});
  EXPECT_THAT(RecordingHost::Current().Calls.back(), testing::EndsWith("/details?id=org.doll%20house&a=1&a=2"));
}

TEST(Authentication, OnlyTheStudiosOwnAppOpensItsTools) {
  const GameRun game;
  RecordingHost& host = RecordingHost::Current();
  const auto isStaff = [&](std::string setting, std::optional<std::vector<std::string>> packages) {
    host.Settings.Set("staff_package", setting);
    host.Packages = std::move(packages);
    // With the service gone, IsModuleInitialized is false again, and the initializer creates a new
    // one from the settings just made.
    CoreServices::Set<IAuthenticationService>(nullptr);
    MakeAsset<AuthenticationInitializer>()->Initialize();
    return CoreServices::Get<IAuthenticationService>()->IsAuthenticated();
  };
  EXPECT_TRUE(isStaff("org.studio.staff", {{"org.other", "org.studio.staff"}}));
  // One name is longer than the setting and the other differs in case; neither is a match.
  EXPECT_FALSE(isStaff("org.studio.staff", {{"org.studio.staffing", "org.Studio.staff"}}));
  // Here the braces mean no list at all, not an empty one: Refresh leaves the answer alone, and a
  // new service begins with false.
  EXPECT_FALSE(isStaff("org.studio.staff", {}));
  // An empty setting stays without effect even when the list holds an empty name.
  EXPECT_FALSE(isStaff("", {{""}}));

  const Ref<IAuthenticationService> service = CoreServices::Get<IAuthenticationService>();
  int updates = 0;
  Object listener;
  service->Updated.Add(&listener, [&] { ++updates; });
  service->Refresh();
  service->Refresh();
  // Both refreshes are reported although the answer did not change between them.
  EXPECT_EQ(updates, 2);
}

TEST(Authentication, ASignedFileNeedsTheStudiosKey) {
  const GameRun game;
  const RsaKey studio = RsaKey::Generate(1024), stranger = RsaKey::Generate(1024);
  // This setting alone makes the initializer choose the signed file over the installed app.
  Host::Current().Settings.Set("staff_key", studio.PublicXml());
  for (const bool isStudio : {true, false}) {
    // Both files are well formed, and each signature fits the public key beside it. Only the first
    // was made with the key in the settings, so the second has to fail.
    Files::WriteText(Files::Path(Folder::Persistent) + "/" + SignedFileAuthenticationService::FileName,
                     SignedFileAuthenticationService::MakeFile(isStudio ? studio : stranger));
    CoreServices::Set<IAuthenticationService>(nullptr);
    MakeAsset<AuthenticationInitializer>()->Initialize();
    EXPECT_EQ(CoreServices::Get<IAuthenticationService>()->IsAuthenticated(), isStudio);
  }
}
