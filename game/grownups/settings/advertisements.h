#pragma once
// What the settings and gates want to know of advertising, in CoreServices. With nobody there, nothing is advertised,
// and the preference is only kept.
class IAdvertisements {
 public:
  virtual ~IAdvertisements() = default;
  virtual bool AreAdvertisementsEnabled() const = 0;
  virtual void SetAdvertisementsEnabled(bool areEnabled) = 0;
  virtual bool CanToggleAdvertisement() const = 0;  // whether a grown-up may switch them off
  virtual bool IsAttemptingToShowAd() const = 0;
};
