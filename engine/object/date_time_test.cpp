#include "object/date_time.h"

#include <gtest/gtest.h>

#include <cstdlib>

TEST(DateTime, PatternsWriteAndReadBack) {
  const DateTime evening = *DateTime::FromDate(2021, 7, 4, 21, 5, 9);
  const struct {
    const char *Pattern, *Text;
  } cases[] = {{"yyyy-MM-dd", "2021-07-04"},
               {"MM/dd/yyyy HH:mm:ss", "07/04/2021 21:05:09"},
               {"MM/dd/yyyy", "07/04/2021"},
               {"h:mm:ss tt", "9:05:09 PM"}};
  for (const auto& [pattern, text] : cases) {
    EXPECT_EQ(evening.Format(pattern), text);
    const auto read = DateTime::Parse(text, pattern);
    ASSERT_TRUE(read) << text;
    EXPECT_EQ(read->Format(pattern), text);
  }
  EXPECT_EQ(DateTime::FromDate(2021, 1, 1)->Format("h:mm tt"), "12:00 AM");
  EXPECT_EQ(DateTime().Format("yyyy-MM-dd"), "0001-01-01");
  EXPECT_FALSE(DateTime::Parse("2021-07-04 ", "yyyy-MM-dd"));
}

TEST(DateTime, ReadsEveryFormThatWeWriteAndIso) {
  const DateTime moment = *DateTime::FromDate(2021, 7, 4, 21, 5, 9);
  for (const char* text : {"07/04/2021 21:05:09", "7/4/2021 9:05:09 PM", "2021-07-04T21:05:09Z", "2021-07-04 21:05:09",
                           "2021-07-04T23:05:09+02:00", "2021-07-04T16:35:09-0430"})
    EXPECT_EQ(DateTime::Parse(text), moment) << text;
  EXPECT_EQ(DateTime::Parse("2021-07-04T21:05:09.1234567Z")->Ticks, moment.Ticks + 1234567);
  EXPECT_EQ(DateTime::Parse("07/04/2021"), moment.Date());
  for (const char* text : {"", "Installed", "2021-02-29", "13/01/2021", "2021-07-04T", "2021-07-04 24:00:00",
                           "07/04/2021 13:00 PM", "0000-01-01", "2021-07-04x", "0001-01-01T00:00:00+01:00"})
    EXPECT_FALSE(DateTime::Parse(text)) << text;
}

TEST(DateTime, UnixSecondsAndLocalDates) {
  const DateTime moment = *DateTime::FromDate(2021, 7, 4, 21, 5, 9);
  EXPECT_EQ(moment.ToUnix(), 1625432709);
  EXPECT_EQ(DateTime::FromUnix(1625432709), moment);
  setenv("TZ", "XST-5:30", 1);
  tzset();
  EXPECT_EQ(moment.ToLocal() - moment, 5.5 * 3600);
  EXPECT_EQ(moment.ToLocal().Day(), 5);
  unsetenv("TZ");
  tzset();
}
