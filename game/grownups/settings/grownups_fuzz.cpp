/*
 * Feeds one input, read as JSON, to eight grown-up configurations in turn, and calls a getter on
 * all but the credits. The results are thrown away: the point is that no input makes loading or
 * reading break down. The subject at the end ties this reader to its sample inputs.
 */
#include "data/fuzz_fixture.h"
#include "game/grownups/device/rate_this_app_manager.h"
#include "game/grownups/gate/age_gate_configuration.h"
#include "game/grownups/legal/legal_popup_configuration.h"
#include "game/grownups/pages/native_web_view_manager.h"
#include "game/grownups/settings/settings_configuration.h"
#include "object/log.h"

namespace {
// All that grown-ups read, and what a server may change about it.
void ReadGrownUps(ByteView data) {
  // Broken input is the normal case here, so printing is off during the run and on again at its
  // end.
  Log::Print = Log::Printing::Nothing;
  const Handle<JsonFile> file = MakeAsset<JsonFile>();
  file->ParseFromString(AsText(data));
  // Returns the loaded configuration, so that a getter can be called on it in the same expression.
  const auto load = [&]<class T>(Handle<T> configuration) {
    configuration->Reload(file);
    return configuration;
  };
  load(DynamicConfiguration::Create<AgeGateConfiguration>())->GetLocationOverride("Settings");
  load(DynamicConfiguration::Create<SettingsConfiguration>())->GetUrl(SettingsUrlType::PrivacyPolicy);
  load(DynamicConfiguration::Create<HelpConfiguration>())->HelpAndFaqUrl();
  load(DynamicConfiguration::Create<CreditsConfiguration>());
  load(DynamicConfiguration::Create<PrivacyPolicyConfiguration>())->Text();
  load(DynamicConfiguration::Create<LegalPopupConfiguration>())->UpdateNoticeDate();
  load(DynamicConfiguration::Create<RateThisAppConfiguration>())->ProductPage();
  // The address is fixed; what varies is the lists it is checked against.
  load(DynamicConfiguration::Create<NativeWebViewConfiguration>())->Allows("https://example.org");
  // Frees what nobody holds any more, so that assets do not pile up over many runs.
  AssetLife::FreeUnheld();
  Log::Print = Log::Printing::All;
}

FuzzSeeds SampleGrownUps() {
  // Each seed mixes keys of several configurations, since all of them read the same file. The ESRB
  // value is JSON inside a text and therefore escaped twice over.
  return {
      FuzzText(
          R"({"DefaultAgeGateChallengeType":"Shape","AgeGateOverrides":{"Settings":"Shape"},"ExitGateImages":["A"],)"
          R"("DisabledSections":["CREDITS"],"ESRB":"{\"Show\":true,\"Url\":\"u\"}","VantorUrl":{"DEFAULT":"u"}})"),
      FuzzText(R"({"HowToPlay":[{"Question":"a","Answer":"b","Platforms":["ANDROID"]}],"en":{"Content":["a",1]},)"
               R"("Credits":[{"Name":"a","Entries":["b"],"Children":[{"Name":"c"}]}]})"),
      FuzzText(R"({"Update":{"NoticeDate":"2026-05-01"},"Links":[{"Text":"a","LinkTag":"Eula","URL":{"DEFAULT":"u"}}],)"
               R"("Url":{"DEFAULT":"https://a.b?c"},"MinLoopsLifetime":6,"Whitelist":["a.b"],"Blacklist":[]})")};
}

const FuzzSubject s_grownUps({.Name = "GrownUps", .Read = ReadGrownUps, .Seeds = SampleGrownUps});
}  // namespace
