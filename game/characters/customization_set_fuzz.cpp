#include "data/files.h"
#include "data/fuzz_fixture.h"
#include "game/characters/customization_set.h"
#include "game/serialization/records.h"
#include "game/serialization/serializer.h"

namespace {
void ReadOutfit(ByteView data) {
  ByteStream stream(Bytes(data.begin(), data.end()));
  CustomizationSet outfit;
  MessagePackSerializer().Read(stream, Types::Of<CustomizationSet>(), &outfit);
  outfit.CustomizationGuids();
}

const FuzzSubject s_outfit({.Name = "Outfit", .Read = ReadOutfit, .Seeds = [] {
                              return FuzzSeeds{*Files::Read("tests/fixtures/records/CustomizationSet.bytes")};
                            }});
}  // namespace
