/*
 * Tracks which question is current, how it was answered and how far the player has come, and
 * derives from this how many questions can still follow. synchronize copies the fields that a
 * message contains. getNumber turns progress and state into today's number, getLastNumber projects
 * it to the end of the run, and isLastQuestion compares the two. isLastLevel instead measures
 * progress against the whole list of questions and decides the red point.
 */
#pragma once

#include <algorithm>
#include <string>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// One question a day, each with a reward.
class DailyQuestionActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"QUESTION", "QUESTIONANSWER"};
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    if (data.contains("currQuestId")) _currQuestId = data["currQuestId"].text();
    if (data.contains("answerId")) _answerId = data["answerId"].text();
    // Each pair ties a member to its key, so all four numbers follow one rule: an absent key
    // leaves the old value. A new number of this kind needs only a member and a pair here.
    for (const auto& [field, key] : {std::pair(&_currQuestState, "currQuestState"),
                                     {&_rewardProgress, "rewardProgress"},
                                     {&_currBatchQuestState, "currBatchQuestState"},
                                     {&_currBatchQuestProgress, "currBatchQuestProgress"}})
      if (data.contains(key)) *field = data[key].asInt();
  }
  std::string getSwitch() const override { return "closeDailyQuestion"; }

  const std::string& getCurrQuestId() const { return _currQuestId; }
  const std::string& getAnswerId() const { return _answerId; }
  int getCurrQuestState() const { return _currQuestState; }
  int getRewardProgress() const { return _rewardProgress; }
  int getCurrBatchQuestState() const { return _currBatchQuestState; }
  int getCurrBatchQuestProgress() const { return _currBatchQuestProgress; }
  RowOf<"Questionnaire"> getQuestDataById(std::string_view id) const {
    return _world.config().row<"Questionnaire">(id);
  }
  RowOf<"Questionnaire"> getCurQuestData() const { return getQuestDataById(_currQuestId); }
  /// Whether today's question has a right answer.
  bool getIsCheckAnswer() const { return getCurQuestData()["IsCheck"].integer() == 1; }
  /// Whether the player has answered the last question.
  bool isLastLevel() const {
    // Progress alone is not enough: at the full count the batch state must also have left 0. With
    // 7 questions, progress 7 and state 0 still give false, and the red point stays.
    return _rewardProgress == static_cast<int>(getActivityConfig()["question"].size()) && _currBatchQuestState != 0;
  }
  bool isLastQuestion() const { return getNumber() >= getLastNumber(); }
  /// The number of today's question, from 1.
  int getNumber() const { return _rewardProgress + (_currQuestState == 0 ? 1 : 0); }
  /// The number of the last question that can still come until the activity ends, with one a day.
  std::int64_t getLastNumber() const {
    const auto& time = _world.get<TimeUtil>();
    // The smaller of two limits: the number of rewards, and today's number plus the days left.
    // With 10 rewards, progress 3, state 0 and three days left, today is 4 and the last is min(10,
    // 4 + 3) = 7. The second taken off the end keeps a run that ends exactly when a day begins
    // from counting that day.
    return std::min<std::int64_t>(static_cast<std::int64_t>(getTotalReward().size()),
                                  getNumber() + time.daysBetween(time.now(), getEndTime() / 1000 - 1));
  }
  const Value& getTotalReward() const { return getActivityConfig()["reward"]; }
  bool hasRedPoint() const override { return !isLastLevel(); }

 private:
  std::string _currQuestId, _answerId;
  int _currQuestState = 0, _rewardProgress = 0, _currBatchQuestState = 0, _currBatchQuestProgress = 0;
};

}  // namespace qel
