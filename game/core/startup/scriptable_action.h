#pragma once
// Something that data may list to be done, as an asset: the actions that follow the start, for example.
#include "assets/asset.h"

class ScriptableAction : public Asset {
 public:
  virtual void Invoke() = 0;
};
