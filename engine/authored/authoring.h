#pragma once
// Authoring: what a class may say about its data while that is compiled.
//
//   void LiquidVessel::Author(Authoring& authoring) {            // type.Authoring(&LiquidVessel::Author);
//     authoring.Default(_renderer, GetBelow<LiquidRenderer>());
//     if (_layers > 3) authoring.Mistake("Layers", "there are no more than 3");
//   }
//
// All objects of the file stand and are filled, none has woken. They show the meshes that the game will show, to be
// measured; other assets are missing. Whatever a hook changes in described fields of theirs is written into the
// compiled data, so nothing of this happens in the game.
#include <functional>
#include <string>
#include <string_view>

#include "authored/node.h"
#include "object/type_info.h"

class Authoring {
 public:
  // Fills a described field that the data leaves out.
  template <class M, class V>
  void Default(M& field, V&& value) {
    if (IsLeftOut(&field)) field = std::forward<V>(value);
  }
  bool IsGiven(std::string_view field) const { return _data.Find(field); }
  // Becomes file, line and "LiquidVessel.Layers: what".
  void Mistake(std::string_view field, const std::string& what);

 private:
  friend class FieldReader;
  using Tell = std::function<void(const Node& where, std::string_view field, const std::string& what)>;
  Authoring(const Node& data, const TypeInfo& type, const void* object, Tell tell)
      : _data(data), _type(type), _object(object), _tell(std::move(tell)) {}
  bool IsLeftOut(const void* field) const;

  const Node& _data;
  const TypeInfo& _type;
  const void* _object;
  Tell _tell;
};
