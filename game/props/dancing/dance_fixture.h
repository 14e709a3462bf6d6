#pragma once
// For tests: a dance floor with two songs of two moves, with the room's real mixer, and dolls to dance on it.
//
//   DanceFixture dance;
//   dance.Floor->SetActive(true);
//   dance.Tap();                                                    // the first song
//   dance.Place("Place").AddAttachment(*dance.MakeDoll().GetComponent<Attachment>());
#include "animation/animator.h"
#include "animation/controller_fixture.h"
#include "audio/audio.h"
#include "audio/audio_fixture.h"
#include "audio/mixer.h"
#include "data/files.h"
#include "game/audio_video/service/mixer_audio_service.h"
#include "game/characters/built_doll_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/set_field_fixture.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachment.h"
#include "game/props/dancing/boltessa_music_player.h"
#include "game/scene/composites/state_toggle.h"
#include "game/stage_characters/character_handler.h"

struct DanceFixture {
  static constexpr double Move = 4;  // seconds
  AudioFixture Sound;
  Mistakes None;
  const Handle<AudioMixer> Mixer =
      AudioMixer::Make("main", *ParseAuthored(*Files::ReadText("assets/sounds/main.mixer.json"), "", None));
  AudioService& Service = AudioService::Create({Mixer});
  ControllerFixture Clips;
  std::vector<std::unique_ptr<BuiltDoll>> Built;
  Ref<SceneObject> Floor;

  DanceFixture() {
    CoreServices::Set<IAudioService>(Service);
    for (const Handle<AnimationClip>& clip : ControllerFixture::DollClips())
      if (clip->Name() == "Swaying") Clips.Add(clip);
    Floor = MakeFloor();
  }

  // Both songs for those who dance in "Dancing", below whatever leads there.
  Handle<Controller> Dances(const std::string& above) {
    std::string songs;
    for (const char* song : {"0", "1", "2"})
      songs += std::string(songs.empty() ? "" : ",") + "\"Sequence " + song + R"(": { "start": "Step",
        "states": { "Step": { "clip": "Swaying" }, "Hop": { "clip": "Swaying" } }, "transitions": [
          { "from": "Step", "to": "Hop", "at": 1, "fade": 0.15 }, { "from": "Hop", "to": "Step", "at": 1, "fade": 0.15 }] })";
    const std::string dancing = R"("Dancing": { "start": "Sequence 0", "states": {)" + songs + "} }";
    const std::string states =
        above.empty() ? dancing : '"' + above + R"(": { "start": "Dancing", "states": {)" + dancing + "} }";
    return Clips.Read(R"({ "ints": { "DanceSequenceNumber": 0 }, "layers": [{ "name": "Base Layer", "start": ")" +
                      (above.empty() ? "Dancing" : above) + R"(", "states": {)" + states + "} }] }");
  }

  SceneObject& MakeFloor() {
    SceneObject& floor = PutObject("Floor", R"({ "active": false,
      "components": { "BoltessaMusicPlayer": { "StateToggle": "Note/StateToggle" },
        "MusicDanceSynchronizationController": { "MasterAnimator": "Master/Animator",
          "AvailableMoveNames": ["Step", "Hop"], "Anchors": ["Place/Anchor", "Other/Anchor"] } },
      "children": {
        "Master": { "components": { "Animator": {} } },
        "Place": { "components": { "Anchor": { "MaxAttachmentCount": 8, "AttachingHandler": { "type": "AnchoringHandler" } } } },
        "Other": { "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } },
        "Note": {
          "components": { "ToggleState:off": { "Name": "Off" }, "ToggleState:a": { "Name": "A" }, "ToggleState:b": { "Name": "B" }, "StateToggle": {} },
          "wire": [
            { "on": "ToggleState:off.Entered", "call": "/MusicDanceSynchronizationController.OnMusicTrackChanged", "with": 0 },
            { "on": "ToggleState:a.Entered", "call": "/MusicDanceSynchronizationController.OnMusicTrackChanged", "with": 1 },
            { "on": "ToggleState:b.Entered", "call": "/MusicDanceSynchronizationController.OnMusicTrackChanged", "with": 2 }]
        } } })");
    floor.Find("Master")->GetComponent<Animator>()->SetController(Dances(""));
    std::vector<BoltessaMusicPlayer::Track> tracks{{{}, "BoltessaMute"}};
    for (const char* song : {"GlitterBall", "RobotHop"}) {
      const Handle<AudioResourceAsset> asset = MakeAsset<AudioResourceAsset>();
      AudioResource& sound = asset->Resource();
      SetField(sound, "Clip", AudioFixture::MakeClip(song, int(2 * Move * 48000)));
      SetField(sound, "MixerGroupID", std::string(song));
      SetField(sound, "IsLooping", true);
      tracks.push_back({asset, song});
    }
    SetField(*floor.GetComponent<BoltessaMusicPlayer>(), "Tracks", tracks);
    return floor;
  }
  CharacterHandler& MakeDoll() {
    SceneObject& object = PutObject("Doll", R"({ "components": { "Attachment": {}, "CharacterHandler": {} },
      "children": { "Body": { "components": { "Animator": {} } } } })");
    BuiltDoll& doll = *Built.emplace_back(std::make_unique<BuiltDoll>());
    doll.Body = object.Find("Body")->GetComponent<Animator>();
    doll.Body->SetController(Dances("Attached"));
    CharacterHandler& handler = *object.GetComponent<CharacterHandler>();
    handler.SetCharacterInstance(doll);
    return handler;
  }

  static void Run(double seconds) { Frames(int(seconds * 60 + 0.5)); }
  static void Frames(int count, float seconds = 1 / 60.0f) {
    for (int i = 0; i < count; ++i) FrameLoop::RunFrame(seconds);
  }
  Anchor& Place(const char* name) const { return *Floor->Find(name)->GetComponent<Anchor>(); }
  void Tap() const { Floor->Find("Note")->GetComponent<StateToggle>()->ToggleNextState(); }
  double Song() const { return *Floor->GetComponent<BoltessaMusicPlayer>()->Time(); }

  // Where it is in the dance: "1.Hop 0.25". Two hundredths of a move are 80 ms.
  static std::string Step(const Animator& animator) {
    const StateInfo next = animator.NextState(0), state = next ? next : animator.CurrentState(0);
    for (const std::string above : {"", "Attached."})
      for (const char* song : {"0", "1", "2"})
        for (const char* move : {"Step", "Hop"})
          if (state.Is("Base Layer." + above + "Dancing.Sequence " + song + '.' + move)) {
            const double time = std::round(state.Time * 100) / 100;
            return std::string(song) + '.' + move + ' ' + std::to_string(time).substr(0, 4);
          }
    return "elsewhere";
  }
  std::string Master() const { return Step(*Floor->Find("Master")->GetComponent<Animator>()); }
  static std::string Step(const CharacterHandler& doll) { return Step(*doll.CharacterInstance()->GetAnimator()); }
  std::string Heard() const {
    std::string groups;
    for (const char* group : {"BackgroundMusic", "GlitterBall", "RobotHop", "BeachBall"})
      if (Service.GetMixerGroup(group)->Gain() > 0.001f) groups += group;
    return groups;
  }
};
