#pragma once

#include <memory>
#include <vector>

// What somebody does, as a tree: its leaves are the deeds, and what stands above them decides which
// come next. Each update asks the root once.
namespace BehaviourTrees {

enum class Status { SUCCESS, FAILURE, RUNNING };

class Node {
 public:
  virtual ~Node() = default;
  virtual void Update() = 0;  // leaves its outcome in `status`

  Status status = Status::SUCCESS;
};

class CompositeNode : public Node {
 public:
  using Nodes = std::vector<std::shared_ptr<Node>>;

  explicit CompositeNode(Nodes children = {}) : children(std::move(children)) {}
  void Add(const Nodes& nodes) { children.insert(children.end(), nodes.begin(), nodes.end()); }

 protected:
  void UpdateWhile(Status wanted);  // one after the other, up to the first that ends otherwise

  Nodes children;
};

// All of them, in their order.
class SequenceNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  void Update() override { UpdateWhile(Status::SUCCESS); }
};

// The first that works.
class SelectorNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  void Update() override { UpdateWhile(Status::FAILURE); }
};

// Round and round, one in each update; who is still running is asked again.
class LoopNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  void Update() override;

 private:
  size_t current = 0;
};

// All at once. It runs as long as one of them does, and fails when one has failed.
class ParallelNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  void Update() override;
};

}  // namespace BehaviourTrees
