#pragma once
// Full-screen loading screens that stand in scenes of their own and are known by id. One at a time.
//
//   service->LoadingScreenShown.Add(this, &Door::OnCovered);
//   service->ShowScreen("Elevator", true);
//   ... when it covers everything: leave the old room, open the next; whoever opens calls HideScreen.
#include <string_view>

#include "assets/asset.h"
#include "object/event.h"

class LoadingScreenDescriptorAsset;

class ILoadingScreen {
 public:
  virtual ~ILoadingScreen() = default;
  Event<Ref<ILoadingScreen>> Hidden, Shown;
  virtual std::string_view ID() const = 0;
  virtual void Hide() = 0;  // raises Hidden when it is gone
  virtual void Show() = 0;  // raises Shown when it covers everything
};

class ILoadingScreensService {
 public:
  virtual ~ILoadingScreensService() = default;
  // The screen is empty when there was none to show.
  Event<Ref<ILoadingScreen>> LoadingScreenHidden, LoadingScreenShowStarted, LoadingScreenShown;
  virtual bool IsLoadingScreenActive() const = 0;  // from ShowScreen until it is gone
  virtual void AddScreen(Handle<LoadingScreenDescriptorAsset> descriptor) = 0;
  virtual void RemoveScreen(std::string_view id) = 0;
  virtual void HideScreen() = 0;
  virtual void ShowScreen() = 0;  // the default one
  virtual void ShowScreen(std::string_view id, bool fallbackDefault) = 0;
};

bool IsLoadingScreenActive();  // also where there is no such service: then none is
