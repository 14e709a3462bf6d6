#pragma once
// Undyed felt and paper of trays, in the colours of the tab that is open.
#include <string_view>

#include "assets/asset.h"

class Image;
class Texture;

// Gives the image's material this ramp. Images of one material and one ramp share a copy, so that a canvas draws them
// together. Without an image or a ramp nothing happens.
void ShowColorRamp(Ref<Image> image, std::string_view property, const Handle<Texture>& ramp);
