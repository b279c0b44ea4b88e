#pragma once

#include <string>

#include "TestApp.h"
#include "engine/Camera.h"
#include "engine/RenderPass.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "engine/Sprite.h"
#include "engine/Window.h"

// A running game with the pictures and fonts of the real one, drawn where nobody sees it, and with
// the main camera in front of it.
class TestStage : private Window, private Renderer, public TestApp {
 public:
  explicit TestStage(int width = 320, int height = 180);

  // A sprite at a place of the board, in world units.
  Sprite& Show(const std::string& picture, Vec3 position, SceneObject* parent = nullptr);

  Pixels Draw();  // the frame of this moment
  using Renderer::figures;

  // Compares with tests/pictures/expected/NAME.png. If that differs, what was drawn lies in the
  // build folder as pictures/NAME.png; copy it over the other when it is how it should be.
  void CheckPicture(const std::string& name);

  Camera& camera;
};

// Changes a camera's picture through any shader.
class TestPass : public RenderPass {
  COMPONENT(TestPass, RenderPass)

 public:
  bool IsNeutral() const override { return neutral; }
  void Draw(
      const std::shared_ptr<Texture>& frame, const std::shared_ptr<Texture>& result) override {
    DrawThrough(*look, frame, result);
  }

  std::unique_ptr<Material> look;
  bool neutral = false;
};
