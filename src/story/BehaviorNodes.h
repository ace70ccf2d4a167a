#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "common/Owner.h"

namespace qel {

class Client;
class StoryContext;

enum class BehaviorResult { Success = 0, Failed = 1 };

/// A step of a story. run() starts it, and it reports its result once: within start(), or later, when an action, a
/// timer, a touch or a signal has ended.
///
/// A tree of steps has to live until the end of the frame in which it finished, because its nodes report from inside
/// their own functions.
class BaseBehaviorNode : public Owner {
 public:
  using OnFinish = std::function<void(BaseBehaviorNode&, BehaviorResult)>;

  bool isRunning() const { return _context != nullptr; }
  void run(StoryContext& context, OnFinish onFinish);
  /// Reports the result to whoever called run(). Only the first result of a run counts.
  void finish(BehaviorResult result);
  /// Ends the step early. With a result the step reports it, and the story goes on; without one it reports nothing.
  virtual void abort(std::optional<BehaviorResult> result = {});
  /// Called after every abort.
  void setOnAbortFunc(std::function<void(BaseBehaviorNode&)> onAbort) { _onAbort = std::move(onAbort); }

 protected:
  /// Begins the step. A result ends it at once; without one finish() has to be called later.
  virtual std::optional<BehaviorResult> start() { return BehaviorResult::Success; }
  StoryContext& context() const { return *_context; }

 private:
  StoryContext* _context = nullptr;
  OnFinish _onFinish;
  std::function<void(BaseBehaviorNode&)> _onAbort;
};

using BehaviorNodes = std::vector<std::unique_ptr<BaseBehaviorNode>>;

/// One answer of a NodeSource: the next child of a composite, and a control value, which is passed to the next call.
/// Without a control value there are no more children; without a node this one is skipped.
struct NextNode {
  std::optional<int> control;
  BaseBehaviorNode* node = nullptr;
};
/// Gives a composite its children one by one.
using NodeSource = std::function<NextNode(StoryContext&, int control)>;
/// The nodes of a list, one after another.
NodeSource iactions(std::shared_ptr<BehaviorNodes> nodes);
NodeSource iactions(BehaviorNodes nodes);

/// Base of all nodes with several children. Derived classes say how the children run.
class CompositeBehaviorNode : public BaseBehaviorNode {
 public:
  explicit CompositeBehaviorNode(NodeSource source, int first = 0);

 protected:
  void resetIterator() { _control = _first; }
  BaseBehaviorNode* next();

 private:
  NodeSource _source;
  // The control value for the first call of `_source`, and that for the next call.
  int _first, _control;
};

/// Runs one child after another, until one ends with the result `_last`. Children that end at once run in a loop, not
/// inside each other, however many there are.
class SerialBehaviorNode : public CompositeBehaviorNode {
 public:
  /// The child that runs now; null when none does. Skipping a scene ends this child.
  BaseBehaviorNode* current() const { return _current; }
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  SerialBehaviorNode(NodeSource source, int first, BehaviorResult last)
      : CompositeBehaviorNode(std::move(source), first), _last(last) {}
  std::optional<BehaviorResult> start() override;

 private:
  void runNext();
  BehaviorResult _last;
  BaseBehaviorNode* _current = nullptr;
  // Whether runNext() is in its loop, and whether the loop has to start another child.
  bool _looping = false, _again = false;
};

/// Fails with the first child that fails, and succeeds after the last.
class SequenceBehavior : public SerialBehaviorNode {
 public:
  explicit SequenceBehavior(NodeSource source, int first = 0)
      : SerialBehaviorNode(std::move(source), first, BehaviorResult::Failed) {}
};

/// Succeeds with the first child that does, and fails after the last.
class SelectorBehavior : public SerialBehaviorNode {
 public:
  explicit SelectorBehavior(NodeSource source, int first = 0)
      : SerialBehaviorNode(std::move(source), first, BehaviorResult::Success) {}
};

/// Runs the same child again as long as the condition holds. It is asked before each pass, with 1 for the first.
class RepeatNode : public SequenceBehavior {
 public:
  using Condition = std::function<bool(StoryContext&, int pass)>;
  RepeatNode(std::unique_ptr<BaseBehaviorNode> node, Condition condition);
};

/// Runs all children at the same time. The first child that ends with the result `_decisive` ends the node and stops
/// the others. Mind the names of the derived classes: here the selector wants all to succeed and the sequence any, the
/// reverse of the serial ones.
class ParallelBehaviorNode : public CompositeBehaviorNode {
 public:
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  ParallelBehaviorNode(NodeSource source, int first, BehaviorResult decisive)
      : CompositeBehaviorNode(std::move(source), first), _decisive(decisive) {}
  std::optional<BehaviorResult> start() override;

 private:
  void abortAll();
  BehaviorResult _decisive;
  // Children that still run, in the order of their start.
  std::vector<BaseBehaviorNode*> _pending;
};

/// Succeeds when all have succeeded, and fails with the first that fails.
class ParallelSelectorBehavior : public ParallelBehaviorNode {
 public:
  explicit ParallelSelectorBehavior(NodeSource source, int first = 0)
      : ParallelBehaviorNode(std::move(source), first, BehaviorResult::Failed) {}
};

/// Succeeds with the first that succeeds, and fails when all have failed.
class ParallelSequenceBehavior : public ParallelBehaviorNode {
 public:
  explicit ParallelSequenceBehavior(NodeSource source, int first = 0)
      : ParallelBehaviorNode(std::move(source), first, BehaviorResult::Success) {}
};

/// Wraps one node and ends with the same result.
class DecorateBehaviorNode : public BaseBehaviorNode {
 public:
  explicit DecorateBehaviorNode(std::unique_ptr<BaseBehaviorNode> node);
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;
  virtual BehaviorResult convertResult(BehaviorResult result) { return result; }

 private:
  std::unique_ptr<BaseBehaviorNode> _node;
};

/// Runs its node only when the condition passes; otherwise it ends with the condition's own result, or with
/// `otherwise`.
class ConditionalBehaviorNode : public DecorateBehaviorNode {
 public:
  struct Answer {
    bool passed = false;
    std::optional<BehaviorResult> result = {};
  };
  using Condition = std::function<Answer(StoryContext&)>;
  ConditionalBehaviorNode(std::unique_ptr<BaseBehaviorNode> node, Condition condition,
                          BehaviorResult otherwise = BehaviorResult::Success);

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  Condition _condition;
  BehaviorResult _otherwise;
};

/// Runs its node after some milliseconds.
class DelayBehaviorNode : public DecorateBehaviorNode {
 public:
  DelayBehaviorNode(std::unique_ptr<BaseBehaviorNode> node, double milliseconds);
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  double _milliseconds;
  Connection _waiting;
};

/// Ends with what the converter makes of its node's result. Without a converter it always succeeds.
class ConvertResultNode : public DecorateBehaviorNode {
 public:
  using Converter = std::function<std::optional<BehaviorResult>(BehaviorResult)>;
  explicit ConvertResultNode(std::unique_ptr<BaseBehaviorNode> node, Converter converter = {});

 protected:
  BehaviorResult convertResult(BehaviorResult result) override;

 private:
  Converter _converter;
};

class EmptyBehaviorNode : public BaseBehaviorNode {};

/// Calls a function, and fails if the function returns false.
class CallFuncBehaviorNode : public BaseBehaviorNode {
 public:
  explicit CallFuncBehaviorNode(std::function<bool(StoryContext&)> callback) : _callback(std::move(callback)) {}

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  std::function<bool(StoryContext&)> _callback;
};

}  // namespace qel
