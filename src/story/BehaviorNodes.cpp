/*
 * Runs a tree of story steps through callbacks: run() stores the context and the callback, and
 * finish() hands the result to the parent, which then picks its next child or ends itself. A node
 * counts as running while `_context` is set, and context() may be used only during that time.
 * Composites pull their children from a NodeSource; serial ones keep one running child, parallel
 * ones a list, and decorators pass their node's result through convertResult(). An abort goes to
 * running children first, and without a result, so they don't report to a parent that is ending.
 */
#include "story/BehaviorNodes.h"

#include <algorithm>
#include <stdexcept>

#include "story/StoryContext.h"

namespace qel {

// --- the life of every node

void BaseBehaviorNode::run(StoryContext& context, OnFinish onFinish) {
  _context = &context;
  _onFinish = std::move(onFinish);
  if (const auto result = start()) finish(*result);
}

void BaseBehaviorNode::finish(BehaviorResult result) {
  if (!isRunning()) return;
  // Both members are cleared before the report, because the parent may run this same node again
  // from inside the callback, as a RepeatNode does.
  _context = nullptr;
  const OnFinish report = std::exchange(_onFinish, {});
  if (report) report(*this, result);
}

void BaseBehaviorNode::abort(std::optional<BehaviorResult> result) {
  if (!isRunning()) return;
  if (result) {
    finish(*result);
  } else {
    // With the context gone, a finish() that comes late returns at its first line.
    _context = nullptr;
    _onFinish = {};
  }
  if (_onAbort) _onAbort(*this);
}

// --- with children

NodeSource iactions(std::shared_ptr<BehaviorNodes> nodes) {
  // The control value is the index of the next node: for two nodes, 0 gives the first and 1, 1
  // gives the second and 2, and 2 ends the list.
  return [nodes = std::move(nodes)](StoryContext&, int at) -> NextNode {
    if (at >= static_cast<int>(nodes->size())) return {};
    return {at + 1, (*nodes)[static_cast<std::size_t>(at)].get()};
  };
}

// A std::function must be copyable and a list of unique_ptr is not, hence the shared list.
NodeSource iactions(BehaviorNodes nodes) { return iactions(std::make_shared<BehaviorNodes>(std::move(nodes))); }

CompositeBehaviorNode::CompositeBehaviorNode(NodeSource source, int first)
    : _source(std::move(source)), _first(first), _control(first) {
  if (!_source) throw std::logic_error("A composite node needs a source of nodes");
}

BaseBehaviorNode* CompositeBehaviorNode::next() {
  while (true) {
    const NextNode next = _source(context(), _control);
    if (!next.control) return nullptr;
    _control = *next.control;
    if (next.node) return next.node;
  }
}

std::optional<BehaviorResult> SerialBehaviorNode::start() {
  resetIterator();
  runNext();
  return {};
}

void SerialBehaviorNode::runNext() {
  // A child that ends at once calls this function before its run() returns. Then the loop below starts the next child.
  if (_looping) {
    _again = true;
    return;
  }
  _looping = true;
  do {
    _again = false;
    _current = next();
    if (!_current) {
      // Cleared before finish(), because the parent may start this node again from there, and
      // runNext() would then only set `_again`.
      _looping = false;
      // Running out of children gives the opposite of `_last`, so an empty sequence succeeds and
      // an empty selector fails.
      return finish(_last == BehaviorResult::Failed ? BehaviorResult::Success : BehaviorResult::Failed);
    }
    _current->run(context(), [this](BaseBehaviorNode&, BehaviorResult result) {
      _current = nullptr;
      if (result == _last) return finish(_last);
      runNext();
    });
  } while (_again && isRunning());
  _looping = false;
}

void SerialBehaviorNode::abort(std::optional<BehaviorResult> result) {
  // The child is aborted without a result, so its callback doesn't start the next one.
  if (BaseBehaviorNode* running = std::exchange(_current, nullptr)) running->abort();
  BaseBehaviorNode::abort(result);
}

RepeatNode::RepeatNode(std::unique_ptr<BaseBehaviorNode> node, Condition condition)
    : SequenceBehavior([node = std::shared_ptr<BaseBehaviorNode>(std::move(node)), condition = std::move(condition)](
                           StoryContext& context, int passes) -> NextNode {
        // The control value counts the passes begun so far. If the condition holds for 1 and 2 but
        // not for 3, the node runs twice and the sequence succeeds.
        if (!condition || !condition(context, passes + 1)) return {};
        return {passes + 1, node.get()};
      }) {}

std::optional<BehaviorResult> ParallelBehaviorNode::start() {
  // All children are collected before the first one runs; otherwise a child that ends at once
  // could leave `_pending` empty and end the node too early.
  resetIterator();
  _pending.clear();
  while (BaseBehaviorNode* child = next()) _pending.push_back(child);
  const BehaviorResult whenAllDone =
      _decisive == BehaviorResult::Failed ? BehaviorResult::Success : BehaviorResult::Failed;
  if (_pending.empty()) return whenAllDone;
  // Loops over a copy, because the callbacks erase from `_pending`.
  for (BaseBehaviorNode* child : std::vector(_pending)) {
    // The result of the child before may already have ended this node.
    if (!isRunning()) break;
    child->run(context(), [this, whenAllDone](BaseBehaviorNode& done, BehaviorResult result) {
      std::erase(_pending, &done);
      if (result == _decisive) {
        abortAll();
        finish(_decisive);
      } else if (_pending.empty()) {
        finish(whenAllDone);
      }
    });
  }
  return {};
}

void ParallelBehaviorNode::abortAll() {
  for (BaseBehaviorNode* child : std::exchange(_pending, {})) child->abort();
}

void ParallelBehaviorNode::abort(std::optional<BehaviorResult> result) {
  abortAll();
  BaseBehaviorNode::abort(result);
}

// --- around one node

DecorateBehaviorNode::DecorateBehaviorNode(std::unique_ptr<BaseBehaviorNode> node) : _node(std::move(node)) {
  if (!_node) throw std::logic_error("A decorator needs a node");
}

std::optional<BehaviorResult> DecorateBehaviorNode::start() {
  _node->run(context(), [this](BaseBehaviorNode&, BehaviorResult result) { finish(convertResult(result)); });
  return {};
}

void DecorateBehaviorNode::abort(std::optional<BehaviorResult> result) {
  // The child doesn't report this abort, so convertResult() is not applied to `result`.
  if (isRunning()) _node->abort();
  BaseBehaviorNode::abort(result);
}

ConditionalBehaviorNode::ConditionalBehaviorNode(std::unique_ptr<BaseBehaviorNode> node, Condition condition,
                                                 BehaviorResult otherwise)
    : DecorateBehaviorNode(std::move(node)), _condition(std::move(condition)), _otherwise(otherwise) {}

std::optional<BehaviorResult> ConditionalBehaviorNode::start() {
  const Answer answer = _condition ? _condition(context()) : Answer{};
  if (answer.passed) return DecorateBehaviorNode::start();
  return answer.result.value_or(_otherwise);
}

DelayBehaviorNode::DelayBehaviorNode(std::unique_ptr<BaseBehaviorNode> node, double milliseconds)
    : DecorateBehaviorNode(std::move(node)), _milliseconds(milliseconds) {}

std::optional<BehaviorResult> DelayBehaviorNode::start() {
  if (_milliseconds <= 0) return DecorateBehaviorNode::start();
  // The node counts as running while it waits, though its child has not started.
  _waiting = context().after(_milliseconds / 1000, [this] { DecorateBehaviorNode::start(); });
  return {};
}

void DelayBehaviorNode::abort(std::optional<BehaviorResult> result) {
  // Keeps the timer from starting the child after the abort.
  _waiting.disconnect();
  DecorateBehaviorNode::abort(result);
}

ConvertResultNode::ConvertResultNode(std::unique_ptr<BaseBehaviorNode> node, Converter converter)
    : DecorateBehaviorNode(std::move(node)), _converter(std::move(converter)) {}

BehaviorResult ConvertResultNode::convertResult(BehaviorResult result) {
  // A converter that returns nothing also means success, even after a failure.
  return _converter ? _converter(result).value_or(BehaviorResult::Success) : BehaviorResult::Success;
}

std::optional<BehaviorResult> CallFuncBehaviorNode::start() {
  return !_callback || _callback(context()) ? BehaviorResult::Success : BehaviorResult::Failed;
}

}  // namespace qel
