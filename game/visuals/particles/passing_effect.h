#pragma once
// ShowPassingEffect: a puff, a splash. It belongs to nobody, and is gone with its last particle.
//
//   ShowPassingEffect(_puff, cake->Position());          // Handle<Template> _puff; one that ends
#include "assets/asset.h"
#include "object/maths.h"

class SceneObject;
class Template;

// What is shown, as long as it lasts; none: nothing. It can be coloured right after the call.
Ref<SceneObject> ShowPassingEffect(const Handle<Template>& effect, Vec3 place, Quat turn = {1, 0, 0, 0});
