/*
 * Turns the creatives settings into one shared table of apps and chooses among their addresses by
 * weight. LoadFromJsonFile first merges the tiers, then finds the resolution for the player's
 * country, and then builds the apps, whose film addresses are rewritten with that resolution. The
 * table belongs to the session rather than to a configuration object, so the static getters work
 * without one. Nothing is chosen while loading; a choice is made by CalculateWeightedCreative and
 * stays in the ConfigURIs it was made for.
 */
#include "game/promotion/network/creatives_configuration.h"

#include <algorithm>
#include <unordered_map>

#include "game/persistence/data_server/data_server_client.h"
#include "game/promotion/network/network_configuration.h"
#include "game/serialization/json/typed_reads.h"
#include "loop/session.h"
#include "object/random.h"

namespace {
struct Tier {
  std::string Name, Resolution;
  std::vector<std::string> Countries;
};

// Apps and AppsByName point to the same objects, so a creative chosen through one is seen through
// the other. An app that a caller still holds survives new content, but is then no longer the one
// that lookups return.
struct {
  std::string HubUIAssetPath;
  std::vector<Tier> Tiers;
  std::vector<std::shared_ptr<AppMetadata>> Apps;
  std::unordered_map<std::string, std::shared_ptr<AppMetadata>> AppsByName;
} s_creatives;
const SessionReset s_creativesReset([] { s_creatives = {}; });

void ReadTiers(const ValueMap& tiers) {
  for (const auto& [key, value] : tiers) {
    const ValueMap content = ConvertValue<ValueMap>(value).value_or(ValueMap());
    Tier tier{ConvertValue<std::string>(key).value_or(""), GetValue(content, "Resolution", ""),
              GetValue(content, "Countries", std::vector<std::string>())};
    // Tiers are merged by name, unlike apps: a known one is replaced in its place, and one that
    // the new content leaves out stays. Keeping the place matters, because ResolutionHere takes
    // the first match.
    const auto known = std::find_if(s_creatives.Tiers.begin(), s_creatives.Tiers.end(),
                                    [&](const Tier& one) { return one.Name == tier.Name; });
    if (known == s_creatives.Tiers.end())
      s_creatives.Tiers.push_back(std::move(tier));
    else
      *known = std::move(tier);
  }
}

std::string ResolutionHere() {
  const std::string country = DataServerClient::ClientCountryCode();
  for (const Tier& tier : s_creatives.Tiers)
    if (std::find(tier.Countries.begin(), tier.Countries.end(), country) != tier.Countries.end())
      return tier.Resolution;
  // No tier lists the country: ReadApp then leaves the film addresses as they came.
  return "";
}

// A missing or None key gives no value; something other than a list also gives none, but is noted
// in MisreadKeys. An empty list gives a value without creatives. Elements that are no maps are
// skipped.
std::optional<ConfigURIs> ReadUris(const ValueMap& app, const char* key) {
  const Value* given = app.Find(key);
  if (!given || given->IsNone()) return {};
  const ValueList* list = given->Get<ValueList>();
  if (!list) return MisreadKeys::Add(key), std::nullopt;
  ConfigURIs uris;
  for (const Value& element : *list)
    if (const ValueMap* creative = element.Get<ValueMap>())
      uris.Creatives.push_back({GetValue(*creative, "URI", ""), GetValue(*creative, "Weight", 100)});
  return uris;
}

AppMetadata ReadApp(std::string name, const ValueMap& content, const std::string& resolution) {
  AppMetadata app;
  app.Name = std::move(name);
  app.Brand = GetValue(content, "Brand", "");
  app.StoreKey = GetValue(content, "StoreKey", "");
  app.EndCardText = GetValue(content, "EndCardText", "");
  app.AppNameLine1 = GetValue(content, "AppNameLine1", "");
  app.AppNameLine2 = GetValue(content, "AppNameLine2", "");
  app.Url = GetValue(content, "Url", "");
  app.VideoURIInfo = ReadUris(content, "VideoURI");
  app.IconURIInfo = ReadUris(content, "IconURI");
  app.ImageURIInfo = ReadUris(content, "ImageURI");
  app.CheckUserInterest = GetValue(content, "CheckUserInterest", false);
  app.HideVantorBranding = GetValue(content, "HideVantorBranding", false);
  if (app.VideoURIInfo && !resolution.empty())
    for (CreativeInfo& film : app.VideoURIInfo->Creatives) film.URI = WithResolution(film.URI, resolution);
  return app;
}
}  // namespace

// Takes the piece between the last two of "_" and ".", and replaces it wherever it occurs. In
// "clip_720.mp4" the last sign is at 8 and the one before at 4, so the piece is "720"; in
// "720.mp4" it starts at 0.
std::string WithResolution(const std::string& address, const std::string& resolution) {
  const size_t last = address.find_last_of("_.");
  // A sign at 0 has nothing before it, and last - 1 would wrap around.
  if (last == std::string::npos || last == 0) return address;
  const size_t before = address.find_last_of("_.", last - 1);
  const size_t start = before == std::string::npos ? 0 : before + 1;
  const std::string piece = address.substr(start, last - start);
  // As in "clip_.mp4". An empty piece would be found at every place, and the loop below would not
  // end.
  if (piece.empty()) return address;
  std::string result = address;
  // Goes on behind the inserted text, so a resolution that contains the piece, such as "1080" for
  // "10", is not replaced again.
  for (size_t place = result.find(piece); place != result.npos; place = result.find(piece, place + resolution.size()))
    result.replace(place, piece.size(), resolution);
  return result;
}

// Adds up the shares until they reach the drawn number. Weights 100 and 300 give 0.25 and 1.0, so
// 0.2 takes the first and 0.6 the second. Negative weights count as 0.
void ConfigURIs::CalculateWeightedCreative() {
  float sum = 0;
  for (const CreativeInfo& creative : Creatives) sum += float(std::max(creative.Weight, 0));
  if (sum <= 0) return;
  const float drawn = Random::Unit();
  float total = 0;
  for (const CreativeInfo& creative : Creatives) {
    total += float(std::max(creative.Weight, 0)) / sum;
    if (total < drawn) continue;
    WeightSelectedURI = creative.URI;
    return;
  }
}

std::string AppMetadata::SetWeightSelectedURI(ConfigURIs& uris) {
  // Without any weight this returns the previous choice, which may be empty.
  uris.CalculateWeightedCreative();
  return uris.WeightSelectedURI;
}

const std::string& VantorNetworkCreativesConfiguration::HubUIAssetPath() { return s_creatives.HubUIAssetPath; }
const std::vector<std::shared_ptr<AppMetadata>>& VantorNetworkCreativesConfiguration::AppNames() {
  return s_creatives.Apps;
}
std::shared_ptr<AppMetadata> VantorNetworkCreativesConfiguration::GetAppMetadata(const std::string& app) {
  const auto found = s_creatives.AppsByName.find(app);
  return found == s_creatives.AppsByName.end() ? nullptr : found->second;
}

void VantorNetworkCreativesConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  // Empty content keeps what is known; from here on the old apps are dropped, even if no new ones
  // come.
  if (values.empty()) return;
  s_creatives.HubUIAssetPath = GetValue(values, "HubUIAssetPath", NetworkContentServer() + "/VantorNetworkHub/");
  ReadTiers(GetValue<ValueMap>(values, "Tiers"));
  const std::string resolution = ResolutionHere();
  s_creatives.Apps.clear();
  s_creatives.AppsByName.clear();
  for (const auto& [key, value] : GetValue<ValueMap>(values, "Creatives")) {
    std::string name = ConvertValue<std::string>(key).value_or("");
    const ValueMap content = ConvertValue<ValueMap>(value).value_or(ValueMap());
    s_creatives.Apps.push_back(std::make_shared<AppMetadata>(ReadApp(std::move(name), content, resolution)));
    // The name was moved into the app, so it is read from there. If two keys convert to the same
    // name, the list keeps both apps and the lookup finds the later one.
    s_creatives.AppsByName[s_creatives.Apps.back()->Name] = s_creatives.Apps.back();
  }
}
