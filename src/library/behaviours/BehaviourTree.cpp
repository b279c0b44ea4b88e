/*
 * Updates the children of composite nodes and makes one status of theirs.
 */
#include "library/behaviours/BehaviourTree.h"

#include <algorithm>

namespace BehaviourTrees {

// Without children the wanted status is the result. A running child ends the round too, and the
// next update begins again with the first child, not with that one.
void CompositeNode::UpdateWhile(Status wanted) {
  status = wanted;
  for (const auto& child : children) {
    child->Update();
    status = child->status;
    if (status != wanted) return;
  }
}

void LoopNode::Update() {
  status = Status::RUNNING;
  if (children.empty()) return;
  Node& child = *children[current];
  child.Update();
  // A failure moves on just like a success, and the loop itself stays RUNNING. After the last
  // child the index returns to 0.
  if (child.status != Status::RUNNING) current = (current + 1) % children.size();
}

void ParallelNode::Update() {
  for (const auto& child : children) child->Update();
  const auto has = [this](Status wanted) {
    return std::ranges::any_of(children, [wanted](const auto& c) { return c->status == wanted; });
  };
  // One that still runs outweighs one that failed; no children at all count as success.
  status = has(Status::RUNNING)   ? Status::RUNNING
           : has(Status::FAILURE) ? Status::FAILURE
                                  : Status::SUCCESS;
}

}  // namespace BehaviourTrees
