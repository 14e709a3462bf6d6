// The puppet theatre: widgets that stand in the room, in the whole game.
#include <gmock/gmock.h>

#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/touch/widgets/lists/scroll_item_controller.h"
#include "game/touch/widgets/scrollable_view.h"
#include "game/touch/widgets/ui_panel.h"
#include "game/touch/widgets/ui_slider.h"
#include "game/touch/widgets/ui_toggle_button.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/flow/flow_manager.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/random.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/screen.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"
#include "text/world_text.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
// What a finger has reached, by name.
struct Heard : Object {
  explicit Heard(const SceneObject& theatre) {
    const auto note = [&](auto& event, const std::string& name) {
      event.Add(this, [this, name] { Names.push_back(name); });
    };
    for (const auto& one : theatre.GetAllBelow<UIButton>()) note(one->StateChanged, one->OwnObject().Name());
    for (const auto& one : theatre.GetAllBelow<UIToggleButton>()) note(one->StateChanged, one->OwnObject().Name());
    for (const auto& one : theatre.GetAllBelow<UISlider>()) note(one->ValueChanged, one->OwnObject().Name());
    for (const auto& one : theatre.GetAllBelow<ScrollItemController>()) note(one->ListTouched, one->OwnObject().Name());
  }
  std::vector<std::string> Names;
};

const SceneObject& Theatre() {
  for (const Ref<SceneObject>& root : Scenes::Roots())
    if (const Ref<SceneObject> theatre = root->Find("Theatre")) return *theatre;
  throw InvalidOperationError("The theatre has not opened");
}

void TapAnywhere(int times) {
  for (int i = 0; i < times; ++i)
    PackedGame::TapAt({Random::Range(0, Screen::Size().x), Random::Range(0, Screen::Size().y)});
}

// In pixels.
Rect PlaceOf(const Bounds& bounds) {
  const Ref<Camera> eye = CameraManager::Instance().GUICamera();
  const Vec3 low = eye->WorldToScreen(bounds.Min()), high = eye->WorldToScreen(bounds.Max());
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

struct Word {
  std::string Text;
  Bounds Place;
  float Size = 0;
};
std::vector<Word> WordsOf(const SceneObject& page) {
  std::vector<Word> words;
  for (const Ref<WorldText>& word : page.GetAllBelow<WorldText>())
    words.push_back({word->Text(), word->WorldBounds(), word->CharacterSize * word->OwnObject().Scale().y});
  return words;
}
}  // namespace

TEST(TheatreTest, FingersOnWhatLiesOverItReachNoWidget) {
  PackedGame game({.StartScene = "WidgetSample"});
  game.Frames(60);
  const SceneObject& theatre = Theatre();
  Heard heard(theatre);
  Random::Seed(2);
  TapAnywhere(30);
  EXPECT_GT(heard.Names.size(), 20u);
  const auto open = [](const std::string& what) {
    if (what != "DIALOG_PROMPT") return void(FlowManager::Instance().TriggerAction("GO_TO_" + what));
    DialogBuilder dialog;
    dialog.TitleText = "Which one?";
    dialog.MessageText = "Eight friends live in a little house.";
    dialog.ShowDialog();
  };
  while (FlowManager::Instance().CurrentView()->Key != "WIDGET_SAMPLE") {
    FlowManager::Instance().TriggerAction("CLOSE");
    game.Settle();
  }
  game.Frames(60);
  for (const std::string view : {"DIALOG_PROMPT", "AGE_GATE", "NUMBER_GATE"}) {
    for (int taps = 0; taps < 200; ++taps) {
      if (FlowManager::Instance().CurrentView()->Key != view) {
        open(view);
        ASSERT_EQ(game.Settle(), view);
        game.Frames(10);
        heard.Names.clear();
      }
      TapAnywhere(1);
      ASSERT_THAT(heard.Names, IsEmpty()) << view << ' ' << taps;
      game.Settle();
    }
    while (FlowManager::Instance().CurrentView()->Key != "WIDGET_SAMPLE") {
      FlowManager::Instance().TriggerAction("CLOSE");
      game.Settle();
    }
  }
}

TEST(TheatreTest, ItsProgrammeCanBeReadInEveryLanguageOnEveryScreen) {
  for (const auto& [size, margins, safe] : NotchedScreens) {
    PackedGame game({.StartScene = "WidgetSample", .Size = size, .SafeArea = margins});
    game.Frames(2);
    const SceneObject& programme = *Theatre().Find("Programme");
    programme.GetComponent<UIPanel>()->Show();
    game.Frames(60);
    const Bounds frame = programme.Find("Window")->GetComponent<Collider>()->WorldBounds();
    for (const char* part : {"Paper", "Close"}) {
      const Rect place = PlaceOf(programme.Find(part)->GetComponent<Collider>()->WorldBounds());
      EXPECT_TRUE(place.X >= safe.X && place.Right() <= safe.Right() && place.Y >= safe.Y && place.Top() <= safe.Top())
          << part << " at " << size.x << ": " << place.X << ' ' << place.Y << ' ' << place.Right() << ' '
          << place.Top();
    }
    const auto localization = CoreServices::Get<ILocalizationService>();
    const std::vector<Word> before = WordsOf(*programme.Find("Window"));
    for (const Locale& locale : localization->SupportedLocales()) {
      localization->SetLocale(locale);
      game.Frames(3);
      const std::vector<Word> words = WordsOf(*programme.Find("Window"));
      EXPECT_GT(words.size(), 5u) << locale.ID();
      for (const Word& word : words) {
        EXPECT_GE(word.Place.Min().x, frame.Min().x) << locale.ID() << ' ' << word.Text;
        EXPECT_LE(word.Place.Max().x, frame.Max().x) << locale.ID() << ' ' << word.Text;
        EXPECT_GE(word.Size, 24) << locale.ID() << ' ' << word.Text;
      }
    }
    localization->SetLocale(Locale::Parse("en"));
    game.Frames(3);
    const std::vector<Word> after = WordsOf(*programme.Find("Window"));
    ASSERT_EQ(after.size(), before.size());
    for (size_t i = 0; i < after.size(); ++i) {
      EXPECT_EQ(after[i].Text, before[i].Text);
      EXPECT_LT(glm::distance(after[i].Place.Center, before[i].Place.Center), 0.01f) << after[i].Text;
    }
  }
}

TEST(TheatreTest, ItsBellRingsWhateverIsTakenOutOfTheData) {
  for (const char* without : {"UI/WidgetSample/Theatre", "UI/WidgetSample/Stickers", "UI/WidgetSample/Theatre#150_0",
                              "sounds/screens/tap_1", "sounds/house/elevator_bell", "screens/theatre/drum"}) {
    PackedGame game({.StartScene = "WidgetSample", .Without = without});
    game.Frames(30);
    Heard heard(Theatre());
    const Rect bell = PlaceOf(Theatre().Find("Bell")->GetComponent<Collider>()->WorldBounds());
    game.TapAt({bell.X + bell.Width / 2, bell.Y + bell.Height / 2});
    game.Frames(30);
    EXPECT_THAT(heard.Names, ElementsAre("Bell", "Bell")) << without;
    EXPECT_LE(game.Errors.size(), 1u) << without << '\n' << ::testing::PrintToString(game.Errors);
  }
}
