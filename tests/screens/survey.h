#pragma once
// For surveys of where things come to lie: `landings.py` compares the folders of two of them. All that could make one
// run differ from the next is fixed: which toys lie about, and how many frames pass, for dolls breathe meanwhile.
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <iomanip>
#include <sstream>
#include <utility>
#include <vector>

#include "game/props/elevator_gates.h"
#include "scene/scenes.h"
#include "tests/screens/lying.h"
#include "tests/screens/packed_game.h"
#include "tests/screens/strewn_toys.h"

class Survey {
 public:
  static constexpr float Frame = 1 / 30.0f;

  // Into a file of the folder LANDINGS, among CROWD toys; with SEED=8 these are others.
  Survey(const char* room, float middle)
      : _middle(middle), _lines(std::string(std::getenv("LANDINGS")) + '/' + room + ".tsv") {
    for (const Ref<ElevatorGates>& gates : Scenes::FindAll<ElevatorGates>())  // or the view would go with a doll
      for (const Ref<Component>& part : gates->OwnObject().GetComponents<Component>()) part->SetEnabled(false);
    const char *crowd = std::getenv("CROWD"), *seed = std::getenv("SEED");
    if (crowd)
      StrewToys({.Middle = middle,
                 .Count = std::atoi(crowd),
                 .Seed = seed ? unsigned(std::atoi(seed)) : 7,
                 .Free = {-0.35f, 0, 0.9f, 0.7f}});  // there drops are taken up
    for (const Ref<Thing>& toy : Scenes::FindAll<Thing>()) _toys.emplace_back(toy, toy->OwnObject().Position());
  }

  void Tell(const std::string& drop, const std::string& outcome) { _lines << drop << '\t' << outcome << std::endl; }

  // Toys have made way.
  void TidyUp() const {
    constexpr float Near = 0.002f;
    for (const auto& [toy, place] : _toys) {
      if (!toy || glm::distance(toy->OwnObject().Position(), place) < Near) continue;
      TakeOffThing(toy->OwnObject());
      toy->OwnObject().SetPosition(place);
      toy->Settle();
    }
  }

  std::string Describe(const Thing& thing, Vec3 hand, double milliseconds) const {
    const Vec3 place = thing.OwnObject().Position();
    const Ref<SceneObject> support = SupportOf(thing.OwnObject());
    const bool isDoll = HasTag(thing.OwnObject(), CharacterTags::Character);
    std::ostringstream line;
    line << std::fixed << std::setprecision(2) << place.x << ' ' << place.y << ' ' << place.z << '\t'
         << (support ? support->Name() : "-") << '\t' << (isDoll ? "" : FaultOf(thing, _middle, 0.015f)) << '\t'
         << (FindGrip(thing) ? "found" : "out of reach") << '\t' << std::hypot(place.x - hand.x, place.z - hand.z)
         << '\t' << milliseconds;
    return line.str();
  }

  // Of this thread alone: what else the machine does counts for nothing.
  static double MillisecondsOfWork() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
  }

 private:
  float _middle;
  std::ofstream _lines;
  std::vector<std::pair<Ref<Thing>, Vec3>> _toys;  // with their places
};
