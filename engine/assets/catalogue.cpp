/*
 * Lists the assets that the program was packaged with and finds them by path, GUID, identity or
 * folder. Get reads the catalogue on first use, and the constructor refuses one whose described
 * types differ from the program's. Each bundle becomes a StoredBundle that owns its entries, while
 * two sorted lists of pointers to those entries serve the searches. Write produces the same layout
 * that the constructor reads, so the two must change together.
 */
#include "assets/catalogue.h"

#include <algorithm>
#include <unordered_map>

#include "authored/node.h"
#include "data/crypto.h"
#include "data/files.h"
#include "loop/session.h"
#include "object/log.h"

namespace {
std::unique_ptr<Catalogue> s_catalogue;
bool s_wasSought = false;
// The second function drops the catalogue but leaves the flag, so once one was sought, Get gives
// null until the first function clears the flag, instead of reading the file again.
const EnginePart s_cataloguePart(
    PartOrder::Catalogue, [] { s_wasSought = false; }, [] { s_catalogue.reset(); });

const std::string& PathOf(const StoredAsset* asset) { return asset->Packed->Path; }
const Guid& IdOf(const StoredAsset* asset) { return asset->Packed->Identity.Id; }

// The first of a sorted list whose key is not before `key`.
template <class Key, class GetKey>
auto FirstOf(const std::vector<StoredAsset*>& sorted, const Key& key, GetKey get) {
  return std::lower_bound(sorted.begin(), sorted.end(), key,
                          [get](const StoredAsset* asset, const Key& wanted) { return get(asset) < wanted; });
}

FormatError Damaged(const std::string& folder) { return FormatError("The catalogue in " + folder + " is damaged"); }
}  // namespace

std::shared_ptr<StoredBundle> StoredBundle::Make(ContainerIndex index) {
  auto made = std::make_shared<StoredBundle>();
  // The index has to be in its final place before the loop, because entries keep pointers to its
  // assets and the map's keys view its strings. Index.Assets must not be changed afterwards.
  made->Index = std::move(index);
  std::unordered_map<std::string_view, const TypeInfo*> types;  // names are few, and looking one up takes long
  for (const PackedAsset& asset : made->Index.Assets) {
    const auto [type, isNew] = types.try_emplace(asset.Identity.Type, nullptr);
    // An unknown type is remembered as null and not looked up again. Its assets are still listed,
    // with an empty Type.
    if (isNew) type->second = Types::Find(asset.Identity.Type);
    // Assets is a deque, so adding to its end leaves pointers to earlier entries valid.
    made->Assets.push_back({&asset, type->second, made.get(), {}, {}});
  }
  return made;
}

// Describes each type as text and keeps the first 8 bytes of its MD5 hash. Order counts as well as
// content: renaming a field or swapping two of them gives another stamp, and assets written before
// no longer match.
std::map<std::string, std::string> TypeStamps() {
  std::map<std::string, std::string> stamps;
  for (const TypeInfo* type : Types::All()) {
    if (!type->IsDescribed()) continue;
    std::string text;
    for (const FieldInfo& field : type->Fields()) text += field.Name + ' ' + field.Kind->Type.name() + '\n';
    for (const MethodInfo& method : type->Methods()) {
      text += method.Name;
      for (const FieldKind* parameter : method.Parameters) text.append(" ").append(parameter->Type.name());
      text += '\n';
    }
    for (const TypeInfo::Member& member : type->Members())
      text += member.Name + ' ' + std::to_string(member.Value) + '\n';
    const Bytes hash = Hash(Digest::Md5, AsBytes(text));
    stamps[std::string(type->FullName())] = std::string(hash.begin(), hash.begin() + 8);
  }
  return stamps;
}

Catalogue* Catalogue::Get() {
  if (s_wasSought) return s_catalogue.get();
  const std::string folder = Files::Path(Folder::Packaged);
  // A missing file does not set the flag, so the next call looks for it again. A file that is
  // there but cannot be used is logged once, and later calls return null without another try.
  if (!Files::Exists(folder + "/" + FileName)) return nullptr;  // a program without assets
  s_wasSought = true;
  try {
    s_catalogue.reset(new Catalogue(folder));
  } catch (const Error& error) {
    Log::Error(error.what());
  }
  return s_catalogue.get();
}

Catalogue::Catalogue(const std::string& folder) {
  const std::optional<Bytes> data = Files::Read(folder + "/" + FileName);
  if (!data) throw FileNotFoundError("There is no catalogue of assets in " + folder);
  const Node packed = Node::Unpack(*data);
  const Node *types = packed.Find("types"), *bundles = packed.Find("bundles"), *scenes = packed.Find("scenes");
  if (!types || !bundles || !scenes) throw Damaged(folder);

  const std::map<std::string, std::string> known = TypeStamps();
  for (const Node::Entry& entry : types->Entries()) {  // the compiler has a few of its own
    const auto own = known.find(entry.Key);
    // Only types known to both sides are compared. One that the catalogue alone has is passed
    // over, as is one that only the program has.
    if (own != known.end() && own->second != entry.Value.Text())
      throw FormatError("The assets in " + folder + " were made for another " + entry.Key +
                        " than this program has: build the target \"data\" again");
  }
  for (const Node& scene : scenes->Items()) _scenes.emplace_back(scene.Text());

  size_t count = 0;
  for (const Node& bundle : bundles->Items()) {
    const Node::List& parts = bundle.Items();
    // The three parts are the packed index, the pack and the provider, in the order in which Write
    // puts them.
    if (parts.size() != 3) throw Damaged(folder);
    _bundles.push_back(StoredBundle::Make(ContainerIndex::Unpack(AsBytes(parts[0].Text()))));
    _bundles.back()->IsListed = true;
    _bundles.back()->Pack = parts[1].Text();
    _bundles.back()->Provider = parts[2].Text();
    count += _bundles.back()->Assets.size();
  }
  _byPath.reserve(count);
  for (const auto& bundle : _bundles)
    for (StoredAsset& asset : bundle->Assets)
      if (asset.Type) _byPath.push_back(&asset);
  // Copied while still in the order of the bundles. The sorts are stable, so among equal keys the
  // asset of the bundle listed first comes first, and Find prefers it.
  _byId = _byPath;
  std::stable_sort(_byId.begin(), _byId.end(), [](auto* a, auto* b) { return IdOf(a) < IdOf(b); });
  std::stable_sort(_byPath.begin(), _byPath.end(), [](auto* a, auto* b) { return PathOf(a) < PathOf(b); });
}

// Both must agree: a bundle of the same name with another stamp has other contents, and sharing
// entries with it would mix the two.
std::shared_ptr<StoredBundle> Catalogue::BundleLike(const ContainerIndex& index) const {
  for (const auto& bundle : _bundles)
    if (bundle->Index.Name == index.Name && bundle->Index.Stamp == index.Stamp) return bundle;
  return nullptr;
}

// The span points into the sorted list itself, so it is good only as long as the catalogue. A key
// that parses as a GUID is never tried as a path.
std::span<StoredAsset* const> Catalogue::FindEach(std::string_view key) const {
  const auto each = [](const std::vector<StoredAsset*>& sorted, const auto& name, auto get) {
    const auto first = FirstOf(sorted, name, get);
    auto end = first;
    while (end != sorted.end() && get(*end) == name) ++end;
    return std::span(first, end);
  };
  const std::optional<Guid> id = Guid::Parse(key);
  return id ? each(_byId, *id, &IdOf) : each(_byPath, key, &PathOf);
}

StoredAsset* Catalogue::Find(std::string_view key, const WantedAsset& wanted) const {
  for (StoredAsset* asset : FindEach(key))
    if (wanted.Fits(*asset->Type)) return asset;
  return nullptr;
}

// Several assets may share an id, so this walks the run of equal ids until the type's name matches
// too.
StoredAsset* Catalogue::Find(const AssetIdentity& identity) const {
  for (auto at = FirstOf(_byId, identity.Id, &IdOf); at != _byId.end() && IdOf(*at) == identity.Id; ++at)
    if ((*at)->Packed->Identity.Type == identity.Type) return *at;
  return nullptr;
}

std::vector<StoredAsset*> Catalogue::FindAll(std::string_view folder, const WantedAsset& wanted) const {
  // The slash keeps neighbours out: "ui" becomes "ui/", which "ui/icons/ok" starts with and
  // "ui2/ok" does not. An empty folder stays empty and matches every path.
  const std::string start = folder.empty() || folder.ends_with('/') ? std::string(folder) : std::string(folder) + '/';
  std::vector<StoredAsset*> found;
  // Paths with a common start lie side by side in the sorted list, so the first that lacks it ends
  // the search. Subfolders are included.
  for (auto at = FirstOf(_byPath, start, &PathOf); at != _byPath.end() && PathOf(*at).starts_with(start); ++at)
    if (wanted.Fits(*(*at)->Type)) found.push_back(*at);
  return found;
}

void Catalogue::Write(const std::string& folder, const std::vector<ListedBundle>& bundles,
                      const std::vector<std::string>& scenes) {
  Node types = Node::Map();
  // The stamps are those of the program that writes, and the constructor compares them with those
  // of the program that reads.
  for (auto& [name, stamp] : TypeStamps()) types.As<Node::Map>()->push_back({name, stamp});
  Node::List packedBundles, sceneList;
  for (const ListedBundle& bundle : bundles) {
    const Bytes index = bundle.Index.Pack();
    packedBundles.push_back(Node::List{std::string(index.begin(), index.end()), bundle.Pack, bundle.Provider});
  }
  for (const std::string& scene : scenes) sceneList.emplace_back(scene);
  Node packed = Node::Map();
  packed.Set("types", std::move(types));
  packed.Set("bundles", std::move(packedBundles));
  packed.Set("scenes", std::move(sceneList));
  Files::Write(folder + "/" + FileName, packed.Pack());
}
