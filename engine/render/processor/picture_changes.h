#pragma once
// Where a view differs from when it was looked at last. Nobody reports anything: all that is drawn is compared, with
// all that it is made of.
#include <vector>

#include "render/frame/camera_render.h"
#include "render/processor/fingerprint.h"
#include "render/processor/picture_parts.h"

class PictureChanges {
 public:
  // Marks them, and as many pixels around them as they reach. Tells each item of the view where on the screen it lies.
  void Find(CameraRender& view, int reach, PictureParts& changed);
  // The same for things that lie over the whole screen, without light.
  void Find(std::span<DrawItem> items, const ViewPoint& view, PictureParts& changed);

 private:
  struct Thing {
    uint64_t Look = 0;
    PixelBox Place;
  };
  void Find(std::span<DrawItem> items, std::span<const DrawItem> byHand, const ViewPoint& view, const ViewLight& light,
            Fingerprint whole, int reach, PictureParts& changed);

  uint64_t _whole = 0;  // of what concerns every pixel
  bool _wasAnew = false, _isKnown = false;
  std::vector<Thing> _things;  // in the order of drawing
  uint64_t _shadowVersion = 0;
  std::vector<uint16_t> _depths;  // of the shadow map
};
