#pragma once
// Changes to the looks of an object and everything below it. Only these renderers change: materials that others use too
// are copied first.
#include <span>

#include "render/renderer.h"
#include "render/shader.h"

void ChangeShaderMainColor(SceneObject& object, const Color& color);  // "_Color", where the shader has it
void ChangeShaderMainColorAlpha(SceneObject& object, float alpha);
void ChangeShaderTextureAt(SceneObject& object, NameHash propertyName, const Handle<Texture>& texture);
void ReplaceShader(SceneObject& object, const Handle<Shader>& oldShader, const Handle<Shader>& newShader);

// Behind those that it has, each once. A renderer without materials stays as it is.
void AddSharedMaterials(Renderer& renderer, std::span<const Handle<Material>> materials);
// The first of each.
void RemoveSharedMaterials(Renderer& renderer, std::span<const Handle<Material>> materials);
