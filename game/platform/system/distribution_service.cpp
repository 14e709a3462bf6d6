#include "game/platform/system/distribution_service.h"

#include <algorithm>

#include "device/host.h"
#include "net/url.h"

std::string DistributionService::ToQueryString(const LinkParameters& parameters) {
  std::string query;
  for (const auto& [name, values] : parameters)
    for (const std::string& value : values)
      query += (query.empty() ? "" : "&") + Url::Escape(name) + "=" + Url::Escape(value);
  return query;
}

void DistributionService::Open(const std::string& page, const std::string& idName, const std::string& appIdentifier,
                               LinkParameters parameters) {
  if (appIdentifier.empty()) throw ArgumentError("appIdentifier");
  const auto known = std::find_if(parameters.begin(), parameters.end(),
                                  [&](const auto& parameter) { return parameter.first == idName; });
  if (known == parameters.end())
    parameters.push_back({idName, {appIdentifier}});
  else
    known->second = {appIdentifier};
  Host::Current().Links->Open(page + "?" + ToQueryString(parameters));
}

void GoogleDistributionService::OpenProductPage(const std::string& appIdentifier, LinkParameters parameters) {
  Open("https://play.google.com/store/apps/details", "id", appIdentifier, std::move(parameters));
}

void AmazonDistributionService::OpenProductPage(const std::string& appIdentifier, LinkParameters parameters) {
  Open("https://www.amazon.com/gp/mas/dl/android", "p", appIdentifier, std::move(parameters));
}
