#pragma once
// What things look like that were given no material. Made when first asked for, shared until the session ends.
class Material;

namespace PlainMaterials {
const Material& Copy();  // shows "_MainTex" as it is, over the whole target
const Material& Grey();  // in place of a shader that is missing or broken
const Material& Sprite();
const Material& Dot();  // a soft round particle
const Material& Ribbon();
}  // namespace PlainMaterials
