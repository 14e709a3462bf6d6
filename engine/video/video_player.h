#pragma once
// VideoPlayer: a film as a texture, with one track of sound.
//
//   player->SetClip(film);
//   player->RouteTrack(0, source);                          // heard through that source's volume, filters and group
//   player->ShowOnRenderer(screen, "_MainTex");
//   player->EndReached.Add(this, &Cinema::OnEnded);
//   player->Failed.Add(this, &Cinema::OnEnded);             // each Play ends in one of the two
//   player->Play();
//
// Pictures follow the sound clock; late ones are passed over. No event comes inside a call, and handlers may do
// anything to the player. Switched off, it stops.
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "object/event.h"
#include "render/texture.h"
#include "scene/component.h"
#include "video/video_clip.h"

class AudioSource;
class Camera;
class CommandList;
class FilmFeed;
class Renderer;
struct Voice;

enum class VideoAspect { None = 0, FitVertically = 1, FitHorizontally = 2, FitInside = 3, FitOutside = 4, Stretch = 5 };

class VideoPlayer : public Component {
  DESCRIBED;

 public:
  // The file of an address that is not one itself; none while it has not been fetched. The player opens no connection.
  static std::function<std::optional<std::string>(std::string_view address)> ResolveAddress;

  VideoPlayer();
  ~VideoPlayer() override;

  // Giving it what it has changes nothing; anything else stops it.
  void SetClip(Handle<VideoClip> clip);
  void SetAddress(std::string address);

  bool Loop = false, SendFrameReady = false;
  float Speed = 1;                           // also raises or lowers the sound
  bool FollowsGame = false;                  // slower and faster with the game's time, and held with it
  VideoAspect Fit = VideoAspect::FitInside;  // on a camera
  float Narrowest = 0;  // width to height: narrower cameras show it as one of this shape, softly in their middle

  void Prepare();  // opens it and shows the first picture
  void Play();     // prepares it if need be; fails while it is switched off
  void Pause();    // before the start: holds that
  void Stop();     // back to the start, still prepared
  bool IsPrepared() const { return _isPrepared; }
  bool IsPlaying() const { return _isStarted && !_isPaused; }
  bool IsPaused() const { return _isPaused; }

  double Time() const;
  void SetTime(double seconds);  // exact to the picture. Before it is prepared: where it will start
  int64_t Frame() const;         // of the picture that is shown

  // One track is heard, the one that was asked for last.
  void RouteTrack(int track, Ref<AudioSource> source);  // without a source: none
  void SetTrackVolume(int track, float volume);         // straight to the ears

  void ShowOnCamera(Ref<Camera> camera, bool inFront, float alpha = 1);
  void ShowOnTexture(Handle<RenderTexture> texture);
  void ShowOnRenderer(Ref<Renderer> renderer, NameHash property);
  Handle<Texture> GetTexture() const { return _texture; }  // white before the first picture

  Event<> Prepared, Started, EndReached, Seeked, FrameDropped;
  Event<int64_t> FrameReady;  // with SendFrameReady: the picture is in the texture
  Event<const std::string&> Failed;

 protected:
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  std::unique_ptr<FilmFeed> Open() const;
  void Close();
  void Seek(double time);
  std::string NameOfFilm() const;
  void Fail(const std::string& message);
  int ShowDuePicture();  // by how many pictures it has gone on; throws what is wrong with the film
  void Advance(int pictures);
  bool Tell(const std::function<void()>& raise);  // false if a handler has sent the player elsewhere
  void End();
  void GoOnFrom(double time);
  void StartSound();
  void StopSound();
  void Show(FilmPicture& picture);  // may keep its pixels
  void DrawOnTarget() const;
  double Pace() const;
  void FitToCamera();
  void LeaveCamera();
  std::shared_ptr<CommandList> Drawing(Vec2 scale, bool inFront, const Handle<RenderTexture>& target) const;

  Handle<VideoClip> _clip;
  std::string _address;
  std::unique_ptr<FilmFeed> _feed, _nextTurn;
  bool _isPrepared = false, _isStarted = false, _isPaused = false, _wantsPlay = false;
  bool _isSeeking = false, _hasEnded = false;  // the last picture stays until the next start
  double _pace = 1;                            // that of the moment _since
  double _position = 0, _since = 0;            // where it is, and since which moment of the sound clock it moves
  int _course = 0;                             // counts seeks and changes of content
  int _askedIn = -1;                           // the frame of the last one

  int _track = -1;
  Ref<AudioSource> _output, _ownSource;
  std::shared_ptr<Voice> _voice;

  Handle<Texture> _texture;
  double _shownTime = 0;
  Ref<Camera> _camera;
  std::shared_ptr<CommandList> _onCamera;
  Vec2 _scaleOnCamera;
  bool _isInFront = false;
  float _alpha = 1;
  Handle<RenderTexture> _target;
};
