/*
 * Asks one question a day and pays for a right answer. The new-day handler puts a question into
 * the player's data, and the action handler checks the reply against that question's row. Both
 * rely on "rewardProgress", the number of answers given so far, which serves as the index into the
 * activity's "question" and "reward" lists alike, so the two lists must keep the same order.
 */
#include <algorithm>

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/DailyQuestionActivity.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

/// Sets the question of a new day: the next one if the last one was answered, else the same.
void ask(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const Value& questions = row.activityConfig["question"];
  const auto answered = static_cast<std::size_t>(player.at(path + "rewardProgress").integer());
  // After the last question nothing is reset, so its state stays at 1 and a further claim is
  // refused as already done. With 7 questions this happens from a progress of 7 on.
  if (answered >= questions.size()) return;
  player.set(path + "currQuestId", questions.at(answered));
  player.set(path + "answerId", "");
  for (const char* state : {"currQuestState", "currBatchQuestState", "currBatchQuestProgress"})
    player.set(path + state, 0);
}

/// kClaim answers today's question {answerId: the text key of an answer} -> {right, rewards}.
Answer answer(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto question = player.world().config().row<"Questionnaire">(player.at(path + "currQuestId").view());
  const std::string chosen = param["answerId"].text();
  const auto& answers = question["Answers"].items();
  // A key that isn't among the listed answers is refused before anything is written, so it doesn't
  // use up the question.
  const bool known = std::ranges::any_of(answers, [&](const Value& one) { return one.view() == chosen; });
  if (param["doActivityType"].integer() != BaseActivity::kClaim || !known) return Answer::refuse(codes::kBadRequest);
  if (player.at(path + "currQuestState").integer() != 0) return Answer::refuse(codes::kAlreadyDone);
  // Read before the increment below, because it is also the index of the reward: the first
  // question has number 0, takes reward 0 and leaves a progress of 1.
  const auto number = static_cast<std::size_t>(player.at(path + "rewardProgress").integer());
  player.set(path + "answerId", chosen);
  for (const char* state : {"currQuestState", "currBatchQuestState", "currBatchQuestProgress"})
    player.set(path + state, 1);
  player.set(path + "rewardProgress", number + 1);
  // Only questions whose "IsCheck" is 1 have a wrong answer; for the others whatever listed answer
  // the player chose counts as right.
  const bool right = question["IsCheck"].integer() != 1 || question["RightAnswer"].view() == chosen;
  // The answer is already stored and counted here, so a wrong one moves on to the next question
  // and its reward is skipped.
  if (!right) return Value::map({{"right", false}});
  const std::string reward = row.activityConfig["reward"].at(number).text();
  return Value::map({{"right", true}, {"rewards", give(player, reward)}});
}

}  // namespace

namespace kinds {

void questions(Server& server) {
  for (const char* type : {"QUESTION", "QUESTIONANSWER"})
    server.get<Activities>().add(type, {.newDay = ask, .act = answer});
}

}  // namespace kinds
}  // namespace qel
