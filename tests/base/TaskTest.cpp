/*
 * Tests composed tasks: how sequences and parallels wait, report progress, fail, recover and end.
 * The parts are mostly tasks that the test finishes by hand, so each state between can be checked.
 * A scheduler, stepped by the test, moves the work on, and TaskRecorder keeps what the listener is
 * told.
 */
#include <gtest/gtest.h>

#include "common/Worker.h"
#include "engine/Pictures.h"
#include "engine/Texture.h"
#include "timesharding/TaskBuilder.h"

namespace qel {
namespace {

// The callbacks hold this, so the recorder must stay in place while its task can still report.
struct TaskRecorder {
  Scheduler scheduler;
  std::vector<double> progress;
  std::vector<std::string> errors;
  bool recovers = false, completed = false, aborted = false;

  void start(Task& task) {
    task.setTaskListener({[this](Task&, double share) { progress.push_back(share); },
                          [this](Task& failed, const std::string& error, TaskErrorLevel) {
                            errors.push_back(error);
                            if (recovers) failed.recoveryFromError();
                          },
                          [this](Task&) { completed = true; }, [this](Task&) { aborted = true; }});
    task.start(scheduler);
  }
};

/// A task that ends only when the test ends it.
std::unique_ptr<Task> slow(std::vector<Task*>& tasks) {
  // The function's false means "not done yet", so the task never ends by itself. The caller gets
  // the ownership, and the pointer in tasks is valid only while the work that takes the task over
  // lives.
  auto task = std::make_unique<CustomTask>([](Task&) { return false; });
  tasks.push_back(task.get());
  return task;
}

TEST(Tasks, ASequenceWaitsForEachOfItsParts) {
  std::vector<Task*> tasks;
  std::vector<int> order;
  auto work = TaskBuilder::buildSequencialTask(0, [&](TaskBuilder& build) {
    build.DO_ACTION([&] { order.push_back(1); });
    build.ADD_TASK(2, slow(tasks));
    build.PARALLEL();
    build.DO_ACTION([&] { order.push_back(2); });
    build.END();
  });
  TaskRecorder run;
  run.start(*work);
  run.scheduler.step(0.03f);
  EXPECT_EQ(order, (std::vector{1}));
  tasks[0]->finish();
  run.scheduler.step(0.03f);
  EXPECT_EQ(order, (std::vector{1, 2}));
  // 0.25 is 1 of 1 + 2 + 1, the first action's share. The slow part and the parallel then end
  // within the same step, so no 0.75 is reported between.
  EXPECT_EQ(run.progress, (std::vector{0.25, 1.0}));
  EXPECT_TRUE(run.completed);
}

TEST(Tasks, AnErrorAbortsAllTasksUnlessTheListenerRecovers) {
  for (const bool recovers : {false, true}) {
    std::vector<Task*> tasks;
    auto work = TaskBuilder::buildParalelTask(0, [&](TaskBuilder& build) {
      build.SEQUENCE();
      build.ADD_TASK(1, slow(tasks));
      build.END();
      build.ADD_TASK(1, slow(tasks));
    });
    TaskRecorder run;
    run.recovers = recovers;
    run.start(*work);
    tasks[0]->reportError("torn", TaskErrorLevel::Warning);
    EXPECT_EQ(run.errors, (std::vector<std::string>{"torn"}));
    const std::vector<const Task*> failed = work->traceError();
    // The trace leads from the failed task through the sequence around it to the whole work, which
    // makes three. After a recovery there is nothing to trace.
    ASSERT_EQ(failed.size(), recovers ? 0u : 3u);
    if (!recovers) EXPECT_TRUE(failed.front() == tasks[0] && failed.back() == work.get());
    EXPECT_EQ(run.aborted, !recovers);
    EXPECT_EQ(tasks[1]->isRunning(), recovers);
    // The failed task itself is never finished by the test. That the work completes after a
    // recovery shows that recovering also ends the failed task.
    tasks[1]->finish();
    run.scheduler.step(0.03f);
    run.scheduler.step(0.03f);
    EXPECT_EQ(run.completed, recovers);
  }
}

TEST(Tasks, FastRunTaskReportsTheEnd) {
  for (const bool aborts : {false, true})
    for (const bool fails : {false, true}) {
      std::vector<Task*> tasks;
      std::vector<std::string> ends;
      Scheduler scheduler;
      auto work = TaskBuilder::buildSequencialTask(0, [&](TaskBuilder& build) { build.ADD_TASK(1, slow(tasks)); });
      fastRunTask(scheduler, {.abortOnError = aborts}, *work, [&](const std::string& error) { ends.push_back(error); });
      if (fails) tasks[0]->reportError("torn", TaskErrorLevel::Warning);
      tasks[0]->finish();
      scheduler.step(0.03f);
      // The vector is built with aborts as its length: one "torn" if errors abort, no entry if
      // they don't. So finishing the failed task afterwards must not report a further end.
      EXPECT_EQ(ends, !fails ? std::vector<std::string>{""} : std::vector<std::string>(aborts, "torn"));
      EXPECT_FALSE(work->isRunning());
    }
}

TEST(Tasks, PicturesAreReadyBeforeTheyAreShown) {
  const std::vector<std::string> pictures = {"asset/items/IM_Cocoa2.png", "asset/skills/SK_H002_A4.png"};
  auto work = TaskBuilder::buildParalelTask(0, [&](TaskBuilder& build) {
    for (const std::string& picture : pictures) build.ADD_IMAGE_ASYNC(picture);
  });
  TaskRecorder run;
  run.start(*work);
  EXPECT_FALSE(run.completed);
  // The order matters: the worker has to be done with the pictures before deliver can hand them
  // over, and only the step after that lets the work see that they are ready.
  Worker::finish();
  Pictures::deliver();
  run.scheduler.step(0.03f);
  EXPECT_TRUE(run.completed);
  for (const std::string& picture : pictures) EXPECT_TRUE(Pictures::get(picture).texture->isReady(1)) << picture;
}

TEST(Tasks, EachSequenceOrParallelNeedsItsEnd) {
  // The builder opens the outer sequence itself and closes it too. A PARALLEL without END
  // therefore leaves one level open, and a lone END closes one too many.
  EXPECT_THROW(TaskBuilder::buildSequencialTask(0, [](TaskBuilder& build) { build.PARALLEL(); }), std::logic_error);
  EXPECT_THROW(TaskBuilder::buildSequencialTask(0, [](TaskBuilder& build) { build.END(); }), std::logic_error);
  TaskRecorder run;
  auto nothing = TaskBuilder::buildSequencialTask(0, [](TaskBuilder&) {});
  // An empty sequence completes within start, without any step of the scheduler.
  run.start(*nothing);
  EXPECT_TRUE(run.completed);
}

}  // namespace
}  // namespace qel
