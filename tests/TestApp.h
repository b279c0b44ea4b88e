#pragma once

#include <doctest/doctest.h>

#include <string>

#include "TemporaryFolder.h"
#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"

// A running game without a window, with an empty data folder of its own. The test fails when an error
// was logged that it has not taken.
class TestApp : private TemporaryFolder, public App {
 public:
  explicit TestApp(std::vector<Folder> content = {}) : App(Files(path, std::move(content))) {}

  ~TestApp() {
    for (const std::string& error : logger->TakeErrors()) FAIL_CHECK(error);
  }

  // A content file from memory: Add("templates/Card", "{ … }").
  void Add(const std::string& path, std::string text) {
    State<Content>().Add(path, std::move(text));
  }

  // An object with just this component, or a copy of a template that has it on top.
  template <class T>
  T& Make() {
    return SceneObject::Create(std::string(T::type.name)).template Add<T>();
  }
  template <class T>
  T& Make(const std::string& templateName) {
    return State<Content>().Get<Template>(templateName).Instantiate().template Get<T>();
  }

  void Play(double seconds, double frameSeconds = 1 / 60.0) {
    for (double left = seconds; left > 1e-6; left -= frameSeconds) {
      Step(std::min(left, frameSeconds));
    }
  }
};
