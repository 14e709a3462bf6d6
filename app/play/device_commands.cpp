// What happens around the game: the network, the clock, the device's questions.
#include "app/play/player.h"
#include "data/text.h"
#include "device/recording_host.h"
#include "net/network.h"

namespace {
const PlayCommand s_network("network", [](Words& words) -> Action {
  using enum Network::Quality;
  for (const auto& [name, quality] : {std::pair{"off", Off}, {"on", On}, {"slow", Slow}})
    if (words.Take(name)) return [quality](Player&) { Network::Pretend(quality); };
  throw ScriptError(words.Line().Place() + ": expected off, on or slow");
});

// "+3h", "+10m", "+2d", "+30s"
double Span(Words& words) {
  const std::string text = words.Next("a span of time").Text;
  constexpr std::pair<char, double> Units[] = {{'s', 1}, {'m', 60}, {'h', 3600}, {'d', 86400}};
  for (const auto& [unit, seconds] : Units)
    if (text.ends_with(unit))
      if (const auto number = ParseNumber(text.substr(0, text.size() - 1))) return *number * seconds;
  throw ScriptError(words.Line().Place() + ": expected a span of time such as +3h, found " + text);
}

const PlayCommand s_clock("clock", [](Words& words) -> Action {
  return [seconds = Span(words)](Player&) { Host::Current().Device->MoveClock(seconds); };
});

const PlayCommand s_answer("answer", [](Words& words) -> Action {
  return [button = words.Next("a button's text").Text](Player&) { RecordingHost::Current().Answer(button); };
});

const PlayCommand s_set("set", [](Words& words) -> Action {
  return [pair = words.Next("name=value").Shown](Player&) { Host::Current().Settings.SetPair(pair); };
});
}  // namespace
