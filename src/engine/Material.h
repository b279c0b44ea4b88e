#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/Content.h"
#include "engine/Picture.h"
#include "engine/Shader.h"

// A shader and the values that it is drawn with. A material of content is shared: what is set is
// seen on everything that wears it. For one object alone, see Graphic::OwnMaterial.
//
//   { "Material": { "shader": "Glow", "colors": { "_GlowColor": "#FFE38F" },
//                   "floats": { "_GlowSpeed": 2 } } }
class Material : public Asset {
  COMPONENT(Material, Asset)

 public:
  static std::unique_ptr<Material> Of(const std::string& shader);  // throws when there is none
  std::unique_ptr<Material> Clone() const;

  void SetFloat(const std::string& property, float value);
  void SetVector(const std::string& property, Vec4 value);
  void SetColor(const std::string& property, Color value);
  void SetTexture(const std::string& property, std::shared_ptr<Texture> value);
  void SetTextureOffset(const std::string& property, Vec2 value);  // 1 is the whole texture
  float GetFloat(const std::string& property) const;               // 0 when it was never set

  std::string shader = "Sprite";
  int pass = -1;  // of the shader; -1: all, one after the other

 private:
  void Validate() const override;

  friend class Gpu;
  std::map<std::string, float, std::less<>> floats;
  std::map<std::string, Vec4, std::less<>> vectors;
  std::map<std::string, Color, std::less<>> colors;
  std::map<std::string, Ref<Picture>, std::less<>> pictures;  // textures as content names them
  std::map<std::string, std::shared_ptr<Texture>, std::less<>> textures;
  std::map<std::string, Vec2, std::less<>> offsets;
};

// What every shader sees that asks for it: App::State<GlobalProperties>().
struct GlobalProperties {
  std::map<std::string, float, std::less<>> floats;
  std::map<std::string, std::shared_ptr<Texture>, std::less<>> textures;
};
