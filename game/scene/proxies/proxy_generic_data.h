#pragma once
// The record of a prop: its parts keep their fill levels, colours and switches in it as in any bag of values.
#include "game/core/services/generic_data.h"
#include "game/scene/proxies/object_proxy_data.h"

class ProxyGenericData : public ObjectProxyData, public IGenericData {
 public:
  std::optional<ValueMap> Data = ValueMap();

  bool HasKey(std::string_view key) const override;

 protected:
  const Value* FindValue(std::string_view key) const override { return Data ? Data->Find(key) : nullptr; }
  void SetValue(std::string_view key, Value value) override;  // the record is dirty once a value really changes
  Ref<Object> FindObject(std::string_view key) const override;
  void SetObject(std::string_view key, Ref<Object> object) override;

 private:
  std::map<std::string, Ref<Object>, std::less<>> _objects;  // in memory only
};
