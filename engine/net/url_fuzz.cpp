#include "data/fuzz_fixture.h"
#include "net/url.h"

namespace {
const FuzzSubject s_url({.Name = "Url",
                         .Read =
                             [](ByteView data) {
                               if (const auto url = Url::Parse(AsText(data))) url->Resolve(Url::Unescape(AsText(data)));
                             },
                         .Seeds = [] { return FuzzSeeds{FuzzText("https://user@example.org:80/a/%2e%2e/b?c=d#e")}; }});
}  // namespace
