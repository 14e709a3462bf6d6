#pragma once
// Authored text files: JSON with comments, in which the order of keys counts and none may stand twice.
#include <optional>
#include <string_view>

#include "authored/mistakes.h"
#include "authored/node.h"
#include "object/value.h"

// None if it cannot be read at all; then, and for doubled keys, `mistakes` says why.
std::optional<Node> ParseAuthored(std::string_view text, std::string_view file, Mistakes& mistakes);

Value ToValue(const Node& node);  // without its places
