#include "render/screenshot.h"

#include <vector>

#include "data/files.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "render/screen.h"

static std::vector<std::string> s_wanted;
static const EnginePart s_part(
    60, [] {}, [] { s_wanted.clear(); });

void Screen::Save(std::string file) { s_wanted.push_back(std::move(file)); }

// Encoding takes longer than a frame can spare; files are queued on the main thread.
void Screenshots::Take() {
  for (const std::string& file : s_wanted) {
    std::string path = Files::JoinInside(Files::Path(Folder::Persistent), file);
    RunInBackground([picture = Screen::Read(), path] {
      Post([path, png = EncodePicture(picture, PictureFormat::Png)] { Files::WriteAsync(path, png); });
    });
  }
  s_wanted.clear();
}
