#include "object/used_by_code.h"

std::vector<const std::type_info*>& UsedByCode::All() {
  static std::vector<const std::type_info*> types;
  return types;
}
