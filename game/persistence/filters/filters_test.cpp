#include <gmock/gmock.h>

#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/filters/filter_run.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/system/authentication_service.h"

namespace {
class SampleConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "Sample"; }
  bool IsCacheEnabled() const override { return false; }
  void Load() override { ++Loads; }
  int Loads = 0, Answer = 0;

  // What comes of a content.
  int Read(const std::string& json) {
    const Handle<JsonFile> file = MakeAsset<JsonFile>();
    file->ParseFromString(json);
    Reload(file);
    return Answer;
  }

 protected:
  void LoadFromJsonFile(const JsonFile& json) override { Answer = json.GetIntValue("Answer"); }
};

struct StaffCheck : Object, IAuthenticationService {
  bool Is = false;
  bool IsAuthenticated() const override { return Is; }
  void Refresh() override { Updated(this); }
};
}  // namespace

TEST(Filters, SelectByDateDeviceCountryAndSaves) {
  GameRun game;
  Host::Current().Device->SystemText.Fix("Android OS 10 / API-29 (QKQ1)");
  Host::Current().Device->StartClock(*DateTime::FromDate(2026, 12, 24, 12));
  SaveManager& saves = SaveManager::Instance();
  saves.Save("Coins", 5);
  saves.Save("Volume", 0.1f);
  saves.Save("Seen", true);
  saves.Save("Doll", "Fangor");

  const struct {
    const char *Filter, *Conditions;
    bool IsMet;
    const char* Country = "CA";
  } cases[] = {
      {"DateTimeFilter", R"("x":0)", true},
      {"DateTimeFilter", R"("StartTime":"12/24/2026 12:00:00", "EndTime":"12/24/2026 13:00:00")", true},
      {"DateTimeFilter", R"("StartTime":"12/24/2026 12:00:01")", false},
      {"DateTimeFilter", R"("EndTime":"12/24/2026 11:59:59")", false},
      {"DateTimeFilter", R"("EndTime":"2026-12-23")", true},
      {"RegionFilter", R"("x":0)", false},
      {"RegionFilter", R"("Countries":["*"])", true, "XX"},
      {"RegionFilter", R"("Countries":["XX"])", false, "XX"},
      {"RegionFilter", R"("Countries":["FR","CA"])", true},
      {"RegionFilter", R"("Countries":["FR"])", false},
      {"RegionFilter", R"("Countries":["CA"], "Regions":[])", true},
      {"RegionFilter", R"("Countries":["CA"], "Regions":["*"])", true},
      {"RegionFilter", R"("Countries":["CA"], "Regions":["Quebec"])", true},
      {"RegionFilter", R"("Countries":["CA"], "Regions":["Ontario"])", false},
      {"OSVersionFilter", R"("x":0)", true},
      {"OSVersionFilter", R"("GreaterThanOrEqual":"10")", true},
      {"OSVersionFilter", R"("GreaterThan":"10")", false},
      {"OSVersionFilter", R"("GreaterThan":"9.9", "LessThan":"10.1")", true},
      {"OSVersionFilter", R"("GreaterThan":"9.9", "LessThanOrEqual":"9.10")", false},
      {"OSVersionFilter", R"("LessThan":"")", false},
      {"OSVersionFilter", R"("LessThan":"new")", false},
      {"OSVersionFilter", R"("AnyOSVersion":[9, 10])", true},
      {"OSVersionFilter", R"("AnyOSVersion":[])", false},
      {"SaveManagerFilter", R"("AnyKeyValuePairs":[], "AllKeyValuePairs":[])", false},
      {"SaveManagerFilter", R"("AllKeyValuePairs":[{"Key":"Coins","ExpectedValue":5},
          {"Key":"Volume","ValueType":"Float","ExpectedValue":0.1}, {"Key":"Seen","ValueType":2,"ExpectedValue":true},
          {"Key":"Doll","ValueType":"String","ExpectedValue":"Fangor"}, null])",
       true},
      {"SaveManagerFilter", R"("AllKeyValuePairs":[{"Key":"Coins","ExpectedValue":5}, {"Key":"Coins"}])", false},
      {"SaveManagerFilter", R"("AnyKeyValuePairs":[{"Key":"Coins","ExpectedValue":5}, {"Key":"Coins"}])", true},
      {"SaveManagerFilter", R"("AnyKeyValuePairs":[{"Key":"Absent","ExpectedValue":0}])", false},
      {"SaveManagerFilter", R"("AnyKeyValuePairs":[{"Key":"Doll","ValueType":"String"}])", false},
      {"InternalDeviceFilter", R"("x":0)", false},
  };
  for (const auto& [filter, conditions, isMet, country] : cases) {
    DataServerClient::Locale().SetCountryCode(country);
    DataServerClient::Locale().SetRegionCode("Quebec");
    const auto sample = DynamicConfiguration::Create<SampleConfiguration>();
    const std::string json = std::string(R"({"Answer":1, "Filters":{")") + filter + R"(":{"Content":[{)" + conditions +
                             R"(, "Overrides":{"Answer":2}}]}}})";
    EXPECT_EQ(sample->Read(json), isMet ? 2 : 1) << json;
  }
}

TEST(Filters, ACountryHasTwoLettersWhateverAServerSays) {
  GameRun game;
  DataServerClientLocale& locale = DataServerClient::Locale();
  std::string endless;
  endless.resize(17'000'000, 'A');
  for (const std::string& wrong : {endless, std::string("usa"), std::string("U\0", 2)}) {
    locale.SetCountryCode("CA"), locale.SetRegionCode("Quebec");
    locale.SetCountryCode(wrong), locale.SetRegionCode(wrong + std::string(1000, 'x'));
    EXPECT_EQ(locale.CountryCode() + locale.RegionCode(), "XXXX");
  }
}

TEST(Filters, HigherPrioritiesAndLaterEntriesWin) {
  GameRun game;
  constexpr const char* Always = R"({"Countries":["*"], "Overrides":{"Answer":)";
  const auto read = [&](const std::string& filters) {
    std::string json = R"({"Answer":1, "Filters":{)" + filters + "}}";
    for (size_t place; (place = json.find("$")) != json.npos;) json.replace(place, 1, Always);
    return DynamicConfiguration::Create<SampleConfiguration>()->Read(json);
  };
  EXPECT_EQ(read(R"("RegionFilter":[$2}}, $3}}])"), 3) << "the older form, a list alone";
  EXPECT_EQ(read(R"("RegionFilter":{"Priority":5,"Content":[$2}}]}, "DateTimeFilter":{"Priority":5,"Content":[$3}}]})"),
            2)
      << "of two with one priority the later one steps down";
  EXPECT_EQ(read(R"("RegionFilter":{"Priority":5,"Content":[$2}}]}, "DateTimeFilter":{"Priority":6,"Content":[$3}}]})"),
            3);
  EXPECT_EQ(
      read(R"("MoonFilter":[$2}}], "RegionFilter":[7, {"Countries":["*"],"Overrides":8}, $3}}], "OSVersionFilter":4)"),
      3)
      << "what cannot be understood is left out";
}

TEST(Filters, GiveTheOriginalBackWhenTheyHoldNoLonger) {
  GameRun game;
  Host::Current().Device->StartClock(*DateTime::FromDate(2026, 12, 24));
  const auto sample = DynamicConfiguration::Create<SampleConfiguration>();
  sample->Read(R"({"Answer":1, "Filters":{"DateTimeFilter":[
      {"EndTime":"12/24/2026 00:00:10", "Overrides":{"Answer":2, "Extra":true}}]}})");
  EXPECT_EQ(sample->Answer, 2);
  Host::Current().Device->MoveClock(60);
  FilterStatusHandler::UpdateFilterStatuses();
  EXPECT_EQ(sample->Answer, 1);
  EXPECT_FALSE(sample->Configuration()->ContainsKey("Extra"));
}

TEST(Filters, LoadAgainOnceADeviceTurnsOutToBelongToStaff) {
  GameRun game;
  StaffCheck& staff = CoreServices::Own<IAuthenticationService>(std::make_unique<StaffCheck>());
  const auto sample = DynamicConfiguration::Create<SampleConfiguration>();
  const std::string json = R"({"Answer":1, "Filters":{"InternalDeviceFilter":[{"Overrides":{"Answer":2}}]}})";
  EXPECT_EQ(sample->Read(json), 1);
  staff.Is = true;
  staff.Refresh();
  staff.Refresh();
  EXPECT_EQ(sample->Loads, 1);
  EXPECT_EQ(sample->Read(json), 2);
}
