#pragma once

#include "TemporaryFolder.h"
#include "TestApp.h"
#include "engine/Scenes.h"

// The whole game at its start, with content that a test adds or puts in the place of the real one.
class Garden {
  TemporaryFolder files;

 public:
  Garden() : Garden("", "") {}
  Garden(const std::string& file, const std::string& text) : app(ContentWith(file, text)) {
    App::State<Scenes>().Load("Initial");
  }

  void AddContent(const std::string& file, const std::string& text) {
    Folder(files.path).WriteWhole(file, text);
  }

  TestApp app;

 private:
  std::vector<Folder> ContentWith(const std::string& file, const std::string& text) {
    if (!file.empty()) AddContent(file, text);
    return {Folder(files.path), Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)};
  }
};
