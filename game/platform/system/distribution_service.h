#pragma once
// The store's page about an app.
//
//   CoreServices::Get<DistributionService>()->OpenProductPage("org.dollhouse.game", {{"referrer", {"dollhouse"}}});
// The build setting "store" says which one: "google", "amazon" or "apple".
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "object/object.h"

using LinkParameters = std::vector<std::pair<std::string, std::vector<std::string>>>;  // names with their values

class HttpRequest;

class DistributionService : public Object {
 public:
  static std::unique_ptr<DistributionService> Make();
  static std::string StoreName();

  std::string BaseProductPageUri;  // in place of the store's own, where a server knows a better one

  virtual void OpenProductPage(const std::string& appIdentifier, LinkParameters parameters = {}) = 0;
  virtual bool AsksForReviews() const { return true; }                 // over the game, by itself
  static std::string ToQueryString(const LinkParameters& parameters);  // "a=1&a=2&b=x%20y"

 protected:
  void Open(const std::string& page, const std::string& idName, const std::string& appIdentifier,
            LinkParameters parameters) const;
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

// This store numbers its apps: it is asked for the number first. The build setting "apple_lookup" says where.
class AppleDistributionService : public DistributionService {
 public:
  bool AsksForReviews() const override { return false; }
  void OpenProductPage(const std::string& appIdentifier, LinkParameters parameters) override;

 private:
  void OnLookedUp(const std::string& appIdentifier, const LinkParameters& parameters, HttpRequest& lookup);
  std::set<std::string> _opening;
};
