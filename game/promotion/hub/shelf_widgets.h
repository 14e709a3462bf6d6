#pragma once
// What a page of the maker's games may have besides icons. Each is tapped as an icon is.
#include "game/promotion/hub/more_vantor_view.h"

class CanvasRect;

// A game's own lettering, in the place of its icon.
class UILogo : public UIIcon {
 public:
  void SetupLogo(TappedApp app, const Handle<Texture>& logo);
};

// An icon beside a picture.
class UIBanner : public UIIcon {
  DESCRIBED;

 public:
  void SetupBanner(TappedApp app, const Handle<Texture>& banner);

 private:
  Ref<VUIImage> _bannerImage;
};

// Shelves that leave room for what stands below them, if anything does.
class UIResizeScrollRect : public Component {
  DESCRIBED;

 protected:
  void OnStart() override;

 private:
  Ref<CanvasRect> _scrollRect;
};
