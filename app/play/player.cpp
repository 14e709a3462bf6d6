#include "app/play/player.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <optional>

#include "app/play/film_recorder.h"
#include "app/play/sound_recorder.h"
#include "assets/loader.h"
#include "audio/audio.h"
#include "audio/audio_clip.h"
#include "data/files.h"
#include "data/picture.h"
#include "device/app.h"
#include "input/input.h"
#include "loop/frame_loop.h"
#include "loop/loop_parts.h"
#include "loop/time.h"
#include "object/log.h"
#include "render/screen.h"

namespace {
constexpr int64_t FirstFinger = 1000;            // apart from a real hand that helps
constexpr double LongestLoad = 5;                // a busy machine's; seconds
constexpr double LongestCountedFrame = 1 / 3.0;  // more of one the game does not count either
// How quick the game has to be is said for screens of 30 frames a second and more. What needs a number of frames, such
// as a room that comes in, takes longer on slower ones.
constexpr double SlowestFrame = 1 / 30.0;

auto& Commands() {
  static std::map<std::string, Action (*)(Words&), std::less<>> commands;
  return commands;
}
auto& Conditions() {
  static std::map<std::string, Check (*)(Words&), std::less<>> conditions;
  return conditions;
}

template <class Table>
auto Look(const Table& table, Words& words, std::string_view kind) {
  const Word& name = words.Next(kind);
  auto found = table.find(name.Text);
  if (found != table.end()) return found->second;
  std::string known;
  for (auto& entry : table) known += (known.empty() ? "" : ", ") + entry.first;
  throw ScriptError(words.Line().Place() + ": expected " + std::string(kind) + " (" + known + "), found " + name.Shown);
}
}  // namespace

PlayCommand::PlayCommand(const char* name, Action (*read)(Words&)) { Commands()[name] = read; }
PlayCondition::PlayCondition(const char* name, Check (*read)(Words&)) { Conditions()[name] = read; }

Check ReadCondition(Words& words) {
  bool isNegated = words.Take("not");
  Check check = Look(Conditions(), words, "a condition")(words);
  if (!isNegated) return check;
  return [check](Player& player) {
    Finding finding = check(player);
    return Finding{!finding.Holds, "it is so"};
  };
}

Player::Player(std::vector<ScriptLine> script, PlayOptions options)
    : _script(std::move(script)), _options(std::move(options)), _lastFrame(Time::RealTime()) {
  for (const ScriptLine& line : _script) {
    Words words(line);
    Action run = Look(Commands(), words, "a command")(words);
    words.End();
    _steps.push_back({&line, std::move(run)});
  }
  Log::Written.Add(this, &Player::OnLogged);
}

Player::~Player() { Log::Written.RemoveAll(this); }

void Player::OnLogged(const LogLine& line) {
  const bool isError = line.Kind != LogKind::Message && line.Kind != LogKind::Warning;
  _logged.push_back((isError ? "error: " : "") + line.Text);
}

bool Player::HasLogged(const std::string& text) const {
  return std::any_of(_logged.begin(), _logged.end(),
                     [&](const std::string& line) { return line.find(text) != std::string::npos; });
}

void Player::Play(size_t first) {
  for (_line = first; _line < _steps.size(); ++_line) {
    const Step& step = _steps[_line];
    _late = 0;
    try {
      step.Run(*this);
    } catch (const NextLife&) {
      EndFilm();
      EndRecording();
      throw;
    } catch (const PlayFailure& failure) {
      TakePicture("failed");
      throw PlayFailure(step.Line->Place() + ": " + step.Line->Text + "\n  " + failure.what());
    }
  }
}

void Player::Frame() {
  if (App::IsQuitting()) throw PlayFailure("the game has ended");
  const bool isLate = IsLoading() && _late < LongestLoad;
  if (_film) _film->BeginFrame();
  if (_options.RunFrame) {
    _options.RunFrame();
  } else {
    FrameLoop::RunFrame(_options.FrameTime);
  }
  if (_film) _film->EndFrame();
  if (_recording) _recording->EndFrame();
  for (const Ref<AudioClip>& clip : Audio::Begun()) _heard.insert(clip->Name());
  const double real = Time::RealTime();
  const double frame = std::min(real - std::exchange(_lastFrame, real), LongestCountedFrame);
  _now += frame;
  (isLate ? _late : _waited) += std::min(frame, SlowestFrame);
}

void Player::WaitFor(double moment) {
  constexpr double Rounding = 1e-4;
  while (_now < moment - Rounding) Frame();
}

bool Player::WaitUntil(const std::function<bool()>& holds, double seconds) {
  const double end = _waited + seconds;
  while (!holds()) {  // some look for a while
    if (_waited >= end) return false;
    Frame();
  }
  return true;
}

bool Player::Holds(const std::function<bool()>& holds) {
  constexpr double Grace = 1;
  return WaitUntil(holds, _options.RunFrame ? Grace : 0);
}

Vec2 Player::Reach(const std::function<Vec2()>& find) {
  Vec2 point;
  std::optional<PlayFailure> missing;
  const auto isFound = [&] {
    try {
      point = find();
      missing.reset();
    } catch (const PlayFailure& failure) {
      missing = failure;
    }
    return !missing;
  };
  if (!Holds(isFound)) throw PlayFailure(*missing);
  return point;
}

bool Player::IsLoading() const { return _options.RunFrame && (Loader::IsBusy() || LoopParts::HasEarlierTasks()); }

void Player::FingerDown(int finger, Vec2 point) {
  if (!_fingers.emplace(finger, point).second) throw PlayFailure("that finger is down already");
  ForgetHeard();
  Input::Feed({.Is = DeviceEvent::TouchBegan, .Position = point, .Finger = FirstFinger + finger});
  Frame();
}

void Player::FingerMove(int finger, Vec2 point, double seconds) {
  auto known = _fingers.find(finger);
  if (known == _fingers.end()) throw PlayFailure("that finger is not down");
  Vec2 from = known->second;
  double start = _now;
  while (known->second != point) {
    float part = seconds > 0 ? float(std::min((_now - start) / seconds + 1e-3, 1.0)) : 1;
    float eased = part * part * (3 - 2 * part);  // a hand speeds up and slows down
    known->second = part >= 1 ? point : from + (point - from) * eased;
    Input::Feed({.Is = DeviceEvent::TouchMoved, .Position = known->second, .Finger = FirstFinger + finger});
    Frame();
  }
}

void Player::FingerUp(int finger) {
  auto known = _fingers.find(finger);
  if (known == _fingers.end()) throw PlayFailure("that finger is not down");
  Input::Feed({.Is = DeviceEvent::TouchEnded, .Position = known->second, .Finger = FirstFinger + finger});
  _fingers.erase(known);
  Frame();
}

void Player::Tap(Vec2 point) {
  constexpr double Pressed = 0.08;  // seconds
  FingerDown(0, point);
  Wait(Pressed);
  FingerUp(0);
}

void Player::PressKey(Key key) {
  ForgetHeard();
  Input::Feed({.Is = DeviceEvent::KeyPressed, .Pressed = key});
  Frame();
  Input::Feed({.Is = DeviceEvent::KeyReleased, .Pressed = key});
  Frame();
}

void Player::TakePicture(const std::string& name) {
  bool wasDrawn = std::exchange(Screen::IsDrawn, true);
  if (!App::IsQuitting()) Frame();
  Screen::IsDrawn = wasDrawn;
  Files::Write(_options.OutFolder + "/" + name + ".png", EncodePicture(Screen::Read(), PictureFormat::Png));
}

void Player::StartFilm(const std::string& name) {
  if (_options.RunFrame) throw PlayFailure("only headless runs can be filmed");
  EndFilm();
  EndRecording();
  std::filesystem::create_directories(_options.OutFolder);
  _film = std::make_unique<FilmRecorder>(_options.OutFolder + "/" + name + ".webm", Screen::Size());
}

void Player::EndFilm() { _film = nullptr; }

void Player::StartRecording(const std::string& name, Ref<AudioGroup> only) {
  if (_options.RunFrame) throw PlayFailure("only headless runs can be recorded");
  EndFilm();
  EndRecording();
  _recording = std::make_unique<SoundRecorder>(_options.OutFolder + "/" + name, only);
}

void Player::EndRecording() { _recording = nullptr; }
