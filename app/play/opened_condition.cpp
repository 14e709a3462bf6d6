// opened "example.org" == 1: pages and links with all these texts that were opened outside of the game
#include "app/play/comparison.h"
#include "app/play/player.h"
#include "device/recording_host.h"

namespace {
const PlayCondition s_opened("opened", [](Words& words) -> Check {
  std::vector<std::string> texts;
  while (words.Peek() && words.Peek()->IsQuoted) texts.push_back(words.Next("a text").Text);
  return [texts, comparison = Comparison::Read(words)](Player&) {
    int count = 0;
    std::string last = "nothing";
    for (const std::string& call : RecordingHost::Current().Calls) {
      if (!call.starts_with("Links.Open ") && !call.starts_with("WebPages.Open ")) continue;
      last = call.substr(call.find(' ') + 1);
      count += std::ranges::all_of(texts, [&](const std::string& text) { return last.find(text) != last.npos; });
    }
    return Finding{comparison.Holds({std::to_string(count)}),
                   "there are " + std::to_string(count) + "; the last of all was " + last};
  };
});
}  // namespace
