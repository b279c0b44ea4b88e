#pragma once

#include <map>
#include <string>

#include "TemporaryFolder.h"
#include "TestApp.h"
#include "engine/Scenes.h"
#include "net/downloads/AssetBundleManager.h"

// The whole game at its start, with files that a test adds to its content or puts in the place of
// the real ones.
class Garden {
  TemporaryFolder files;

 public:
  using Texts = std::map<std::string, std::string>;  // by file: "levels/pond.json"

  explicit Garden(const Texts& texts = {})
      : app({Folder(files.path), Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)}) {
    for (const auto& [file, text] : texts) Folder(files.path).WriteWhole(file, text);
    App::State<OwnContentHost>().url = "";
    App::State<Scenes>().Load("Initial");
  }

  TestApp app;
};

// The same game as its program runs it: it can start anew, and finds what it has saved.
struct GardenLoop {
  TemporaryFolder data;
  AppLoop loop{[this](Legacy legacy) {
    const Files files(data.path, {Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
    auto app = std::make_unique<App>(files, std::move(legacy));
    App::State<OwnContentHost>().url = "";
    App::State<Scenes>().Load("Initial");
    return app;
  }};
};
