/*
 * Keeps a subject's observers in one shared list that stands changes made during a notification.
 * Components join the lists of their SubjectsList at start. A pass walks the list by index while
 * handlers may add, remove or destroy, and the end of the subject empties it, which stops the
 * pass.
 */
#include "game/core/services/observers.h"

#include <algorithm>

#include "object/type.h"

TYPE(Subject, "Vantor.Patterns.Observers.Subject") { type.Base<Component>(); }
TYPE(Observer, "Vantor.Patterns.Observers.Observer") {
  type.Base<Component>();
  type.Field("SubjectsList", &Observer::SubjectsList);
}
TYPE(SubjectObserver, "Vantor.Patterns.Observers.SubjectObserver") {
  type.Base<Subject>();
  type.Field("SubjectsList", &SubjectObserver::SubjectsList);
}

void BaseSubject::RegisterObserver(Ref<IObserver> observer) {
  if (!_observers) _observers = std::make_shared<Observers>();
  // A pass under way holds a second pointer; erasing dead entries then would shift the rest and
  // make it skip some.
  const bool isInPass = _observers.use_count() > 1;  // which counts places
  if (!isInPass) std::erase_if(*_observers, [](const Ref<IObserver>& known) { return !known; });
  if (observer && std::ranges::find(*_observers, observer) == _observers->end()) _observers->push_back(observer);
}

void BaseSubject::UnregisterObserver(Ref<IObserver> observer) {
  if (_observers && observer) std::erase(*_observers, observer);
}

void BaseSubject::NotifyObservers(const std::any& args) {
  // Keeps the list alive if a handler destroys the subject; Clear has emptied it by then, so the
  // loop ends without touching the subject again.
  const std::shared_ptr<Observers> observers = _observers;
  for (size_t i = 0; observers && i < observers->size(); ++i)
    if (const Ref<IObserver> observer = (*observers)[i]) observer->OnNotify(_announced ? *_announced : *this, args);
}

void BaseSubject::Clear() {
  if (_observers) _observers->clear();
}

namespace {
template <class O>
void RegisterWithAll(O& observer) {
  const std::vector<Ref<Subject>> subjects = observer.SubjectsList;
  for (const Ref<Subject>& subject : subjects)
    if (subject) subject->RegisterObserver(Ref<IObserver>(&observer));
}
}  // namespace

void Observer::RegisterSubjectsList() { RegisterWithAll(*this); }
void SubjectObserver::RegisterSubjectsList() { RegisterWithAll(*this); }

void SubjectObserver::OnDestroyed() {
  Subject::OnDestroyed();
  SubjectsList.clear();
}
