/*
 * Checks who gets the back key, and what the start of the flow does when the device cannot store
 * anything. The first test runs a small flow of a menu and a popup from scenes written in place,
 * and follows one key through handlers that come and go. The second starts the flow under three
 * conditions and compares the dialog and the reported result. Both depend on frames passing
 * between a step and its effect.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "device/recording_host.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/system/platform_service.h"
#include "game/ui/back/back_button_service.h"
#include "game/ui/flow/flow_initializer.h"
#include "game/ui/flow/flow_manager.h"

namespace {
// Counts how often the question is asked instead of opening a dialog.
struct Question : IConfirmationDialog {
  explicit Question(int& asked) : Asked(asked) {}
  void Show() override { ++Asked; }
  int& Asked;
};
// Writes its priority into the shared text when it gets the key, so the text shows who was called
// and in which order.
struct Takes : Object, IBackButtonHandler {
  Takes(int priority, std::string& heard) : Rank(priority), Heard(heard) {}
  int Priority() const override { return Rank; }
  void OnBackButtonPressed() override { Heard += std::to_string(Rank); }
  int Rank;
  std::string& Heard;
};
}  // namespace

TEST(BackKey, GoesToTheHighestHandlerElseToTheScreensDefinition) {
  GameRun game;
  AssetFixture assets;
  // Only the popup carries a handler, with priority 3; on the menu the key falls to the flow's
  // definition.
  for (const auto& [name, more] :
       {std::pair<std::string, std::string>("Menu", ""),
        {"Popup", R"(, "ViewFocusBackButtonHandler": { "ViewKey": "POPUP", "Priority": 3 })"}})
    assets.Add<SceneSource>("scenes/" + name, R"({ "objects": [ { "name": ")" + name +
                                                  R"(", "components": { "View": {}, "ViewEventsSender": {})" + more +
                                                  "} } ] }");
  assets.Use({"scenes/Menu", "scenes/Popup"});
  // The popup's handler looks the service up when it is enabled, so the service has to be there
  // before that scene opens.
  CoreServices::Own<BackButtonService>(std::make_unique<BackButtonService>());
  FlowManager& flow = FlowManager::Instance();
  BackButton& key = BackButton::Create();
  flow.SetBackButton(key);
  int asked = 0;
  flow.SetAppQuitConfirmationDialog(std::make_unique<Question>(asked));
  FlowDefinitions definitions;
  definitions.Add(R"(<flow><view key="MENU" name="Menu" exitsOnBack="true"/>
                     <view key="POPUP" name="Popup" defaultAction="CLOSE"/>
                     <action key="ASK" view="POPUP" popup="true"/><action key="CLOSE"/></flow>)");
  flow.SetDefinitions(std::move(definitions));
  flow.Initialize("", "", "MENU");
  flow.Launch();
  AssetFixture::Frame(5);
  key.Release();
  EXPECT_EQ(asked, 1);

  flow.TriggerAction("ASK");
  key.Release();
  EXPECT_EQ(asked, 1) << "touches are off during a change";
  AssetFixture::Frame(5);
  std::string heard;
  const Ref<ViewFocusBackButtonHandler> own = flow.CurrentView()->GetComponent<ViewFocusBackButtonHandler>();
  ASSERT_TRUE(own);
  own->BackButtonPressed.Add(own.Get(), [&] { heard += "own"; });
  key.Release();
  Takes low(0, heard), high(5, heard);
  const Ref<BackButtonService> service = CoreServices::Get<BackButtonService>();
  // The higher one is added first, so the order of arrival cannot pass for the order of priority.
  // The list is then 0, 3, 5: the key goes to 5, and after its removal to the popup's own 3, never
  // to 0.
  service->AddBackButtonHandler(high);
  service->AddBackButtonHandler(low);
  key.Release();
  service->RemoveBackButtonHandler(high);
  key.Release();
  EXPECT_EQ(heard, "own5own");
  service->RemoveBackButtonHandler(low);
  // This empties the list, so the popup's defaultAction CLOSE applies again and leads back to the
  // menu.
  own->SetEnabled(false);
  key.Release();
  AssetFixture::Frame(5);
  EXPECT_EQ(flow.CurrentView()->Key, "MENU");
  key.Release();
  EXPECT_EQ(asked, 2);
}

TEST(FlowStart, SaysWhenNothingCanBeKept) {
  // A Message of null means that the start has to succeed. With 1001 required, 1000 is one too few
  // and 1001 is just enough.
  struct Case {
    int FreeSpace;
    bool HasFolder;
    const char* Message;
  };
  for (const auto& [freeSpace, hasFolder, message] :
       {Case{1000, true, "Insufficient free space."}, {1001, false, "FOLDER_NOT_WRITABLE"}, {1001, true, nullptr}}) {
    GameRun game;
    MakeAsset<HardwareInitializer>()->Initialize();
    MakeAsset<PlatformsInitializer>()->Initialize();
    RecordingHost& host = RecordingHost::Current();
    host.Device->FreeSpace.Fix(freeSpace);
    // A file takes the folder's name, so nothing can be written inside it.
    if (!hasFolder) {
      Files::Delete(Files::Path(Folder::Persistent));
      Files::WriteText(Files::Path(Folder::Persistent), "in its place");
    }
    const Handle<FlowInitializer> flow = MakeAsset<FlowInitializer>();
    std::string reports;
    Object listener;
    flow->Succeeded.Add(&listener, [&] { reports += "+"; });
    flow->Failed.Add(&listener, [&] { reports += "-"; });
    flow->Settings().RequiredFreeSpace = 1001;
    flow->Initialize();
    ASSERT_EQ(host.OpenDialog() != nullptr, message != nullptr) << freeSpace;
    if (message) {
      EXPECT_THAT(host.OpenDialog()->Message, testing::StartsWith(message));
      // The failure is reported only after the player has answered the dialog, and then exactly
      // once.
      EXPECT_EQ(reports, "");
      host.Answer("OK");
      game.Frames(3);
    }
    EXPECT_EQ(reports, message ? "-" : "+");
  }
}
