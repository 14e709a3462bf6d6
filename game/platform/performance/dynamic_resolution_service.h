#pragma once
// The scale that rooms are drawn at.
//
//   if (const auto resolution = CoreServices::Get<IDynamicResolutionService>()) resolution->SetScale(0.8f);
//
// It goes with how long frames take: who sets it begins anew from there. Testers may hold it, from launch to launch.
#include <map>
#include <set>
#include <string>

#include "game/platform/performance/render_scale.h"
#include "object/event.h"
#include "scene/scenes.h"

class IDynamicResolutionService {
 public:
  virtual ~IDynamicResolutionService() = default;
  Event<Ref<IDynamicResolutionService>> ScaleChanged;

  virtual float Scale() const = 0;
  virtual void SetScale(float scale) = 0;                                  // the nearest that the limits allow
  virtual void SetLimits(Handle<DynamicResolutionSettings> settings) = 0;  // none: the module's own
};

class DynamicResolutionService : public Object, public IDynamicResolutionService {
 public:
  static constexpr const char* RatioKey = "DynamicResolutionService.ScaleRatio";  // at which testers hold it

  explicit DynamicResolutionService(Handle<DynamicResolutionSettings> settings);
  float Scale() const override { return _scale; }
  void SetScale(float scale) override;
  void SetLimits(Handle<DynamicResolutionSettings> settings) override;

 private:
  void OnActiveSceneChanged(Scene scene);
  void Enter(const std::string& room);
  void Follow();  // in each frame
  void Draw();
  bool HasViewMoved();

  Handle<DynamicResolutionSettings> _settings, _limits;
  RenderScale _rule;
  float _scale = 1;   // that is drawn
  float _wanted = 1;  // of this room, unless testers hold another one
  bool _isHeld = false;
  std::string _room;
  double _seconds = 0;                   // since the loading screen has gone
  int _stoodInARow = 0;                  // frames in which the view stood still
  bool _isResting = false;               // it has done so for long enough
  int _movedInARow = 0;                  // pictures
  Pose _eye;                             // from which the room was seen
  std::map<std::string, float> _scales;  // by room: whoever comes back finds it moving as smoothly as it did
  std::set<std::string> _glides;         // rooms whose view moves
};
