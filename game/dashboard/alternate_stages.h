#pragma once
// AlternateStagesRedirect: opens another view in the place of one, if a tester has chosen that. It counts whether or
// not the dashboard is open, and from launch to launch.
#include <string>
#include <utility>
#include <vector>

#include "object/object.h"

struct ActionNode;

class AlternateStagesRedirect : public Object {
 public:
  using Redirects =
      std::vector<std::pair<std::string, std::vector<std::string>>>;  // a view's key, and what may replace it
  explicit AlternateStagesRedirect(Redirects redirects);

  const Redirects& GetRedirects() const { return _redirects; }
  std::string AlternateOf(const std::string& viewKey) const;  // empty: none is chosen
  void ChooseNext(const std::string& viewKey);                // after the last one, none

 private:
  void OnRedirectAction(const ActionNode& action, std::string& viewKey) const;
  int Chosen(const std::string& viewKey) const;  // 0: none
  const std::vector<std::string>& Alternates(const std::string& viewKey) const;

  Redirects _redirects;
};
