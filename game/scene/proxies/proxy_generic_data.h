#pragma once
// The record of a prop: its parts keep their fill levels, colours and switches in it as in any bag of values.
#include "game/core/services/generic_data.h"
#include "game/scene/proxies/object_proxy_data.h"

class ProxyGenericData : public ObjectProxyData, public IGenericData {
 public:
  std::optional<ValueMap> Data = ValueMap();

 protected:
  const Value* FindValue(std::string_view key) const override { return Data ? Data->Find(key) : nullptr; }
  void SetValue(std::string_view key, Value value) override;  // the record is dirty once a value really changes
  void RemoveValue(std::string_view key) override;
};
