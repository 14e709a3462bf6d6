// watch company 600                for so many seconds: what dolls do among themselves; prints a line for each of them
// expect company Talks >= 3        what was seen then, by a name in Figures
// expect company settled           nothing is left of greetings, talks and surprises that are over
#include <algorithm>
#include <cmath>
#include <set>

#include "animation/animator.h"
#include "app/play/comparison.h"
#include "app/play/player.h"
#include "audio/audio.h"
#include "data/text.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/characters/character_instance.h"
#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/tagged_locator.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/conversation.h"
#include "game/stage_characters/doll_voice.h"
#include "physics/physics.h"
#include "render/renderer.h"

namespace {
const TaggedSceneObjectLocator s_dolls;

template <class F>
void ForEachDoll(F visit) {
  s_dolls.ForEach(CharacterTags::Character, [&](Ref<SceneObject> object) {
    const auto doll = object->GetComponent<CharacterReactionHandler>();
    if (doll && doll->IsActiveAndEnabled() && doll->Character().CharacterInstance()) visit(*doll);
  });
}

float MouthOf(const ICharacterInstance& doll) {
  float open = 0;
  for (const Ref<Renderer>& part : doll.Renderers())
    if (const auto face = part.As<SkinnedMeshRenderer>())
      open = std::max({open, face->Morph("open"), face->Morph("surprised") - 0.5f});
  return open;
}

// What it plays above its waist; empty: nothing in company.
NameHash GestureOf(const Animator& body) {
  const int layer = body.FindLayer("Reactions");
  const StateInfo next = body.NextState(layer), state = next ? next : body.CurrentState(layer);
  return state.Length > 0 ? state.Path : NameHash();
}

struct Figures {
  int Talks = 0, Breaks = 0;  // of the doll that had the fewest
  double TalkingShare = 0;    // of the time, of the doll that talked most
  int Topics = 0, TalksThroughWalls = 0, TalksHeardAtOnce = 0;
  double VoicesShare = 0;  // of the time
  double VoicesOff = 0;    // seconds at most between a mouth that opens and its sound
  double Of(const std::string& name) const {
    const std::map<std::string, double> all{{"Talks", Talks},
                                            {"Breaks", Breaks},
                                            {"TalkingShare", TalkingShare},
                                            {"Topics", Topics},
                                            {"TalksThroughWalls", TalksThroughWalls},
                                            {"TalksHeardAtOnce", TalksHeardAtOnce},
                                            {"VoicesShare", VoicesShare},
                                            {"VoicesOff", VoicesOff}};
    const auto found = all.find(name);
    if (found == all.end()) throw PlayFailure("nobody counts " + name);
    return found->second;
  }
};
Figures s_seen;

class CompanyWatch {
 public:
  explicit CompanyWatch(Player& player) : _player(player) {
    const auto audio = CoreServices::Get<IAudioService>();
    _voices = audio ? audio->GetMixerGroup("VOMaster") : nullptr;
  }

  Figures Watch(double seconds) {
    const double end = Audio::Now() + seconds;
    while (Audio::Now() < end) {
      Audio::StartCapture(_voices);
      const double began = Audio::Now();
      _player.Frame();
      Listen(Audio::StopCapture(), began);
      _talksHeard.clear();
      ForEachDoll([&](CharacterReactionHandler& doll) { LookAt(doll, Audio::Now() - began); });
      _figures.TalksHeardAtOnce = std::max(_figures.TalksHeardAtOnce, int(_talksHeard.size()));
    }
    return Sum(seconds);
  }

 private:
  struct Seen {
    std::string State;
    int Talks = 0, Breaks = 0, Phrases = 0;
    double Talking = 0, Off = 0, OffAt = 0;
    // The phrase that it is at.
    NameHash Gesture;
    int Said = 0;
    double MouthShut = 0, MouthOpened = 0, Sounded = 0;  // it has opened between two pictures
  };

  void LookAt(CharacterReactionHandler& doll, double frame) {
    const Ref<ICharacterInstance> body = doll.Character().CharacterInstance();
    Seen& seen = _dolls[body->ID()];
    const std::string state = doll.Character().StateName(), before = std::exchange(seen.State, state);
    if (state == "CharacterConversationState" && doll.Talk) {
      seen.Talking += frame;
      if (state != before) BeginTalk(doll, seen);
      if (!doll.Talk->IsOver()) _topics.insert(doll.Talk->CurrentTopic());
      if (doll.Talk->IsHeard.value_or(false)) _talksHeard.insert(doll.Talk.get());
    }
    if (state == "CharacterIdleBreakState" && state != before) ++seen.Breaks;
    ReadLips(doll, *body, seen, frame);
  }
  void BeginTalk(const CharacterReactionHandler& doll, Seen& seen) {
    ++seen.Talks;
    const auto& [one, other] = doll.Talk->Participants;
    const Vec3 from = one->EyesLookAtPosition(), way = other->EyesLookAtPosition() - from;
    if (Physics::Raycast({from, way}, {HouseLayers::Walls, Triggers::Skip}, glm::length(way)))
      ++_figures.TalksThroughWalls;
  }

  void ReadLips(const CharacterReactionHandler& doll, const ICharacterInstance& body, Seen& seen, double frame) {
    constexpr float Parted = 0.04f;
    const auto voice = doll.GetComponent<DollVoice>();
    if (!voice || !body.GetAnimator()) return;
    const NameHash gesture = GestureOf(*body.GetAnimator());
    if (std::exchange(seen.Gesture, gesture) != gesture) seen.MouthOpened = seen.Sounded = 0;
    if (gesture == NameHash()) return;
    const bool isSilent = doll.Talk && !doll.Talk->IsHeard.value_or(false);
    if (std::exchange(seen.Said, voice->SaidSoFar()) != voice->SaidSoFar() && !isSilent) _speaker = &seen;
    if (seen.MouthOpened > 0 || MouthOf(body) < Parted) return;
    seen.MouthOpened = Audio::Now();
    seen.MouthShut = seen.MouthOpened - frame;
    Compare(seen);
  }
  // A phrase begins where it was silent.
  void Listen(const std::vector<float>& heard, double began) {
    constexpr float Audible = 0.0005f;
    constexpr double Pause = 0.12;
    const bool isNarrator = !VoiceoverManager::IsInstanceNull() && VoiceoverManager::Instance().IsPlaying();
    const auto first = std::ranges::find_if(heard, [](float sample) { return std::abs(sample) > Audible; });
    if (first == heard.end()) return;
    const double now = began + double(first - heard.begin()) / 2 / 48000;
    const bool isNew = now - std::exchange(_lastHeard, Audio::Now()) > Pause;
    Seen* speaker = std::exchange(_speaker, nullptr);  // who begins in another voice has no beginning to be heard
    if (isNarrator) return;
    _voiced += Audio::Now() - began;
    if (!isNew || !speaker) return;
    speaker->Sounded = now;
    Compare(*speaker);
  }
  void Compare(Seen& seen) const {
    if (seen.MouthOpened == 0 || seen.Sounded == 0) return;
    ++seen.Phrases;
    const double off = seen.Sounded - std::clamp(seen.Sounded, seen.MouthShut, seen.MouthOpened);
    if (std::abs(off) <= std::abs(seen.Off)) return;
    seen.Off = off;
    seen.OffAt = Audio::Now() - _began;
  }

  Figures Sum(double seconds) {
    _figures.Talks = _figures.Breaks = _dolls.empty() ? 0 : INT_MAX;
    for (const auto& [name, seen] : _dolls) {
      _figures.Talks = std::min(_figures.Talks, seen.Talks);
      _figures.Breaks = std::min(_figures.Breaks, seen.Breaks);
      _figures.TalkingShare = std::max(_figures.TalkingShare, seen.Talking / seconds);
      _figures.VoicesOff = std::max(_figures.VoicesOff, std::abs(seen.Off));
      std::printf("%-10s %2d talks, %3.0f %% of the time; %2d breaks; %2d phrases, %+4.0f ms off at %.1f s\n",
                  name.c_str(), seen.Talks, 100 * seen.Talking / seconds, seen.Breaks, seen.Phrases, 1000 * seen.Off,
                  seen.OffAt);
    }
    _figures.Topics = int(_topics.size());
    _figures.VoicesShare = _voiced / seconds;
    std::printf("%d pictures; voices %.0f %% of the time\n", _figures.Topics, 100 * _figures.VoicesShare);
    return _figures;
  }

  Player& _player;
  Ref<AudioGroup> _voices;
  std::map<std::string, Seen> _dolls;
  std::set<int> _topics;
  std::set<const Conversation*> _talksHeard;  // in this frame
  Seen* _speaker = nullptr;                   // whose sound is to come
  double _began = Audio::Now(), _lastHeard = -1, _voiced = 0;
  Figures _figures;
};

const PlayCommand s_watch("watch", [](Words& words) -> Action {
  words.Need("company");
  const double seconds = words.Number();
  return [seconds](Player& player) {
    if (player.IsListening()) throw PlayFailure("a film or recording takes all that is heard");
    s_seen = CompanyWatch(player).Watch(seconds);
  };
});

// Empty: nothing.
std::string WhatIsLeftAt(const CharacterReactionHandler& doll) {
  const Ref<ICharacterInstance> body = doll.Character().CharacterInstance();
  const std::string state = doll.Character().StateName();
  if (state == "CharacterConversationState" || state == "CharacterGreetingsState" ||
      state == "CharacterReactionState" || state == "CharacterRotateState")
    return {};  // something new
  if (doll.Talk) return "still thinks of a talk";
  const Ref<SceneObject> bubble = doll.OwnObject().Find("Talk/Pop");
  if (bubble && bubble->LocalScale().x > 0.01f) return "has its bubble up";
  if (std::abs(body->Root()->LocalRotation().w) < 0.9999f) return "is turned";
  const Ref<Animator> animator = body->GetAnimator();
  if (animator->GetBool("IsChestTurned")) return "has its chest turned";
  if (GestureOf(*animator) != NameHash()) return "waves in the air";
  return {};
}

const PlayCondition s_company("company", [](Words& words) -> Check {
  if (words.Take("settled"))
    return [](Player&) {
      std::string left;
      ForEachDoll([&](const CharacterReactionHandler& doll) {
        const std::string trace = WhatIsLeftAt(doll);
        if (!trace.empty()) left += doll.Character().CharacterInstance()->ID() + " " + trace + " ";
      });
      return Finding{left.empty(), left};
    };
  const std::string name = words.Next("a figure").Text;
  return [name, comparison = Comparison::Read(words)](Player&) {
    const std::string was = FixedText(s_seen.Of(name), 3);
    return Finding{comparison.Holds({was}), "it is " + was};
  };
});
}  // namespace
