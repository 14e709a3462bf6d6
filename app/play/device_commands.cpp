// network off                         slow, on
// clock +3h                           +30s, +10m, +2d
// device dpi=440                      what the device says of itself
// set name=value                      an argument of the game; what is read at the start wants a restart
// answer "OK"                         to the device's dialog
// close page                          of the web, that lies over the game
// expect asks "Yes" "No"              its buttons, in this order
// expect sent "query?" == 1           requests, datagrams and look-ups since the program was started, whose addresses
//                                     hold all these texts, unescaped
// trouble SERVER "status=500"         what the test server of that setting does from now on; "" ends it. The troubles
//                                     stand in tests/servers/README.md
#include "app/play/comparison.h"
#include "app/play/player.h"
#include "data/text.h"
#include "device/recording_host.h"
#include "net/http.h"
#include "net/network.h"
#include "net/url.h"

namespace {
const PlayCommand s_network("network", [](Words& words) -> Action {
  using enum Network::Quality;
  for (const auto& [name, quality] : {std::pair{"off", Off}, {"on", On}, {"slow", Slow}})
    if (words.Take(name)) return [quality](Player&) { Network::Pretend(quality); };
  throw ScriptError(words.Line().Place() + ": expected off, on or slow");
});

const PlayCommand s_close("close", [](Words& words) -> Action {
  words.Need("page");
  return [](Player&) { RecordingHost::Current().EndPage(); };
});

const PlayCondition s_sent("sent", [](Words& words) -> Check {
  struct Counter : Object {
    std::vector<std::string> Texts;
    int Count = 0;
    std::string Last = "nothing";

    void OnSent(Traffic, const std::string& address) {
      Last = Url::Unescape(address);
      Count += std::all_of(Texts.begin(), Texts.end(), [&](const auto& text) { return Last.find(text) != Last.npos; });
    }
  };
  const auto counter = std::make_shared<Counter>();
  while (words.Peek() && words.Peek()->IsQuoted) counter->Texts.push_back(words.Next("a text").Text);
  Network::Sent.Add(counter.get(), &Counter::OnSent);
  return [counter, comparison = Comparison::Read(words)](Player&) {
    const std::string count = std::to_string(counter->Count);
    return Finding{comparison.Holds({count}), "there are " + count + "; the last of all was " + counter->Last};
  };
});

const PlayCommand s_trouble("trouble", [](Words& words) -> Action {
  const std::string server = words.Next("a server's setting").Text;
  return [server, trouble = words.Next("a trouble").Text](Player& player) {
    const auto request = HttpRequest::Make("GET", Host::Current().Settings.Get(server) + "trouble?" + trouble);
    request->Send();
    constexpr double Patience = 20;
    player.WaitUntil([&] { return request->Outcome() != HttpOutcome::Running; }, Patience);
    if (request->Outcome() != HttpOutcome::Success) throw PlayFailure("no test server listens: " + request->Error());
  };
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

const PlayCondition s_asks("asks", [](Words& words) -> Check {
  std::string wanted;
  while (words.Peek() && words.Peek()->IsQuoted) wanted += " [" + words.Next("a button's text").Text + "]";
  return [wanted](Player&) {
    const DialogText* dialog = RecordingHost::Current().OpenDialog();
    if (!dialog) return Finding{false, "it shows no dialog"};
    std::string shown;
    for (const auto& [number, text] : dialog->Buttons) shown += " [" + text + "]";
    return Finding{shown == wanted, "its buttons are" + shown};
  };
});

const PlayCommand s_device("device", [](Words& words) -> Action {
  const Word word = words.Next("name=value");
  const std::string pair = word.IsQuoted ? word.Text : word.Shown;
  const size_t equals = pair.find('=');
  if (equals == pair.npos) throw ScriptError(words.Line().Place() + ": expected name=value, found " + pair);
  return [=](Player&) { Host::Current().Device->Fix(pair.substr(0, equals), pair.substr(equals + 1)); };
});

const PlayCommand s_set("set", [](Words& words) -> Action {
  return [pair = words.Next("name=value").Shown](Player&) { Host::Current().Settings.SetPair(pair); };
});
}  // namespace
