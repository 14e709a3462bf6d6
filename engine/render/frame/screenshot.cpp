#include "render/frame/screenshot.h"

#include <vector>

#include "data/files.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "render/screen.h"

static std::vector<std::string> s_wanted;
static const EnginePart s_screenshotPart(
    PartOrder::Screen, [] {}, [] { s_wanted.clear(); });

void Screen::Save(std::string file) { s_wanted.push_back(Files::JoinInside(Files::Path(Folder::Persistent), file)); }

// Encoding takes longer than a frame can spare; files are queued on the main thread.
void Screenshots::Take() {
  for (const std::string& path : s_wanted) {
    Picture picture = Screen::Read();
    for (size_t alpha = 3; alpha < picture.Pixels.size(); alpha += 4) picture.Pixels[alpha] = 255;  // as it is seen
    RunInBackground([picture = std::move(picture), path] {
      Post([path, png = EncodePicture(picture, PictureFormat::Png)] { Files::WriteAsync(path, png); });
    });
  }
  s_wanted.clear();
}
