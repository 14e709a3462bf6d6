#pragma once
// Something that data may list to be done, as an asset: the actions that follow the start, for example.
#include "assets/asset.h"

class IInvocable {
 public:
  virtual ~IInvocable() = default;
  virtual void Invoke() = 0;
};

class ScriptableAction : public Asset, public IInvocable {};
