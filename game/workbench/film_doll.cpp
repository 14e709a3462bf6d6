// For scenes that films are made of. A timeline tells the dolls what to do:
//
//   "FilmDoll": { "Body": "dolls/howlina/body", "Outfit": "clothes/howlina_default/outfit",
//                 "Acts": "films/intro/acts" }
//
//   "events": [{ "time": 2, "call": "Do", "with": "Waving" }]
#include "animation/animator.h"
#include "game/characters/assembly/character_builder.h"
#include "game/characters/character.h"
#include "object/type.h"
#include "scene/scenes.h"

// A dressed doll.
class FilmDoll : public Component {
  DESCRIBED;

 public:
  bool IsReady() const { return _isReady; }
  void Do(const std::string& act);        // a state of its controller
  void Be(const std::string& act);        // the same at once, for cuts
  void StandAt(const std::string& mark);  // below the film's root
  void Take();                            // what it has been given, into its right hand, as it lies there

 protected:
  void OnStart() override;

 private:
  void OnBuilt();

  Handle<CharacterBodyAsset> _body;
  Handle<CustomizationSetAsset> _outfit;
  Handle<Controller> _acts;
  std::string _firstAct = "Idle";
  Ref<SceneObject> _gift;
  std::unique_ptr<CharacterBuilder> _doll;
  bool _isReady = false;
};

TYPE(FilmDoll, "Vantor.Workbench.FilmDoll") {
  type.Base<Component>();
  type.Field("Body", &FilmDoll::_body);
  type.Field("Outfit", &FilmDoll::_outfit);
  type.Field("Acts", &FilmDoll::_acts);
  type.Field("FirstAct", &FilmDoll::_firstAct);
  type.Field("Gift", &FilmDoll::_gift);
  type.Method("Do", &FilmDoll::Do);
  type.Method("Be", &FilmDoll::Be);
  type.Method("StandAt", &FilmDoll::StandAt);
  type.Method("Take", &FilmDoll::Take);
}

void FilmDoll::OnStart() {
  _doll = std::make_unique<CharacterBuilder>(OwnObject().Name());
  _doll->SetBody(_body);
  if (_outfit) _doll->SetCustomizations(_outfit->Customizations);
  _doll->CharacterBuilt.Add(this, &FilmDoll::OnBuilt);
  _doll->Build();
}

void FilmDoll::OnBuilt() {
  _isReady = true;
  if (!_doll->Root()) return;
  _doll->Root()->SetParent(OwnObject(), Keep::Local);
  _doll->Root()->SetActive(true);
  _doll->GetAnimator()->SetController(_acts);
  _doll->GetAnimator()->Play(_firstAct);
}

void FilmDoll::Do(const std::string& act) {
  if (_doll && _doll->GetAnimator()) _doll->GetAnimator()->CrossFade(act, 0.2f);
}

void FilmDoll::Be(const std::string& act) {
  if (_doll && _doll->GetAnimator()) _doll->GetAnimator()->Play(act);
}

void FilmDoll::StandAt(const std::string& mark) {
  Ref<SceneObject> film = OwnObject();
  while (film->Parent()) film = film->Parent();
  const Ref<SceneObject> place = film->Find(mark);
  if (place && _doll && _doll->Root()) _doll->Root()->SetParent(place, Keep::Local);
}

void FilmDoll::Take() {
  if (_gift && _doll) _gift->SetParent(_doll->Bone("Hand_R_skn"), Keep::World);
}

// Says when all dolls of its scene are there.
class FilmSet : public Component {
  DESCRIBED;

 protected:
  void OnStart() override { StartRoutine(WaitForDolls()); }

 private:
  Routine WaitForDolls();
  Event<> _ready;
};

TYPE(FilmSet, "Vantor.Workbench.FilmSet") {
  type.Base<Component>();
  type.Event("Ready", &FilmSet::_ready);
}

Routine FilmSet::WaitForDolls() {
  const std::vector<Ref<FilmDoll>> dolls = Scenes::FindAll<FilmDoll>();
  for (const Ref<FilmDoll>& doll : dolls)
    while (!doll->IsReady()) co_await NextFrame();
  _ready();
}
