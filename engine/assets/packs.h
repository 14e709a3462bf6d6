#pragma once
// Packs: larger deliveries of bundles that a phone's store brings before, with or after the first start.
//
//   std::shared_ptr<PackRequest> retrieval = Packs::Store().Retrieve("stickers");
//   while (!retrieval->IsDone()) co_await NextFrame();
//   if (auto place = retrieval->Locate("stickers_assets_all.bundle")) AssetBundle::Open(place->Path, place->Offset);
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "assets/bundle.h"
#include "assets/container.h"

enum class PackError { None = 0, Unavailable, NetworkError, InsufficientStorage, Unknown };

class PackRequest {
 public:
  virtual ~PackRequest() = default;
  virtual bool IsDone() const = 0;
  virtual PackError Error() const = 0;                                       // None while it runs
  virtual std::optional<FileRange> Locate(std::string_view file) const = 0;  // none: not retrieved, or no such file
  virtual Request<Ref<AssetBundle>> OpenBundle(std::string_view file) const = 0;
};

struct IPackStore {
  virtual ~IPackStore() = default;
  virtual bool IsOnDevice(std::string_view pack) = 0;
  virtual std::shared_ptr<PackRequest> Retrieve(std::string_view pack) = 0;
};

// The desktop's stand-in for a store: packs lie in packs/ beside the game, those on demand in packs/on_demand/ until
// they are retrieved. Tests set how long that takes, and how it ends.
class FolderPackStore : public IPackStore {
 public:
  bool IsOnDevice(std::string_view pack) override;
  std::shared_ptr<PackRequest> Retrieve(std::string_view pack) override;

  struct Behaviour {
    float Delay = 0;  // seconds
    PackError Error = PackError::None;
  };
  std::map<std::string, Behaviour, std::less<>> Behaviours;  // by pack
};

namespace Packs {
IPackStore& Store();
void SetStore(std::unique_ptr<IPackStore> store);  // until the session ends
}  // namespace Packs
