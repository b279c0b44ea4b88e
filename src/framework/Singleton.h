#pragma once

#include <memory>

#include "engine/App.h"

// A plain object of which a run has one, made when first asked for.
template <class T>
class Singleton {
 public:
  static T& get() {
    std::unique_ptr<T>& instance = App::State<std::unique_ptr<T>>();
    if (!instance) instance = std::make_unique<T>();
    return *instance;
  }
  static T& Get() { return get(); }

  void Dispose() { App::State<std::unique_ptr<T>>().reset(); }  // the next access makes a new one
};
