#include "data/json.h"

#include <gtest/gtest.h>

#include "data/xml.h"
#include "object/error.h"

TEST(Json, KeepsOrderAndTellsWholeNumbersApart) {
  const std::string text = R"({"z":1,"a":[1.0,-2,true,null,"\u00e9\n\u0001\""],"m":{},"e":1E+20})";
  const Value value = ParseJson(text);
  EXPECT_EQ(WriteJson(value), "{\"z\":1,\"a\":[1.0,-2,true,null,\"\u00e9\\n\\u0001\\\"\"],\"m\":{},\"e\":1E+20}");
  EXPECT_EQ(*value.Get<ValueMap>()->Find("z"), Value(int64_t(1)));
  EXPECT_EQ(*ParseJson(R"({"a":1,"b":2,"a":3})").Get<ValueMap>(), (ValueMap{{"a", int64_t(3)}, {"b", int64_t(2)}}));
  EXPECT_EQ(WriteJson(ValueMap{{"a", ValueList{1, 2}}, {"b", Bytes{1, 2, 3}}}, 2),
            "{\n  \"a\": [\n    1,\n    2\n  ],\n  \"b\": \"AQID\"\n}");
}

TEST(Json, RefusesWhatIsNotJson) {
  for (const char* text : {"", "{", "{\"a\":1,}", "[1] x", "// x\n1", "{a:1}", "'a'", "\"\xff\"", "01", "NaN"})
    EXPECT_THROW(ParseJson(text), FormatError) << text;
  EXPECT_THROW(ParseJson(std::string(200'000, '[')), FormatError);
  const std::string deepest = std::string(128, '[') + std::string(128, ']');
  EXPECT_EQ(WriteJson(ParseJson(deepest)), deepest);
}

// A child's text may be damaged on the way; what is written must always be read again.
TEST(Json, WritesOnlyWhatItCanRead) {
  const Value value = ValueList{std::string("a\xffz\xe2\x82"), 0.1f, 1.0 / 0.0};
  EXPECT_EQ(ParseJson(WriteJson(value)), Value(ValueList{"a\uFFFDz\uFFFD", 0.1, Value()}));
}

TEST(Xml, KeepsBlanksAndJoinsAllTexts) {
  const auto document = LoadXml("<a>one<b> </b><c><![CDATA[two]]></c>&amp;</a>");
  EXPECT_EQ(InnerText(document.first_child()), "one two&");
  std::string opening, closing;
  for (int depth = 0; depth < 200'000; ++depth) opening += "<a>", closing += "</a>";
  EXPECT_EQ(InnerText(LoadXml(opening + "x" + closing)), "x");
  EXPECT_THROW(LoadXml("<a>"), FormatError);
  EXPECT_THROW(LoadXml(""), FormatError);
}
