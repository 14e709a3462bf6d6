#pragma once
// Changes that can be taken back.
//
//   _swaps.Execute(std::make_unique<SwapClip>(animator, clip));
//   _swaps.RevertPrevious();
#include <functional>
#include <memory>
#include <vector>

#include "game/core/services/disposable.h"
#include "object/event.h"

class ICommand : public IDisposable {
 public:
  virtual void Execute() = 0;
  virtual void Revert() = 0;
};

// One whose work ends later.
class IAsyncCommand : public ICommand {
 public:
  Event<IAsyncCommand&> Executed, Reverted;
};

// Keeps what was executed, to revert it, and what was reverted, to execute it again. A new command ends the latter.
class CommandInvoker {
 public:
  bool HasNext() const { return !_next.empty(); }
  bool HasPrevious() const { return !_previous.empty(); }

  void Execute(std::shared_ptr<ICommand> command);
  std::shared_ptr<ICommand> ExecuteNext();  // null if there is none
  std::shared_ptr<ICommand> RevertPrevious();
  void Clear();  // and disposes them all, the latest first

 private:
  std::vector<std::shared_ptr<ICommand>> _next, _previous;
};

// Sets a value of the receiver, which must live as long as the command is used.
template <class Receiver, class T>
class SetValueCommand : public ICommand {
 public:
  SetValueCommand(Receiver& receiver, T value) : _receiver(&receiver), _nextValue(std::move(value)) {}

  void Execute() override {
    _previousValue = GetValue(Target());
    SetValue(Target(), _nextValue);
  }
  void Revert() override { SetValue(Target(), _previousValue); }
  void Dispose() override {
    _nextValue = _previousValue = T();
    _receiver = nullptr;
  }

 protected:
  virtual T GetValue(Receiver& receiver) = 0;
  virtual void SetValue(Receiver& receiver, const T& value) = 0;

 private:
  Receiver& Target() {
    if (!_receiver) throw NullArgumentError("receiver");
    return *_receiver;
  }
  Receiver* _receiver;
  T _nextValue, _previousValue{};
};

// The same through two functions.
template <class Receiver, class T>
class SetPrivateValueCommand final : public SetValueCommand<Receiver, T> {
 public:
  SetPrivateValueCommand(Receiver& receiver, T value, std::function<T()> getter, std::function<void(const T&)> setter)
      : SetValueCommand<Receiver, T>(receiver, std::move(value)),
        _getter(std::move(getter)),
        _setter(std::move(setter)) {
    if (!_getter) throw NullArgumentError("getter");
    if (!_setter) throw NullArgumentError("setter");
  }
  void Dispose() override {
    SetValueCommand<Receiver, T>::Dispose();
    _getter = nullptr;
    _setter = nullptr;
  }

 protected:
  T GetValue(Receiver&) override { return _getter(); }
  void SetValue(Receiver&, const T& value) override { _setter(value); }

 private:
  std::function<T()> _getter;
  std::function<void(const T&)> _setter;
};
