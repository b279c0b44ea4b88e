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
};
