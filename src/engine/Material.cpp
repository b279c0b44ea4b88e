/*
 * Keeps a shader's name together with the values set for it by property, and checks that the
 * shader exists before Of hands a material out. Reading a property that was never set gives zero
 * and adds no entry.
 */
#include "engine/Material.h"

#include <stdexcept>

DESCRIBE(Material, shader, pass, floats, vectors, colors, offsets, pictures)

std::unique_ptr<Material> Material::Of(const std::string& shader) {
  auto material = std::make_unique<Material>();
  material->shader = shader;
  material->Validate();
  return material;
}

std::unique_ptr<Material> Material::Clone() const {
  auto copy = std::make_unique<Material>();
  // Copies the described fields. The textures are not among them and follow by hand; both
  // materials then share the same Texture objects.
  CopyFields(static_cast<const Object*>(this), static_cast<Object*>(copy.get()), type);
  copy->textures = textures;
  copy->name = name;
  return copy;
}

void Material::Validate() const {
  if (!Shader::Find(shader)) throw std::runtime_error("There is no shader " + shader);
}

void Material::SetTexture(const std::string& property, std::shared_ptr<Texture> value) {
  textures[property] = std::move(value);
}

Vec2 Material::TextureOffset(const std::string& property) const {
  const auto found = offsets.find(property);
  return found == offsets.end() ? Vec2(0) : found->second;
}

float Material::GetFloat(const std::string& property) const {
  const auto found = floats.find(property);
  return found == floats.end() ? 0 : found->second;
}
