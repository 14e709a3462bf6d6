/*
 * Checks what physics steps tell the listeners of contacts, in which order, and how bodies, joints
 * and flat colliders behave around them. Witness components write each call into one shared
 * string, which Step runs a step for, hands over and empties, so a test compares exactly what that
 * step told. Tricks hook into a single call by its text, to change the scene while contacts are
 * being told. Zones are triggers without a body, props have a kinematic body and are no triggers.
 */
#include <gtest/gtest.h>

#include <random>

#include "loop/frame_loop.h"
#include "object/log.h"
#include "physics/collider_2d.h"
#include "physics/listeners.h"
#include "physics/physics_fixture.h"

namespace {
std::string s_heard;                                    // "zone+cup cup+zone ..."; + began, = stayed, - ended
std::map<std::string, std::function<void()>> s_tricks;  // what happens inside a call, once

template <class C, class Listener>
class Witness : public Component, public Listener {
 public:
  // Off at first, as a lasting contact would otherwise add its text in every step.
  bool HearsStays = false;
  void OnContactBegan(C& other) override { Hear('+', other); }
  void OnContactStayed(C& other) override {
    if (HearsStays) Hear('=', other);
  }
  void OnContactEnded(C& other) override { Hear('-', other); }

 private:
  void Hear(char what, C& other) {
    const std::string line = OwnObject().Name() + what + other.OwnObject().Name();
    s_heard += line + " ";
    // Taken out before it runs, so it happens once even if the same line is heard again. The line
    // is already written, so a trick that throws still leaves its trace.
    if (auto trick = s_tricks.extract(line)) trick.mapped()();
  }
};
using Witness3D = Witness<Collider, IContactListener>;
using Witness2D = Witness<Collider2D, IContactListener2D>;

std::string Step() {
  Physics::Step();
  return std::exchange(s_heard, {});
}

// A surface as the game has them: it adopts what comes to rest on it and lets go of what a finger takes.
class Shelf : public Component, public IContactListener {
 public:
  int Adopted = 0, Released = 0;
  void OnContactBegan(Collider& other) override {
    const Ref<Body> own = GetAbove<Body>(), body = other.AttachedBody();
    // Adopts only a kinematic body, and only while the shelf's own body, if it has one, is asleep.
    if (!body || !body->IsKinematic() || (own && !own->IsAsleep())) return;
    ++Adopted;
    body->OwnObject().SetParent(OwnObject(), Keep::World);
  }
  void OnContactEnded(Collider& other) override {
    const Ref<Body> body = other.AttachedBody();
    // A kinematic body was not taken by a finger, so it stays adopted when its contact ends.
    if (!body || body->IsKinematic()) return;
    ++Released;
    body->OwnObject().SetParent({}, Keep::World);
  }
};

struct ContactTest : testing::Test, PhysicsFixture {
  ContactTest() {
    // Both are shared by all tests, and tricks hold references to locals of the test that set
    // them.
    s_heard.clear();
    s_tricks.clear();
  }
  static Collider& PutZone(std::string name, Vec3 position, Vec3 size = {1, 1, 1}) {
    BoxCollider& zone = PutBox(std::move(name), position, size);
    zone.SetTrigger(true);
    zone.OwnObject().AddComponent<Witness3D>();
    return zone;
  }
  static Collider& PutProp(std::string name, Vec3 position) {
    BoxCollider& prop = PutBox(std::move(name), position);
    prop.OwnObject().AddComponent<Witness3D>();
    prop.OwnObject().AddComponent<Body>().SetKinematic(true);
    return prop;
  }
};
}  // namespace

TEST_F(ContactTest, BeginStayAndEndAreToldToBothSides) {
  Collider& zone = PutZone("zone", {0, 0, 0}, {4, 4, 4});
  SceneObject& cup = PutProp("cup", {9, 0, 0}).OwnObject();
  PutProp("plate", {0, 1, 0});
  // The zone would write "zone+wall" if they met.
  PutBox("wall", {0, 0, 0});  // has no body
  zone.OwnObject().GetComponent<Witness3D>()->HearsStays = true;
  zone.OwnObject().GetComponent<Witness3D>()->SetEnabled(false);  // hears it all the same
  EXPECT_EQ(Step(), "zone+plate plate+zone ");
  cup.SetPosition({1, 0, 0});
  // New contacts are told before lasting ones; within each group the older pair comes first, as
  // the next step shows with the cup ahead of the plate.
  EXPECT_EQ(Step(), "zone+cup cup+zone zone=plate ");
  EXPECT_EQ(Step(), "zone=cup zone=plate ");
  cup.SetPosition({9, 0, 0});
  EXPECT_EQ(Step(), "zone-cup cup-zone zone=plate ");
  // The zone ends at x = 2 and the cup reaches 0.5 towards it, so a gap of 0.0009 still counts as
  // contact.
  cup.SetPosition({2.5009f, 0, 0});  // touches it
  EXPECT_EQ(Step(), "zone+cup cup+zone zone=plate ");
  zone.SetTrigger(false);
  EXPECT_EQ(Step(), "zone-cup cup-zone zone-plate plate-zone ");
}

// Both are put in the same place, so only the body that each belongs to decides. Under the cart
// the bell counts as part of the cart's body, until it gets a body of its own.
TEST_F(ContactTest, PartsOfOneBodyDoNotMeet) {
  SceneObject& cart = PutProp("cart", {}).OwnObject();
  SceneObject& bell = PutZone("bell", {}).OwnObject();
  EXPECT_EQ(Step(), "cart+bell bell+cart ");
  bell.SetParent(cart, Keep::World);
  EXPECT_EQ(Step(), "cart-bell bell-cart ");
  Component& own = bell.AddComponent<Body>();
  EXPECT_EQ(Step(), "cart+bell bell+cart ");
  DestroyNow(own);
  EXPECT_EQ(Step(), "cart-bell bell-cart ");
}

TEST_F(ContactTest, SwitchingOffEndsDestroyingIsSilent) {
  PutZone("zone", {0, 0, 0}, {4, 4, 4});
  SceneObject& tray = Put("tray", {});
  Collider& cup = PutProp("cup", {1, 0, 0});
  cup.OwnObject().SetParent(tray, Keep::World);
  EXPECT_EQ(Step(), "zone+cup cup+zone ");
  // Only the collider is off. Its object is still active, so the cup hears the end as well.
  cup.SetEnabled(false);
  EXPECT_EQ(Step(), "zone-cup cup-zone ");
  cup.SetEnabled(true);
  EXPECT_EQ(Step(), "zone+cup cup+zone ");
  // Now the cup's object is inactive and hears nothing; the zone still does.
  tray.SetActive(false);
  EXPECT_EQ(Step(), "zone-cup ");
  tray.SetActive(true);
  EXPECT_EQ(Step(), "zone+cup cup+zone ");
  // A pair with a destroyed collider is dropped without an end, since there is nothing left to
  // pass to the handler.
  DestroyNow(cup.OwnObject());
  EXPECT_EQ(Step(), "");
}

TEST_F(ContactTest, HandlersMayDestroyAndThrow) {
  Log::Print = Log::Printing::Nothing;
  Collider& zone = PutZone("zone", {0, 0, 0}, {4, 4, 4});
  Collider& a = PutProp("a", {1, 0, 0});
  PutProp("b", {0, 1, 0});
  PutProp("c", {0, 0, 1});
  // The pair was found before the telling began, but "a+zone" is left out because a is gone by
  // then.
  s_tricks["zone+a"] = [&] { DestroyNow(a.OwnObject()); };
  s_tricks["zone+b"] = [] { throw InvalidOperationError("a broken zone"); };
  // The pair with c is already found, so c is still told of a zone that has moved away.
  s_tricks["b+zone"] = [&] { zone.OwnObject().SetPosition({0, 50, 0}); };  // counts in the next step
  s_tricks["c+zone"] = [&] { DestroyLater(zone.OwnObject()); };
  EXPECT_EQ(Step(), "zone+a zone+b b+zone zone+c c+zone ");
  // The zone still hears this, so DestroyLater has not taken effect within the steps. Nothing is
  // told of a.
  EXPECT_EQ(Step(), "zone-b b-zone zone-c c-zone ");
  Log::Print = Log::Printing::All;
}

TEST_F(ContactTest, TheSamePlayGivesTheSameContacts) {
  const auto play = [] {
    // The fixed seed gives both plays the same places and moves.
    std::mt19937 random(5);
    const auto place = [&] { return Vec3(float(random() % 8), 0, float(random() % 8)); };
    std::vector<SceneObject*> all;
    for (int i = 0; i < 20; ++i) all.push_back(&PutZone("z" + std::to_string(i), place(), {2, 1, 2}).OwnObject());
    for (int i = 0; i < 30; ++i) all.push_back(&PutProp("p" + std::to_string(i), place()).OwnObject());
    std::string heard;
    for (int i = 0; i < 40; ++i) {
      for (int k = 0; k < 5; ++k) all[random() % all.size()]->SetPosition(place());
      heard += Step();
    }
    // The second play has to start without the objects of the first.
    for (SceneObject* object : all) DestroyNow(*object);
    return heard;
  };
  const std::string first = play();
  // Keeps two nearly silent plays from passing as equal.
  EXPECT_GT(first.size(), 1000u);
  EXPECT_EQ(play(), first);
}

TEST_F(ContactTest, AShelfAdoptsWhatIsPutOnItAndLetsGoOfWhatIsTaken) {
  SceneObject& cupboard = Put("cupboard", {0, 0.75f, 0});
  cupboard.AddComponent<Body>().SetKinematic(true);
  BoxCollider& board = cupboard.AddComponent<BoxCollider>();
  board.SetSize({1, 0.1f, 0.4f});
  board.SetTrigger(true);
  Shelf& shelf = cupboard.AddComponent<Shelf>();
  SceneObject& cup = Put("cup", {3, 0, 0});
  BoxCollider& box = cup.AddComponent<BoxCollider>();
  box.SetSize({0.08f, 0.1f, 0.08f});
  box.SetCenter({0, 0.05f, 0});
  Body& body = cup.AddComponent<Body>();
  Physics::Step();
  for (int round = 1; round <= 50; ++round) {
    // The board's top is at 0.75 + 0.05 = 0.8 and the cup's box starts at its origin, so here it
    // stands right on the board. Over the rounds x runs from -0.29 to 0.2, within the board's half
    // width of 0.5.
    const Vec3 place(0.01f * float(round) - 0.3f, 0.8f, 0.1f);
    for (int i = 0; i < 5; ++i) {  // in a hand, above the shelf
      body.MoveTo(place + Vec3(0, 0.16f, 0));
      Physics::Step();
    }
    for (int i = 3; i >= 0; --i) {  // falls
      cup.SetPosition(place + Vec3(0, 0.04f * float(i), 0));
      Physics::Step();
      EXPECT_EQ(shelf.Adopted, round - 1);
    }
    // The shelf adopts only when a contact begins, so the switch has to make one begin although
    // the cup is already in place.
    body.SetKinematic(true);
    for (int i = 0; i < 3; ++i) Physics::Step();
    ASSERT_EQ(shelf.Adopted, round);
    ASSERT_EQ(cup.Parent(), Ref<SceneObject>(cupboard));
    ASSERT_EQ(shelf.Released, round - 1);
    // Has to come before the step that ends the contact, as the shelf lets go only of bodies that
    // are not kinematic.
    body.SetKinematic(false);
    cup.SetPosition(cup.Position() + Vec3(0, 0.16f, 0));
    Physics::Step();
    ASSERT_EQ(shelf.Released, round);
    ASSERT_FALSE(cup.Parent());
  }
}

TEST_F(ContactTest, ADraggedStackMovesAsOneAndStaysOutOfWalls) {
  const Collider& floor = PutBox("floor", {0, -0.5f, 0}, {10, 1, 10});
  const Collider& wall = PutBox("wall", {0, 2, 2.5f}, {10, 4, 1});
  SceneObject& plate = Put("plate", {0, 1, 0});
  BoxCollider& dragged = plate.AddComponent<BoxCollider>();
  dragged.SetSize({0.3f, 0.2f, 0.3f});
  Body& body = plate.AddComponent<Body>();
  std::vector<std::pair<SceneObject*, Pose>> stack;
  // Each cake is a child of the one below and has no body, so the plate's body carries all three.
  for (SceneObject* below = &plate; stack.size() < 3;) {
    SceneObject& cake = Put("cake", below->Position() + Vec3(0.01f, 0.11f, 0), *below);
    cake.AddComponent<BoxCollider>().SetSize({0.1f, 0.1f, 0.1f});
    stack.push_back({&cake, cake.LocalPose()});
    below = &cake;
  }
  for (int i = 0; i < 200; ++i) {
    const float way = float(i) * 0.02f;  // over the floor, then up the wall
    // The target runs into the solids on purpose: at y = 0 the plate's centre is level with the
    // floor's top, and at z = 2 with the wall's face. The loop below pushes it out, to about y =
    // 0.1 and z = 1.85.
    Vec3 target(std::sin(float(i) * 0.1f), std::max(way - 2, 0.0f), std::min(way, 2.0f));
    for (const Collider* solid : {&floor, &wall})
      if (const auto move = Separation(dragged, target, plate.Rotation(), *solid))
        target += move->Direction * move->Distance;
    body.MoveTo(target);
    Physics::Step();
    EXPECT_LT(glm::distance(plate.Position(), target), 1e-6f);
    for (const Collider* solid : {&floor, &wall}) {
      const auto left = Separation(dragged, *solid);
      // The message reads left only when the check fails, and then it holds a value.
      EXPECT_TRUE(!left || left->Distance < 0.001f) << i << ": " << left->Distance;
    }
    // Compared exactly: the drag must not even round the local poses.
    for (const auto& [cake, pose] : stack) EXPECT_EQ(cake->LocalPose(), pose);
  }
}

TEST_F(ContactTest, BodiesMoveWhenTheStepComes) {
  SceneObject& cup = Put("cup", {});
  Body& body = cup.AddComponent<Body>();
  cup.SetPosition({0, 1, 0});
  Physics::Step();
  EXPECT_TRUE(body.IsAsleep());  // it was put into its place
  body.MoveTo({1, 0, 0});
  body.MoveTo({2, 0, 0});
  // MoveTo only notes a target, and the later call replaces the earlier one.
  EXPECT_EQ(cup.Position(), Vec3(0, 1, 0));
  // Starts as true, so that the check below also proves that the trick ran.
  bool slept = true;
  cup.AddComponent<Witness3D>();
  cup.AddComponent<BoxCollider>();
  PutZone("zone", {2, 0, 0});
  s_tricks["cup+zone"] = [&] { slept = body.IsAsleep(); };
  Physics::Step();
  EXPECT_EQ(cup.Position(), Vec3(2, 0, 0));
  EXPECT_FALSE(slept);
  EXPECT_TRUE(body.IsAsleep());
  body.Frozen = true;
  body.MoveTo({3, 0, 0});
  Physics::Step();
  body.Frozen = false;
  // A move asked for while frozen is dropped, not made up for later.
  Physics::Step();
  EXPECT_EQ(cup.Position(), Vec3(2, 0, 0));

  float expected = Physics::Now();
  FrameLoop::RunFrame(3.5f / 60);
  // Added step by step, since Now is compared exactly and 3 * StepLength could round differently.
  for (int i = 0; i < 3; ++i) expected += Physics::StepLength;
  EXPECT_EQ(Physics::Now(), expected);
}

TEST_F(ContactTest, ABrokenJointIsToldOfAndGone) {
  struct Rope : Component, IJointListener {
    float Force = 0;
    void OnJointBroke(float force) override { Force = force; }
  };
  SceneObject& balloon = Put("balloon", {});
  Rope& rope = balloon.AddComponent<Rope>();
  const Ref<FixedJoint> joint = balloon.AddComponent<FixedJoint>();
  joint->Break(3);
  // Breaking only marks the joint; the step tells the listener and then removes it.
  EXPECT_TRUE(joint);
  Physics::Step();
  EXPECT_EQ(rope.Force, 3);
  EXPECT_FALSE(joint);
}

TEST_F(ContactTest, FlatCollidersMeetWithoutBodies) {
  const auto put = [](const char* name, Vec3 position) -> Collider2D& {
    SceneObject& object = Put(name, position);
    object.AddComponent<Witness2D>();
    return object.AddComponent<BoxCollider2D>();
  };
  SceneObject& brush = put("brush", {5, 0, 0}).OwnObject();
  // Its depth of 70 must not matter, and the solid zone below must not meet flat colliders.
  Collider2D& pattern = put("pattern", {0, 0, 70});
  PutZone("zone", {});
  EXPECT_EQ(Step(), "");
  brush.SetPosition({0.5f, 0, 0});
  // They overlap now, but neither is a trigger yet.
  EXPECT_EQ(Step(), "");
  pattern.SetTrigger(true);
  EXPECT_EQ(Step(), "brush+pattern pattern+brush ");
  brush.SetAngles({0, 0, 45});
  // Turned by 45 degrees, the brush reaches half its diagonal, 0.7071, and the pattern ends at
  // 0.5. They meet up to x = 1.2071, so 1.21 is just outside and 1.2 just inside.
  brush.SetPosition({1.21f, 0, 0});
  EXPECT_EQ(Step(), "brush-pattern pattern-brush ");
  brush.SetPosition({1.2f, 0, 0});
  EXPECT_EQ(Step(), "brush+pattern pattern+brush ");
}
