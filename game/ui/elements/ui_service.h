#pragma once
// IUIService: the elements of a room's screen by their ids, and the parts of the picture that they cover.
//
//   if (const auto service = CoreServices::Get<IUIService>())
//     if (const auto tray = service->Get("PropsTray")) tray->Hide();
#include <string>
#include <string_view>
#include <vector>

#include "game/core/services/disposable.h"
#include "game/ui/elements/ui_element.h"

class IScreenSpaceReservation {
 public:
  virtual ~IScreenSpaceReservation() = default;
  virtual Rect Area() const = 0;
  virtual std::string ID() const = 0;
};

using ScreenSpaceReservations = std::vector<Ref<IScreenSpaceReservation>>;
using UIElements = std::vector<Ref<IUIElement>>;

// Ids are the same in any letter case.
class IUIService {
 public:
  virtual ~IUIService() = default;
  virtual void Add(Ref<IUIElement> element) = 0;
  virtual void Add(Ref<IScreenSpaceReservation> reservation) = 0;  // an ArgumentError if its id is taken
  virtual Ref<IUIElement> Get(std::string_view id) const = 0;      // the first one
  virtual UIElements GetAllRegisteredElements() const = 0;
  virtual const ScreenSpaceReservations& GetScreenSpaceReservations() const = 0;  // in the order of adding
  virtual void Hide(Ref<IUIElement> element) = 0;
  virtual void Hide(const UIElements& elements) = 0;
  virtual void HideAll() = 0;
  virtual void HideAllExcept(const UIElements& exceptions) = 0;
  virtual void Remove(Ref<IUIElement> element) = 0;
  virtual void Remove(Ref<IScreenSpaceReservation> reservation) = 0;
  virtual void Show(Ref<IUIElement> element) = 0;
  virtual void Show(const UIElements& elements) = 0;
  virtual void ShowAll() = 0;
};

class UIService : public Object, public IUIService, public IDisposable {
 public:
  void Add(Ref<IUIElement> element) override;
  void Add(Ref<IScreenSpaceReservation> reservation) override;
  Ref<IUIElement> Get(std::string_view id) const override;
  UIElements GetAllRegisteredElements() const override { return _elements; }
  const ScreenSpaceReservations& GetScreenSpaceReservations() const override { return _screenSpaceReservations; }
  void Hide(Ref<IUIElement> element) override;
  void Hide(const UIElements& elements) override;
  void HideAll() override;
  void HideAllExcept(const UIElements& exceptions) override;
  void Remove(Ref<IUIElement> element) override;
  void Remove(Ref<IScreenSpaceReservation> reservation) override;
  void Show(Ref<IUIElement> element) override;
  void Show(const UIElements& elements) override;
  void ShowAll() override;

  bool RefreshOccupiedSpace(Ref<IScreenSpaceReservation> reservation);  // takes the place of the one with its id
  void Dispose() override;

 private:
  Ref<IScreenSpaceReservation>* FindReservation(std::string_view id);

  UIElements _elements;
  ScreenSpaceReservations _screenSpaceReservations;
};
