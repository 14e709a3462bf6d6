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
  if (observer && std::find(_observers.begin(), _observers.end(), observer) == _observers.end())
    _observers.push_back(observer);
}

void BaseSubject::UnregisterObserver(Ref<IObserver> observer) {
  const auto found = std::find(_observers.begin(), _observers.end(), observer);
  if (observer && found != _observers.end()) _observers.erase(found);
}

void BaseSubject::NotifyObservers(const std::any& args) {
  std::erase_if(_observers, [](const Ref<IObserver>& observer) { return !observer; });
  for (size_t i = 0; i < _observers.size(); ++i)
    if (const Ref<IObserver> observer = _observers[i]) observer->OnNotify(_announced ? *_announced : *this, args);
}

BaseSubject& Subject::List() {
  if (!_list) _list = std::make_shared<BaseSubject>(*this);
  return *_list;
}

void Subject::RegisterObserver(Ref<IObserver> observer) { List().RegisterObserver(observer); }
void Subject::UnregisterObserver(Ref<IObserver> observer) { List().UnregisterObserver(observer); }

void Subject::NotifyObservers(const std::any& args) {
  List();
  const std::shared_ptr<BaseSubject> list = _list;  // an observer may destroy this subject
  list->NotifyObservers(args);
}

void Subject::OnDestroyed() { _list.reset(); }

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
