/*
 * Draws a camera's picture through a material whose values a derived class writes before each
 * draw; without the shader it is disabled at the start.
 */
#include "presentation/EffectBase.h"

#include "engine/Log.h"

DESCRIBE(EffectBase)

void EffectBase::OnStart() {
  if (Shader::Find(GetShaderName())) return;
  LogWarning("The shader is null or unsupported on this device " + GetShaderName());
  SetEnabled(false);
}

Material& EffectBase::GetMaterial() {
  if (!m_Material) m_Material = Material::Of(GetShaderName());
  return *m_Material;
}

void EffectBase::Draw(
    const std::shared_ptr<Texture>& frame, const std::shared_ptr<Texture>& result) {
  WriteProperties(GetMaterial());
  DrawThrough(GetMaterial(), frame, result);
}
