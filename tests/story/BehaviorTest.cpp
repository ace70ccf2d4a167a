/*
 * Runs the nodes of behavior trees with child steps whose results the test chooses, and compares
 * what the nodes report. Step counts its runs and either answers at once or stays open until the
 * test calls finish. The fixture Behavior makes the steps, keeps plain pointers to them in the
 * order of their creation, and writes the results of a run as letters into one string. A node owns
 * its steps, so the pointers are good only while that node lives.
 */
#include "story/BehaviorNodes.h"

#include <gtest/gtest.h>

#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"
#include "support/TestClient.h"

namespace qel {
namespace {

constexpr auto Success = BehaviorResult::Success, Failed = BehaviorResult::Failed;
using Results = std::vector<BehaviorResult>;

/// A node that answers at once, or waits until the test ends it.
class Step : public BaseBehaviorNode {
 public:
  // Without an answer the step stays open after its start.
  explicit Step(std::optional<BehaviorResult> answer = {}) : _answer(answer) {}
  int runs = 0;

 protected:
  // The comma counts the run first and then returns the answer. An empty answer tells the base
  // class that the node is still running.
  std::optional<BehaviorResult> start() override { return ++runs, _answer; }

 private:
  std::optional<BehaviorResult> _answer;
};

class Behavior : public testing::Test {
 protected:
  // The client must stand before the context, because members are built in this order and the
  // context takes the client and its agent.
  TestClient client;
  StoryContext context{client.client(), client.client().get<StoryDirector>().getStoryAgent()};
  std::vector<Step*> steps;

  // The pointer is noted before the ownership goes to the caller, so tests can reach a step inside
  // a finished tree.
  std::unique_ptr<Step> step(std::optional<BehaviorResult> answer = {}) {
    auto made = std::make_unique<Step>(answer);
    steps.push_back(made.get());
    return made;
  }
  template <class... Answers>
  NodeSource children(const Answers&... answers) {
    // The fold over the comma runs from left to right, so the numbers in steps follow the order of
    // the arguments.
    BehaviorNodes nodes;
    (nodes.push_back(step(answers)), ...);
    return iactions(std::move(nodes));
  }
  /// The results of the node so far: "" for none, "S" for a success, "F" for a failure.
  std::string reported;
  // Results of an earlier run are cleared first. A node that reported twice would leave two
  // letters, and the comparison would fail.
  void run(BaseBehaviorNode& node) {
    reported.clear();
    node.run(context, [this](BaseBehaviorNode&, BehaviorResult result) { reported += result == Success ? "S" : "F"; });
  }
  template <class N>
  std::string answer(const Results& answers) {
    // Returns the result followed by the runs of each child. Success, Failed, Success in a
    // sequence give "F110": the second child fails, so the third isn't started. The counts are
    // read while the node still owns its steps.
    steps.clear();
    BehaviorNodes nodes;
    for (const BehaviorResult each : answers) nodes.push_back(step(each));
    N node(iactions(std::move(nodes)));
    run(node);
    for (const Step* each : steps) reported += std::to_string(each->runs);
    return reported;
  }
};

TEST_F(Behavior, CompositesEndWithTheChildThatDecides) {
  EXPECT_EQ(answer<SequenceBehavior>({}), "S");
  EXPECT_EQ(answer<SequenceBehavior>({Success, Failed, Success}), "F110");
  EXPECT_EQ(answer<SelectorBehavior>({}), "F");
  EXPECT_EQ(answer<SelectorBehavior>({Failed, Success, Success}), "S110");
  EXPECT_EQ(answer<ParallelSelectorBehavior>({}), "S");
  EXPECT_EQ(answer<ParallelSelectorBehavior>({Success, Success}), "S11");
  EXPECT_EQ(answer<ParallelSelectorBehavior>({Failed, Success, Success}), "F100");
  EXPECT_EQ(answer<ParallelSequenceBehavior>({}), "F");
  EXPECT_EQ(answer<ParallelSequenceBehavior>({Failed, Success, Failed}), "S110");
}

TEST_F(Behavior, ParallelNodesStopTheOtherChildrenOnceOneDecides) {
  // The first child has already succeeded, so two open ones remain, and this node succeeds only
  // after both.
  ParallelSelectorBehavior all(children(Success, std::nullopt, std::nullopt));
  run(all);
  steps[1]->finish(Success);
  EXPECT_EQ(reported, "") << "one child still runs";
  steps[2]->finish(Success);
  EXPECT_EQ(reported, "S");

  steps.clear();
  ParallelSequenceBehavior first(children(std::nullopt, std::nullopt));
  run(first);
  steps[1]->finish(Success);
  EXPECT_FALSE(steps[0]->isRunning());
  // Finishing a child that was already stopped must not add a second letter.
  steps[0]->finish(Failed);
  EXPECT_EQ(reported, "S") << "a node reports only once";
}

/// Skipping ends one scene, and the story goes on with the next. Stopping ends the whole story without a result.
TEST_F(Behavior, AbortingAStepGoesOnButAbortingTheStoryReportsNothing) {
  BehaviorNodes scenes;
  // The first scene makes steps 0 and 1, the second scene makes step 2.
  scenes.push_back(std::make_unique<SequenceBehavior>(children(std::nullopt, Success)));
  scenes.push_back(step());
  SequenceBehavior story(iactions(std::move(scenes)));
  int aborted = 0;
  run(story);
  story.current()->setOnAbortFunc([&](BaseBehaviorNode&) { ++aborted; });
  // Aborting with a result counts as the end of the scene, so the sequence starts the next one.
  story.current()->abort(Success);
  EXPECT_EQ(aborted, 1);
  EXPECT_FALSE(steps[0]->isRunning());
  EXPECT_EQ(steps[1]->runs, 0);
  EXPECT_TRUE(steps[2]->isRunning()) << "the next scene";
  story.abort();
  EXPECT_FALSE(steps[2]->isRunning());
  EXPECT_EQ(reported, "");
  run(story);
  EXPECT_TRUE(steps[0]->isRunning()) << "from the beginning";
}

TEST_F(Behavior, RepeatNodeChecksItsConditionBeforeEachPass) {
  // Passes are numbered from 1, so this condition allows three of them and refuses the fourth.
  RepeatNode thrice(step(Success), [](StoryContext&, int pass) { return pass <= 3; });
  run(thrice);
  EXPECT_EQ(reported + std::to_string(steps[0]->runs), "S3");
  RepeatNode failing(step(Failed), [](StoryContext&, int) { return true; });
  run(failing);
  EXPECT_EQ(reported + std::to_string(steps[1]->runs), "F1");
  // With so many passes, nested calls would overflow the stack.
  constexpr int kMany = 200'000;
  RepeatNode many(step(Success), [](StoryContext&, int pass) { return pass <= kMany; });
  run(many);
  EXPECT_EQ(steps[2]->runs, kMany);
}

TEST_F(Behavior, DecoratorsDelayCheckAndConvertResults) {
  // The delay is in milliseconds: nothing happens after 0.9 seconds, and after 1.1 seconds the
  // step has run.
  DelayBehaviorNode late(step(Success), 1000);
  run(late);
  client.run(0.9);
  EXPECT_EQ(reported, "");
  client.run(0.2);
  EXPECT_EQ(reported, "S");
  // The same node is run again. The count stays at 1, which comes from the first run.
  run(late);
  late.abort();
  client.run(2);
  EXPECT_EQ(steps[0]->runs, 1) << "an aborted delay never starts its node";

  // The steps aren't cleared between the calls, so the newest one is at the back.
  const auto test = [&](ConditionalBehaviorNode::Answer answer, BehaviorResult otherwise) {
    ConditionalBehaviorNode node(
        step(Success), [answer](StoryContext&) { return answer; }, otherwise);
    run(node);
    return reported + std::to_string(steps.back()->runs);
  };
  // A passed check runs the child. A check that hasn't passed gives its own result if it has one,
  // and otherwise the fallback, here Failed.
  EXPECT_EQ(test({.passed = true}, Failed), "S1");
  EXPECT_EQ(test({}, Failed), "F0");
  EXPECT_EQ(test({.result = Failed}, Success), "F0");

  ConvertResultNode forgiving(step(Failed));
  run(forgiving);
  EXPECT_EQ(reported, "S");
}

}  // namespace
}  // namespace qel
