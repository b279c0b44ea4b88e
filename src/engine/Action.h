#pragma once

#include <concepts>
#include <cstring>
#include <functional>
#include <utility>

#include "engine/Ref.h"

// Logs the exception that is being handled, with the name of the object in which it happened.
void ReportException(const Object* where) noexcept;

// Calls into the game so that one failure doesn't stop the frame.
template <class F>
void Guarded(const Object& where, F&& code) {
  const AnyRef object(where);  // it may be gone when the code has failed
  try {
    code();
  } catch (...) {
    ReportException(object.GetObject());
  }
}

// A stored call that belongs to an object: it does nothing once its owner has gone, and what it
// throws is logged and goes no further. Components make theirs with Do(…).
//
// Two are equal when owner and method are, or when the same lambda captures `this` alone; any other
// capture equals none.
template <class... A>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <std::invocable<A...> F>
  Callback(const Object& owner, F code)
      : owner_(owner), code_(std::move(code)), sameCode_(&SameCode<F>) {}

  template <class T, std::derived_from<T> U>
  Callback(U& owner, void (T::*method)(A...)) : Callback(owner, Method<T>{&owner, method}) {}

  void operator()(A... arguments) const {
    if (!*this) return;
    const Callback running = *this;  // it may be replaced while it runs
    Guarded(*running.owner_.GetObject(), [&] { running.code_(arguments...); });
  }

  explicit operator bool() const { return owner_ && code_; }
  const Object* Owner() const { return owner_.GetObject(); }

  friend bool operator==(const Callback& a, const Callback& b) {
    if (a.sameCode_ != b.sameCode_) return false;
    if (a.owner_.GetObject() != b.owner_.GetObject()) return false;
    return !a.sameCode_ || a.sameCode_(a.code_, b.code_);
  }

 private:
  using Code = std::function<void(A...)>;

  template <class T>
  struct Method {
    T* owner;
    void (T::*method)(A...);
    void operator()(A... arguments) const { (owner->*method)(arguments...); }
    friend bool operator==(const Method&, const Method&) = default;
  };

  template <class F>
  static bool SameCode(const Code& a, const Code& b) {
    if constexpr (std::is_empty_v<F>) {
      return true;
    } else if constexpr (std::equality_comparable<F>) {
      return *a.template target<F>() == *b.template target<F>();
    } else if constexpr (sizeof(F) == sizeof(void*) && std::is_trivially_copyable_v<F>) {
      return std::memcmp(a.template target<F>(), b.template target<F>(), sizeof(F)) == 0;
    } else {
      return false;
    }
  }

  AnyRef owner_;
  Code code_;
  bool (*sameCode_)(const Code&, const Code&) = nullptr;
};

using Action = Callback<>;
