#pragma once

#include <fstream>
#include <string>

#include "TemporaryFolder.h"

// Content with nothing but a few values of the model. Manager trees with a ModelManager read it:
//
//   TestModel model(R"({ "talon.normal.1": 20 })");
//   TestApp app({model.path});
struct TestModel : TemporaryFolder {
  explicit TestModel(const std::string& values, const std::string& document = "other") {
    std::filesystem::create_directory(path / "model");
    std::ofstream(path / "model" / (document + ".json")) << values;
  }

  TestModel& AddPicture(const std::string& name) {  // nobody sees it
    std::filesystem::create_directory(path / "art");
    std::ofstream(path / "art/pictures.json")
        << "{ \"" << name << R"(": { "file": "none.png", "page": [10, 10] } })";
    return *this;
  }
};
