/*
 * Shows the question of the day and sends the player's answer to the server. The mediator keeps no
 * state of its own: refresh rebuilds number, question, answer buttons, prize and closing words
 * from the activity, and getCurrQuestState decides whether the buttons can be tapped or show the
 * outcome. A tap leads to answer, which sends the claim and shows a reward if the server calls the
 * answer right.
 */
#include "engine/widgets/Button.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/DailyQuestionActivity.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {
namespace {

constexpr Popup<OpenActivity> kDailyQuestionView{"DailyQuestionView"};

/// The popup with today's question and its answers. Once the player has answered, the popup shows the right answer, if
/// the question has one.
class DailyQuestionMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void answer(const std::string& answerId);
};

void DailyQuestionMediator::enterWithData(const OpenActivity& data) {
  if (begin<DailyQuestionActivity>(data)) refresh();
}

void DailyQuestionMediator::refresh() {
  const auto& shown = activityAs<DailyQuestionActivity>();
  const auto question = shown.getCurQuestData();
  const bool answered = shown.getCurrQuestState() != 0;
  // Without a check there is no wrong answer: the player's own choice counts as the right one, so
  // wrong below stays false.
  const std::string right = shown.getIsCheckAnswer() ? question["RightAnswer"].text() : shown.getAnswerId();
  const int number = shown.getNumber();
  setText("main.number", text("Activity_QuestionOf", Value::map({{"num", number}, {"all", shown.getLastNumber()}})));
  setText("main.question", text(question["Question"].text()));
  Node& answers = child("main.answers");
  answers.removeChildren();
  for (const Value& key : question["Answers"].items()) {
    auto& button = answers.add(child("answer").clone()).as<Button>();
    button.setVisible(true);
    button.setText(text(key.text()));
    // After answering, only the right answer stays enabled and stands out from the others. A wrong
    // choice is disabled but still carries the "chosen" mark.
    button.setEnabled(!answered || key.view() == right);
    button.child("chosen").setVisible(answered && key.view() == shown.getAnswerId());
    if (!answered) onTap(button, [this, id = key.text()] { answer(id); });
  }
  // Questions count from 1 and the rewards from 0, so question 3 gets the entry at 2. The max
  // keeps a number of 0 from turning into a huge index.
  const Value& prize = shown.getTotalReward().at(static_cast<std::size_t>(std::max(number - 1, 0)));
  get<IconFactory>().fill(child("main.prize"), world().get<RewardSystem>().getContent(prize.view()), {.size = 64});
  const bool wrong = answered && right != shown.getAnswerId();
  child("main.prize").setVisible(!wrong);
  const char* pays = shown.getIsCheckAnswer() ? "Activity_QuizPays" : "Activity_QuestionPays";
  // The order matters: a wrong last question must say that it was wrong, not that it was the last.
  setText("main.state", text(!answered                ? pays
                             : wrong                  ? "Activity_QuestionWrong"
                             : shown.isLastQuestion() ? "Activity_QuestionLast"
                                                      : "Activity_QuestionDone"));
}

void DailyQuestionMediator::answer(const std::string& answerId) {
  act(BaseActivity::kClaim, Value::map({{"answerId", answerId}}), [this](const Value& answer) {
    // A wrong answer succeeds as a request, too, but brings no reward to show.
    if (answer["data"]["right"].boolean()) showRewardView(answer);
  });
}

}  // namespace

namespace kinds {

void questions(Client& client) {
  client.views().add<DailyQuestionMediator>(kDailyQuestionView, "asset/ui/DailyQuestionView.csb", {"Act_Question"});
  for (const char* ui : {"QUESTION", "QUESTIONANSWER"}) client.get<ActivityPages>().add(ui, kDailyQuestionView);
}

}  // namespace kinds
}  // namespace qel
