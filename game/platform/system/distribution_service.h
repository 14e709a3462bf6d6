#pragma once
// The store's page about an app.
//
//   CoreServices::Get<DistributionService>()->OpenProductPage("org.dollhouse.game", {{"referrer", {"dollhouse"}}});
#include <string>
#include <utility>
#include <vector>

#include "object/object.h"

using LinkParameters = std::vector<std::pair<std::string, std::vector<std::string>>>;  // names with their values

class DistributionService : public Object {
 public:
  virtual void OpenProductPage(const std::string& appIdentifier, LinkParameters parameters = {}) = 0;
  virtual bool AsksForReviews() const { return true; }                 // over the game, by itself
  static std::string ToQueryString(const LinkParameters& parameters);  // "a=1&a=2&b=x%20y"

 protected:
  static void Open(const std::string& page, const std::string& idName, const std::string& appIdentifier,
                   LinkParameters parameters);
};

class GoogleDistributionService : public DistributionService {
 public:
  void OpenProductPage(const std::string& appIdentifier, LinkParameters parameters) override;
};

class AmazonDistributionService : public DistributionService {
 public:
  bool AsksForReviews() const override { return false; }
  void OpenProductPage(const std::string& appIdentifier, LinkParameters parameters) override;
};
