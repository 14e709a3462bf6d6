/*
 * Describes the marker component by name, with nothing beyond its base.
 */
#include "game/core/scene/editor_only.h"

#include "object/type.h"

TYPE(EditorOnly, "Vantor.Utilities.EditorOnly") { type.Base<Component>(); }
