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

  void SetFloat(const std::string& property, float value) { floats[property] = value; }
  void SetVector(const std::string& property, Vec4 value) { vectors[property] = value; }
  void SetColor(const std::string& property, Color value) { colors[property] = value; }
  void SetTexture(const std::string& property, std::shared_ptr<Texture> value);
  // How far it is moved; 1 is the whole texture.
  void SetTextureOffset(const std::string& property, Vec2 value) { offsets[property] = value; }
  Vec2 TextureOffset(const std::string& property) const;
  float GetFloat(const std::string& property) const;  // 0 when it was never set

  std::string shader = "Sprite";
  int pass = -1;  // of the shader; -1: all, one after the other

 private:
  friend class Gpu;

  void Validate() const override;

  std::map<std::string, float> floats;
  std::map<std::string, Vec4> vectors;
  std::map<std::string, Color> colors;
  std::map<std::string, Vec2> offsets;
  std::map<std::string, Ref<Picture>> pictures;  // textures as content names them
  std::map<std::string, std::shared_ptr<Texture>> textures;
};

// What every shader sees that asks for it: App::State<GlobalProperties>(). "_Time" is there by
// itself: the seconds of game time.
struct GlobalProperties {
  std::map<std::string, float> floats;
  std::map<std::string, std::shared_ptr<Texture>> textures;
};
