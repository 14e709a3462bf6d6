/*
 * Tests part look-up, state toggling, cooldowns and shape presets on objects put into a game run,
 * mainly from inline JSON. Listeners append short marks to a string, so that one comparison checks
 * which events came, how often and in what order. Objects for which waking matters are made
 * inactive, prepared and then switched on, because a toggle reads its saved state and counts its
 * states at that moment. Timed tests go forward in frames of a tenth of a second.
 */
#include <gmock/gmock.h>

#include <set>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/composites/cooldown_event.h"
#include "game/scene/composites/shape_presets.h"
#include "game/scene/composites/state_toggle.h"
#include "object/type.h"
#include "physics/collider.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
// Shared by Lid and Knob, so that a look-up by interface can find parts of both classes.
struct IPart {
  virtual ~IPart() = default;
};
// Notes which composite it was given, and writes down its object's name when disposed. The string
// is static because it is read after the lids have been destroyed, so a test has to clear it
// first.
struct Lid : Component, IPart, ICompositeElement, IDisposable {
  Ref<CompositeObject> Composite;
  static inline std::string s_disposed;
  void SetComposite(CompositeObject& composite) override { Composite = composite; }
  void Dispose() override { s_disposed += OwnObject().Name(); }
};
struct Knob : Component, IPart {};

// A lamp with states 0, 1, 2... that writes down what it hears.
struct Lamp {
  SceneObject& Object;
  std::shared_ptr<GenericData> Saved = std::make_shared<GenericData>();
  std::string Heard;

  // The object is still inactive here, so the mode, the data and the listeners are in place before
  // OnWake reads the saved index and enters a state.
  explicit Lamp(int states, ToggleMode mode, std::string name = "Lamp") : Object(Make(states, std::move(name))) {
    Toggle().SetMode(mode);
    Toggle().SetData(Saved);
    // A change from 0 to 1 reads "from0 -0 +1 to1 ", as PreStateChanged comes before Exited, and
    // StateChanged after Entered.
    Toggle().PreStateChanged.Add(&Object, [this](Ref<ToggleState> state) { Heard += "from" + state->Name() + " "; });
    Toggle().StateChanged.Add(&Object, [this](Ref<ToggleState> state) { Heard += "to" + state->Name() + " "; });
    for (const Ref<ToggleState>& state : Object.GetComponents<ToggleState>()) {
      state->Entered.Add(&Object, [this](Ref<ToggleState> entered) { Heard += "+" + entered->Name() + " "; });
      state->Exited.Add(&Object, [this](Ref<ToggleState> exited) { Heard += "-" + exited->Name() + " "; });
    }
  }
  StateToggle& Toggle() const { return *Object.GetComponent<StateToggle>(); }
  int Index() const { return Toggle().CurrentStateIndex(); }

 private:
  // Two states give the components StateToggle, ToggleState:0 and ToggleState:1, the states being
  // named "0" and "1". The toggle lists no states, so authoring gives it those found on its
  // object.
  static SceneObject& Make(int states, std::string name) {
    std::string text = R"({ "active": false, "components": { "StateToggle": {})";
    for (int i = 0; i < states; ++i) {
      const std::string number = std::to_string(i);
      text += ", \"ToggleState:" + number + R"(": { "Name": ")" + number + "\" }";
    }
    return PutObject(name, text + " } }");
  }
};
}  // namespace

TYPE(Lid, "Test.Composites.Lid") { type.Base<Component>(); }
TYPE(Knob, "Test.Composites.Knob") { type.Base<Component>(); }

TEST(CompositeObject, FindsItsPartsInOrder) {
  GameRun game;
  Lid::s_disposed.clear();
  SceneObject& pot = PutObject("Pot", R"({
    "active": false,
    "components": { "CompositeObject": {}, "Knob": {} },
    "children": {
      "A": { "components": { "Lid": {} } },
      "B": { "active": false, "components": { "Lid": {} } },
      "Inside": { "components": { "CompositeObject": {} }, "children": { "C": { "components": { "Lid": {} } } } } } })");
  CompositeObject& parts = *pot.GetComponent<CompositeObject>();

  // This first look-up sets up the list although the pot is inactive, and the lid has been told
  // its composite by the time it is returned.
  const Ref<Lid> lid = parts.GetCachedComponent<Lid>();  // before anything has woken
  ASSERT_TRUE(lid);
  EXPECT_EQ(lid->OwnObject().Name(), "A");
  EXPECT_EQ(lid->Composite, Ref<CompositeObject>(parts));
  // With the lid of A skipped the next one is that of B, which is found although B is inactive.
  EXPECT_EQ(parts.GetCachedComponent<Lid>({lid})->OwnObject().Name(), "B");
  // The pot's knob and the lids of A and B make three; C belongs to the composite on Inside.
  EXPECT_EQ(parts.GetCachedComponents<IPart>().size(), 3);  // not what is in another thing
  EXPECT_FALSE(parts.GetCachedComponent<StateToggle>());

  Knob& added = pot.AddComponent<Knob>();
  parts.AddComponent(added);
  // Adding the same part twice lists it once: the authored knob and this one make two.
  parts.AddComponent(added);
  EXPECT_EQ(parts.GetCachedComponents<Knob>().size(), 2);
  parts.RemoveComponent(added);
  EXPECT_EQ(parts.GetCachedComponents<Knob>().size(), 1);

  pot.SetActive(true);
  DestroyNow(pot);
  // B is inactive itself and its lid is disposed all the same; the lid of C is ended by the
  // composite on Inside.
  EXPECT_EQ(Lid::s_disposed, "ABC");
}

TEST(StateToggle, ChangesStepByStepAndSavesTheState) {
  GameRun game;
  Lamp lamp(3, ToggleMode::Sequence);
  EXPECT_EQ(lamp.Index(), -1);
  // Nothing has been entered and the index is -1, so this changes nothing and raises no event.
  lamp.Toggle().ToggleNextState();
  lamp.Object.SetActive(true);
  // Waking goes through Enter alone, so neither PreStateChanged nor StateChanged is heard.
  EXPECT_EQ(lamp.Heard, "+0 ");

  // Each step starts from the index the one before left, so their order matters. SetState(2) while
  // in 2, index 3 of three states and an unknown name do nothing. From 2 the next is (2 + 1) % 3 =
  // 0, and before 0 comes 2. In Manual mode only PreStateChanged is raised, and a disabled toggle
  // ignores ToggleNextState altogether.
  const struct {
    std::function<void(StateToggle&)> Do;
    const char* Heard;
    int Index;
  } steps[] = {
      {[](StateToggle& toggle) { toggle.ToggleNextState(); }, "from0 -0 +1 to1 ", 1},
      {[](StateToggle& toggle) { toggle.SetState(2); }, "from1 -1 +2 to2 ", 2},
      {[](StateToggle& toggle) { toggle.SetState(2); }, "", 2},
      {[](StateToggle& toggle) { toggle.SetState(3); }, "", 2},
      {[](StateToggle& toggle) { toggle.SetState("nobody"); }, "", 2},
      {[](StateToggle& toggle) { toggle.ToggleNextState(); }, "from2 -2 +0 to0 ", 0},
      {[](StateToggle& toggle) { toggle.SetPreviousState(); }, "from0 -0 +2 to2 ", 2},
      {[](StateToggle& toggle) { toggle.SetState("1"); }, "from2 -2 +1 to1 ", 1},
      {[](StateToggle& toggle) { toggle.SetMode(ToggleMode::Manual), toggle.ToggleNextState(); }, "from1 ", 1},
      {[](StateToggle& toggle) { toggle.SetEnabled(false), toggle.ToggleNextState(); }, "", 1},
  };
  for (const auto& step : steps) {
    lamp.Heard.clear();
    step.Do(lamp.Toggle());
    EXPECT_EQ(lamp.Heard, step.Heard);
    EXPECT_EQ(lamp.Index(), step.Index);
    // The key is the name of the object and "StateToggle" put together; a step that changes
    // nothing leaves the value as it was.
    EXPECT_EQ(lamp.Saved->Get<int32_t>("LampStateToggle"), step.Index);
  }
}

TEST(StateToggle, WakesInTheSavedState) {
  GameRun game;
  // Three states allow 0 to 2, so 2 is kept, while 7 and -1 fall back to 0.
  for (const auto& [saved, index] : {std::pair(2, 2), {7, 0}, {-1, 0}}) {  // a build may have fewer states
    Lamp lamp(3, ToggleMode::Sequence);
    lamp.Saved->Set("LampStateToggle", int32_t(saved));
    lamp.Object.SetActive(true);
    EXPECT_EQ(lamp.Index(), index);
    EXPECT_EQ(lamp.Heard, "+" + std::to_string(index) + " ");
  }
}

TEST(StateToggle, DrawsTheNextStateByItsMode) {
  GameRun game;
  Lamp bag(4, ToggleMode::Bag), two(2, ToggleMode::Random), five(5, ToggleMode::Random), one(1, ToggleMode::Bag);
  for (const Lamp* lamp : {&bag, &two, &five, &one}) lamp->Object.SetActive(true);

  std::set<int> drawn;
  // The first bag leaves out the current state 0, so three draws give 1, 2 and 3 once each. The
  // set sorts them, so the order of drawing does not matter.
  for (int i = 0; i < 3; ++i) bag.Toggle().ToggleNextState(), drawn.insert(bag.Index());
  EXPECT_THAT(drawn, ElementsAre(1, 2, 3));
  for (int i = 0; i < 6; ++i) {
    // With two states the only one that is not current is the other, so even Random alternates.
    EXPECT_EQ(two.Index(), i % 2);
    two.Toggle().ToggleNextState();
  }
  drawn.clear();
  // A state may not follow itself. Four others can come each time, so a hundred draws are next to
  // certain to show all five.
  for (int i = 0, last = 0; i < 100; ++i, last = five.Index()) {
    five.Toggle().ToggleNextState();
    EXPECT_NE(five.Index(), last);
    drawn.insert(five.Index());
  }
  EXPECT_EQ(drawn.size(), 5);
  // A single state goes the way of Sequence, (0 + 1) % 1 = 0, and no bag is filled.
  one.Toggle().ToggleNextState();
  EXPECT_EQ(one.Index(), 0);
}

TEST(StateToggle, KnowsTheStatesThatAreAddedBeforeItWakes) {
  GameRun game;
  SceneObject& shelf = SceneObject::Create("Shelf");
  // Switched off so that the toggle does not wake before its states have been added.
  shelf.SetActive(false);
  StateToggle& pages = shelf.AddComponent<StateToggle>();
  for (const char* name : {"First", "Second"}) pages.AddState(ToggleState::CreateToggleState(shelf, name));
  shelf.SetActive(true);
  pages.AddState(ToggleState::CreateToggleState(shelf, "Late"));
  pages.ToggleNextState();
  EXPECT_EQ(pages.CurrentState()->Name(), "Second");
  // The name is found at index 2, but the toggle counted two states on waking, so the index is
  // refused and Second stays current. The next after 1 is then (1 + 1) % 2 = 0.
  pages.SetState("Late");
  pages.ToggleNextState();
  EXPECT_EQ(pages.CurrentState()->Name(), "First");
  EXPECT_THROW(pages.AddState({}), ArgumentError);
  EXPECT_THROW(ToggleState::CreateToggleState(shelf, " "), ArgumentError);
}

TEST(StateToggle, DataIsRefusedThatCouldNotBeSaved) {
  GameRun game;
  EXPECT_THAT(MistakesIn("Lamp", R"({ "components": { "StateToggle": {} } })"),
              ElementsAre(HasSubstr("none to toggle")));
  EXPECT_THAT(MistakesIn("Lamp", R"({ "components": {
                "ToggleState:a": { "Name": "On" }, "ToggleState:b": { "Name": "On" }, "StateToggle": {} } })"),
              ElementsAre(HasSubstr("two are called \"On\"")));
  constexpr const char* Door = R"("Door": { "components": { "ToggleState": { "Name": "Open" }, "StateToggle": {} } })";
  // Left open within Side, so that the same text can be closed with a second Door inside it or
  // without.
  const std::string doors = R"({ "components": { "CompositeObject": {} }, "children": { )" + std::string(Door) +
                            R"(, "Side": { "children": { )";
  // Both toggles would save under "DoorStateToggle", and each reports the other, which makes two
  // mistakes.
  EXPECT_THAT(MistakesIn("Fridge", doors + Door + "} } } }"), testing::SizeIs(2));
  EXPECT_THAT(MistakesIn("Fridge", doors + "} } } }"), IsEmpty());
}

TEST(CooldownEvent, LetsOneEventThroughAndThenNone) {
  GameRun game;
  std::string heard;
  const auto make = [&](std::string fields) -> CooldownEvent& {
    CooldownEvent& event =
        *PutObject("Bell", R"({ "components": { "CooldownEvent": {)" + fields + "} } }").GetComponent<CooldownEvent>();
    event.EventTriggeredOutsideCooldown.Add(&event, [&] { heard += "!"; });
    event.CooldownEnded.Add(&event, [&] { heard += "."; });
    return event;
  };
  const auto wait = [&](float seconds) { GameRun::Frames(int(seconds * 10), 0.1f); };

  CooldownEvent& bell = make("");  // 2 seconds
  bell.TriggerEvent();
  bell.TriggerEvent();
  wait(1.5f);
  // At 1.5 seconds the cooldown begins anew and so ends at about 3.5. After 3 seconds no end has
  // been heard, after 4 it has.
  bell.RefreshEvent();
  wait(1.5f);
  EXPECT_EQ(heard, "!");
  wait(1);
  EXPECT_EQ(heard, "!.");
  bell.TriggerEvent();
  // Switching the object off cancels the cooldown, so no end is heard, and the next event passes
  // at once when it is on again.
  bell.OwnObject().SetActive(false);
  wait(3);
  EXPECT_EQ(heard, "!.!");
  bell.OwnObject().SetActive(true);
  bell.TriggerEvent();
  EXPECT_EQ(heard, "!.!!");
  DestroyNow(bell.OwnObject());

  heard.clear();
  // Events come at about 0, 1, 2 and 3 seconds, with an end before each but the first. Cancelling
  // then stops the loop without a last end.
  CooldownEvent& clock = make(R"("Loop": true, "Duration": 1, "TriggerOnStart": true)");
  wait(3.5f);
  EXPECT_EQ(heard, "!.!.!.!");
  clock.CancelCooldown();
  wait(3);
  EXPECT_EQ(heard, "!.!.!.!");

  heard.clear();
  // Added after the listener that writes the dot, so heard already holds it. The first end reads
  // "!." and triggers again, and OnTimeElapsed must leave that new cooldown alone. The second
  // reads "!.!.", only cancels, and the loop stops.
  clock.CooldownEnded.Add(&clock, [&] {
    clock.CancelCooldown();
    if (heard == "!.") clock.TriggerEvent();
  });
  clock.TriggerEvent();
  wait(5);
  EXPECT_EQ(heard, "!.!.") << "its own end has begun it once more, and ended it";
}

TEST(ShapePresets, SwitchTheWholeShape) {
  GameRun game;
  SceneObject& cushion = PutObject("Cushion", R"({
    "components": { "BoxCollider": {}, "ShapePresets": { "Presets": [
      { "ID": "Flat", "SceneObjectsToEnable": ["Soft", "Round"], "SceneObjectsToDisable": ["Round"],
        "TransformDatas": [{ "Transform": "Soft", "LocalPosition": [0, 1, 0], "LocalRotation": [0, 90, 0] }],
        "BoxColliderDatas": [{ "BoxCollider": ".", "Center": [0, 0.5, 0], "Size": [1, 2, 3] }] },
      { "ID": "Flat", "SceneObjectsToDisable": ["Soft"] } ] } },
    "children": { "Soft": { "active": false, "scale": [2, 2, 2] }, "Round": {} } })");
  const SceneObject &soft = *cushion.Find("Soft"), &round = *cushion.Find("Round");
  ShapePresets& presets = *cushion.GetComponent<ShapePresets>();
  // IDs are compared with their case, so this matches none and Soft stays off.
  presets.SwitchPreset("flat");
  EXPECT_FALSE(soft.IsActive());
  // The first of the two Flat presets is used; the second would have switched Soft off. Round is
  // listed both to enable and to disable, and disabling comes last.
  presets.SwitchPreset("Flat");
  EXPECT_TRUE(soft.IsActive());
  EXPECT_FALSE(round.IsActive());
  // The preset gives no scale, so the default of 1 replaces the authored 2.
  EXPECT_EQ(soft.LocalPose(), (Pose{{0, 1, 0}, FromAngles({0, 90, 0}), {1, 1, 1}}));
  EXPECT_EQ(cushion.GetComponent<BoxCollider>()->Size(), (Vec3{1, 2, 3}));
}
