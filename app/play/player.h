#pragma once
// Plays the real game by script: real touches, frame by frame, and looks at what comes of it.
//
// Commands and conditions register themselves; another one is a few lines:
//
//   static const PlayCondition s_gone("gone", [](Words& words) -> Check {
//     return [target = Target::Read(words)](Player&) { return Finding{!target.Find(), "it is there"}; };
//   });
//
// Everything is read before the game starts, so that a mistake in the last line shows at once.
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "app/play/script.h"
#include "app/play/target.h"
#include "object/date_time.h"
#include "object/event.h"

class AudioGroup;
class FilmRecorder;
class SoundRecorder;
struct LogLine;
class Player;
enum class Key;

// What the script expected is not so.
class PlayFailure : public Error {
  using Error::Error;
};

struct Finding {
  bool Holds = false;
  std::string Was;  // what was there instead
};
using Action = std::function<void(Player&)>;
using PlacesSeen = std::map<int32_t, Vec3>;  // each thing by a number of its own
using Check = std::function<Finding(Player&)>;

struct PlayCommand {
  PlayCommand(const char* name, Action (*read)(Words& words));
};
struct PlayCondition {
  PlayCondition(const char* name, Check (*read)(Words& words));
};
Check ReadCondition(Words& words);  // with "not" before it, if the script says so

struct PlayOptions {
  std::string OutFolder = ".";     // for pictures
  float FrameTime = 1 / 60.0f;     // of headless runs
  std::function<void()> RunFrame;  // in a window; else frames of FrameTime
};

class Player : public Object {
 public:
  Player(std::vector<ScriptLine> script, PlayOptions options);  // throws ScriptError
  ~Player() override;

  // Plays from a line on. A line that fails throws PlayFailure with its place, after a picture "failed.png".
  void Play(size_t first = 0);

  void Frame();
  // Seconds as the game has counted them: on a machine too slow for it they pass more slowly than the wall's.
  double Now() const { return _now; }
  void WaitFor(double moment);
  void Wait(double seconds) { WaitFor(_now + seconds); }
  bool WaitUntil(const std::function<bool()>& holds, double seconds);  // false: time is over
  // At once; a second later will do when frames last as long as they do, for a busy machine is late with much.
  bool Holds(const std::function<bool()>& holds);
  // Where a finger reaches something, with the same patience; throws what `find` throws.
  Vec2 Reach(const std::function<Vec2()>& find);

  // What a line of a script waits for by itself. None waits while a finger is down, nor longer than 3 seconds: some
  // things never rest.
  void AwaitLanding();  // whatever was let go lies where it belongs, and recipes have ended
  bool AwaitRest();     // and nothing that answers to fingers has moved for a moment
  bool AwaitReach(const std::vector<Target>& targets);  // and a finger has met them at the same places

  void FingerDown(int finger, Vec2 point);
  void FingerMove(int finger, Vec2 point, double seconds);
  void FingerUp(int finger);
  void Tap(Vec2 point);
  void PressKey(Key key);

  void TakePicture(const std::string& name);  // name.png in the out folder
  // All that is seen and heard from now on, as name.webm; until EndFilm, the script's end, or this life's.
  void StartFilm(const std::string& name);
  void EndFilm();
  // All that is heard from now on, of one group of the mixer or of everything, as name.wav and name.txt; until as long.
  void StartRecording(const std::string& name, Ref<AudioGroup> only);
  void EndRecording();
  bool IsListening() const { return _film || _recording; }  // only one can
  bool HasLogged(const std::string& text) const;
  // Clips that have begun since a finger or a key went down.
  const std::set<std::string>& Heard() const { return _heard; }
  void ForgetHeard() { _heard.clear(); }
  size_t CurrentLine() const { return _line; }

 private:
  struct Step {
    const ScriptLine* Line;
    Action Run;
  };
  void OnLogged(const LogLine& line);
  bool AwaitSame(const std::function<PlacesSeen()>& look, float tolerance);
  bool IsLoading() const;  // and later than a stepped run would be

  std::vector<ScriptLine> _script;
  std::vector<Step> _steps;
  PlayOptions _options;
  std::map<int, Vec2> _fingers;
  std::vector<std::string> _logged;
  std::set<std::string> _heard;
  std::unique_ptr<FilmRecorder> _film;
  std::unique_ptr<SoundRecorder> _recording;
  size_t _line = 0;
  double _now = 0, _lastFrame;
  double _waited = 0, _late = 0;  // what counts when something is waited for; what has loaded in this line
};

// "restart", "kill" and "tablet": this process ends, and another goes on with the line behind.
struct NextLife {
  size_t Line = 0;
  bool IsKilled = false;
  std::string Tablet{};              // "one" or "two"; empty: the same
  DateTime Clock = DateTime::Now();  // goes on from here
};
