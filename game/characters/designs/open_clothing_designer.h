#pragma once
// The way to where clothes are made, from a doll that is to wear them.
//
//   if (HasClothingDesigner()) OpenClothingDesigner("Velvetine", "GO_TO_DORMROOM");     // which leads back afterwards
#include <string>

bool HasClothingDesigner();  // there is such a screen

// False: nothing will happen.
bool OpenClothingDesigner(const std::string& characterId, const std::string& revertAction);
