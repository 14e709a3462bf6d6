#pragma once
// DecalDetector: finds where stickers lie on a garment's texture, from a picture of it in which each place is painted
// in a key colour. The build runs it for each cut.
#include <cmath>
#include <span>
#include <vector>

#include "data/picture.h"
#include "object/maths.h"

struct DecalDetectionSetting {
  Color DecalColour;
  float MarginOfError = 0.1f;  // for each of red, green and blue
};

struct DetectedDecal {
  int Region = 0;  // which setting's colour it has: the first that fits
  Int2 Low, High;  // the outermost pixels

  Vec2 Position(const Picture& in) const {
    return {float(Low.x + High.x) * 0.5f / float(in.Width), float(Low.y + High.y) * 0.5f / float(in.Height)};
  }
  // For one that is more than a pixel wide and high.
  Vec2 TextureScale(const Picture& in) const {
    return {float(in.Width) / float(High.x - Low.x), float(in.Height) / float(High.y - Low.y)};
  }
};

class DecalDetector {
 public:
  // By region, and then as their first pixels come, the lowest row first. The picture has four channels.
  static std::vector<DetectedDecal> Detect(const Picture& picture, std::span<const DecalDetectionSetting> settings) {
    std::vector<int> regions(size_t(picture.Width * picture.Height));
    for (size_t i = 0; i < regions.size(); ++i) regions[i] = RegionOf(&picture.Pixels[i * 4], settings);
    std::vector<DetectedDecal> found;
    for (int region = 0; region < int(settings.size()); ++region)
      for (int first = 0; first < int(regions.size()); ++first)
        if (regions[size_t(first)] == region) Gather(regions, picture.Width, first, found);
    return found;
  }

 private:
  static constexpr int FewestPixels = 5, Taken = -1;

  static int RegionOf(const uint8_t* pixel, std::span<const DecalDetectionSetting> settings) {
    for (size_t i = 0; i < settings.size(); ++i) {
      const auto& [key, margin] = settings[i];
      const auto fits = [margin = margin](uint8_t value, float wanted) {
        return std::abs(float(value) / 255 - wanted) <= margin;
      };
      if (fits(pixel[0], key.R) && fits(pixel[1], key.G) && fits(pixel[2], key.B)) return int(i);
    }
    return Taken;
  }

  // All that hangs together with a pixel, also across gaps of two.
  static void Gather(std::vector<int>& regions, int width, int first, std::vector<DetectedDecal>& found) {
    const int region = regions[size_t(first)], height = int(regions.size()) / width;
    const Int2 start(first % width, first / width);
    DetectedDecal decal{region, start, start};
    std::vector<Int2> group{start};
    regions[size_t(first)] = Taken;
    for (size_t next = 0; next < group.size(); ++next) {
      const Int2 from = group[next];
      decal.Low = glm::min(decal.Low, from);
      decal.High = glm::max(decal.High, from);
      for (int y = std::max(from.y - 3, 0); y <= std::min(from.y + 3, height - 1); ++y)
        for (int x = std::max(from.x - 3, 0); x <= std::min(from.x + 3, width - 1); ++x) {
          int& other = regions[size_t(y * width + x)];
          if (other != region || std::min(std::abs(x - from.x), std::abs(y - from.y)) > 1) continue;
          other = Taken;
          group.push_back({x, y});
        }
    }
    if (int(group.size()) >= FewestPixels) found.push_back(decal);
  }
};
