#include "render/material.h"

#include <algorithm>

#include "render/processor/fingerprint.h"
#include "render/shader.h"

PropertyBlock::Entry& PropertyBlock::At(NameHash property) {
  for (Entry& entry : _entries)
    if (entry.Property == property) return entry;
  return _entries.emplace_back(Entry{property});
}

const PropertyBlock::Entry* PropertyBlock::FindEntry(NameHash property) const {
  for (const Entry& entry : _entries)
    if (entry.Property == property) return &entry;
  return nullptr;
}

void PropertyBlock::Set(NameHash property, const ShaderValue& value) { At(property).Value = value; }
void PropertyBlock::SetTiling(NameHash texture, Vec2 scale, Vec2 offset) { At(texture).Tiling = Vec4(scale, offset); }
void PropertyBlock::Remove(NameHash property) {
  std::erase_if(_entries, [&](const Entry& entry) { return entry.Property == property; });
}

const ShaderValue* PropertyBlock::Find(NameHash property) const {
  const Entry* entry = FindEntry(property);
  return entry && entry->Value ? &*entry->Value : nullptr;
}

const Vec4* PropertyBlock::FindTiling(NameHash texture) const {
  const Entry* entry = FindEntry(texture);
  return entry && entry->Tiling ? &*entry->Tiling : nullptr;
}

void PropertyBlock::Describe(Fingerprint& into) const {
  into << _entries.size();
  for (const Entry& entry : _entries) {
    into << entry.Property;
    if (entry.Value) entry.Value->Describe(into);
    if (entry.Tiling) into << *entry.Tiling;
  }
}

Handle<Material> Material::Make(Handle<Shader> shader, std::string name) {
  Handle<Material> made = MakeAsset<Material>(std::move(name));
  made->SetShader(std::move(shader));
  return made;
}

Handle<Material> Material::Make(std::string_view shader) { return Make(Shaders::Find(shader), std::string(shader)); }

Handle<Material> Material::Copy() const {
  Handle<Material> copy = Make(_shader, Name());
  copy->_values = _values;
  copy->_keywords = _keywords;
  return copy;
}

void Material::SetShader(Handle<Shader> shader) {
  _shader = std::move(shader);
  _keywordBits.reset();
  ++_version;
}

bool Material::Has(NameHash property) const { return _shader && _shader->Find(property); }

void Material::Set(NameHash property, const ShaderValue& value) {
  _values.Set(property, value);
  ++_version;
}

void Material::SetTiling(NameHash texture, Vec2 scale, Vec2 offset) {
  _values.SetTiling(texture, scale, offset);
  ++_version;
}

Vec4 Material::Tiling(NameHash texture) const {
  const Vec4* own = _values.FindTiling(texture);
  return own ? *own : Vec4(1, 1, 0, 0);
}

void Material::Describe(Fingerprint& into) const {
  into << (_shader ? _shader->InstanceId() : 0) << KeywordBits();
  _values.Describe(into);
}

ShaderValue Material::Default(NameHash property) const {
  const ShaderProperty* known = _shader ? _shader->Find(property) : nullptr;
  if (!known) return {};
  switch (known->Kind) {
    case ShaderPropertyKind::Float: return known->Default.x;
    case ShaderPropertyKind::Texture: return nullptr;
    default: return known->Default;
  }
}

void Material::SetKeyword(std::string_view keyword, bool on) {
  auto known = std::find(_keywords.begin(), _keywords.end(), keyword);
  if (on == (known != _keywords.end())) return;
  if (on) {
    _keywords.emplace_back(keyword);
  } else {
    _keywords.erase(known);
  }
  _keywordBits.reset();
  ++_version;
}

bool Material::HasKeyword(std::string_view keyword) const {
  return std::find(_keywords.begin(), _keywords.end(), keyword) != _keywords.end();
}
bool Material::MovesVertices() const { return (_shader && _shader->IsFullScreen()) || HasKeyword("_UNWRAP_ENABLED"); }

uint32_t Material::KeywordBits() const {
  if (!_keywordBits) {
    uint32_t bits = 0;
    if (_shader)
      for (size_t i = 0; i < _shader->Keywords().size(); ++i)
        if (HasKeyword(_shader->Keywords()[i])) bits |= 1u << i;
    _keywordBits = bits;
  }
  return *_keywordBits;
}
