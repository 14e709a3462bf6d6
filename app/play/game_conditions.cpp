// save "IsIntroVideoCompleted" 1                a whole number: a profile that has come further, or not so far
// expect saved "IsIntroVideoCompleted" == 1
// expect account "MusicEnabled" == 0            what the family's account has, or "nothing"
// expect configured "RTAFireTime" == 10         a value of the configuration "Configurations", as it holds now
// expect updates == 2                           how many contents it has had since the program was started
// expect event "EnterRoom" room_name=kitchen    such a one was sent since then
// expect reported "EnterRoom" == 2              how often
// expect property "TOTAL_PLAYTIME_MIN" == 2     of the player, as it is reported now
// expect reports harmless                       they hold nothing but codes, numbers and names of our own
// reports                                       lists all that was sent
#include <algorithm>
#include <cstring>
#include <set>

#include "app/play/comparison.h"
#include "app/play/player.h"
#include "data/json.h"
#include "data/text.h"
#include "device/recording_host.h"
#include "game/persistence/cloud/cloud_configuration.h"
#include "game/persistence/configurations/configuration_manager.h"
#include "game/persistence/saves/save_manager.h"
#include "game/persistence/saves/user_data_manager.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "game/telemetry/vantor_telemetry.h"
#include "net/http.h"

namespace {
// A value of another kind reads as the default.
template <class T>
std::optional<T> Saved(const std::string& key, T oneDefault, T another) {
  // Load gives no sign that a key is missing, so it is asked twice with different defaults. A
  // stored value comes back the same both times; a missing one comes back as each default in turn.
  // A stored 0 gives 0 and 0 and counts as saved, a missing number gives 0 and 1 and does not. The
  // two defaults must therefore differ.
  const T value = SaveManager::Instance().Load(key, oneDefault);
  return value == T(SaveManager::Instance().Load(key, another)) ? std::optional(value) : std::nullopt;
}

const PlayCondition s_saved("saved", [](Words& words) -> Check {
  const std::string key = words.Next("a saved key").Text;
  // The comparison is read here, while the script is being read, and not when the check runs. It
  // must come after the key, since both take their words from the same line in order.
  return [key, comparison = Comparison::Read(words)](Player&) {
    std::string value;
    // The kinds are tried in turn, whole number, decimal, text, and the first under which both
    // loads agree supplies the text to compare.
    if (const auto number = Saved<int32_t>(key, 0, 1)) {
      value = std::to_string(*number);
    } else if (const auto decimal = Saved<float>(key, 0, 1)) {
      value = NumberText(*decimal);
    } else if (const auto text = Saved<std::string>(key, "0", "1")) {
      value = *text;
    } else {
      return Finding{false, "nothing is saved under that key"};
    }
    return Finding{comparison.Holds({value}), "it is " + value};
  };
});

const PlayCondition s_account("account", [](Words& words) -> Check {
  const std::string key = words.Next("a saved key").Text;
  return [key, comparison = Comparison::Read(words)](Player& player) {
    const auto request = HttpRequest::Make("GET", Host::Current().Settings.Get("account_server") + "saved?userId=" +
                                                      CloudUserData::Instance().PublicId() + "&key=" + key);
    request->Send();
    constexpr double Patience = 20;
    player.WaitUntil([&] { return request->Outcome() != HttpOutcome::Running; }, Patience);
    // A request that is still running when the wait is over fails here too, so a silent server is
    // never taken for a value.
    if (request->Outcome() != HttpOutcome::Success) throw PlayFailure("no account server listens: " + request->Error());
    const std::string value(AsText(request->Reply()));
    return Finding{comparison.Holds({value}), "it is " + value};
  };
});

const PlayCommand s_save("save", [](Words& words) -> Action {
  const std::string key = words.Next("a saved key").Text;
  // The number is read with the script and cut to a whole one, because it is saved as an int32_t,
  // the kind that the saved condition tries first.
  return [key, value = int32_t(words.Number())](Player&) { SaveManager::Instance().Save(key, value); };
});

const PlayCondition s_configured("configured", [](Words& words) -> Check {
  const std::string key = words.Next("a setting's key").Text;
  return [key, comparison = Comparison::Read(words)](Player&) {
    // A missing key reads as "absent", so a script can expect that word too.
    const std::string value = ConfigurationManager::Instance().GetStringValue(key, "absent");
    return Finding{comparison.Holds({value}), "it is " + value};
  };
});

const PlayCondition s_updates("updates", [](Words& words) -> Check {
  struct Counter : Object {
    int Count = 0;
    void OnUpdated() { ++Count; }
  };
  // Counting starts when the script is read, so updates before the condition is first asked are
  // included. The event gets only a bare pointer; the check shares ownership of the counter and so
  // keeps it alive as long as the check itself. Each use of the condition has its own counter.
  const auto counter = std::make_shared<Counter>();
  ConfigurationManager::OnConfigManagerInitialized.Add(counter.get(), &Counter::OnUpdated);
  return [counter, comparison = Comparison::Read(words)](Player&) {
    const std::string count = std::to_string(counter->Count);
    return Finding{comparison.Holds({count}), "there were " + count};
  };
});

// What the game reports, whether or not a service takes it.
struct Reports : Object, IEventHandler {
  std::set<std::string> Names;
  void OnEventLogged(const std::string& name, const TelemetryParameters&) override { Names.insert(name); }

  // Called for the message when no sent event matches. It tells apart three cases: the game never
  // reported the name, a service would take it, or none of the services lists it.
  std::string WhyNotSent(const std::string& name) const {
    if (!Names.contains(name)) return "no such event was sent";
    const auto& services = TelemetryServiceManager::ListOfServices();
    const bool isListed = std::ranges::any_of(services, [&](auto& service) { return service->CanLogEvent(name); });
    return isListed ? "it was reported, but not sent" : "it was reported, but not listed in Configs/Amplitude.json";
  }
};

const PlayCondition s_event("event", [](Words& words) -> Check {
  const auto reports = std::make_shared<Reports>();
  // The handler is added while the script is read, so that it hears events from before the check
  // runs. It is handed over as a bare pointer; the check's copy of the shared pointer keeps it
  // alive.
  VantorTelemetry::AddEventHandler(reports.get());
  const std::string name = words.Next("an event's name").Text;
  ValueMap wanted;
  while (words.Peek()) {
    const Word& word = *words.Peek();
    // A word with a colon arrives split into prefix and text, so it is joined again before the
    // equals sign is looked for: prefix "a=b" and text "c" give "a=b:c".
    const std::string pair = word.Prefix.empty() ? word.Text : word.Prefix + ":" + word.Text;
    const size_t equals = pair.find('=');
    // A word without an equals sign ends the pairs and is left unread. The pair is split at its
    // first equals sign, so "a=b=c" means the key "a" with the value "b=c".
    if (equals == pair.npos) break;
    wanted.Set(pair.substr(0, equals), pair.substr(equals + 1));
    words.Next("key=value");
  }
  return [=](Player&) {
    std::string found = reports->WhyNotSent(name);
    // One matching event among all those recorded is enough, wherever it stands. If none matches,
    // the message shows the latest of that name, as each one overwrites the text before it.
    for (const auto& [event, properties] : RecordingHost::Current().Events) {
      if (event != name) continue;
      // Further properties of the event do not matter, but a wanted one that is missing fails.
      // Without any pairs this is true of every event with the right name.
      const bool hasAll = std::all_of(wanted.begin(), wanted.end(), [&properties = properties](const auto& pair) {
        const Value* value = properties.Find(*pair.first.template Get<std::string>());
        return value && *value == pair.second;
      });
      if (hasAll) return Finding{true, "it was sent: " + WriteJson(properties)};
      found = "the last one had " + WriteJson(properties);
    }
    return Finding{false, found};
  };
});

const PlayCondition s_reported("reported", [](Words& words) -> Check {
  const std::string name = words.Next("an event's name").Text;
  return [name, comparison = Comparison::Read(words)](Player&) {
    const auto& events = RecordingHost::Current().Events;
    // Counts what the recording host has received, so an event that was reported but not sent does
    // not add to it.
    const auto count = std::ranges::count(events, name, [](const auto& event) { return event.first; });
    return Finding{comparison.Holds({std::to_string(count)}), "it was sent " + std::to_string(count) + " times"};
  };
});

const PlayCondition s_property("property", [](Words& words) -> Check {
  const std::string key = words.Next("a property's key").Text;
  return [key, comparison = Comparison::Read(words)](Player&) {
    const std::string value = TelemetryServiceManager::GetUserProperty(key).value_or("absent");
    return Finding{comparison.Holds({value}), "it is " + value};
  };
});

// What could be a name that somebody has typed, a sentence, or a number by which a device is known.
bool IsPrivate(const std::string& text) {
  const auto isOfCode = [](char c) { return std::isalnum(uint8_t(c)) || std::strchr("_-.,:/% ", c); };
  // A gate's question such as "7 + 5 = ?" has four spaces and signs that codes lack, so it would
  // pass for a sentence without this exception.
  const bool isSum = text.ends_with("= ?") && text.find_first_not_of("0123456789 +-x=?") == text.npos;  // of a gate
  // Two spaces are still allowed, three are not: "one two three" passes, "one two three four" does
  // not. A single character outside the list, such as an apostrophe, is also enough.
  const bool isSentence = !isSum && (std::ranges::count(text, ' ') > 2 || !std::ranges::all_of(text, isOfCode));
  size_t digits = 0, most = 0;
  // Finds the longest run of hexadecimal digits. A hyphen neither adds to the run nor breaks it,
  // so a UUID counts as one run of 32; any other character starts again at 0. Twelve digits still
  // pass, thirteen do not.
  for (const char c : text)
    most = std::max(most, digits = std::isxdigit(uint8_t(c)) ? digits + 1 : c == '-' ? digits : 0);
  return isSentence || most > 12 || text.find(VantorUserData::Instance().PrivateId()) != text.npos;
}

const PlayCondition s_reports("reports", [](Words& words) -> Check {
  words.Need("harmless");
  return [](Player&) {
    for (const auto& [event, values] : RecordingHost::Current().Events)
      for (const auto& [name, value] : values)
        if (const auto* text = value.Get<std::string>(); text && IsPrivate(*text))
          return Finding{false, event + " tells " + WriteJson(values)};
    // These are sent beside the events and not within them, so they need a pass of their own.
    for (const auto& [key, value] : TelemetryServiceManager::UserProperties())
      if (IsPrivate(value)) return Finding{false, key + " is \"" + value + "\""};
    return Finding{true, "nothing else was reported"};
  };
});

const PlayCommand s_list("reports", [](Words&) -> Action {
  return [](Player&) {
    for (const auto& [event, values] : RecordingHost::Current().Events)
      std::printf("%s %s\n", event.c_str(), WriteJson(values).c_str());
    for (const auto& [key, value] : TelemetryServiceManager::UserProperties())
      std::printf("%s = %s\n", key.c_str(), value.c_str());
  };
});
}  // namespace
