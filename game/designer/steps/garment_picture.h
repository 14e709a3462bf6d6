#pragma once
// The garment alone, as it hangs on nobody: for the reward, and for the tray in which it will be found.
#include "game/characters/icons/character_capture_in_game.h"

struct ClothingDesignerContext;

// Empty without a garment or a studio.
CapturedIcon PictureOfGarment(const ClothingDesignerContext& context, IconParts parts);
CapturedIcon PictureOfDoll(const ClothingDesignerContext& context, IconParts parts);
