#include "game/serialization/serializer_assets.h"

#include "object/type.h"

TYPE(MessagePackSerializerAsset, "Vantor.Serialization.MessagePackSerializerAsset") { type.Base<Asset>(); }
TYPE(JsonSerializerAsset, "Vantor.Serialization.JsonSerializerAsset") { type.Base<Asset>(); }
