// How long a frame takes in which all moves: a board of 60 cards over a background, with ten
// labels. Or, with the name of a scene, what there is to be seen after its first seconds:
// picture-benchmark Initial 3

#include <GLES3/gl3.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <string>
#include <vector>

#include "TemporaryFolder.h"
#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Renderer.h"
#include "engine/Scenes.h"
#include "engine/Sprite.h"
#include "engine/Window.h"
#include "engine/WorldText.h"

namespace {

constexpr int frames = 200;

Sprite& Show(const std::string& picture, Vec3 position, SceneObject* parent = nullptr) {
  SceneObject& object = SceneObject::Create(picture, parent);
  object.position = position;
  Sprite& sprite = object.Add<Sprite>();
  sprite.picture = App::State<Content>().Get<Picture>(picture);
  return sprite;
}

SceneObject& LayBoard() {  // its camera
  SceneObject& camera = SceneObject::Create("Camera");
  camera.position = {0, 0, -10};
  camera.Add<Camera>();
  Show("scenes/level_back", {0, 0, 5}).sortingLayer = SortingLayer::Background;

  const char* faces[] = {"cards/h7", "cards/c10", "cards/dQ", "cards/sA", "cards/coin"};
  for (int i = 0; i < 60; ++i) {
    SceneObject& card = SceneObject::Create("Card");
    card.position = {-7.5f + i % 12 * 1.3f, 3 - i / 12 * 1.1f, -0.1f * i};
    card.SetAngles({0, 0, i % 5 * 4.0f});
    Show("cards/shadow", {0, 0, 0.01f}, &card);
    Show(i % 2 == 0 ? "cards/back" : faces[i % 5], {0, 0, 0}, &card);
  }
  for (int i = 0; i < 10; ++i) {
    WorldText& label = SceneObject::Create("Label").Add<WorldText>();
    label.Owner().position = {-6 + i * 1.3f, -3.5f, 0};
    label.order = 1;
    label.style.outline = {0.1f, 0.3f, 0.5f};
    label.SetText(std::to_string(1250 + i));
  }
  return camera;
}

// The middle one of many, in milliseconds: a busy machine shouldn't count.
double Middle(std::vector<double> seconds) {
  std::ranges::nth_element(seconds, seconds.begin() + seconds.size() / 2);
  return seconds[seconds.size() / 2] * 1000;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string scene = count > 1 ? arguments[1] : "";
  const double firstSeconds = count > 2 ? std::atof(arguments[2]) : 3;
  Window window({.hidden = true});
  Renderer renderer(window);
  const TemporaryFolder data;
  App app(Files(data.path, {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)}));
  renderer.Attach(app);
  SceneObject* camera = nullptr;
  if (scene.empty()) {
    camera = &LayBoard();
  } else {
    App::State<Scenes>().Load(scene);
    while (app.realNow < firstSeconds) app.Step(1 / 60.0);
  }

  using Clock = std::chrono::steady_clock;
  const auto since = [](Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
  };
  std::vector<double> submitted, whole;
  const std::clock_t before = std::clock();
  for (int i = 0; i < frames; ++i) {
    if (camera) camera->position.x = i % 2 * 0.1f;
    const Clock::time_point start = Clock::now();
    app.Step(1 / 60.0);
    submitted.push_back(since(start));
    glFinish();
    whole.push_back(since(start));
  }
  const double used = static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC / frames;
  std::printf("%s\n", reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
  std::printf("update and hand over  %6.2f ms\n", Middle(submitted));
  std::printf("the whole frame       %6.2f ms\n", Middle(whole));
  std::printf("   on all cores       %6.2f ms\n", used * 1000);  // also true on a busy machine
  std::printf("draw calls            %6d\n", renderer.figures.drawCalls);
}
