#include "animation/clip_text.h"

#include <algorithm>
#include <charconv>

#include "animation/ease.h"
#include "object/field_path.h"
#include "object/type_info.h"

namespace {
class Reader {
 public:
  explicit Reader(Mistakes& mistakes) : _mistakes(mistakes) {}

  ClipSource Read(const Node& text) {
    for (const Node::Entry& entry : text.Entries()) {
      if (entry.Key == "wrap") {
        _clip.Wrap = Member<WrapMode>(entry.Value).value_or(WrapMode::Default);
      } else if (entry.Key == "length") {
        _clip.Length = Number(entry.Value);
      } else if (entry.Key == "events") {
        for (const Node& event : entry.Value.Items()) ReadEvent(event);
      } else if (entry.Key == "tracks") {
        for (const Node::Entry& object : entry.Value.Entries()) ReadObject(object.Key, object.Value);
      } else if (entry.Key != "id") {
        Wrong(entry.Value, "a clip has no \"" + entry.Key + '"');
      }
    }
    for (const KeyTrack& track : _clip.Tracks) _clip.Length = std::max(_clip.Length, track.Times.back());
    for (const ClipEvent& event : _clip.Events) _clip.Length = std::max(_clip.Length, event.Time);
    return std::move(_clip);
  }

 private:
  struct Key {
    float Time;
    const Node* Value;
  };
  struct Keys {
    Ease Along = Ease::Linear;
    std::vector<Key> All;
  };

  void Wrong(const Node& where, std::string what) { _mistakes.Add(where, std::move(what)); }
  float Number(const Node& node) {
    if (!node.Number()) Wrong(node, "expected a number, got " + node.Shown());
    return float(node.Number().value_or(0));
  }
  template <class E>
  std::optional<E> Member(const Node& node) {
    const TypeInfo& type = Types::Of(typeid(E));
    const auto member = type.FindMember(node.Text());
    if (!member) Wrong(node, "there is no " + std::string(type.Name()) + " called " + node.Shown());
    return member ? std::optional(E(*member)) : std::nullopt;
  }

  void ReadEvent(const Node& event) {
    const Node *time = event.Find("time"), *call = event.Find("call"), *with = event.Find("with");
    if (!time || !call) return Wrong(event, "an event needs \"time\" and \"call\"");
    ClipEvent& added = _clip.Events.emplace_back(ClipEvent{Number(*time), std::string(call->Text()), {}});
    if (!with) return;
    if (const int64_t* whole = with->As<int64_t>()) {
      added.Argument = int32_t(*whole);
    } else if (const double* real = with->As<double>()) {
      added.Argument = float(*real);
    } else {
      added.Argument = with->Text();
    }
  }

  void ReadObject(const std::string& path, const Node& tracks) {
    for (const Node::Entry& entry : tracks.Entries()) {
      if (entry.Key == "position") {
        AddVectors({path, ClipTarget::Position}, entry.Value);
      } else if (entry.Key == "scale") {
        AddVectors({path, ClipTarget::Scale}, entry.Value);
      } else if (entry.Key == "rotation") {
        AddVectors({path, ClipTarget::Rotation}, entry.Value);
      } else if (entry.Key == "active") {
        AddNumbers({path, ClipTarget::Active}, entry.Value, 0);
      } else if (entry.Key == "morphs") {
        for (const Node::Entry& morph : entry.Value.Entries())
          AddNumbers({path, ClipTarget::Morph, "", morph.Key}, morph.Value, 0);
      } else {
        AddField(path, entry);
      }
    }
  }

  // "Light.Tint": one track for each of its numbers.
  void AddField(const std::string& path, const Node::Entry& entry) {
    const size_t dot = entry.Key.find('.');
    const TypeInfo* type = Types::Find(entry.Key.substr(0, dot));
    const std::string field = dot == std::string::npos ? "" : entry.Key.substr(dot + 1);
    const auto known = type ? FieldPath::Find(*type, field) : std::nullopt;
    const std::string ambiguity = Types::Ambiguity(entry.Key.substr(0, dot));
    if (!ambiguity.empty()) return Wrong(entry.Value, ambiguity);
    if (!known) return Wrong(entry.Value, '"' + entry.Key + "\" is nothing that a clip can drive");
    if (known->Count() == 1)
      return AddNumbers({path, ClipTarget::Field, std::string(type->FullName()), field}, entry.Value, 0);
    for (const auto& parts : {std::array{"x", "y", "z", "w"}, {"r", "g", "b", "a"}, {"x", "y", "width", "height"}}) {
      const auto isPart = [&](size_t i) { return FieldPath::Find(*type, field + "." + parts[i]).has_value(); };
      if (!isPart(0) || !isPart(known->Count() - 1)) continue;
      for (size_t i = 0; i < known->Count(); ++i)
        AddNumbers({path, ClipTarget::Field, std::string(type->FullName()), field + "." + parts[i]}, entry.Value, i);
      return;
    }
  }

  Keys ReadKeys(const Node& track) {
    Keys keys;
    for (const Node::Entry& entry : track.Entries()) {
      if (entry.Key == "ease") {
        keys.Along = Member<Ease>(entry.Value).value_or(Ease::Linear);
        continue;
      }
      float time = 0;
      const auto [end, error] = std::from_chars(entry.Key.data(), entry.Key.data() + entry.Key.size(), time);
      if (error != std::errc() || end != entry.Key.data() + entry.Key.size() || time < 0)
        Wrong(entry.Value, "expected seconds, got \"" + entry.Key + '"');
      if (!keys.All.empty() && keys.All.back().Time >= time) Wrong(entry.Value, "keys must stand in the order of time");
      keys.All.push_back({time, &entry.Value});
    }
    if (keys.All.empty()) Wrong(track, "a track needs keys: { \"0\": ..., \"0.5\": ... }");
    return keys;
  }

  void AddNumbers(ClipTarget target, const Node& track, size_t part) {
    const Keys keys = ReadKeys(track);
    std::vector<Vec4> values;
    bool isSwitch = false;
    for (const Key& key : keys.All) {
      const Node::List& items = key.Value->Items();
      const Node& value = items.empty() ? *key.Value : items[std::min(part, items.size() - 1)];
      const bool* on = value.As<bool>();
      isSwitch |= on != nullptr;
      values.emplace_back(on                              ? float(*on)
                          : value.Text().starts_with('#') ? ColorPart(value, part)
                                                          : Number(value),
                          0, 0, 0);
    }
    Add(std::move(target), keys, values, isSwitch);
  }

  float ColorPart(const Node& value, size_t part) {
    uint32_t bits = 255;
    const std::string_view text = value.Text();
    if (text.size() <= 1 + 2 * part) return 1;  // no alpha
    const char* const digits = text.data() + 1 + 2 * part;
    const auto [end, error] = std::from_chars(digits, digits + 2, bits, 16);
    if (error != std::errc() || end != digits + 2) Wrong(value, "expected a colour, got " + value.Shown());
    return float(bits) / 255;
  }

  void AddVectors(ClipTarget target, const Node& track) {
    const Keys keys = ReadKeys(track);
    std::vector<Vec4> values;
    for (const Key& key : keys.All) {
      Vec4& value = values.emplace_back(0);
      if (key.Value->Items().size() != 3) Wrong(*key.Value, "expected [x, y, z], got " + key.Value->Shown());
      for (size_t i = 0; i < std::min<size_t>(key.Value->Items().size(), 3); ++i)
        value[int(i)] = Number(key.Value->Items()[i]);
    }
    Add(std::move(target), keys, values, false);
  }

  // Angles are mixed as they are written, so that a wheel may turn several times. So these, and all that has an ease,
  // are drawn as often as a clip is sampled.
  void Add(ClipTarget target, const Keys& keys, const std::vector<Vec4>& values, bool isSwitch) {
    if (keys.All.empty()) return;
    const bool isTurn = target.What == ClipTarget::Rotation;
    KeyTrack track{std::move(target), isSwitch, {}, {}};
    const auto add = [&](float time, Vec4 value) {
      if (isTurn) {
        const Quat turn = FromAngles(Vec3(value));
        value = {turn.x, turn.y, turn.z, turn.w};
      }
      track.Times.push_back(time);
      track.Values.push_back(value);
    };
    add(keys.All[0].Time, values[0]);
    for (size_t i = 1; i < keys.All.size(); ++i) {
      const float from = keys.All[i - 1].Time, span = keys.All[i].Time - from;
      const int steps = !isSwitch && (isTurn || keys.Along != Ease::Linear)
                            ? std::max(int(span * ClipTracks::SamplesPerSecond + 0.5f), 1)
                            : 1;
      for (int step = 1; step <= steps; ++step) {
        const float share = float(step) / float(steps);
        add(from + span * share, glm::mix(values[i - 1], values[i], Eased(keys.Along, share)));
      }
    }
    _clip.Tracks.push_back(std::move(track));
  }

  Mistakes& _mistakes;
  ClipSource _clip;
};
}  // namespace

ClipSource ReadClipText(const Node& text, Mistakes& mistakes) { return Reader(mistakes).Read(text); }
