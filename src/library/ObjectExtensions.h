#pragma once

#include <memory>

#include "engine/Describe.h"
#include "library/BoolExtensions.h"

// Asks an object what it is. It may be missing.
class ObjectExtensions {
 public:
  static bool HasValue(const AnyRef& o) { return bool(o); }

  template <class T>
  static T* As(const AnyRef& o) {  // null when it is no T
    return dynamic_cast<T*>(o.GetObject());
  }
  template <class T>
  static bool IsA(const AnyRef& o) {
    return As<T>(o);
  }
  template <class T>
  static bool IsNotA(const AnyRef& o) {
    return BoolExtensions::Toggle(IsA<T>(o));
  }

  // An object of its own, with the fields that its type describes.
  template <class T>
  static std::unique_ptr<T> Clone(const T* o) {
    return std::unique_ptr<T>(static_cast<T*>(CopyOwned(o).release()));
  }
};
