/*
 * Feeds changed bytes to both readers of a collection's file, the forgiving and the strict one,
 * and writes out again what the strict one has read.
 */
#include "data/files.h"
#include "data/fuzz_fixture.h"
#include "game/items/inventory/item_collection.h"
#include "game/serialization/serializer.h"

namespace {
void ReadCollection(ByteView data) {
  // AddWhatIsLeftOf reads items only behind its own ID, so this collection is named like the
  // seed's file.
  ItemCollection("PropsKitchen").AddWhatIsLeftOf(Bytes(data.begin(), data.end()));
  ByteStream stream(Bytes(data.begin(), data.end())), written;
  ItemCollection::Read(stream)->Write(written);
}

const FuzzSubject s_itemCollection({.Name = "ItemCollection", .Read = ReadCollection, .Seeds = [] {
                                      return FuzzSeeds{*Files::Read("tests/fixtures/records/PropsKitchen.bin")};
                                    }});
}  // namespace
