/*
 * Measures physics steps, casts and game-like series of queries, along with their allocations and
 * memory. Most benchmarks build a Room of 1,000 colliders, whose constructor already runs some
 * steps, and then time a closure that moves props or asks queries. LibraryRoom copies that room
 * into a Bullet world, so that the same shadow casts can be compared. Results are summed and
 * handed to KeepResult where nothing else would use them.
 */
#include <BulletCollision/BroadphaseCollision/btDbvtBroadphase.h>
#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>
#include <BulletCollision/CollisionDispatch/btCollisionObject.h>
#include <BulletCollision/CollisionDispatch/btCollisionWorld.h>
#include <BulletCollision/CollisionDispatch/btDefaultCollisionConfiguration.h>
#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <malloc.h>

#include <cmath>
#include <deque>

#include "loop/session.h"
#include "physics/body.h"
#include "physics/collider.h"
#include "physics/listeners.h"
#include "tools/bench/bench.h"

namespace {
constexpr int Floor = 3, Wall = 6, Touchable = 7, Surface = 10;
// Bit n stands for layer n: 136 = 8 + 128 is Floor and Touchable, 128 Touchable, 1032 = 8 + 1024
// Floor and Surface, 201 = 1 + 8 + 64 + 128 layer 0, Floor, Wall and Touchable, and 72 = 8 + 64
// Floor and Wall.
constexpr LayerMask ShadowMask{136}, ObstacleMask{128}, SurfaceMask{1032}, DragMask{201}, SolidMask{72};
const Vec3 Down{0, -1, 0};

// Gives each prop a listener, so that steps also pay for telling contacts, while the handler
// itself costs next to nothing.
class Adhesive : public Component, public IContactListener {
 public:
  void OnContactBegan(Collider&) override { ++Contacts; }
  int Contacts = 0;
};

// 60 tables with five props on each; 1,000 colliders in all.
struct Room {
  Room() {
    Put({0, -0.5f, 0}, {40, 1, 40}, Floor);
    // The walls' places are turned around the room but the walls are not, so every second one
    // swaps its width and depth. Their inner faces lie at 20.5 - 0.5 = 20.
    for (int i = 0; i < 4; ++i)
      Put(FromAngles({0, 90.0f * float(i), 0}) * Vec3(0, 2, 20.5f), {i % 2 ? 1 : 40, 4, i % 2 ? 40 : 1}, Wall);
    for (int t = 0; t < 60; ++t) {
      const Vec3 place(float(t % 10) * 3 - 14, 0, float(t / 10) * 3 - 8);
      // The table's top is at 0.70 and the trigger above it fills 0.70 to 0.74. The props are 0.16
      // high with their centres at 0.82, so they stand exactly on the trigger and are in contact
      // with it.
      Put(place + Vec3(0, 0.35f, 0), {1.2f, 0.7f, 0.8f}, Touchable);
      Put(place + Vec3(0, 0.72f, 0), {1.2f, 0.04f, 0.8f}, Surface).SetTrigger(true);
      for (int i = 0; i < 5; ++i) {
        BoxCollider& box =
            Put(place + Vec3(0.2f * float(i) - 0.4f, 0.74f + 0.08f, 0.1f), {0.14f, 0.16f, 0.14f}, Touchable);
        SceneObject& prop = box.OwnObject();
        // Each prop is turned differently, yet neighbours stay apart: their centres are 0.2 apart
        // and the diagonal of a 0.14 square is 0.198.
        prop.SetAngles({0, 11 * float(t + i), 0});
        prop.AddComponent<Body>().SetKinematic(true);
        prop.AddComponent<Adhesive>();
        Props.push_back(&prop);
        // A child of the prop, and so moved with it: each prop offers a surface on which others
        // could stand.
        SceneObject& top = SceneObject::Create("top", prop);
        top.SetLayer(Surface);
        top.SetLocalPosition({0, 0.08f, 0});
        BoxCollider& surface = top.AddComponent<BoxCollider>();
        surface.SetSize({0.14f, 0.02f, 0.14f});
        surface.SetTrigger(true);
        All.push_back(&surface);
      }
    }
    // So far there are 1 floor, 4 walls and 60 * (2 + 5 * 2) = 720 colliders at the tables, 725 in
    // all; this adds the other 275.
    while (All.size() < 1000) {  // pictures and shelves
      const float angle = float(All.size());
      Put({19.9f * std::sin(angle), 1.5f, 19.9f * std::cos(angle)}, {0.5f, 0.3f, 0.05f}, Touchable)
          .OwnObject()
          .SetAngles({0, angle * 57.3f, 0});
    }
    // Lets the first contacts begin here, outside of what is measured.
    for (int i = 0; i < 3; ++i) Physics::Step();
  }
  BoxCollider& Put(Vec3 position, Vec3 size, int layer) {
    SceneObject& object = SceneObject::Create("thing");
    object.SetPosition(position);
    object.SetLayer(layer);
    BoxCollider& box = object.AddComponent<BoxCollider>();
    box.SetSize(size);
    All.push_back(&box);
    return box;
  }

  // Members are constructed before the constructor's body runs, so the session is there when Put
  // creates the first object.
  Session Run;
  std::vector<BoxCollider*> All;
  std::vector<SceneObject*> Props;
};

// Drops a flat box from the prop's middle. It starts inside the prop's own collider, which BoxCast
// leaves out as an overlap at the start, and triggers are skipped, so a prop at rest finds the
// table's top at 0.70, not the trigger at 0.74.
RayHit CastShadow(const SceneObject& prop) {
  const float c = Physics::ContactOffset;
  return Physics::BoxCast({prop.Position() + Vec3(0, 2 * c, 0), {0.1f, c, 0.1f}, {}}, Down,
                          {ShadowMask, Triggers::Skip});
}

// The same room in the library's own world.
struct LibraryRoom {
  explicit LibraryRoom(const Room& room) {
    for (const BoxCollider* box : room.All) {
      const Vec3 half = box->Size() / 2.0f, at = box->WorldBounds().Center;
      const Quat turn = box->OwnObject().Rotation();
      // The world keeps pointers to shapes and objects; a deque does not move its elements when it
      // grows at the end. Bullet's boxes take half sizes.
      btBoxShape& shape = Shapes.emplace_back(btVector3(half.x, half.y, half.z));
      btCollisionObject& object = Objects.emplace_back();
      object.setCollisionShape(&shape);
      object.setWorldTransform(btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), btVector3(at.x, at.y, at.z)));
      // Triggers go into group 2 and solid boxes into group 1, so that the cast can leave out
      // triggers by its mask.
      World.addCollisionObject(&object, box->IsTrigger() ? 2 : 1, -1);
    }
  }
  // Objects and Shapes are declared after World and so destroyed before it; the world must let go
  // of them first.
  ~LibraryRoom() {
    for (btCollisionObject& object : Objects) World.removeCollisionObject(&object);
  }
  // The same box and the same start as in the free CastShadow: half sizes of 0.1, 0.01 and 0.1,
  // lifted by 2 * 0.01. It returns the fraction of the way down to y = -1, not metres, which is
  // enough for a sum that only keeps the work alive.
  double CastShadow(Vec3 from) const {
    const btBoxShape moved(btVector3(0.1, 0.01, 0.1));
    const btVector3 start(from.x, from.y + 0.02, from.z), end(from.x, -1, from.z);
    btCollisionWorld::ClosestConvexResultCallback nearest(start, end);
    nearest.m_collisionFilterMask = 1;
    const btQuaternion upright = btQuaternion::getIdentity();
    World.convexSweepTest(&moved, btTransform(upright, start), btTransform(upright, end), nearest);
    return nearest.m_closestHitFraction;
  }
  btDefaultCollisionConfiguration Configuration;
  btCollisionDispatcher Dispatcher{&Configuration};
  btDbvtBroadphase Pairs;
  btCollisionWorld World{&Dispatcher, &Pairs, &Configuration};
  std::deque<btBoxShape> Shapes;
  std::deque<btCollisionObject> Objects;
};

// What the game asks to see whether a prop could stand under a point.
bool FitsUnder(const SceneObject& prop, const Collider& collider) {
  std::array<RayHit, 20> hits;
  std::array<RayHit, 8> obstacles;
  std::array<Ref<Collider>, 8> overlapping;
  const Bounds bounds = collider.WorldBounds();
  // Hits come nearest first, so the first one that is not part of the prop is the nearest foreign
  // one. An empty hit means that there is none within 10 metres.
  const auto below = [&](Vec3 from, LayerMask layers) {
    for (const RayHit& hit : Physics::RaycastAll({from, Down}, hits, {layers}, 10))
      if (!hit.Hit->OwnObject().IsBelow(prop)) return hit;
    return RayHit();
  };
  const RayHit first = below(prop.Position(), {SurfaceMask.Bits | ObstacleMask.Bits});
  if (!first) return false;
  Vec3 origin(bounds.Center.x, first.Point.y, bounds.Center.z);
  Physics::BoxCastAll({origin, bounds.Extents, {}}, {0, 1, 0}, obstacles, {ObstacleMask}, bounds.Center.y - origin.y);
  // The second ray starts under the middle of the collider, at its lowest height, which may lie
  // away from the prop's own position.
  origin.y = bounds.Min().y;
  const RayHit surface = below(origin, {SurfaceMask.Bits | ObstacleMask.Bits});
  // Obstacles are in the mask too: if one lies above the surface, it is found first and its layer
  // rules the spot out.
  if (!surface || !SurfaceMask.Has(surface.Hit->OwnObject().Layer())) return false;
  below(origin, LayerMask::Of(19));
  // The box hovers one contact offset above the surface, since touching already counts as an
  // overlap. On a table's trigger at 0.74, with a half height of 0.08, its centre goes to 0.83.
  const Vec3 target = surface.Point + Vec3(0, Physics::ContactOffset + bounds.Extents.y, 0);
  for (const Ref<Collider>& found :
       Physics::OverlapBox({target, bounds.Extents, prop.Rotation()}, overlapping, {ObstacleMask}))
    if (!found->OwnObject().IsBelow(prop)) return false;
  return true;
}
}  // namespace

BENCH("step with 1,000 colliders at rest") {
  Room room;
  bench.Microseconds(50, [] { Physics::Step(); });
}

BENCH("step with 300 bodies moving") {
  Room room;
  int frame = 0;
  bench.Microseconds(1000, [&] {
    // Odd frames lift the props by 0.03 off their tables and shift them by 0.015, even frames take
    // them back, so they stay near their places however long this runs.
    const float y = ++frame % 2 ? 0.03f : -0.03f;
    for (SceneObject* prop : room.Props) prop->SetPosition(prop->Position() + Vec3(0.5f * y, y, 0));
    Physics::Step();
  });
}

BENCH("300 shadow casts") {
  Room room;
  const LibraryRoom library(room);
  float sum = 0;
  const auto cast = [&] {
    for (const SceneObject* prop : room.Props) sum += CastShadow(*prop).Distance;
  };
  bench.Microseconds(300, cast);
  // Both closures cast one shadow for each of the same 300 props.
  bench.Ratio(0.2, cast, [&] {
    for (const SceneObject* prop : room.Props) sum += float(library.CastShadow(prop->Position()));
  });
  KeepResult(sum);
}

BENCH("drag step with its queries") {
  Room room;
  SceneObject& prop = *room.Props[123];
  const Collider& collider = *prop.GetComponent<Collider>();
  Body& body = *prop.GetComponent<Body>();
  body.SetKinematic(false);
  // Layer 2 is in none of the masks used here, so the dragged prop does not get in the way of its
  // own queries.
  prop.SetLayer(2);
  int frame = 0;
  bench.Microseconds(100, [&] {
    const float angle = float(++frame) * 0.05f;
    std::array<RayHit, 15> hits;
    std::array<Ref<Collider>, 8> solids;
    const Vec3 eye(0, 6, -18), finger(5 * std::cos(angle), 0, 5 * std::sin(angle));
    const auto found = Physics::RaycastAll({eye, finger - eye}, hits, {DragMask, Triggers::Skip});
    Vec3 target = found.empty() ? finger : found[0].Point;
    // Floor and walls near the target push it out one after the other; each separation starts from
    // the target as the previous one left it.
    for (const Ref<Collider>& solid : Physics::OverlapSphere({target, 0.26f}, solids, {SolidMask}))
      if (const auto move = Separation(collider, target, prop.Rotation(), *solid))
        target += move->Direction * move->Distance;
    // MoveTo only asks for the move; the step after it carries it out, before FitsUnder looks from
    // the new place.
    body.MoveTo(target + Vec3(0, 0.16f, 0));
    Physics::Step();
    FitsUnder(prop, collider);
  });
}

BENCH("placement search over 10,840 spots that finds none") {
  Room room;
  SceneObject& prop = *room.Props[0];
  const Collider& collider = *prop.GetComponent<Collider>();
  int fits = 0;
  const auto search = [&] {
    // The spots lie on rings 0.24 apart, with 0.12 between neighbours on a ring: at radius 0.24
    // the angle grows by 0.5, which gives 13 spots. 10,840 spots fill about 41 rings, out to
    // nearly 10 metres.
    float radius = 0.24f, angle = 0;
    for (int spot = 0; spot < (bench.IsOnce() ? 100 : 10840); ++spot) {
      prop.SetPosition({radius * std::cos(angle), 0.9f, radius * std::sin(angle)});
      fits += FitsUnder(prop, collider);
      angle += 0.12f / radius;
      if (angle > 6.2832f) angle = 0, radius += 0.24f;
    }
  };
  bench.Microseconds(60000, search);
  KeepResult(fits);
}

BENCH("allocations of queries and steps") {
  Room room;
  SceneObject& prop = *room.Props[0];
  int frame = 0;
  const auto ask = [&] {
    prop.SetPosition(prop.Position() + Vec3(0, ++frame % 2 ? 0.3f : -0.3f, 0));
    FitsUnder(prop, *prop.GetComponent<Collider>());
    CastShadow(prop);
    Physics::Step();
  };
  // Buffers that are kept between calls grow in these rounds, before counting begins. Four rounds
  // contain both the lift and the return of the prop twice.
  for (int i = 0; i < 4; ++i) ask();
  const int64_t before = AllocationCount();
  for (int i = 0; i < 100; ++i) ask();
  bench.Amount(0, "calls", double(AllocationCount() - before));
}

BENCH("memory of 1,000 colliders") {
  Session session;
  const auto heap = [] {
    // Bytes in use on the heap plus those in blocks that the allocator mapped separately; either
    // figure alone could miss large buffers.
    const struct mallinfo2 info = mallinfo2();
    return double(info.uordblks + info.hblkhd);
  };
  std::vector<SceneObject*> objects;
  // The objects exist before the first reading, so the difference belongs to their colliders and
  // to what placing and stepping them takes.
  for (int i = 0; i < 1000; ++i) objects.push_back(&SceneObject::Create("thing"));
  SceneObject::Create("first").AddComponent<BoxCollider>();  // brings the descriptions of the program's types
  const double before = heap();
  for (int i = 0; i < 1000; ++i) {
    objects[size_t(i)]->SetPosition({float(i % 30), 0, float(i / 30)});
    objects[size_t(i)]->AddComponent<BoxCollider>();
  }
  // What the step sets up for the new colliders counts as well.
  Physics::Step();
  bench.Amount(1024, "bytes each", (heap() - before) / 1000);
}
