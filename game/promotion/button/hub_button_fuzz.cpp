/*
 * Feeds arbitrary text to the button's settings and calls their readers, with one well-formed
 * sample to start from.
 */
#include "data/fuzz_fixture.h"
#include "game/persistence/configurations/content_fixture.h"
#include "game/promotion/button/hub_button_configuration.h"
#include "object/log.h"

namespace {
// What a server says about the more-apps button.
void ReadHubButton(ByteView data) {
  Log::Print = Log::Printing::Nothing;
  const auto settings = WithContent<VantorNetworkHubButtonConfiguration>(AsText(data));
  // The sample names its place "A" too, so it gets into this branch.
  if (const auto entry = settings->EntryAt("A")) {
    entry->Offset();
    for (const std::string& type : entry->ButtonTypes) settings->DrawAnimation(type);
  }
  settings->TextureUris();
  AssetLife::FreeUnheld();
  Log::Print = Log::Printing::All;
}

FuzzSeeds SampleHubButton() {
  // "7" is no known type, which leads DrawAnimation to its empty answer; "Simple" draws a name.
  return {FuzzText(R"({"Apps":["A_1","B"],"MaxNbIconToShow":1,"CycleType":"ResumeCycle","SimpleAnimations":["X","Y"],)"
                   R"("Locations":{"A":{"ButtonTypes":["Simple","7"],"ButtonOffsetPercentage":"10,-5"}},"Mask":"m"})")};
}

const FuzzSubject s_hubButton({.Name = "HubButton", .Read = ReadHubButton, .Seeds = SampleHubButton});
}  // namespace
