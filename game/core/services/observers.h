#pragma once
// The observer pattern: a subject tells its observers one thing after another, with any argument.
//
//   button->RegisterObserver(*this);                      // or by data: "SubjectsList": ["../Button"]
//   void Door::OnNotify(ISubject& subject, const std::any& args) override {
//     if (const auto* note = std::any_cast<Notification>(&args)) Open(note->Key);
//
// An observer that is destroyed leaves its subjects' lists.
#include <any>
#include <memory>
#include <string>
#include <vector>

#include "scene/component.h"

class ISubject;

struct Notification {
  std::string Key;
  std::vector<std::any> Args;
};

class IObserver {
 public:
  virtual ~IObserver() = default;
  virtual void OnNotify(ISubject& subject, const std::any& args) = 0;
};

class ISubject {
 public:
  virtual ~ISubject() = default;
  virtual void RegisterObserver(Ref<IObserver> observer) = 0;
  virtual void NotifyObservers(const std::any& args) = 0;
  virtual void UnregisterObserver(Ref<IObserver> observer) = 0;
};

// The list itself, for classes that are no components.
class BaseSubject : public ISubject {
 public:
  BaseSubject() = default;
  explicit BaseSubject(ISubject& announced) : _announced(&announced) {}
  BaseSubject(const BaseSubject&) = delete;
  ~BaseSubject() override { Clear(); }

  void RegisterObserver(Ref<IObserver> observer) override;  // once
  void UnregisterObserver(Ref<IObserver> observer) override;
  // Observers that join during the pass are told too. One that leaves makes the next one miss it; the subject's own end
  // is that of the pass.
  void NotifyObservers(const std::any& args) override;
  void Clear();

 private:
  using Observers = std::vector<Ref<IObserver>>;
  ISubject* _announced = nullptr;         // null: itself
  std::shared_ptr<Observers> _observers;  // shared with the passes that are under way; null until one registers
};

class Subject : public Component, public ISubject {
  DESCRIBED;

 public:
  void RegisterObserver(Ref<IObserver> observer) override { _baseSubject.RegisterObserver(observer); }
  void NotifyObservers(const std::any& args) override { _baseSubject.NotifyObservers(args); }
  void UnregisterObserver(Ref<IObserver> observer) override { _baseSubject.UnregisterObserver(observer); }

 protected:
  void OnDestroyed() override { _baseSubject.Clear(); }

 private:
  BaseSubject _baseSubject{static_cast<ISubject&>(*this)};
};

class Observer : public Component, public IObserver {
  DESCRIBED;

 public:
  std::vector<Ref<Subject>> SubjectsList;

  void OnNotify(ISubject& subject, const std::any& args) override {}
  virtual void RegisterSubjectsList();

 protected:
  void OnStart() override { RegisterSubjectsList(); }
  void OnDestroyed() override { SubjectsList.clear(); }
};

// Both at once. Classes that override its callbacks call them first.
class SubjectObserver : public Subject, public IObserver {
  DESCRIBED;

 public:
  std::vector<Ref<Subject>> SubjectsList;

  void OnNotify(ISubject& subject, const std::any& args) override {}
  virtual void RegisterSubjectsList();

 protected:
  void OnStart() override { RegisterSubjectsList(); }
  void OnDestroyed() override;
};
