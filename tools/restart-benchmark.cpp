// Whether the game leaves something behind when it starts anew inside its program, as it does after
// a change of the language or a lost account: it opens the garden 1,000 times, or as often as is
// said.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <memory>

#include "Memory.h"
#include "engine/App.h"
#include "engine/Renderer.h"
#include "engine/Window.h"
#include "solo/SoloServer.h"

int main(int count, char** arguments) {
  const int restarts = count > 1 ? std::atoi(arguments[1]) : 1000;
  SoloServer server(CONTENT_FOLDER);
  Window window({.title = "Paper Garden"});
  Renderer renderer(window);
  AppLoop loop([&](Legacy legacy) {
    const Files files(server.PlayerFolder(), {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)});
    auto app = std::make_unique<App>(files, std::move(legacy));
    server.OpenGarden();
    renderer.Attach(*app);
    return app;
  });
  for (int restart = 1; restart <= restarts; ++restart) {
    loop.app().Draw();
    window.Show();  // else the graphics card never comes to forget what was drawn
    loop.app().Restart();
    loop.Advance(1 / 60.0);
    if (restart % std::max(1, restarts / 10) == 0) {
      std::printf("after %4d restarts %6d MB\n", restart, MeasureMemory().now);
      std::fflush(stdout);
    }
  }
}
