#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/core/set_field_fixture.h"
#include "game/platform/network/internet_reachability.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/dialogs/dialog_prompt_view.h"
#include "game/ui/dialogs/navigation_group.h"
#include "game/ui/dialogs/text_content.h"
#include "game/ui/flow/flow_manager.h"

namespace {
constexpr const char* Dialog = R"({ "objects": [ { "name": "Dialog",
  "components": { "DialogPromptView": { "CancelButton": "Buttons/No", "ConfirmButton": "Buttons/Yes",
      "CloseButton": "Close", "Title": "Title", "Message": "Message", "TitleContainer": "Title",
      "MessageContainer": "Message", "ButtonsContainer": "Buttons", "Overlay": "Overlay" } },
  "children": { "Overlay": {}, "Title": { "components": { "VUIText": { "Text": "as made" } } },
    "Message": { "components": { "VUIText": {} } }, "Close": { "components": { "VUIButton": {} } },
    "Buttons": { "children": {
      "No": { "components": { "VUIButton": { "Text": "Label" } }, "children": { "Label": { "components": { "VUIText": {} } } } },
      "Yes": { "components": { "VUIButton": { "Text": "Label" } }, "children": { "Label": { "components": { "VUIText": {} } } } }
    } } } } ] })";

class DialogTest : public ::testing::Test, public AssetFixture {
 protected:
  DialogTest() {
    Add<SceneSource>("scenes/Home", R"({ "objects": [ { "name": "Home", "components": { "View": {} } } ] })");
    Add<SceneSource>("scenes/Dialog", Dialog);
    Add<SceneSource>("scenes/Cover", R"({ "objects": [ { "name": "Cover", "components": { "View": {} } } ] })");
    Use({"scenes/Home", "scenes/Dialog", "scenes/Cover"});
    FlowDefinitions definitions;
    definitions.Add(R"(<flow><action key="GO_TO_DIALOG_PROMPT" view="DIALOG" popup="true" reload="true"/>
      <action key="GO_TO_COVER" view="COVER" popup="true"/><action key="CLOSE"/><view key="HOME" name="Home"/>
      <view key="DIALOG" name="Dialog"/><view key="COVER" name="Cover"/></flow>)");
    FlowManager::Instance().SetDefinitions(std::move(definitions));
    FlowManager::Instance().Initialize("", "", "HOME");
    FlowManager::Instance().Launch();
    Frame(8);
  }

  // What can be seen of the dialog on top: texts, and buttons in brackets.
  static std::string Seen() {
    const Ref<View> view = FlowManager::Instance().CurrentView();
    std::string seen;
    for (const Ref<VUIText>& text : view->GetAllBelow<VUIText>())
      seen += text->GetAbove<VUIButton>() ? "[" + text->GetValue() + "]" : text->GetValue() + " ";
    for (const char* part : {"Close", "Overlay"})
      if (const auto object = view->OwnObject().Find(part); object && object->IsActive()) seen += part[0];
    return seen;
  }
  static void Press(const char* button) {
    const Ref<VUIButton> found =
        FlowManager::Instance().CurrentView()->OwnObject().Find(button)->GetComponent<VUIButton>();
    found->Released(Ref<IVUIButton>(found));
    Frame(8);
  }
  GameRun game;
  Object owner;
};
}  // namespace

TEST_F(DialogTest, ShowsExactlyWhatItsBuilderAskedFor) {
  const std::pair<std::function<void(DialogBuilder&)>, const char*> cases[] = {
      {[](DialogBuilder& dialog) { dialog.MessageText = R"(two\nlines)"; }, "two\nlines CO"},
      {[](DialogBuilder& dialog) {
         dialog.TitleText = "Title";
         dialog.ConfirmButtonText = "Yes";
         dialog.IsCloseButtonActive = false;
       },
       "Title [Yes]O"},
      {[this](DialogBuilder& dialog) {
         dialog.CancelButtonText = "No";
         dialog.AddButton("Perhaps", {&owner, [] {}});
         dialog.AddButton("Perhaps", {&owner, [] {}});
         dialog.IsOverlayEnabled = false;
         dialog.Parameters.Set("TITLE", std::string("Instead"));
       },
       "Instead [No][Perhaps]C"}};
  for (const auto& [ask, expected] : cases) {
    DialogBuilder dialog;
    ask(dialog);
    dialog.ShowDialog();
    Frame(8);
    EXPECT_EQ(Seen(), expected);
    FlowManager::Instance().TriggerAction("CLOSE");
    Frame(8);
  }
}

TEST_F(DialogTest, AnswersOutliveTheBuilderAndADeadAskerIsNotCalled) {
  std::string answers;
  auto asker = std::make_unique<Object>();
  {
    DialogBuilder dialog;
    dialog.Confirmed.Add(&owner, [&] { answers += "yes "; });
    dialog.Confirmed.Add(asker.get(), [&] { answers += "dead "; });
    dialog.Closed.Add(&owner, [&] { answers += "closed"; });
    dialog.ShowDialog();
  }
  Frame(8);
  asker.reset();
  Press("Buttons/Yes");
  EXPECT_EQ(answers, "yes ");
  Press("Close");
  EXPECT_EQ(answers, "yes closed");
  EXPECT_EQ(FlowManager::Instance().CurrentView()->Key, "HOME");
}

TEST_F(DialogTest, GoesWithTheScreenThatHasCoveredIt) {
  DialogBuilder().ShowDialog();
  Frame(8);
  FlowManager::Instance().TriggerAction("GO_TO_COVER");
  Frame(8);
  EXPECT_EQ(FlowManager::Instance().CurrentView()->Key, "COVER");
  FlowManager::Instance().TriggerAction("CLOSE");
  Frame(16);
  EXPECT_EQ(FlowManager::Instance().CurrentView()->Key, "HOME");
}

TEST(Navigation, LinksWhatStandsAhead) {
  GameRun game;
  SceneObject& group = SceneObject::Create("Group");
  const auto add = [&](const char* name, Vec2 at) {
    SceneObject& object = SceneObject::Create(name, group);
    CanvasRect::Of(object).SetSizeDelta({100, 50});
    object.SetLocalPosition({at, 0});
    return Ref<Selectable>(object.AddComponent<Selectable>());
  };
  const Ref<Selectable> left = add("Left", {0, 0}), right = add("Right", {200, 0}), above = add("Above", {60, 300}),
                        beside = add("Beside", {700, 100});
  group.AddComponent<NavigationGroup>().UpdateNavigationLinks();
  EXPECT_EQ(left->Links.Right, right);
  EXPECT_EQ(left->Links.Up, above);
  EXPECT_FALSE(left->Links.Left || left->Links.Down);
  EXPECT_EQ(right->Links.Right, beside);
}

TEST(TextContent, ReplacesLinesThatHoldAPicture) {
  GameRun game;
  AssetFixture assets;
  assets.Use();
  SceneObject& object = SceneObject::Create("Story");
  const Ref<VUITextPool> pool = object.AddComponent<VUITextPool>();
  VUITextContent& content = object.AddComponent<VUITextContent>();
  SetField(content, "TextPool", pool);
  const std::string longest = "<img src=\"" + std::string(1 << 20, 'a') + "\"/>";
  const std::pair<std::string, std::string> cases[] = {{"One\n<IMG SRC='star.png' />\ntwo", "One|two|"},
                                                       {"One\n", "One| |"},
                                                       {"One <img src=''> < <img src=\"star\"/> two", ""},
                                                       {"<img src=star/>", "<img src=star/>|"},
                                                       {"<img src=\"star", "<img src=\"star|"},
                                                       {"<img src=", "<img src=|"},
                                                       {longest, ""},
                                                       {"", ""}};
  for (const auto& [value, expected] : cases) {
    content.SetContent(value);
    std::string shown;
    for (const Ref<VUIText>& line : object.GetAllBelow<VUIText>()) shown += line->GetValue() + "|";
    EXPECT_EQ(shown, expected) << value.substr(0, 50);
  }
}
