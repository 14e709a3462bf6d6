#pragma once
// Shows one of several pictures, one after the other, round and round.
#include <vector>

#include "canvas/graphic.h"

class SpriteSwapper : public Component {
  DESCRIBED;

 public:
  void Next() { Step(1); }
  void Previous() { Step(-1); }

 private:
  void Step(int by);
  Ref<Image> _image;
  std::vector<Handle<Sprite>> _sprites;
  int _index = 0;
};
