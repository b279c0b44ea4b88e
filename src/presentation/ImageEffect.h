#pragma once

#include <string>

#include "engine/RenderPass.h"

class Camera;

// The sunshine over the garden when it has been watered.
class ImageEffect : public RenderPass {
  COMPONENT(ImageEffect, RenderPass)

 public:
  bool IsNeutral() const override { return !isSplendorInMotion || !EffectMat; }
  void Draw(const std::shared_ptr<Texture>& frame, const std::shared_ptr<Texture>& result) override;

  Ref<Material> EffectMat;
  bool isSplendorInMotion = false;

 private:
  void Update() override;
};

// Publishes the picture of its own camera as a texture that every shader may ask for.
class CameraImageToShader : public Component {
  COMPONENT(CameraImageToShader, Component)

 public:
  void GenerateTex();

 private:
  void OnStart() override { GenerateTex(); }

  Ref<Camera> _mainCamera;  // the texture is as large as what it draws
  std::string _globalTextureName = "_GlobalBloomTex";
};
