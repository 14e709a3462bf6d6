#include "scene/component_class.h"

#include "object/type_info.h"
#include "scene/component.h"

static constexpr uint32_t AllCallbacks = ~0u;

std::vector<std::unique_ptr<ComponentClass>> ComponentClass::s_all;

const ComponentClass& ComponentClass::Register(const std::type_info& type, uint32_t callbacks, Maker make) {
  ComponentClass& known = const_cast<ComponentClass&>(Of(Types::Of(type)));
  known._callbacks = callbacks;
  known._make = make;
  return known;
}

const ComponentClass& ComponentClass::Of(const TypeInfo& type) {
  static std::vector<ComponentClass*> s_byType;
  const size_t place = size_t(type.Index());
  if (place >= s_byType.size()) s_byType.resize(place + 1);
  if (!s_byType[place]) {
    ComponentClass& added = *s_all.emplace_back(new ComponentClass);
    added._type = &type;
    added._callbacks = type.IsConcrete() ? type.Callbacks() : AllCallbacks;  // those of Component do nothing
    added._order = type.Order();
    added._index = uint16_t(s_all.size() - 1);
    s_byType[place] = &added;
  }
  return *s_byType[place];
}

const ComponentClass& ComponentClass::Of(const Component& component) { return *s_all[component._class]; }

std::unique_ptr<Component> ComponentClass::Make() const { return _make ? _make() : _type->Make<Component>(); }

const Object& ComponentTest::AsObject(const Component& component) { return component; }

int32_t ComponentTest::FindOffset(Component& component) const {
  void* found = _cast(component);
  return found ? int32_t(static_cast<char*>(found) - reinterpret_cast<char*>(&component)) : IsNone;
}
