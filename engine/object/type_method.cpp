#include "object/type_method.h"

#include <algorithm>
#include <cmath>

#include "object/field_copy.h"
#include "object/field_value.h"
#include "object/type_info.h"

namespace {

bool Fits(const FieldKind& argument, const FieldKind& parameter) {
  if (argument.Type == parameter.Type) return true;
  if (argument.As<NumberKind>() && parameter.As<NumberKind>()) return true;
  const auto* from = argument.As<ReferenceKind>();
  const auto* to = parameter.As<ReferenceKind>();
  return from && to && from->IsAsset == to->IsAsset && to->Accepts(from->Target());
}

// The argument as the parameter's type.
std::shared_ptr<void> Convert(const void* value, const FieldKind& argument, const FieldKind& parameter) {
  std::shared_ptr<void> converted = parameter.Make();
  if (const auto* number = argument.As<NumberKind>()) {
    const auto* wanted = parameter.As<NumberKind>();
    if (number->IsWhole()) {
      wanted->SetWhole(converted.get(), number->GetWhole(value));
    } else {
      const double given = number->Get(value);
      wanted->Set(converted.get(), wanted->IsWhole() ? std::trunc(given) : given);
    }
  } else {
    parameter.As<ReferenceKind>()->Set(converted.get(), argument.As<ReferenceKind>()->Get(value));
  }
  return converted;
}

}  // namespace

bool MethodInfo::Takes(const std::vector<const FieldKind*>& arguments) const {
  return std::equal(arguments.begin(), arguments.end(), Parameters.begin(), Parameters.end(),
                    [](auto* argument, auto* parameter) { return Fits(*argument, *parameter); });
}

void WiredCall::Run(const std::vector<const FieldKind*>& kinds, const void* const* values) const {
  Object* target = Target.Get();
  if (!target) return;
  void* whole = dynamic_cast<void*>(target);
  const size_t count = Method->Parameters.size();
  if (Constant) {
    const void* constant = Constant.get();
    return Method->Invoke(whole, &constant);
  }
  if (count == 0) return Method->Invoke(whole, nullptr);
  const auto isSame = [](auto* argument, auto* parameter) { return argument->Type == parameter->Type; };
  if (std::equal(kinds.begin(), kinds.end(), Method->Parameters.begin(), isSame)) return Method->Invoke(whole, values);
  std::vector<std::shared_ptr<void>> converted;
  std::vector<const void*> passed(values, values + count);
  for (size_t i = 0; i < count; ++i) {
    if (isSame(kinds[i], Method->Parameters[i])) continue;
    converted.push_back(Convert(values[i], *kinds[i], *Method->Parameters[i]));
    passed[i] = converted.back().get();
  }
  Method->Invoke(whole, passed.data());
}

WiredCall WiredCall::Renewed(FieldCopy& copy) const {
  WiredCall renewed{copy.Renew(Target), Method, nullptr};
  if (Constant) {
    renewed.Constant = Method->Parameters[0]->Make();
    Method->Parameters[0]->Copy(renewed.Constant.get(), Constant.get(), copy);
  }
  return renewed;
}

bool CallMethod(Object& object, std::string_view name, const Value& argument) {
  const MethodInfo* method = Types::Of(object).FindMethod(name);
  if (!method) return false;
  void* whole = dynamic_cast<void*>(&object);
  if (method->Parameters.empty()) return method->Invoke(whole, nullptr), true;
  if (method->Parameters.size() > 1) throw InvalidOperationError(method->Name + " takes more than one argument");
  const FieldKind& parameter = *method->Parameters[0];
  const void* passed = &argument;
  std::shared_ptr<void> converted;
  if (parameter.Type != typeid(Value)) {
    converted = parameter.Make();
    if (!converted || !FromValue(parameter, converted.get(), argument))
      throw ArgumentError("argument", method->Name + " takes " + parameter.Expected());
    passed = converted.get();
  }
  method->Invoke(whole, &passed);
  return true;
}
