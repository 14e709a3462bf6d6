#pragma once
// What the settings and gates want to know of advertising, in CoreServices. With nobody there, nothing is advertised.
// Whether parents allow it, UserPreferences::AdvertisementsEnabled says.
class IAdvertisements {
 public:
  virtual ~IAdvertisements() = default;
  virtual bool CanToggleAdvertisement() const = 0;  // whether a grown-up may switch them off
  virtual bool IsAttemptingToShowAd() const = 0;
};
