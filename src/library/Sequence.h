#pragma once

#include <coroutine>
#include <iterator>
#include <memory>
#include <type_traits>
#include <utility>

// One walk through a Sequence: a coroutine that yields elements. A T is an element, which may be
// const.
template <class T>
class SequenceWalk {
 public:
  struct promise_type {
    T* element = nullptr;

    SequenceWalk get_return_object() { return SequenceWalk(this); }
    std::suspend_always initial_suspend() { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    std::suspend_always yield_value(T& value) {
      element = std::addressof(value);
      return {};
    }
    std::suspend_always yield_value(T&& value) { return yield_value(value); }
    void return_void() {}
    void unhandled_exception() { throw; }
  };
  using Handle = std::coroutine_handle<promise_type>;

  using value_type = std::remove_cv_t<T>;
  using difference_type = std::ptrdiff_t;

  SequenceWalk(SequenceWalk&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  SequenceWalk& operator=(SequenceWalk&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~SequenceWalk() {
    if (handle_) handle_.destroy();
  }

  T& operator*() const { return *handle_.promise().element; }
  SequenceWalk& operator++() {
    handle_.resume();
    return *this;
  }
  void operator++(int) { ++*this; }
  friend bool operator==(const SequenceWalk& walk, std::default_sentinel_t) {
    return walk.handle_.done();
  }

 private:
  explicit SequenceWalk(promise_type* promise) : handle_(Handle::from_promise(*promise)) {}
  Handle handle_;
};

// A list whose elements are made while it is walked. Each walk runs its code anew, and none may
// outlive the Sequence.
template <class Code>
class Sequence {
 public:
  explicit Sequence(Code code) : code_(std::move(code)) {}

  auto begin() { return std::move(++code_()); }
  std::default_sentinel_t end() const { return {}; }

 private:
  Code code_;
};
