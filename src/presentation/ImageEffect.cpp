/*
 * Feeds shaders: one component publishes two clocks and draws the picture through a material, the
 * other publishes what its camera draws as a global texture.
 */
#include "presentation/ImageEffect.h"

#include <cmath>

#include "engine/App.h"
#include "engine/Camera.h"

DESCRIBE(ImageEffect, EffectMat, isSplendorInMotion)
DESCRIBE(CameraImageToShader, _mainCamera, _globalTextureName)

void ImageEffect::Update() {
  if (!isSplendorInMotion) return;
  const double now = App::Current().now;
  auto& floats = App::State<GlobalProperties>().floats;
  // Both values run from 0 up to 1 and start over, after one second and after 100: at 250 seconds
  // they are 0 and 0.5.
  floats["_Time01"] = static_cast<float>(std::fmod(now, 1));
  floats["_Time0_100"] = static_cast<float>(std::fmod(now / 100, 1));
}

void ImageEffect::Draw(
    const std::shared_ptr<Texture>& frame, const std::shared_ptr<Texture>& result) {
  DrawThrough(*EffectMat, frame, result);
}

void CameraImageToShader::GenerateTex() {
  const Vec2 size = _mainCamera->PixelSize();
  const auto texture = Texture::Target(static_cast<int>(size.x), static_cast<int>(size.y));
  Get<Camera>().target = texture;
  App::State<GlobalProperties>().textures[_globalTextureName] = texture;
}
