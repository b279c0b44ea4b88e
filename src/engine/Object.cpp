/*
 * Keeps a slot for each object that outlives it, so that a reference can tell whether its object
 * has ended. Each thread takes slots from its own free list without a lock. The list of a thread
 * that ends goes to a shared reserve, and new slots are made in blocks when both are empty.
 */
#include "engine/Object.h"

#include <mutex>
#include <utility>

#include "engine/Describe.h"

const Type Object::type("Object", nullptr, {});

namespace {

// Slots of threads that have ended, for the next threads.
std::mutex reserveMutex;
LifeSlot* reserve = nullptr;

void Push(LifeSlot*& list, LifeSlot* slot) { slot->link = std::exchange(list, slot); }
LifeSlot* Pop(LifeSlot*& list) { return std::exchange(list, list->link); }

class FreeSlots {
 public:
  LifeSlot* Take() {
    if (!first_) TakeReserve();
    if (!first_) Grow();
    return Pop(first_);
  }

  void Give(LifeSlot* slot) { Push(first_, slot); }

  ~FreeSlots() {
    std::lock_guard lock(reserveMutex);
    while (first_) Push(reserve, Pop(first_));
  }

 private:
  void TakeReserve() {
    std::lock_guard lock(reserveMutex);
    // The thread's own list is empty here, so the swap takes the whole reserve and leaves none
    // behind.
    std::swap(first_, reserve);
  }

  void Grow() {
    constexpr int count = 1024;
    LifeSlot* slots = new LifeSlot[count];
    for (int i = 0; i < count; ++i) Push(first_, &slots[i]);
  }

  LifeSlot* first_ = nullptr;
};

thread_local FreeSlots freeSlots;

}  // namespace

void Object::BeginLife() {
  slot_ = freeSlots.Take();
  slot_->object = this;
  slot_->link = nullptr;
}

static void EndSlot(LifeSlot* slot) {
  ++slot->life;
  slot->object = nullptr;
  freeSlots.Give(slot);
}

void Object::EndLife() {
  if (slot_) EndSlot(std::exchange(slot_, nullptr));
}

void Object::MoveLife() {
  LifeSlot* former = slot_;
  BeginLife();
  // Until the drop, the former slot still names the object and leads to its new slot.
  former->link = slot_;
  slot_->link = former;
}

void Object::DropFormerLife() { EndSlot(std::exchange(slot_->link, nullptr)); }

std::string Object::Name() const { return std::string(GetType().name); }
