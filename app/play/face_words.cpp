// expect faces seen      of every doll in the picture a finger could reach most of the face
// faces                  lists how much of each that is, from 0 to 1, and where they are
#include <cstdio>

#include "app/play/player.h"
#include "app/play/target.h"
#include "data/text.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/values/texts.h"
#include "game/stage_characters/character_handler.h"
#include "render/camera.h"
#include "scene/scenes.h"

namespace {
// One doll in the picture, with the share of her face that a finger could reach, from 0 to 1.
struct Face {
  Ref<SceneObject> Doll;
  double Seen;

  std::string Text() const { return PathOf(*Doll) + " " + FixedText(Seen, 2); }
};

// From one eye to the other, and down to the mouth.
double SeenOf(SceneObject& doll, Vec3 left, Vec3 right, Vec3 neck, const Camera& camera) {
  // This vector points from the middle between the eyes towards the neck and is as long as the
  // eyes are apart. Both directions of the grid thus count in eye distances, and the test is the
  // same for near and distant dolls.
  const Vec3 down = glm::normalize(neck - (left + right) / 2.0f) * glm::distance(left, right);
  int seen = 0, all = 0;
  // Across, 0 is the left eye and 1 the right one, so -0.2 and 1.2 lie just beyond them. Seven
  // steps across and four down make 28 points.
  for (const float across : {-0.2f, 0.0f, 0.25f, 0.5f, 0.75f, 1.0f, 1.2f})
    for (const float below : {0.0f, 0.35f, 0.7f, 1.1f}) {
      const Ref<SceneObject> taker = TakerAt(Vec2(camera.WorldToScreen(glm::mix(left, right, across) + down * below)));
      // A point counts if whatever would take a touch there belongs to this doll. Something else
      // in front, or nothing at all, leaves it uncounted: 21 of 28 points give 0.75.
      seen += taker && taker->IsBelow(doll);
      ++all;
    }
  return double(seen) / all;
}

std::vector<Face> FacesInPicture() {
  std::vector<Face> faces;
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return faces;
  for (const Ref<CharacterHandler>& handler : Scenes::FindAll<CharacterHandler>()) {
    SceneObject& doll = handler->OwnObject();
    // A doll without such a bone ends this with the exception of at().
    const auto bone = [&](const char* name) { return FindChildrenByName(doll, name).at(0)->Position(); };
    const Vec3 left = bone("Eye_L_skn"), right = bone("Eye_R_skn");
    const float sides[] = {camera->WorldToViewport(left).x, camera->WorldToViewport(right).x};
    // Both eyes must lie strictly between the left and right edges, so a doll who is cut through
    // the face is left out rather than counted as hidden.
    if (std::ranges::all_of(sides, [](float side) { return side > 0 && side < 1; }))
      faces.push_back({doll, SeenOf(doll, left, right, bone("Head_skn"), *camera)});
  }
  return faces;
}

const PlayCommand s_faces("faces", [](Words&) -> Action {
  return [](Player& player) {
    player.AwaitLanding();
    for (const Face& face : FacesInPicture()) {
      const Vec3 at = face.Doll->Position();
      std::printf("%s  at %.2f %.2f %.2f\n", face.Text().c_str(), double(at.x), double(at.y), double(at.z));
    }
  };
});

const PlayCondition s_facesSeen("faces", [](Words& words) -> Check {
  words.Need("seen");
  return [](Player&) {
    constexpr double Most = 0.5;
    std::vector<std::string> hidden;
    // Exactly half is enough: 14 of 28 points pass, 13 do not. With no doll in the picture nothing
    // is hidden, and the condition holds.
    for (const Face& face : FacesInPicture())
      if (face.Seen < Most) hidden.push_back(face.Text());
    return Finding{hidden.empty(), "too little is seen of " + Joined(hidden, ", ")};
  };
});
}  // namespace
