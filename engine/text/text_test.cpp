#include <gmock/gmock.h>

#include <cmath>

#include "loop/session.h"
#include "scene/scene_object.h"
#include "text/text_layout.h"
#include "text/world_text.h"

using testing::ElementsAre;

namespace {
std::string Shown(std::string_view source) {
  RichText text;
  text.Read(std::u32string(source.begin(), source.end()), true, {});
  return {text.Letters.begin(), text.Letters.end()};
}
}  // namespace

TEST(Text, OnlyWholePairsOfKnownTagsAreTags) {
  struct Case {
    const char *Source, *Text;
  };
  for (Case c : {Case{"<b>bold</b> and <i>slanted</i>", "bold and slanted"}, Case{"<b>open", "<b>open"},
                 Case{"end</b>", "end</b>"}, Case{"<u>line</u>", "<u>line</u>"}, Case{"1 < 2 > 0", "1 < 2 > 0"},
                 Case{"<color=red>r</color><color=#0F0>g</color>", "rg"},
                 Case{"<color=felt>x</color>", "<color=felt>x</color>"}, Case{"<b><i>crossed</b></i>", "crossed"}})
    EXPECT_EQ(Shown(c.Source), c.Text);
}

TEST(Text, EveryLanguageHasItsLettersAndItsLineBreaks) {
  Session session;
  TextLayout layout;
  TextStyle style{.Size = 20};
  // English, Chinese, Hindi and Thai, with full stops.
  const std::string text = "The <b>owl</b> sleeps. 猫头鹰在睡觉。小熊也睡了。 उल्लू सो रहा है। नमस्ते। นกฮูกกำลังหลับอยู่ในบ้าน";
  std::u32string letters;
  for (unsigned char c : text)
    if ((c & 0xC0) != 0x80) letters += c;  // only their number counts
  for (float width : {60.0f, 100.0f, 170.0f}) {
    layout.Build(text, style, {width, 1000});
    ASSERT_GT(layout.Lines().size(), 2u);
    int before = -1;
    for (const TextLine& line : layout.Lines()) {
      EXPECT_GT(line.First, before);
      EXPECT_LE(line.Width, width + 0.01f);
      before = line.First;
    }
    for (const TextGlyph& glyph : layout.Glyphs()) EXPECT_TRUE(glyph.IsBlank || glyph.Id != 0);  // 0 is a box
    for (const TextLine& line : layout.Lines()) {
      size_t at = 0;
      for (int letter = 0; letter < line.First; ++at)
        if ((uint8_t(text[at + 1]) & 0xC0) != 0x80) ++letter;
      std::string_view first = std::string_view(text).substr(at);
      EXPECT_FALSE(first.starts_with("。") || first.starts_with(".") || first.starts_with("।")) << width;
    }
  }
}

TEST(Text, TheLargestSizeThatFitsIsUsed) {
  Session session;
  TextLayout layout;
  TextStyle style{.BestFit = true, .MinSize = 10, .MaxSize = 60};
  layout.Build("Good night, little house", style, {200, 60});
  float used = layout.SizeUsed();
  EXPECT_GT(used, 10);
  EXPECT_LE(layout.Extent().y, 60.01f);
  style.BestFit = false;
  style.Size = used + 1;
  layout.Build("Good night, little house", style, {200, 60});
  EXPECT_TRUE(layout.Extent().y > 60 || layout.Extent().x > 200);
  for (float size : {0.0f, std::nanf("")}) {
    style.Size = size;
    layout.Build("Nothing", style, {200, 60});
    EXPECT_TRUE(layout.Glyphs().empty());
  }
}

TEST(Text, RunsFromTheRightAreTurned) {
  Session session;
  TextLayout layout;
  layout.Build("ab אבג cd", {.Size = 20, .Wrap = false}, {500, 50});
  std::vector<int> order;
  for (const TextGlyph& glyph : layout.Glyphs()) order.push_back(glyph.Letter);
  EXPECT_THAT(order, ElementsAre(0, 1, 2, 5, 4, 3, 6, 7, 8));
}

TEST(Text, DamagedTextShowsAMark) {
  Session session;
  TextLayout layout;
  layout.Build("a\xFF\xC3 b<link=\"x\">c</link>", {.Size = 20}, {500, 50});
  EXPECT_GE(layout.Glyphs().size(), 4u);
  const TextGlyph& last = layout.Glyphs().back();
  EXPECT_EQ(layout.LinkAt(last.Origin + Vec2(2, 2)), "x");
  EXPECT_FALSE(layout.LinkAt({1, -10}));
}

TEST(Text, AnyBytesCanBeLaidOut) {
  Session session;
  const char* const parts[] = {"<b>",          "</b>",         "<color=#12", "<link=", ">",  "</link>",  "\xF0\x9F",
                               "\xE0\xA4\x95", "\xCC\x81",     "a",          " ",      "\n", "\xD7\x90", "\t",
                               "\xE2\x80\x8F", "\xE4\xBD\xA0", "\xFF",       "fi"};
  TextLayout layout;
  uint32_t seed = 7;
  auto next = [&](uint32_t below) { return seed = seed * 1664525 + 1013904223, (seed >> 8) % below; };
  for (int round = 0; round < 500; ++round) {
    std::string text;
    for (uint32_t i = next(12); i > 0; --i) text += parts[next(uint32_t(std::size(parts)))];
    TextStyle style{.Size = float(next(40)), .Wrap = next(2) == 0, .Truncate = next(2) == 0, .BestFit = next(3) == 0};
    style.AlignByGeometry = next(2) == 0;
    layout.Build(text, style, {float(next(100)), float(next(100))});
    int letters = int(text.size());
    for (const TextGlyph& glyph : layout.Glyphs()) ASSERT_TRUE(glyph.Letter >= 0 && glyph.Letter < letters) << text;
    layout.CaretAt(int(next(9)));
    layout.LinkAt({float(next(100)), -float(next(100))});
  }
}

TEST(Text, LettersInTheRoomAddUpToTheLine) {
  Session session;
  SceneObject& object = SceneObject::Create("Sign");
  WorldText& sign = object.AddComponent<WorldText>();
  object.SetActive(false);
  auto width = [&](std::string text) {
    sign.SetText(std::move(text));
    return sign.WorldBounds().Size().x;
  };
  const std::string line = "AVATAR To Yo Wa";
  float sum = 0, blank = width("a a") - 2 * width("a");
  for (char letter : line) sum += letter == ' ' ? blank : width({letter});
  EXPECT_NEAR(sum / width(line), 1, 0.001f);
  sign.CharacterSize = 2;
  EXPECT_NEAR(sign.WorldBounds().Size().x, 2 * sum, 0.01f);
}
