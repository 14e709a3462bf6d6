#include "object/error.h"

ArgumentError::ArgumentError(std::string parameter, const std::string& message)
    : Error((message.empty() ? "Not a valid value" : message) + " (" + parameter + ")"),
      _parameter(std::move(parameter)) {}
