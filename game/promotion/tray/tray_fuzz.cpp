#include "data/fuzz_fixture.h"
#include "game/persistence/configurations/content_fixture.h"
#include "game/promotion/tray/cross_promo_configuration.h"
#include "object/log.h"

namespace {
// What a server says about the drawer.
void ReadDrawer(ByteView data) {
  Log::Print = Log::Printing::Nothing;
  const auto drawer = WithContent<CrossPromoConfiguration>(AsText(data));
  if (const auto location = drawer->LocationAt("LandingPage")) location->StartState(3);
  drawer->GetRemoteTextureUris();
  AssetLife::FreeUnheld();
  Log::Print = Log::Printing::All;
}

FuzzSeeds SampleDrawers() {
  return {FuzzText(R"({"AppDetails":["A","AAB"],"CycleType":"SessionCycle","MaxNbIconToShow":2,"Mask":"M.png",)"
                   R"("Locations":{"LandingPage":{"TrayOpenFrequency":2,"TrayClosedUntilCount":1}}})"),
          FuzzText(R"({"Enabled":true,"AdTextPosition":"RIGHT","TrayScaler":0.5,"Locations":{"LandingPage":5}})")};
}

const FuzzSubject s_drawer({.Name = "Drawer", .Read = ReadDrawer, .Seeds = SampleDrawers});
}  // namespace
