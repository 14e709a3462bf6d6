#pragma once
// What a module adds to every crash report. A described class is enough; it is found by its type:
//
//   class KernelAttributes : public IVantorDynamicAttributeProvider {
//    public:
//     Attributes GetAttributes() const override { return {{"vantor.hardware.kernel_version", "6.1"}}; }
//   };
//   TYPE(KernelAttributes, "Vantor.Hardware.KernelAttributes") {}
//
// Asked once a second, so it must be cheap.
#include <map>
#include <string>

class IVantorDynamicAttributeProvider {
 public:
  using Attributes = std::map<std::string, std::string>;
  virtual ~IVantorDynamicAttributeProvider() = default;
  virtual Attributes GetAttributes() const = 0;
};
