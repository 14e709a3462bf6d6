#pragma once
// What selects the overrides of a configuration. A new kind of filter is a class like this one, with a TYPE in
// "Vantor.Configurations.Filters"; its name can be used in "Filters" then.
//
//   class RegionFilter : public ConfigurationFilter {
//     bool AreRequirementsMet(const ValueMap& entry) const override { ... }
//   };
#include "object/object.h"
#include "object/value.h"

class FilterableConfiguration;

// Made anew for each run of a configuration's filters.
class ConfigurationFilter : public Object {
 public:
  virtual void Process(FilterableConfiguration& configuration, const ValueList& entries);

 protected:
  virtual bool AreRequirementsMet(const ValueMap& entry) const = 0;

 private:
  ValueMap GetOverrides(const ValueList& entries) const;
};
