#pragma once
// Records whose reader does not know their class: each stands behind its type's name.
//
//   WriteTypeless(serializer, stream, *lamp.Data());
//   std::shared_ptr<ObjectProxyData> data = ReadTypeless<ObjectProxyData>(serializer, stream);   // a doll's, perhaps
#include <memory>

#include "game/serialization/serializer.h"
#include "game/serialization/type_names.h"

namespace detail {
void WriteTypeName(const ISerializer& self, ByteStream& stream, const TypeInfo& type);
const TypeInfo* ReadTypeName(const ISerializer& self, ByteStream& stream);  // null: nil. Throws a TypeLoadError
void SkipObject(const ISerializer& self, ByteStream& stream, const TypeInfo& type);

template <class T>
auto* Whole(T* object) {
  if constexpr (std::is_polymorphic_v<T>) {
    return dynamic_cast<std::conditional_t<std::is_const_v<T>, const void, void>*>(object);
  } else {
    return object;
  }
}
}  // namespace detail

template <class T>
void WriteTypeless(const ISerializer& self, ByteStream& stream, const T& graph) {
  const TypeInfo& type = Types::Of(typeid(graph));
  detail::WriteTypeName(self, stream, type);
  self.Write(stream, type, detail::Whole(&graph));
}

// Empty where no type is named, and for a record that is no T; it is read all the same.
template <class T>
std::shared_ptr<T> ReadTypeless(const ISerializer& self, ByteStream& stream) {
  const TypeInfo* type = detail::ReadTypeName(self, stream);
  if (!type) return nullptr;
  if (!type->Is<T>()) return detail::SkipObject(self, stream, *type), nullptr;
  std::shared_ptr<T> graph = type->Make<T>();
  return self.Read(stream, *type, detail::Whole(graph.get())) ? graph : nullptr;
}
