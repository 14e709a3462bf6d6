/*
 * Checks that a label takes text, style and font from the current language, and that Chinese lines
 * are parted anew where they would begin with punctuation. A small localization service stands in
 * the registry for each test; its texts are a map that the test fills, and Speak changes its
 * locale and runs a frame. The line breaks are tried on bare letters first, then on a real label.
 */
#include "game/ui/text/vui_text.h"

#include <gtest/gtest.h>

#include "canvas/canvas_fixture.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/ui/text/text_line_break_formatter.h"

namespace {
// Speaks what the test says.
struct TestLocalization : Object, ILocalizationService {
  const Locale& GetLocale() const override { return Current; }
  // The assignment happens before the event is raised, so a listener that asks GetLocale already
  // gets the new one.
  void SetLocale(const Locale& locale) override { LocaleUpdated(Current = locale); }
  const Locale& DefaultLocale() const override { return Current; }
  void SetPreferredLocale(const Locale&) override {}
  const std::vector<Locale>& SupportedLocales() const override { return Supported; }
  Locale SystemLocale() const override { return Current; }
  std::string FormatCurrency(const Locale&, double) const override { return {}; }
  std::vector<Locale> GetFallbacks(const Locale& locale) const override { return {locale}; }
  // Only "ja" has a font of its own; with nothing returned, the label has to go back to its
  // authored face.
  std::optional<LocalizedFont> GetFont(const Locale& locale, Ref<const Font>) const override {
    if (locale.ID() != "ja") return {};
    return LocalizedFont{.Face = Japanese};
  }
  // A missing entry gives the fallback, an entry with empty text gives the empty text. The label
  // treats the two differently.
  std::string GetText(std::string_view key, std::string_view otherwise) const override {
    const auto found = Texts.find(std::pair(Current.ID(), std::string(key)));
    return found == Texts.end() ? std::string(otherwise) : found->second;
  }
  Locale Current;
  std::vector<Locale> Supported;
  Handle<Font> Japanese = MakeAsset<Font>("Japanese");
  std::map<std::pair<std::string, std::string>, std::string> Texts;
};

struct TextTest : testing::Test, CanvasFixture {
  // This body runs before CanvasFixture is torn down, so from then on a lookup finds no service,
  // in the teardown and in later tests alike.
  ~TextTest() override { CoreServices::Set<ILocalizationService>(nullptr); }
  TestLocalization& Localization = CoreServices::Own<ILocalizationService>(std::make_unique<TestLocalization>());
  void Speak(std::string_view locale) {
    Localization.SetLocale(Locale::Parse(locale));
    Frame();
  }
};
}  // namespace

TEST_F(TextTest, ALabelFollowsTheLanguage) {
  SceneObject& object = Add("Label", Root(), {0, 0, 400, 100}).OwnObject();
  // Kept inactive so that text, style and key are all set before the label wakes.
  object.SetActive(false);
  VUIText& label = object.AddComponent<VUIText>();
  label.SetText("as authored");
  label.SetStyle(TextStyle{.Size = 30, .Bold = true});
  Localization.Texts = {{{"en", "HELLO"}, "Hello\u200Bhouse"}, {{"ja", "HELLO"}, "こんにちは"}, {{"de", "HELLO"}, ""}};
  label.SetLocalizationKey("HELLO");  // before it has woken
  object.SetActive(true);
  const struct {
    const char* Locale;
    const char* Text;
    FontStyle Style;
    bool IsJapanese;
  } cases[] = {
      {"en", "Hello house", FontStyle::Bold, false},
      {"ja", "こんにちは", FontStyle::Normal, true},
      {"de", "こんにちは", FontStyle::Bold, false},   // empty: what is shown stays
      {"fr", "as authored", FontStyle::Bold, false},  // no such key
  };
  // The order of the cases matters: "de" expects the Japanese words left by the case before it,
  // yet bold and the authored face again.
  for (const auto& [locale, text, style, isJapanese] : cases) {
    Speak(locale);
    EXPECT_EQ(label.GetValue(), text) << locale;
    EXPECT_EQ(label.GetStyle(), style) << locale;
    EXPECT_EQ(label.Style().Face == Localization.Japanese, isJapanese) << locale;
  }
  // An inactive label does not hear of the change to "en" and keeps its text; activating it brings
  // the translation.
  object.SetActive(false);
  Speak("en");
  EXPECT_EQ(label.GetValue(), "as authored");
  object.SetActive(true);
  EXPECT_EQ(label.GetValue(), "Hello house");
}

TEST_F(TextTest, NoChineseLineBeginsWithItsPunctuation) {
  using namespace TextLineBreakFormatter;
  // Lines holds the index of the first letter of each line. In the first case the second line
  // would start at 2 with "，", so the break is expected one letter earlier, before 乙. In the
  // second, going back past "。" and "」" leads to the start of the text, where no break can help.
  const struct {
    Letters Text;
    std::vector<int> Lines;
    std::string Result;
    bool IsUnchanged;
  } cases[] = {
      {{"甲", "乙", "，", "丙"}, {0, 2}, "甲\n乙，丙", false},
      {{"甲", "」", "。", "丙"}, {0, 2}, "甲」。丙", true},
      {{"。", "甲"}, {0}, "。甲", true},
      {{"甲", "乙", "丙"}, {0, 2, 3}, "甲乙丙", true},
      {{"，", "，", "，"}, {0, 1, 2}, "，，，", true},
      {{"甲", "乙", "，", "丙", "丁", "。"}, {0, 2, 5}, "甲\n乙，丙\n丁。", false},
  };
  // Copied and not bound by reference, as GenerateText writes its breaks into the letters.
  for (auto [text, starts, result, isUnchanged] : cases) {
    std::vector<TextLine> lines;
    for (const int first : starts) lines.push_back({.First = first});
    EXPECT_EQ(GenerateText(lines, text), isUnchanged) << result;
    std::string made;
    for (const std::string& letter : text) made += letter;
    EXPECT_EQ(made, result);
  }

  // Too narrow for two letters: it still ends, and shows them all.
  VUIText& label = Add<VUIText>("Label", Root(), {0, 0, 5, 300});
  Speak("zh");
  // The word mark disappears here, because "zh" is written without spaces; the expected text below
  // lacks it.
  label.SetValue("你\u200B好。好，（）");
  Frame();
  std::string shown = label.Text();
  // Where the breaks fall is left open; only the letters and their order are compared.
  std::erase(shown, '\n');
  EXPECT_EQ(shown, "你好。好，（）");
}
