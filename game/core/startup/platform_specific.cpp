/*
 * Describes the string kind through the template's own Describe.
 */
#include "game/core/startup/platform_specific.h"

#include "object/type.h"

TYPE(PlatformSpecificString, "Vantor.Platforms.PlatformSpecificString") { PlatformSpecificString::Describe(type); }
