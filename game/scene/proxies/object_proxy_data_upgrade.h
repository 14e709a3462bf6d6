#pragma once
// ObjectProxyDataUpgrade: brings the saved things of one class up to date, file by file.
//
//   class LampUpgrade : public ObjectProxyDataUpgrade {
//     const TypeInfo& Record() const override { return Types::Of<ProxyGenericData>(); }
//     bool Upgrade(const std::string& name, const Version& written) override { ... RecordStore::Put(name, ...) }
//   };
//   TYPE(LampUpgrade, "Vantor.VIX.Proxies.LampUpgrade") {}
#include <string>

#include "game/serialization/upgrader.h"

class TypeInfo;

class ObjectProxyDataUpgrade : public ISerializationUpgrade {
 public:
  bool TryUpgrade() override;  // tries every file; true when none has failed

 protected:
  virtual const TypeInfo& Record() const = 0;
  // A file of the RecordStore, and the version of the record's module that wrote it.
  virtual bool Upgrade(const std::string& name, const Version& written) = 0;
};
