/*
 * Turns a describing function into a tree of composite tasks. While the function runs, _open works
 * as a stack: what is added goes to its last task, and END() hands that task over to the one
 * before it. build() opens the root itself and gives it to the caller, so the function must close
 * just what it has opened.
 */
#include "timesharding/TaskBuilder.h"

#include <stdexcept>

#include "engine/Pictures.h"

namespace qel {

std::unique_ptr<CompositeTask> TaskBuilder::buildSequencialTask(double milliseconds, const Describe& describe) {
  return build(CompositeTask::Order::Sequence, milliseconds, describe);
}

std::unique_ptr<CompositeTask> TaskBuilder::buildParalelTask(double milliseconds, const Describe& describe) {
  return build(CompositeTask::Order::Parallel, milliseconds, describe);
}

std::unique_ptr<CompositeTask> TaskBuilder::build(CompositeTask::Order order, double milliseconds,
                                                  const Describe& describe) {
  TaskBuilder builder;
  builder.open(order, milliseconds);
  describe(builder);
  if (builder._open.size() != 1) throw std::logic_error("SEQUENCE/PARALLEL and END don't match");
  return std::move(builder._open.front());
}

void TaskBuilder::open(CompositeTask::Order order, double milliseconds) {
  _open.push_back(std::make_unique<CompositeTask>(order, milliseconds));
}

void TaskBuilder::END() {
  if (_open.empty()) return;
  auto closed = std::move(_open.back());
  _open.pop_back();
  // The root has no parent that could take it; build() throws if nothing is open at the end.
  if (_open.empty()) return;
  // Read before the call, as the order in which arguments are evaluated is not fixed and `closed`
  // might be moved from first.
  const double weight = closed->calcTotalWeight();
  _open.back()->addTask(weight, std::move(closed));
}

void TaskBuilder::ADD_TASK(double weight, std::unique_ptr<Task> task) {
  if (_open.empty()) throw std::logic_error("No SEQUENCE/PARALLEL");
  _open.back()->addTask(weight, std::move(task));
}

void TaskBuilder::DO_ACTION(std::function<void()> action, double weight) {
  ADD_TASK(weight, std::make_unique<CustomTask>([action = std::move(action)](Task&) {
             action();
             return true;
           }));
}

void TaskBuilder::ADD_IMAGE_ASYNC(std::string file, double weight) {
  ADD_TASK(weight, std::make_unique<CustomTask>([file = std::move(file)](Task& task) {
             Pictures::prepare(file, task.bind([&task, file](bool loaded) {
               if (loaded) return task.finish();
               task.reportError("addImageAsync failed, file: " + file, TaskErrorLevel::Warning);
             }));
             return false;
           }));
}

}  // namespace qel
