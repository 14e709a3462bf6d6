#include "net/url.h"

#include <gtest/gtest.h>

TEST(Url, ParsesResolvesAndEscapes) {
  const auto url = Url::Parse("HTTPS://Example.org:8080/a/b%20c/d?x=1&y#end");
  ASSERT_TRUE(url);
  EXPECT_EQ(url->Scheme, "https");
  EXPECT_EQ(url->Host, "example.org");
  EXPECT_EQ(url->Port, "8080");
  EXPECT_EQ(url->Path, "/a/b%20c/d");
  EXPECT_EQ(url->Query, "x=1&y");
  EXPECT_EQ(url->Text(), "https://example.org:8080/a/b%20c/d?x=1&y#end");
  for (const auto& [reference, text] : {std::pair{"e", "https://example.org:8080/a/b%20c/e"},
                                        {"../e?z", "https://example.org:8080/a/e?z"},
                                        {"/e", "https://example.org:8080/e"},
                                        {"http://other/f", "http://other/f"}})
    EXPECT_EQ(url->Resolve(reference)->Text(), text) << reference;
  for (const char* wrong : {"", "a/b", "/a", "https://", "https://a b/", "mailto:x@y"})
    EXPECT_FALSE(Url::Parse(wrong)) << wrong;

  EXPECT_EQ(Url::Escape("a b/\u00e9~"), "a%20b%2F%C3%A9~");
  EXPECT_EQ(Url::Unescape("a%20b%2f%C3%a9%2e%2e%"), "a b/\u00e9..%");
}
