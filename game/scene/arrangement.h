#pragma once
// Arrangement: how a room is furnished before the child has played, as written in ROOM.arrangement.json.
//
//   { "Room": "scenes/MainFloor",
//     "Objects": [{ "Placeholder": "props/tray/tray", "Name": "Tray", "Position": [1, 0.8, 0],
//                   "Children": [{ "Placeholder": "props/mug/mug", "Name": "Mug", "Position": [1, 0.82, 0] }] }] }
//
// The build spawns it in the running room and keeps what that saves as "generated/ROOM.tar", the room's default save.
// Names are for ever: with its layer a name makes the GUID by which children's saves know the object.
//
// Any number of such files may furnish a room. The build lists them in a part that its scene draws in:
// "parts": ["scenes/MainFloor.furniture"].
#include <optional>
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "game/scene/proxies/serializable_guid.h"
#include "object/described.h"
#include "object/maths.h"

class Authoring;
class SceneSource;
class Template;

struct ArrangedObject {
  AssetRef<Template> Placeholder;
  std::string Name;
  std::string Layer = "Props";  // a child lies in its parent's
  Vec3 Position;                // in the world, also of a child
  Quat Rotation;
  std::vector<ArrangedObject> Children;
};

class Arrangement : public Asset {
  DESCRIBED;

 public:
  AssetRef<SceneSource> Room;
  std::string AddedIn;  // "1.2.0": only what that version adds to rooms that children have already played in
  std::vector<ArrangedObject> Objects;

 private:
  void Author(Authoring& authoring);
};

// What the build needs of a room to furnish it: one component in its scene. The whole game runs, begun in this room.
// Requests may take as long as the room needs to be ready; saving ends when all files stand in their places.
struct IArrangedRoom {
  struct Place {
    SerializableGuid ID;
    std::string Layer;
    std::optional<SerializableGuid> Parent;  // spawned before
  };

  virtual ~IArrangedRoom() = default;
  virtual std::string LayerGuid(const std::string& layer) const = 0;              // empty if there is none of that name
  virtual Request<> Spawn(const ArrangedObject& object, const Place& place) = 0;  // without its children
  virtual Request<> SaveAll() = 0;  // the lists of its layers and all records, as in play
};
