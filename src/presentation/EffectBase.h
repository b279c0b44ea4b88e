#pragma once

#include <memory>
#include <string>

#include "engine/RenderPass.h"

// A shader that changes the whole picture of a camera. A kind names its shader and tells it each
// frame what to do. Without that shader it switches itself off.
class EffectBase : public RenderPass {
  COMPONENT(EffectBase, RenderPass)

 public:
  void Draw(const std::shared_ptr<Texture>& frame, const std::shared_ptr<Texture>& result) override;
  Material& GetMaterial();  // its own, made when first asked for

 protected:
  void OnStart() override;
  void OnDisable() override { m_Material.reset(); }
  virtual std::string GetShaderName() const { return "null"; }
  virtual void WriteProperties(Material& material) {}

 private:
  std::unique_ptr<Material> m_Material;
};
