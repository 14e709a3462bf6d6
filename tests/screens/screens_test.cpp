#include <gmock/gmock.h>

#include <algorithm>

#include "canvas/canvas.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/ui/buttons/flow_button_effect.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/input/input_system_handler.h"
#include "game/ui/text/vui_text.h"
#include "input/event_system.h"
#include "net/network.h"
#include "render/screen.h"
#include "tests/screens/packed_game.h"
#include "tests/servers/config_server.h"

using ::testing::HasSubstr;
using ::testing::SizeIs;

namespace {
void TurnTo(const std::string& page) {
  PackedGame::Tap("Turners/" + page);
  PackedGame::Frames(30);
}

std::string ShownOn(std::string_view path) { return PackedGame::Find(path)->GetComponent<VUIText>()->GetValue(); }

constexpr int Arriving = 20;  // frames until a dialog has its size

bool IsInside(const Rect& inner, const Rect& outer) {
  constexpr float Slack = 0.5f;
  return inner.X >= outer.X - Slack && inner.X + inner.Width <= outer.X + outer.Width + Slack &&
         inner.Y >= outer.Y - Slack && inner.Y + inner.Height <= outer.Y + outer.Height + Slack;
}

bool Overlap(const Rect& a, const Rect& b) {
  return a.X + 1 < b.X + b.Width && b.X + 1 < a.X + a.Width && a.Y + 1 < b.Y + b.Height && b.Y + 1 < a.Y + a.Height;
}

// Whatever can be pressed or read below those objects lies inside the area, clear of all others, and large enough.
void ExpectTidy(const std::vector<std::string>& paths, const Rect& area) {
  const float unit = std::min(float(Screen::Size().x) / 1024, float(Screen::Size().y) / 768);
  std::vector<Ref<CanvasRect>> parts;
  for (const std::string& path : paths) {
    for (const Ref<Selectable>& button : PackedGame::Find(path)->GetAllBelow<Selectable>()) {
      const Rect place = PackedGame::PlaceOf(*parts.emplace_back(button->GetComponent<CanvasRect>()));
      const float units = std::min(place.Width, place.Height) / unit;
      EXPECT_TRUE(units == 0 || units > 95.9f) << button->OwnObject().Name() << " " << units;
    }
    for (const Ref<Label>& label : PackedGame::Find(path)->GetAllBelow<Label>()) {
      parts.emplace_back(label->Rectangle());
      const Vec2 overflow = label->Arranged().Extent() - label->Rectangle().Size();
      EXPECT_LE(std::max(overflow.x, overflow.y), 0.5f) << label->Text();
    }
  }
  std::erase_if(parts, [](const Ref<CanvasRect>& part) { return PackedGame::PlaceOf(*part).Width == 0; });  // hidden
  for (const Ref<CanvasRect>& part : parts) {
    const SceneObject& object = part->OwnObject();
    EXPECT_TRUE(IsInside(PackedGame::PlaceOf(*part), area)) << object.Name();
    for (const Ref<CanvasRect>& other : parts) {
      if (other == part || other->OwnObject().IsBelow(object) || object.IsBelow(other->OwnObject())) continue;
      EXPECT_FALSE(Overlap(PackedGame::PlaceOf(*part), PackedGame::PlaceOf(*other)))
          << object.Name() << " and " << other->OwnObject().Name();
    }
  }
}
}  // namespace

TEST(Screens, OneStandsAndAnswersWhateverIsTakenOutOfTheData) {
  const struct {
    const char *Without, *Tapped, *Standing;
    bool IsInLostPack = false;
  } cases[] = {
      {"scenes/MainMenu", "SafeArea/Back", "KIT_SAMPLE"},
      {"scenes/DialogPrompt", "Ways/Letter", "KIT_SAMPLE"},
      {"scenes/KitPopup", "Ways/Popup", "KIT_SAMPLE"},
      {"scenes/CurtainLoadingScreen", "Ways/Door", "MAIN_MENU"},
      {"UI/Loading/LastPicture", "SafeArea/Back", "MAIN_MENU"},
      {"scenes/MainMenu", "Ways/Door", "KIT_SAMPLE", true},
  };
  for (const auto& [without, tapped, standing, isInLostPack] : cases) {
    SCOPED_TRACE(std::string(without) + " " + tapped);
    PackedGame game({.StartScene = "KitSample", .Without = without, .IsInLostPack = isInLostPack});
    TurnTo("Third");
    game.Tap(tapped);
    ASSERT_EQ(game.Settle(), standing);
    const size_t ofPacks = isInLostPack ? 1 : 0;  // whoever opens them names the file, the flow the screen
    EXPECT_THAT(game.Errors, SizeIs(1 + ofPacks));
    if (std::string_view(standing) != "KIT_SAMPLE") continue;
    game.Frames(1);
    TurnTo("First");
    game.Tap("Buttons/Heart");
    game.Frames(20);
    EXPECT_EQ(game.Find("Greeting/Moon")->LocalScale().x, 0) << "the next tap works";
  }
}

TEST(Screens, KeepClearOfNotchesAndOfOneAnotherInGerman) {
  for (const auto& [size, margins, safe] : NotchedScreens) {
    SCOPED_TRACE(margins);
    PackedGame game({.StartScene = "KitSample", .Locale = "de", .Size = size, .SafeArea = margins});
    game.Frames(2);
    for (const auto& [turner, page] : {std::pair("First", "Widgets"), {"Second", "Panels"}, {"Third", "Screens"}}) {
      TurnTo(turner);
      ExpectTidy({"SafeArea/Back", "SafeArea/Title", "Turners", std::string("Pages/") + page, "Tiles/Star"}, safe);
    }
    const auto place = [&](const char* path) { return game.PlaceOf(*game.Find(path)->GetComponent<CanvasRect>()); };
    const char* large[] = {"SafeArea/Back", "SafeArea/Title", "Turners", "SafeArea/Page", "SafeArea/Tray"};
    for (const char* part : large) {
      EXPECT_TRUE(IsInside(place(part), safe)) << part;
      for (const char* other : large)
        EXPECT_TRUE(other == part || !Overlap(place(part), place(other))) << part << other;
    }
    game.Tap("Ways/Choice");
    ASSERT_EQ(game.Settle(), "DIALOG_PROMPT");
    game.Frames(Arriving);
    ExpectTidy({"SafeArea/Panel"}, safe);
  }
}

TEST(Screens, ADialogGrowsWithWhatItSaysAndItsButtonsWrap) {
  Object owner;
  const auto heightWith = [&](int sentences) {
    PackedGame game({.StartScene = "KitSample", .Size = {1024, 768}});
    DialogBuilder dialog;
    dialog.TitleText = "Which one?";
    for (int i = 0; i < sentences; ++i) dialog.MessageText += "Eight friends live in a little house. ";
    dialog.CancelButtonText = "None of them";
    for (const char* answer : {"The owl", "The otter", "The hare", "The tortoise"})
      dialog.AddButton(answer, {&owner, [] {}});
    dialog.ShowDialog();
    EXPECT_EQ(game.Settle(), "DIALOG_PROMPT");
    game.Frames(Arriving);
    ExpectTidy({"SafeArea/Panel"}, {0, 0, 1024, 768});
    for (const Ref<VUIButton>& button : game.Find("Content/Buttons")->GetAllBelow<VUIButton>())
      EXPECT_EQ(button->GetComponent<CanvasRect>()->Size(), Vec2(128)) << button->OwnObject().Name();
    return game.PlaceOf(*game.Find("SafeArea/Panel")->GetComponent<CanvasRect>()).Height;
  };
  EXPECT_LT(heightWith(1), heightWith(4));
  EXPECT_FLOAT_EQ(heightWith(12), 688) << "then its letters grow smaller";
}

TEST(Screens, ADialogDimsAllOfTheWindowAndStandsInTheMiddle) {
  for (const Int2& size : {Int2(900, 900), Int2(720, 1280), Int2(450, 1350), Int2(2400, 800)}) {
    SCOPED_TRACE(size.x);
    PackedGame game({.StartScene = "KitSample", .Size = size});
    TurnTo("Third");
    game.Tap("Ways/Choice");
    ASSERT_EQ(game.Settle(), "DIALOG_PROMPT");
    game.Frames(Arriving);
    const auto place = [](const SceneObject& object) {
      return PackedGame::PlaceOf(*object.GetComponent<CanvasRect>());
    };
    const Rect window(0, 0, float(size.x), float(size.y));
    EXPECT_TRUE(IsInside(window, place(*game.Find("Backdrop/Dusk"))));
    ExpectTidy({"SafeArea/Panel"}, window);
    const Rect middle = place(*game.Find("SafeArea/Panel")->Parent());
    EXPECT_NEAR(middle.Width / middle.Height, std::clamp(window.Width / window.Height, 9 / 20.0f, 20 / 9.0f), 0.01f);
  }
}

TEST(Screens, ShareOneEventSystemThatComesBackAfterOthers) {
  const PackedGame game({.StartScene = "KitSample"});
  InputSystemHandler::DisableCurrentSystemAndEnableDefault();
  ASSERT_TRUE(EventSystem::Current());
  EXPECT_EQ(EventSystem::Current()->DragThreshold, 29);
}

TEST(Screens, AnOpenDialogFollowsTheLanguage) {
  PackedGame game({.StartScene = "KitSample"});
  TurnTo("Third");
  game.Tap("Ways/Choice");
  game.Settle();
  CoreServices::Get<ILocalizationService>()->SetLocale(Locale::Parse("de"));
  EXPECT_THAT(ShownOn("Message/Text"), HasSubstr("Tippe"));
  EXPECT_EQ(ShownOn("No/Word"), "Abbrechen");
  EXPECT_EQ(ShownOn("KIT_MOREButton/Word"), "Mehr");
}

TEST(Screens, AnAnswerWithoutATextSaysOkInEveryLanguage) {
  Object owner;
  for (const auto& [locale, word] : {std::pair("en", "OK"), {"de", "OK"}, {"ja", "OK"}, {"es", "Aceptar"}}) {
    PackedGame game({.StartScene = "KitSample", .Locale = locale});
    DialogBuilder dialog;
    dialog.Confirmed.Add(&owner, [] {});
    dialog.ShowDialog();
    game.Settle();
    EXPECT_EQ(ShownOn("Yes/Word"), word) << locale;
  }
}

TEST(Screens, KeepTheirLanguageWhateverNonsenseTheServerSends) {
  const struct {
    const char *Localization, *Overrides;
    size_t Refused;
  } replies[] = {
      {R"({"SupportedLocales": ["en", "de"], "LocaleFallbacks": {"de-AT": "de-CH", "de-CH": "de-AT"},
           "CustomFallbacks": {"de": "en", "en": "de"}})",
       R"({"xx-YY": {"KIT_PLAY": "?"}, "tlh": {}})", 0},
      {R"({"DefaultLocale": "qqq", "SupportedLocales": ["tlh", "no such", "de", 7]})", R"({"de": ["KIT_PLAY"]})", 1},
      {R"({"SupportedLocales": "de", "LocaleFallbacks": [1]})", R"({"de": {"KIT_PLAY": {"a": 1}}})", 2},
  };
  ConfigServer server;
  server.Set("VantorUI", R"({"ButtonEffects": {"KitSample.Back": {"FlowAction": "GO_TO_KIT_POPUP"}}})");
  for (const auto& [localization, overrides, refused] : replies) {
    SCOPED_TRACE(localization);
    server.Set("Localization", localization);
    server.Set("LocalizationOverrides", overrides);
    PackedGame game(
        {.StartScene = "KitSample",
         .Locale = "de-AT",
         .Settings = {{"configuration_server", server.Url()}, {"configuration_key", server.PublicKeyXml()}}});
    Network::Pretend(Network::Quality::On);
    const Ref<FlowButtonEffect> back = game.Find("SafeArea/Back")->GetComponent<FlowButtonEffect>();
    for (int i = 0; i < 600 && back->Action() != "GO_TO_KIT_POPUP"; ++i) game.Frames(1);
    ASSERT_EQ(back->Action(), "GO_TO_KIT_POPUP") << "the reply has come";
    game.Frames(2);
    EXPECT_THAT(game.Errors, SizeIs(::testing::Ge(refused)));
    EXPECT_EQ(ShownOn("Play/Label"), "Spielen");
    EXPECT_EQ(TranslatedText("CANCEL_BUTTON_MSG", ""), "Abbrechen");
  }
}
