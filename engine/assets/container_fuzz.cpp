#include <fstream>

#include "assets/container.h"
#include "data/crypto.h"
#include "data/files.h"
#include "data/fuzz_fixture.h"

namespace {
ContainerIndex SampleIndex() {
  const AssetIdentity mug{GuidOfPath("mug"), "Vantor.Engine.Template"}, song{GuidOfPath("song"), "Song"};
  return {"toys.bundle",
          "stamp",
          {{.Path = "mug", .Identity = mug, .Held = {song}, .Size = 300}, {"song", song, {}, true}}};
}

std::string WriteContainer(ContainerIndex index) {
  const std::string path = Files::Path(Folder::Cache) + "/damaged.bundle";
  const Bytes content = ContainerWriter::Deflate(Bytes(300, 7));
  ContainerWriter::Write(path, index, std::vector<ByteView>(index.Assets.size(), content));
  return path;
}

void ReadAllOf(const std::string& path) {
  const auto container = AssetContainer::Open(path);
  for (const PackedAsset& asset : container->Index().Assets) container->Read(asset);
}

void ReadContainer(ByteView data) {
  const std::string path = Files::Path(Folder::Cache) + "/damaged.bundle";
  std::ofstream(path, std::ios::binary) << AsText(data);
  ReadAllOf(path);
}

const FuzzSubject s_container({.Name = "Container", .Read = ReadContainer, .Seeds = [] {
                                 return FuzzSeeds{*Files::Read(WriteContainer(SampleIndex()))};
                               }});

const FuzzSubject s_containerIndex({.Name = "ContainerIndex",
                                    .Read =
                                        [](ByteView data) { ReadAllOf(WriteContainer(ContainerIndex::Unpack(data))); },
                                    .Seeds = [] { return FuzzSeeds{SampleIndex().Pack()}; },
                                    .FreeMemory = size_t(1) << 20});
}  // namespace
