#pragma once
// ICrossPromotionService: the pictures and films of the maker's games, fetched once for hub, button and tray.
//
//   if (const auto promotion = CoreServices::Get<ICrossPromotionService>()) promotion->MediaProvider().Download(uri);
//
// Without it there is nothing to show: it comes with the module CrossPromotion.
#include <optional>
#include <string>
#include <vector>

#include "game/content/images/content_provider.h"

class ICrossPromotionService {
 public:
  virtual ~ICrossPromotionService() = default;
  virtual ContentProvider& MediaProvider() = 0;
};

class CrossPromotionService : public Object, public ICrossPromotionService {
 public:
  CrossPromotionService();  // films are played from the files that were fetched
  ContentProvider& MediaProvider() override { return _mediaProvider; }

 private:
  ContentProvider _mediaProvider;
};

// Pictures that are fetched together, again whenever a server names others.
class PictureDownloads : public Object {
 public:
  Event<> Completed;  // none is on its way any more; perhaps inside Fetch

  void Fetch(const std::vector<std::string>& uris,
             const std::optional<ContentProvider::CleanupCacheRequestInfo>& cleanup = {});
  bool AreUnderWay() const { return _count > 0; }

 private:
  int _count = 0;
};
