#pragma once
// What components hear of contacts. Mix it into a component of the same object as the collider:
//
//   class Shelf : public Component, public IContactListener {
//     void OnContactBegan(Collider& other) override { ... }
//
// Two colliders are in contact while they touch, one of them is a trigger, and they belong to different bodies; one
// body is enough. Each physics step tells the ended contacts first, then the new ones, then those that stay. Components
// that are switched off hear it too, components of other objects do not. A body that turns kinematic or dynamic ends
// all its contacts and begins them anew.
class Collider;
class Collider2D;

struct IContactListener {
  virtual ~IContactListener() = default;
  virtual void OnContactBegan(Collider& other) {}
  virtual void OnContactStayed(Collider& other) {}
  virtual void OnContactEnded(Collider& other) {}
};

struct IContactListener2D {  // the same without bodies
  virtual ~IContactListener2D() = default;
  virtual void OnContactBegan(Collider2D& other) {}
  virtual void OnContactStayed(Collider2D& other) {}
  virtual void OnContactEnded(Collider2D& other) {}
};

struct IJointListener {
  virtual ~IJointListener() = default;
  virtual void OnJointBroke(float force) = 0;
};
