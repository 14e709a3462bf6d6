#pragma once
// AnimatorParameter: a parameter of an animator, named in data and hashed once.
//
//   animator->SetTrigger(_showTrigger);                  // in data: "ShowTrigger": "Show"
#include <string>

#include "object/described.h"
#include "object/maths.h"

class AnimatorParameter {
  DESCRIBED;

 public:
  AnimatorParameter() = default;
  explicit AnimatorParameter(std::string name) { SetName(std::move(name)); }

  const std::string& Name() const { return _name; }
  void SetName(std::string name) {
    _name = std::move(name);
    Hash();
  }
  operator NameHash() const { return _hash; }

 private:
  void Hash() { _hash = NameHash(_name); }
  std::string _name;
  NameHash _hash;
};
