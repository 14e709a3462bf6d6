#pragma once
// Tones of a colour, for schemes that grow from one. Amounts are from 0 to 1; hue and saturation stay.
#include "object/maths.h"

Color Darkened(Color color, float amount);
Color Lightened(Color color, float amount);
Color Inverted(Color color);  // its alpha stays
