#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "timesharding/CompositeTask.h"

namespace qel {

/// Builds a tree of tasks:
///
///   auto task = TaskBuilder::buildSequencialTask(30, [&](TaskBuilder& work) {
///     work.DO_ACTION([&] { readStages(); });
///     work.PARALLEL(30);
///     for (const auto& picture : pictures) work.ADD_IMAGE_ASYNC(picture);
///     work.END();
///   });
class TaskBuilder {
 public:
  using Describe = std::function<void(TaskBuilder&)>;
  /// `milliseconds` is the limit for each frame.
  static std::unique_ptr<CompositeTask> buildSequencialTask(double milliseconds, const Describe& describe);
  static std::unique_ptr<CompositeTask> buildParalelTask(double milliseconds, const Describe& describe);

  void SEQUENCE(double milliseconds = 0) { open(CompositeTask::Order::Sequence, milliseconds); }
  void PARALLEL(double milliseconds = 0) { open(CompositeTask::Order::Parallel, milliseconds); }
  void END();
  void ADD_TASK(double weight, std::unique_ptr<Task> task);
  void DO_ACTION(std::function<void()> action, double weight = 1);
  /// Has a picture ready before it is shown; a broken one is a warning.
  void ADD_IMAGE_ASYNC(std::string file, double weight = 1);

 private:
  static std::unique_ptr<CompositeTask> build(CompositeTask::Order order, double milliseconds,
                                              const Describe& describe);
  void open(CompositeTask::Order order, double milliseconds);
  // The composite tasks that END() has not closed yet, the outermost first.
  std::vector<std::unique_ptr<CompositeTask>> _open;
};

}  // namespace qel
