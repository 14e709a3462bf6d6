#pragma once
// Clips: movement as data, made from model files and from texts.
//
// A clip names what it drives by paths below the object that plays it. It is sampled 30 times a second once, when it is
// made; only switches and events keep their exact times.
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "assets/asset.h"
#include "object/value.h"

struct ClipTracks;
struct KeyTrack;

enum class WrapMode { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };  // Default: once

// Calls that described method on each component of the playing object that has it, when play passes its time.
struct ClipEvent {
  float Time = 0;
  std::string Operation;
  Value Argument;  // none, int32_t, float or text
};

class AnimationClip : public Asset {
 public:
  AnimationClip();
  ~AnimationClip() override;
  static Handle<AnimationClip> Make(std::string name, float length, WrapMode wrap, std::vector<KeyTrack> tracks,
                                    std::vector<ClipEvent> events = {});

  float Length() const { return _length; }  // seconds
  WrapMode Wrap() const { return _wrap; }
  bool Loops() const { return _wrap == WrapMode::Loop || _wrap == WrapMode::PingPong; }
  std::span<const ClipEvent> Events() const { return _events; }  // by time
  void AddEvent(ClipEvent event);                                // also while it plays

  // For what plays it. Times are seconds of play, which go on and on, or backwards.
  const ClipTracks& Tracks() const { return *_tracks; }
  float PlaceOf(double time) const;  // the moment of the clip that is shown then
  // Appends what is passed on the way from one time to the other, in that order. The start belongs to it if
  // `fromStart`.
  void PassedEvents(double from, double to, bool fromStart, std::vector<ClipEvent>& passed) const;

  void Fill(float length, WrapMode wrap, ClipTracks tracks, std::vector<ClipEvent> events);

 private:
  float _length = 0;
  WrapMode _wrap = WrapMode::Default;
  std::vector<ClipEvent> _events;
  std::unique_ptr<ClipTracks> _tracks;
};
