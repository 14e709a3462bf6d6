#include "data/text.h"

#include <gtest/gtest.h>

#include <cmath>

#include "data/version.h"
#include "object/random.h"

TEST(NumberText, LaysOutAsSavedFilesHoldIt) {
  const struct {
    double Number;
    const char* Text;
  } cases[] = {{0, "0"},
               {1, "1"},
               {-3, "-3"},
               {100000, "100000"},
               {1e15, "1E+15"},
               {1e14, "100000000000000"},
               {1e-5, "1E-05"},
               {0.0001, "0.0001"},
               {0.1, "0.1"},
               {123.456, "123.456"},
               {1.5e300, "1.5E+300"},
               {0.1 + 0.2, "0.30000000000000004"},
               {-1234567.25, "-1234567.25"},
               {999999999999999, "999999999999999"}};
  for (const auto& [number, text] : cases) EXPECT_EQ(NumberText(number), text);
  EXPECT_EQ(NumberText(0.1f), "0.1");
  EXPECT_EQ(NumberText(1e7f), "1E+07");
  EXPECT_EQ(NumberText(16777216.0f), "16777216");
  EXPECT_EQ(NumberText(-2.5f), "-2.5");
  EXPECT_EQ(FixedText(2, 1), "2.0");
  EXPECT_EQ(FixedText(-0.001, 2), "0.00");
}

TEST(NumberText, ReadsBackTheSame) {
  Random::Seed(5);
  for (int i = 0; i < 20000; ++i) {
    const double number =
        std::ldexp(double(Random::Range(INT32_MIN, INT32_MAX)) + Random::Unit(), Random::Range(-300, 300));
    ASSERT_EQ(ParseNumber(NumberText(number)), number);
    const float small = std::ldexp(Random::Unit(), Random::Range(-100, 100));
    ASSERT_EQ(float(*ParseNumber(NumberText(small))), small);
  }
}

TEST(ParseNumber, Styles) {
  const struct {
    const char* Text;
    std::optional<double> Plain, Any;
  } cases[] = {{"5", 5, 5},      {"+5", 5, 5},    {"-1.5E+3", -1500, -1500}, {".5", .5, .5},
               {" 5 ", {}, 5},   {"5-", {}, -5},  {"1,234.5", {}, 1234.5},   {"1.5,0", {}, {}},
               {"", {}, {}},     {"-", {}, {}},   {"inf", {}, {}},           {"nan", {}, {}},
               {"0x10", {}, {}}, {"1 2", {}, {}}, {"+-1", {}, {}},           {"-5-", {}, {}},
               {",5", {}, {}},   {"5,", {}, 5},   {"-inf", {}, {}}};
  for (const auto& [text, plain, any] : cases) {
    EXPECT_EQ(ParseNumber(text), plain) << text;
    EXPECT_EQ(ParseNumber(text, NumberStyle::Any), any) << text;
  }
}

TEST(Text, OrdersAndCapitals) {
  EXPECT_GT(Compare("a", "B", TextOrder::Ordinal), 0);
  EXPECT_LT(Compare("a", "B", TextOrder::IgnoreCase), 0);
  EXPECT_EQ(Compare("\u00c9t\u00e9", "\u00e9T\u00c9", TextOrder::IgnoreCase), 0);
  EXPECT_LT(Compare("ab", "abc", TextOrder::IgnoreCase), 0);
  EXPECT_LT(Compare("\u00e9a", "f", TextOrder::Root), 0);
  EXPECT_LT(Compare("a", "A", TextOrder::Root), 0);
  EXPECT_EQ(Upper("stra\u00dfe i"), "STRASSE I");
  EXPECT_EQ(Upper("i", "tr"), "\u0130");
}

TEST(Text, CurrencyOfBareLanguages) {
  EXPECT_EQ(Currency("en", 1234.5), "$1,234.50");
  EXPECT_EQ(Currency("de-DE", 1234.5), "1.234,50\u00a0\u20ac");
  EXPECT_EQ(Currency("ja", 5), "\uffe55");
  EXPECT_EQ(CurrencyCode("fr-CA") + CurrencyCode("en") + CurrencyCode(""), "CAD");
  EXPECT_EQ(Currency("es-419", 5).find("\u00a4"), std::string::npos);
}

TEST(TextBreaker, GivesByteOffsets) {
  TextBreaker lines(BreakKind::Line, "en"), letters(BreakKind::Character, "en");
  const auto list = [](std::span<const uint32_t> breaks) {
    return std::vector<uint32_t>(breaks.begin(), breaks.end());
  };
  EXPECT_EQ(list(lines.Find("caf\u00e9 au lait")), (std::vector<uint32_t>{6, 9, 13}));
  EXPECT_EQ(list(letters.Find("e\u0301x")), (std::vector<uint32_t>{3, 4}));
  EXPECT_TRUE(lines.Find("").empty());
  EXPECT_EQ(list(TextBreaker(BreakKind::Line, "ja").Find("タップ")), (std::vector<uint32_t>{6, 9})) << "タッ, プ";
}

TEST(Version, ParsesAndRanks) {
  const char* rising[] = {"0.9.9.9", "1.2", "1.2.0", "1.2.0.0", "1.2.0.1", "1.10"};
  for (size_t i = 0; i < std::size(rising); ++i) {
    EXPECT_EQ(Version::Parse(rising[i])->Text(), rising[i]);
    EXPECT_TRUE(i == 0 || Version::Parse(rising[i - 1]) < Version::Parse(rising[i])) << rising[i];
  }
  for (const char* wrong :
       {"", "14", "1.", "1.2.", "1..2", "-1.2", "1.-2", "1.2.3.4.5", "1.2a", " 1.2", "1.99999999999"})
    EXPECT_FALSE(Version::Parse(wrong)) << wrong;
}
