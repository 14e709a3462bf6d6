#pragma once
// assets/packing.json: what lies in which bundle and pack, and how packs are delivered. All of it may be left out.
#include <map>
#include <string>
#include <vector>

#include "authored/mistakes.h"
#include "tools/asset_compiler/compile_cache.h"

enum class PackDelivery { DoNotPackage, InstallTime, FastFollow, OnDemand };

struct PackingPlan {
  static constexpr const char* FileName = "packing.json";

  struct Pack {
    std::string Name, Provider;
    PackDelivery Delivery = PackDelivery::InstallTime;
    std::vector<std::string> Groups;
  };
  std::vector<std::string> Scenes;            // paths by build index; the others follow
  std::map<std::string, std::string> Groups;  // "screens/stickers" -> "Stickers"; else the first folder names the group
  std::vector<Pack> Packs;
  std::map<std::string, std::string> Voiceovers;  // "en" -> the folder whose clips are also voiceovers.en.bundle
  std::string VoiceoverFolder = "Bundles";        // where those bundles lie, and the downloads
  std::vector<std::string> Downloads;             // groups that are no part of the game: for the content server
  std::vector<std::string> Saved;                 // folders whose assets saves may name

  // With `files`, all that it names must be among them.
  static PackingPlan Read(std::string_view text, Mistakes& mistakes, const std::vector<CompiledFile>* files = nullptr);

  std::string GroupOf(const std::string& path) const;  // in small letters
  bool IsDownload(const std::string& group) const;
  const Pack* PackOf(const std::string& group) const;  // null: it comes with the game
};

bool IsInside(std::string_view path, std::string_view folder);  // or that file itself, or a part of it
