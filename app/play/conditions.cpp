// "not" may stand before any condition: expect not paused
//
// exists "Mug", gone "Mug"
// visible "Mug"                       a finger can reach it
// on "Mug" "Table"                    it stands there, or belongs to it
// near "Mug" "Table" 0.2              at most so many metres lie between them
// count tag:DrinkingVessel == 2       also !=, <, <=, >, >=
// value "Mug" SceneObject.Position near 1.2 0.8 0.3 within 0.02
// heard "squeak" "knock"              one of these clips, or squeak_1 and its like, has begun since a finger or a key
//                                     went down last
// log "text"                          a line with it was logged; errors begin with "error: "
#include <algorithm>

#include "app/play/comparison.h"
#include "app/play/player.h"
#include "app/play/tree.h"
#include "data/text.h"
#include "game/core/values/texts.h"
#include "physics/collider.h"
#include "physics/physics.h"

namespace {
const PlayCondition s_exists("exists", [](Words& words) -> Check {
  return [target = Target::Read(words)](Player&) { return Finding{bool(target.Find()), "it is not there"}; };
});
const PlayCondition s_gone("gone", [](Words& words) -> Check {
  return [target = Target::Read(words)](Player&) { return Finding{!target.Find(), "it is still there"}; };
});
const PlayCondition s_visible("visible", [](Words& words) -> Check {
  return [target = Target::Read(words)](Player&) {
    try {
      target.Touch();
      return Finding{true, ""};
    } catch (const PlayFailure& hidden) {
      return Finding{false, hidden.what()};
    }
  };
});

// Its foot touches something solid of the carrier.
bool RestsOn(const SceneObject& object, const SceneObject& carrier) {
  std::optional<Bounds> shape;
  for (const Ref<Collider>& part : object.GetAllBelow<Collider>())
    if (!part->IsTrigger() && !shape) shape = part->WorldBounds();
  if (!shape) return false;
  const Vec3 foot = shape->Center - Vec3(0, shape->Extents.y, 0);
  std::array<Ref<Collider>, 32> found;
  const auto below = Physics::OverlapBox({foot, {shape->Extents.x * 0.9f, 0.02f, shape->Extents.z * 0.9f}, {}}, found,
                                         {.OnTriggers = Triggers::Skip});
  return std::any_of(below.begin(), below.end(), [&](const Ref<Collider>& one) {
    return one->OwnObject().IsBelow(carrier) && !one->OwnObject().IsBelow(object);
  });
}

const PlayCondition s_on("on", [](Words& words) -> Check {
  Target above = Target::Read(words), below = Target::Read(words);
  return [=](Player&) {
    Ref<SceneObject> object = above.Need(), carrier = below.Need();
    if (object != carrier && (object->IsBelow(*carrier) || RestsOn(*object, *carrier))) return Finding{true, ""};
    Ref<SceneObject> parent = object->Parent();
    return Finding{false, parent ? "it belongs to " + PathOf(*parent) : "it stands on its own"};
  };
});

const PlayCondition s_near("near", [](Words& words) -> Check {
  Target a = Target::Read(words), b = Target::Read(words);
  double most = words.Number();
  return [=](Player&) {
    double distance = double(glm::distance(a.Need()->Position(), b.Need()->Position()));
    return Finding{distance <= most, "they are " + FixedText(distance, 3) + " m apart"};
  };
});

const PlayCondition s_count("count", [](Words& words) -> Check {
  Target target = Target::Read(words);
  Comparison comparison = Comparison::Read(words);
  return [=](Player&) {
    std::string count = std::to_string(target.FindAll().size());
    return Finding{comparison.Holds({count}), "there are " + count};
  };
});

const PlayCondition s_value("value", [](Words& words) -> Check {
  Target target = Target::Read(words);
  std::string field = words.Next("Component.Field").Text;
  Comparison comparison = Comparison::Read(words);
  return [=](Player&) {
    std::vector<std::string> found = FieldTexts(*target.Need(), field);
    return Finding{comparison.Holds(found), "it is " + Joined(found, " ")};
  };
});

const PlayCondition s_heard("heard", [](Words& words) -> Check {
  std::vector<std::string> names{words.Next("a clip's name").Text};
  while (words.Peek() && words.Peek()->IsQuoted) names.push_back(words.Next("another one").Text);
  return [names](Player& player) {
    const std::set<std::string>& heard = player.Heard();
    const auto isVariant = [&](const std::string& clip) {
      return std::ranges::any_of(names, [&](auto& name) { return clip == name || clip.starts_with(name + '_'); });
    };
    return Finding{std::ranges::any_of(heard, isVariant),
                   heard.empty() ? "nothing was heard" : "heard were " + Joined(heard, " ")};
  };
});

const PlayCondition s_log("log", [](Words& words) -> Check {
  return [text = words.Next("a text").Text](Player& player) {
    return Finding{player.HasLogged(text), "no such line was logged"};
  };
});
}  // namespace
