/*
 * Registers the referrer parser as a fuzz subject that gets bytes as text and drops the result.
 */
#include "data/fuzz_fixture.h"
#include "game/telemetry/install_referrer.h"

namespace {
const FuzzSubject s_installReferrer(
    {.Name = "InstallReferrer",
     .Read = [](ByteView data) { GooglePlayInstallReferrerDetails::Parse(AsText(data)); },
     .Seeds =
         [] {
           // These names start in lower case, unlike those the parser asks for, so the seed relies
           // on the comparison without case.
           return FuzzSeeds{FuzzText(R"({"installReferrer":"a=b&c=d","installBeginTimestampSeconds":1700000000,)"
                                     R"("referrerClickTimestampSeconds":1699999999,"googlePlayInstant":false})")};
         }});
}  // namespace
