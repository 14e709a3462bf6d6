#pragma once
// For tests: the service of loading screens with a curtain that is nothing but its news.
//
//   Curtain curtain;          // covers everything
//   curtain.HideScreen();
#include "game/core/services/core_services.h"
#include "game/ui/flow/loading_screens_service.h"

struct Curtain : Object, ILoadingScreensService {
  bool IsActive = true;

  Curtain() { CoreServices::Set<ILoadingScreensService>(*this); }
  ~Curtain() override { CoreServices::Remove<ILoadingScreensService>(*this, false); }
  bool IsLoadingScreenActive() const override { return IsActive; }
  void AddScreen(Handle<LoadingScreenDescriptorAsset>) override {}
  void RemoveScreen(std::string_view) override {}
  void HideScreen() override {
    IsActive = false;
    LoadingScreenHidden({});
  }
  void ShowScreen() override {
    IsActive = true;
    LoadingScreenShowStarted({});
  }
  void ShowScreen(std::string_view, bool) override { ShowScreen(); }
};
