#pragma once
// LoadingScreenService: finds loading screens by id, loads their scenes when they are asked for, and unloads them.
//
// A screen that cannot be shown counts as shown: whoever waits for it goes on without one. Touches are off while a
// screen is active, and come back when neither it nor a change of screens needs them off.
#include <map>
#include <string>

#include "assets/asset_ref.h"
#include "assets/scene_source.h"
#include "game/ui/flow/loading_screens_service.h"
#include "scene/component.h"

class LoadingScreen;

class LoadingScreenDescriptorAsset : public Asset {
  DESCRIBED;

 public:
  const std::string& ID() const { return _id; }
  const AssetRef<SceneSource>& SceneReference() const { return _sceneReference; }

 private:
  std::string _id;
  AssetRef<SceneSource> _sceneReference;
};

class LoadingScreenService : public Object, public ILoadingScreensService {
 public:
  using Descriptor = Handle<LoadingScreenDescriptorAsset>;
  explicit LoadingScreenService(Descriptor defaultDescriptor);

  // Ids are compared without regard to letter case. One that is known already is an ArgumentError.
  void AddScreen(Descriptor descriptor) override;
  void RemoveScreen(std::string_view id) override;  // never the default one
  Descriptor GetDescriptor(std::string_view id) const;

  bool IsLoadingScreenActive() const override;
  void ShowScreen() override;
  void ShowScreen(std::string_view id, bool fallbackDefault) override;  // InvalidOperationError while one is active
  void HideScreen() override;

 private:
  enum class State { Idle, Loading, Appearing, Shown, Leaving, Unloading };
  void OnLoadCompleted();
  void OnLoadingScreenShown(Ref<ILoadingScreen> screen);
  void OnLoadingScreenHidden();
  void OnLoadingScreenUnloaded();
  void Reveal();
  void End();

  std::map<std::string, Descriptor> _descriptors;  // by their ids in capitals
  Descriptor _defaultDescriptor;
  State _state = State::Idle;
  bool _isHidingAsked = false;  // before it was shown
  double _showScreenTimestamp = 0;
  std::string _activeID;
  Request<Scene> _activeScene;
  Ref<ILoadingScreen> _activeScreen;
};

// Lets a loading screen of the flow serve here too.
class FlowLoadingScreenBehaviour : public Component, public ILoadingScreen {
  DESCRIBED;

 public:
  std::string_view ID() const override { return _id; }
  void Show() override;
  void Hide() override;

 private:
  std::string _id;
  Ref<LoadingScreen> _instance;  // none: nothing to see, and nothing to wait for
};
