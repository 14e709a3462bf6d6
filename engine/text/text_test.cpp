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
  const std::u32string letters =
      U"The <b>owl</b> sleeps. 猫头鹰在睡觉。小熊也睡了。 उल्लू सो रहा है। नमस्ते। นกฮูกกำลังหลับอยู่ในบ้าน";
  const auto beginnings = [&](float width) {
    layout.Build(text, style, {width, 1000});
    std::u32string found;
    for (const TextLine& line : layout.Lines()) found += letters.at(size_t(line.First));
    return found;
  };
  EXPECT_TRUE(beginnings(65).starts_with(U"Tos猫在觉熊了उ"));
  for (float width = 45; width < 300; width += 5) {
    EXPECT_EQ(beginnings(width).find_first_of(U".。।<> "), std::u32string::npos) << width;
    for (const TextLine& line : layout.Lines()) EXPECT_LE(line.Width, width + 0.01f);
    for (const TextGlyph& glyph : layout.Glyphs()) EXPECT_TRUE(glyph.IsBlank || glyph.Id != 0);  // 0 is a box
  }
}

TEST(Text, AMissingOrDestroyedFontGivesTheDefaultOne) {
  Session session;
  const auto faces = [](TextLayout& layout, const Handle<Font>& font) {
    layout.Build("a猫", {.Face = font}, {100, 100});
    return std::pair(layout.Glyphs()[0].Face, layout.Glyphs()[1].Face);
  };
  TextLayout layout;
  const auto usual = faces(layout, {});
  const Handle<Font> font = MakeAsset<Font>();
  font->SetFiles({{"no such file.ttf"}});
  EXPECT_EQ(faces(layout, font), usual);
  const Handle<Font> other = MakeAsset<Font>();
  other->SetFiles({Font::Default()->Files()[1]});
  EXPECT_NE(faces(layout, other), usual);
  AssetLife::Unload(*other);
  EXPECT_EQ(faces(layout, other), usual);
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
  layout.Build("Good night, little house", {.BestFit = true}, {5, 5});
  EXPECT_EQ(layout.SizeUsed(), 10);
  layout.Build("Good night, little house", {.BestFit = true, .MaxSize = 0}, {200, 60});
  EXPECT_TRUE(layout.Glyphs().empty());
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
  layout.Build("אבג אבג", {.Size = 20}, {50, 100});
  ASSERT_EQ(layout.Lines().size(), 2u);
  EXPECT_EQ(layout.Glyphs()[0].Letter, 2) << "the blank at the line's end would push it out of its box";
}

TEST(Text, DamagedTextShowsAMark) {
  Session session;
  TextLayout layout;
  layout.Build("a\xFF\xC3 b<link=\"x\">c</link>", {.Size = 20}, {500, 50});
  ASSERT_EQ(layout.Glyphs().size(), 6u);
  TextLayout mark;
  mark.Build("\uFFFD", {}, {500, 50});
  EXPECT_NE(mark.Glyphs()[0].Id, 0u);
  for (const size_t i : {1, 2}) EXPECT_EQ(layout.Glyphs()[i].Id, mark.Glyphs()[0].Id);
  const TextGlyph& last = layout.Glyphs().back();
  EXPECT_EQ(layout.LinkAt(last.Origin + Vec2(2, 2)), "x");
  EXPECT_FALSE(layout.LinkAt({1, -10}));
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
