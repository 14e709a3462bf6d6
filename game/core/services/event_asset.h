#pragma once
// Event assets: an event that objects of different scenes share by naming the same asset. Each kind of argument has its
// own three classes, which only need a description:
//
//   class LidEvent : public ScriptableEvent<Ref<Lid>> { DESCRIBED; };
//   class LidEventHandler : public ScriptableEventHandler<Ref<Lid>> { DESCRIBED; };   // raises Response
//   class LidEventInvoker : public ScriptableEventInvoker<Ref<Lid>> { DESCRIBED; };
//
//   TYPE(LidEventHandler, "Vantor.VIX.LidEventHandler") {
//     type.Base<Component>();
//     type.Field("Event", &LidEventHandler::_event);
//     type.Event("Response", &LidEventHandler::Response);
//   }
#include "assets/asset.h"
#include "object/event.h"
#include "scene/component.h"

class IEvent {
 public:
  virtual ~IEvent() = default;
  virtual void Invoke() = 0;  // with the argument's default value
};

template <class T>
class ScriptableEvent : public Asset, public IEvent {
 public:
  Event<const T&> Invoked;

  void Invoke() override { Invoke(T()); }
  virtual void Invoke(const T& arguments) { Invoked(arguments); }
};

// Passes the asset's event on to what is wired to its own.
template <class T>
class ScriptableEventHandler : public Component {
  DESCRIBED;

 public:
  Event<const T&> Response;

  Handle<ScriptableEvent<T>> GetEvent() const { return _event; }
  // Listens to the new one at once, also while it is switched off.
  void SetEvent(Handle<ScriptableEvent<T>> event) {
    Listen(false);
    _event = std::move(event);
    Listen(true);
  }

 protected:
  void OnEnabled() override { Listen(true); }
  void OnDisabled() override { Listen(false); }

  Handle<ScriptableEvent<T>> _event;

 private:
  void Listen(bool listens) {
    if (!_event) return;
    if (listens) {
      _event->Invoked.Add(this, &ScriptableEventHandler::OnInvoked);
    } else {
      _event->Invoked.Remove(this, &ScriptableEventHandler::OnInvoked);
    }
  }
  void OnInvoked(const T& arguments) { Response(arguments); }
};

template <class T>
class ScriptableEventInvoker : public Component {
  DESCRIBED;

 public:
  void Invoke(const T& arguments) {
    if (_event) _event->Invoke(arguments);
  }

 protected:
  Handle<ScriptableEvent<T>> _event;
};
