#include <gtest/gtest.h>

#include "game/content/localization/localization_service.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/time/pause_manager.h"
#include "game/touch/touch_manager.h"
#include "game/touch/widgets/bounded_text.h"
#include "game/touch/widgets/text_area.h"
#include "game/touch/widgets/ui_button.h"
#include "game/touch/widgets/ui_panel.h"
#include "game/touch/widgets/ui_toggle_button.h"
#include "game/touch/widgets/widgets_fixture.h"
#include "game/visuals/sprites/atlas_builder.h"
#include "game/visuals/sprites/vantor_animated_sprite.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/screen.h"

namespace {

struct WidgetTest : testing::Test {
  WidgetTest() {
    Screen::SetSize({400, 300});
    Camera& camera = SceneObject::Create("Eye").AddComponent<Camera>();
    camera.OwnObject().SetPosition({0, 0, -10});
    camera.IsOrthographic = true;
    camera.OrthographicSize = 150;  // a unit is a pixel
    TouchManager::Instance().AddCamera(camera);
  }

  UIButton& AddButton() {
    SceneObject& object = SceneObject::Create("Bell");
    object.AddComponent<BoxCollider>().SetSize({100, 100, 1});
    UIButton& button = object.AddComponent<UIButton>();
    button.StateChanged.Add(&button,
                            [this](Ref<UIButton>, ButtonComponentState state) { Told += "-duxF"[int(state)]; });
    button.ButtonDownResponse.Add(&button, [this] { ++Downs; });
    return button;
  }

  // "1+" goes down on the button, "1~" moves on it, "1/" beside it, "1-" lifts; "x" runs `cut`.
  void Play(const std::string& fingers, const std::function<void()>& cut = {}) {
    for (size_t i = 0; i < fingers.size(); i += 2) {
      if (fingers[i] == 'x') {
        cut();
        continue;
      }
      const char what = fingers[i + 1];
      const Vec2 at = what == '/' ? Vec2(380, 150) : Vec2(200 + float(i), 150);
      Input::Feed({.Is = what == '+'   ? DeviceEvent::TouchBegan
                         : what == '-' ? DeviceEvent::TouchEnded
                                       : DeviceEvent::TouchMoved,
                   .Position = at,
                   .Finger = fingers[i]});
      GameRun::Frames(1);
    }
  }

  GameRun Run;
  std::string Told;
  int Downs = 0;
};

}  // namespace

TEST_F(WidgetTest, AButtonFiresWhereItsLastFingerLifts) {
  const struct {
    const char *What, *Fingers, *States;
    void (*Cut)(UIButton& button) = nullptr;
  } cases[] = {
      {"off and back on", "1+1~1/1/1~1-", "dudF"},
      {"lifted beside it", "1+1/1-", "dux"},
      {"two fingers", "1+2+1-2-", "dF"},
      {"disabled while it is held", "1+x 1~1-", "dx", [](UIButton& button) { button.SetEnabled(false); }},
      {"inactive", "1+x 1~1-", "dx", [](UIButton& button) { button.SetActive(false); }},
      {"switched off with its object, and on again", "1+x 1~1-", "dx",
       [](UIButton& button) { button.OwnObject().SetActive(false), button.OwnObject().SetActive(true); }},
      {"disabled before", "x 1+1~1-", "", [](UIButton& button) { button.SetEnabled(false); }},
  };
  for (const auto& [what, fingers, states, cut] : cases) {
    Told.clear();
    UIButton& button = AddButton();
    GameRun::Frames(1);
    Play(fingers, [&, cut = cut] { cut(button); });
    EXPECT_EQ(Told, states) << what;
    DestroyNow(Ref<Object>(button.OwnObject()));
    Input::CancelTouches();
    GameRun::Frames(2);
  }
}

TEST_F(WidgetTest, AnObserverIsToldEachStateAndMayEndTheButton) {
  struct Door : Observer {
    std::string Told;
    bool IsLast = false;
    void OnNotify(ISubject& subject, const std::any& args) override {
      const auto& button = dynamic_cast<UIButton&>(subject);
      if (button.IsDown(subject, args)) Told += 'd';
      if (button.IsUp(subject, args)) Told += 'u';
      if (button.IsCanceled(subject, args)) Told += 'x';
      if (button.IsFired(subject, args)) Told += 'F';
      EXPECT_EQ(button.State(), *std::any_cast<ButtonComponentState>(&args));
      if (IsLast) DestroyNow(Ref<Object>(button.OwnObject()));
    }
  };
  UIButton& button = AddButton();
  Door& door = SceneObject::Create("Door").AddComponent<Door>();
  door.SubjectsList = {button};
  GameRun::Frames(2);
  Play("1+1~1/1~1-");
  EXPECT_EQ(door.Told, "dudF");
  EXPECT_EQ(button.State(), ButtonComponentState::ButtonIdle);
  door.IsLast = true;
  Play("1+1~1-");
  EXPECT_EQ(door.Told, "dudFdx") << "its press ends with it";
}

TEST_F(WidgetTest, AnotherWidgetMayTakeTheObjectOfAButtonAtOnce) {
  UIButton& button = AddButton();
  SceneObject& object = button.OwnObject();
  GameRun::Frames(1);
  DestroyNow(Ref<Object>(button));
  UIToggleButton& toggle = object.AddComponent<UIToggleButton>();
  GameRun::Frames(1);
  Play("1+1-");
  EXPECT_FALSE(toggle.ButtonOn());
  EXPECT_EQ(Told, "");
}

TEST_F(WidgetTest, AHeldButtonGoesOnTellingThatItIsDown) {
  AddButton();
  Play("1+1~1~1~");
  EXPECT_EQ(Downs, 4);
  EXPECT_EQ(Told, "d");
}

TEST_F(WidgetTest, AToggleIsLockedFromThePressToItsEnd) {
  SceneObject& object = SceneObject::Create("Hat");
  object.AddComponent<BoxCollider>().SetSize({100, 100, 1});
  UIToggleButton& hat = object.AddComponent<UIToggleButton>();
  std::string locked;
  hat.StateChanged.Add(&hat, [&] { locked += hat.IsTouchLocked ? '1' : '0'; });
  GameRun::Frames(1);
  Play("1+1/1~1-");
  EXPECT_EQ(locked, "1110") << "down, off, down, fired";
  EXPECT_FALSE(hat.ButtonOn());
  Play("1+1/1-");
  EXPECT_EQ(locked, "1110110") << "down, off, cancelled";
  EXPECT_FALSE(hat.ButtonOn());
}

TEST_F(WidgetTest, APanelArrivesWhateverHappensOnItsWay) {
  SceneObject& object = SceneObject::Create("Curtain");
  object.SetLocalPosition({5, 0, 0});
  UIPanel& panel = object.AddComponent<UIPanel>();
  panel.HiddenPositionDiff = {0, 100, 0};
  std::string told;
  panel.PanelAnimationComplete.Add(&panel, [&](bool isHidden) { told += isHidden ? 'h' : 's'; });
  const auto height = [&] { return object.LocalPosition().y; };
  GameRun::Frames(1);

  panel.Hide();
  GameRun::Frames(10);
  EXPECT_GT(height(), 10);
  EXPECT_LT(height(), 90);
  EXPECT_EQ(told, "");
  panel.Show();
  EXPECT_EQ(told, "s") << "at once, with what is wanted now";
  for (int i = 0; i < 9; ++i) {
    GameRun::Frames(9);
    panel.Toggle(i % 2 == 1);
  }
  GameRun::Frames(30);
  EXPECT_FLOAT_EQ(height(), 100);
  EXPECT_TRUE(panel.IsHidden());

  panel.Show();
  GameRun::Frames(5);
  const float there = height();
  PauseManager::Instance().Pause();
  GameRun::Frames(60);
  EXPECT_EQ(height(), there);
  PauseManager::Instance().Resume();
  GameRun::Frames(30);
  EXPECT_FLOAT_EQ(height(), 0);

  told.clear();
  panel.Hide();
  GameRun::Frames(5);
  object.SetActive(false);
  EXPECT_EQ(told, "h") << "nobody waits for what is switched off";
  EXPECT_FLOAT_EQ(height(), 100);
  panel.Show();
  EXPECT_EQ(told, "hs");
  object.SetActive(true);
  EXPECT_FLOAT_EQ(height(), 0);
}

TEST_F(WidgetTest, APanelThatIsHiddenBeforeItsFirstFrameCanBeShown) {
  SceneObject& object = SceneObject::Create("Drawer");
  UIPanel& panel = object.AddComponent<UIPanel>();
  panel.HiddenPositionDiff = {300, 0, 0};
  panel.HideImmediate();
  EXPECT_FLOAT_EQ(object.LocalPosition().x, 300);
  GameRun::Frames(2);
  panel.Show();
  GameRun::Frames(30);
  EXPECT_FLOAT_EQ(object.LocalPosition().x, 0);
}

TEST(InterpolationAnimationTest, FollowsItsEase) {
  using enum InterpolationEaseInOutType;
  const struct {
    InterpolationEaseInOutType Ease;
    float Half;
  } cases[] = {{Linear, 0.5f}, {Quad, 0.5f}, {Expo, 0.25f}, {Cubique, 0.125f}, {QuadEaseOut, 0.75f}};
  for (const auto& [ease, half] : cases) {
    EXPECT_NEAR(InterpolationAnimation::GetInterpolationRatio(1, 2, ease), half, 1e-6f) << int(ease);
    EXPECT_NEAR(InterpolationAnimation::GetInterpolationRatio(3, 2, ease), 1, 1e-6f) << int(ease);
  }
}

TEST_F(WidgetTest, AnInterpolationTurnsTheShortWay) {
  const struct { float From, To, Half; } cases[] = {{350, 10, 0}, {-30, 300, 315}};
  for (const auto& [from, to, half] : cases) {
    SceneObject& object = SceneObject::Create("Hand");
    object.SetLocalAngles({0, 0, from});
    InterpolationAnimation::InterpolateObject(object, {{}, FromAngles({0, 0, to})}, 1)->StartAnimation();
    GameRun::Frames(31);
    EXPECT_LT(AngleBetween(object.LocalRotation(), FromAngles({0, 0, half})), 1) << from;
    GameRun::Frames(31);
    EXPECT_LT(AngleBetween(object.LocalRotation(), FromAngles({0, 0, to})), 0.01f) << from;
    EXPECT_EQ(object.ChildCount(), 0);
  }
}

TEST(VantorSpriteTest, ShowsTheHighestResolutionThatTheScreenHasUseFor) {
  VantorSpriteAtlasData atlas;
  EXPECT_FALSE(atlas.ResolutionFor(1));
  atlas.Resolutions = {{.Scale = 2}, {.Scale = 1}, {.Scale = 0.5f}};
  const struct { float Screen, Shown; } cases[] = {{2, 2}, {1.52f, 1}, {0.38f, 0.5f}, {9, 2}};
  for (const auto& [screen, shown] : cases) EXPECT_EQ(atlas.ResolutionFor(screen)->Scale, shown) << screen;
}

TEST(AtlasBuilderTest, SortsNumbersByTheirValue) {
  const struct {
    const char *First, *Second;
    int Order;
  } cases[] = {{"sprite2", "sprite10", -1}, {"a10b", "a9b", 1}, {"icon007", "icon7", 0}, {"12345678901", "9", 1}};
  for (const auto& [first, second, order] : cases) {
    const int sorted = VantorSpriteAtlasBuilderTextureListContainer::NaturalSort(first, second);
    EXPECT_EQ((sorted > 0) - (sorted < 0), order) << first;
  }
}

TEST(AtlasBuilderTest, SettingsTravelAsJson) {
  VantorSpriteAtlasBuildSettings from, to;
  from.PackAlgorithms = VantorSpritePackingAlgorithm::BestLongSideFit;
  from.ScaleFactor = 0.5f;
  from.DiscardColor = {0, 1, 0, 1};
  const std::string json = VantorSpriteAtlasBuildSettings::SerializeToJson(from);
  EXPECT_EQ(json.find('$'), std::string::npos) << "nothing but its fields";
  VantorSpriteAtlasBuildSettings::DeserializeJson(json, to);
  EXPECT_EQ(to.PackAlgorithms, from.PackAlgorithms);
  EXPECT_EQ(to.ScaleFactor, 0.5f);
  EXPECT_EQ(to.DiscardColor, from.DiscardColor);
  VantorSpriteAtlasBuildSettings::DeserializeJson(R"({ "MaxVerticesCount": 7 })", to);
  EXPECT_EQ(to.MaxVerticesCount, 7);
  EXPECT_EQ(to.ScaleFactor, 0.5f);
  EXPECT_THROW(VantorSpriteAtlasBuildSettings::DeserializeJson(R"({ "ScaleFactor": 3, "UseDicing": [] })", to),
               FormatError);
  EXPECT_EQ(to.ScaleFactor, 0.5f);
}

TEST(VantorAnimatedSpriteTest, PlaysItsFramesInEachWay) {
  using enum VantorSpriteAnimationWrapMode;
  const struct {
    VantorSpriteAnimationWrapMode Mode;
    bool IsReversed;
    const char* Frames;  // at 0.4, 1.4, ...; "." when it has ended
    size_t Count = 4;
  } cases[] = {{Loop, false, "012301230"},
               {Loop, true, "321032103"},
               {Once, false, "01233."},
               {Once, true, "3210."},
               {PingPong, false, "0123210123"},
               {PingPong, true, "3210123210"},
               {PingPongOnce, false, "01232100."},
               {Single, false, "0."},
               {Loop, false, "000", 1},
               {PingPong, true, "000", 1},
               {PingPongOnce, false, "00.", 1}};
  for (const auto& [mode, isReversed, frames, count] : cases) {
    const auto behaviour = VantorSpriteAnimationBehaviour::For(mode);
    std::string shown;
    for (float time = 0.4f; shown.size() < std::string_view(frames).size(); ++time) {
      const auto [frame, hasEnded] = behaviour->GetNextFrame(int(count), time, isReversed);
      shown += char('0' + frame);
      if (hasEnded) shown += '.';
    }
    EXPECT_EQ(shown, frames) << int(mode) << isReversed;
  }
}

TEST_F(WidgetTest, AnAnimatedSpriteTellsItsFramesAndGoesThroughAtlases) {
  SceneObject& object = SceneObject::Create("Lamp");
  VantorSpriteAnimationData& data = object.AddComponent<VantorSpriteAnimationData>();
  const Handle<Template> own = AtlasOf({{"a", 1}, {"b", 1}}), other = AtlasOf({{"c", 1}});
  data.AnimationClips = {{.ClipName = "shine",
                          .ClipFrames = {{.SpriteName = "b"},
                                         {.SpriteName = "b", .TriggerEvent = true, .EventInfo = "half"},
                                         {.SpriteAtlas = other, .SpriteName = "c", .TriggerEvent = true},
                                         {.SpriteName = "a"}},
                          .FPS = 60,
                          .WrapMode = VantorSpriteAnimationWrapMode::Once}};
  VantorAnimatedSprite& lamp = object.AddComponent<VantorAnimatedSprite>();
  lamp.AnimationData = data;
  lamp.SwitchCollection(own);
  std::string told;
  lamp.AnimationStarted.Add(&lamp, [&](auto, int id) { told += "start" + std::to_string(id) + ' '; });
  lamp.AnimationComplete.Add(&lamp, [&](auto, int id) { told += "end" + std::to_string(id) + ' '; });
  lamp.AnimationEvent.Add(
      &lamp, [&](auto, auto&, auto& frame, int at) { told += frame.EventInfo + std::to_string(at) + ' '; });
  lamp.Play("shine");
  lamp.SetRatio(0.5f);  // passes the second frame
  EXPECT_EQ(lamp.AtlasData(), other);
  EXPECT_EQ(told, "start0 half1 2 ");
  GameRun::Frames(5);
  EXPECT_EQ(lamp.AtlasData(), own);
  EXPECT_EQ(lamp.CurrentSprite(), "a");
  lamp.Play("nothing");
  EXPECT_EQ(told, "start0 half1 2 end0 start-1 end-1 ");
  told.clear();
  lamp.Play("shine", true);
  EXPECT_EQ(lamp.CurrentSprite(), "a") << "backwards it begins with the last frame";
  GameRun::Frames(1, 0.06f);
  EXPECT_EQ(lamp.CurrentSprite(), "b");
  EXPECT_EQ(told, "start0 2 half1 end0 ");
  lamp.Play("shine");
  lamp.AnimationEvent.Add(&lamp, [&] { lamp.Play("shine"); });
  lamp.SetRatio(1);
  EXPECT_EQ(lamp.ClipTime(), 0) << "whoever hears of it may begin anew";
  lamp.AnimationStarted.Add(&lamp, [&] { lamp.Stop(); });
  lamp.Play("shine");
  EXPECT_FALSE(lamp.IsPlaying()) << "whoever hears of it may end it";
}

TEST_F(WidgetTest, ATextShrinksIntoItsBox) {
  const struct {
    const char *What, *Language, *Text;
    bool IsMultiline;
    Vec2 Box;
    float Step, Largest;  // the size that it may have at most
    size_t Lines;
  } cases[] = {
      {"all fits", "en", "Pull here", false, {300, 60}, 1, 20, 1},
      {"one line only", "en", "Pull\nthe cord of the theatre", false, {120, 60}, 1, 12, 1},
      {"lines", "en", "Pull the cord of the theatre", true, {130, 80}, 1, 20, 3},
      {"smaller lines", "en", "Pull the cord of the theatre, and the curtain opens", true, {130, 40}, 1, 15, 3},
      {"a step of nothing", "en", "Pull the cord of the theatre, and the curtain opens", true, {130, 20}, 0, 20, 4},
      {"no tags", "en", "Pull < the cord <3 of the theatre", true, {130, 80}, 1, 20, 3},
      {"without blanks", "zh-Hans", "拉动绳子，幕布就会打开，星星会唱歌", true, {130, 100}, 1, 20, 3},
      {"Japanese", "ja", "ひもを引くと、まくが開いて、星が歌います", true, {130, 100}, 1, 20, 4},
      {"Thai", "th", "ดึงเชือกแล้วม่านจะเปิดออก ดวงดาวจะร้องเพลง", true, {130, 100}, 1, 20, 3},
  };
  for (const auto& [what, language, text, isMultiline, box, step, largest, lines] : cases) {
    Font::SetLanguage(language);
    SceneObject& object = SceneObject::Create("Sheet");
    object.SetActive(false);  // is measured all the same
    WorldText& letters = object.AddComponent<WorldText>();
    letters.CharacterSize = 20;
    object.AddComponent<BoxCollider>().SetSize({box, 1});
    BoundedText& bounded = object.AddComponent<BoundedText>();
    bounded.IsMultiline = isMultiline;
    bounded.CharacterSizeMin = 5;
    Types::Of<BoundedText>().FindField("MultilineCharacterSizeStep")->Edit(&bounded, [&, s = step](void* place) {
      *static_cast<float*>(place) = s;
    });
    bounded.UpdateText(text);
    object.SetActive(true);
    const Vec3 size = letters.WorldBounds().Size();
    EXPECT_LE(size.x, box.x + 0.5f) << what;
    EXPECT_LE(size.y, step > 0 ? box.y + 0.5f : 999) << what;
    EXPECT_LE(letters.CharacterSize, largest) << what;
    EXPECT_GE(letters.CharacterSize, 8) << what;
    EXPECT_GE(size_t(std::ranges::count(letters.Text(), '\n') + 1), lines) << what << '\n' << letters.Text();
  }
  Font::SetLanguage("en");
}

TEST_F(WidgetTest, ATextAreaCanHaveWordsAndLinesOfItsOwn) {
  struct Letter : TextArea {
    std::string ParseAndReplaceText(std::string text) const override { return "Dear Howlina, / " + text; }
    float GetLineBreakIndentation() const override { return 25; }
  };
  SceneObject& object = SceneObject::Create("Letter");
  object.AddComponent<BoxCollider>().SetSize({400, 1, 1});
  Letter& letter = object.AddComponent<Letter>();
  letter.SetText("the moon is up and the kettle sings");
  EXPECT_EQ(letter.LineCount(), 3);
  const auto left = [&](const char* word) { return object.Find(word)->LocalPosition().x; };
  EXPECT_EQ(left("Dear"), -200);
  EXPECT_EQ(left("the"), -200) << "the first line of its own";
  float last = 0;
  for (const Ref<SceneObject>& word : object.Children())
    if (word->LocalPosition().y < -100) last = std::min(last, word->LocalPosition().x);
  EXPECT_EQ(last, -175) << "and the one that goes on with it";

  Types::Of<TextArea>().FindField("BoldTextOffset")->Edit(&letter, [](void* place) {
    *static_cast<Vec3*>(place) = {30, 5, 0};
  });
  letter.SetText("b p / d  q / @g f / ^v ^w");
  const float step = left("p") - left("b");
  EXPECT_GT(left("q") - left("d"), step + 5) << "two blanks";
  EXPECT_EQ(left("g"), -170) << "bold";
  EXPECT_GT(left("f") - left("g"), step - 15) << "and what follows keeps its distance";
  EXPECT_GT(left("v"), left("b") + 20) << "further to the right";
  EXPECT_LT(left("w") - left("v"), step + 20) << "once in a line";
}

TEST_F(WidgetTest, WhatIsMissingLeavesTheRestWorking) {
  UIButton& button = AddButton();  // no face, no icon, no sounds
  VantorSprite& lost = button.OwnObject().AddComponent<VantorSprite>();
  lost.SwitchSprite("nowhere");
  lost.SetSpriteId(3);
  EXPECT_EQ(lost.SpriteId(), -1);
  VantorAnimatedSprite& still = SceneObject::Create("Still").AddComponent<VantorAnimatedSprite>();
  int ends = 0;
  still.AnimationComplete.Add(&still, [&] { ++ends; });
  still.Play("nothing");
  EXPECT_EQ(ends, 1) << "nobody waits for a clip that there is not";
  SceneObject::Create("Sheet").AddComponent<BoundedText>().UpdateText("no letters, no box");
  SceneObject::Create("Panel").AddComponent<UIPanel>().Show();
  Play("1+1-");
  EXPECT_EQ(Told, "dF");
  GameRun::Frames(30);
}

namespace {
// Speaks English in the house's own letters, and Japanese in larger ones, which stand higher.
struct TwoLanguages : Object, ILocalizationService {
  Locale Now = Locale::Parse("en");
  Handle<Font> Japanese = MakeAsset<Font>("Japanese");
  std::vector<Locale> All{Now};

  const Locale& GetLocale() const override { return Now; }
  void SetLocale(const Locale& locale) override { LocaleUpdated(Now = locale); }
  const Locale& DefaultLocale() const override { return All[0]; }
  void SetPreferredLocale(const Locale&) override {}
  const std::vector<Locale>& SupportedLocales() const override { return All; }
  Locale SystemLocale() const override { return All[0]; }
  std::string FormatCurrency(const Locale&, double) const override { return {}; }
  std::vector<Locale> GetFallbacks(const Locale& locale) const override { return {locale}; }
  std::optional<LocalizedFont> GetFont(const Locale& locale, Ref<const Font>) const override {
    if (locale.ID() != "ja") return {};
    return LocalizedFont{.Face = Japanese, .Offset = {0, 2, 0}, .Scale = 1.5f};
  }
  std::string GetText(std::string_view key, std::string_view defaultValue) const override {
    return key == "BELL" ? (Now.ID() == "ja" ? "ベル" : "Bell") : std::string(defaultValue);
  }
};
}  // namespace

TEST_F(WidgetTest, LettersAreTheSameAfterTenChangesOfLanguage) {
  auto owned = std::make_unique<TwoLanguages>();
  TwoLanguages& languages = *owned;
  CoreServices::Own<ILocalizationService>(std::move(owned));
  SceneObject& sign = PutObject("Sign", R"({ "position": [5, 0, 0], "components": {
      "WorldText": { "CharacterSize": 20 }, "LocalizedText": { "LocalizedKey": "BELL" }, "LocalizedFontText": {} } })");
  GameRun::Frames(2);
  const Ref<WorldText> text = sign.GetComponent<WorldText>();
  for (int i = 0; i < 10; ++i) {
    languages.SetLocale(Locale::Parse("ja"));
    GameRun::Frames(1);
    EXPECT_EQ(text->Text(), "ベル");
    EXPECT_FLOAT_EQ(text->CharacterSize, 30);
    EXPECT_EQ(sign.LocalPosition(), Vec3(5, 2, 0));
    languages.SetLocale(Locale::Parse("en"));
    GameRun::Frames(1);
  }
  EXPECT_EQ(text->Text(), "Bell");
  EXPECT_FLOAT_EQ(text->CharacterSize, 20);
  EXPECT_EQ(sign.LocalPosition(), Vec3(5, 0, 0));
  EXPECT_FALSE(text->Letters);
}

TEST_F(WidgetTest, APictureFollowsTheLanguage) {
  auto owned = std::make_unique<TwoLanguages>();
  TwoLanguages& languages = *owned;
  CoreServices::Own<ILocalizationService>(std::move(owned));
  const Ref<VantorSprite> title = PutObject("Title", R"({ "components": {
      "VantorSprite": {}, "LocalizedSprite": { "SpriteBaseName": "title_", "FallbackLanguage": "en" } } })")
                                      .GetComponent<VantorSprite>();
  title->SwitchCollection(AtlasOf({{"bell", 1}, {"title_en", 1}, {"title_ja", 1}, {"title_PT_BR", 1}}));
  for (const auto& [language, sprite] :
       {std::pair("ja", "title_ja"), {"de", "title_en"}, {"pt-BR", "title_PT_BR"}, {"en", "title_en"}}) {
    languages.SetLocale(Locale::Parse(language));
    EXPECT_EQ(title->CurrentSprite(), sprite) << language;
  }
}
