#pragma once
#include <optional>
#include <string>

#include "object/bytes.h"

struct ProxyDescriptorList;

// The file of a layer: which things stand in it. One that is damaged or lost gives way to what the room came with, and
// to what it still names.
std::optional<ProxyDescriptorList> ReadLayerList(const std::string& name);  // none: it came with nothing
std::optional<ProxyDescriptorList> ParseLayerList(const Bytes& file);       // a FormatError if it is none
Bytes ToBytes(const ProxyDescriptorList& list);
