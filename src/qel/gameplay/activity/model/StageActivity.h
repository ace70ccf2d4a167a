#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

/// Old campaign points to fight again. The player may choose extra rules for a fight, which "ActivityConfig.extra"
/// lists. A win brings a score, and each rule that was kept adds to it. "ScoreReward" lists rewards for the sum of all
/// scores. The server keeps "points" {number from 1: a campaign point}, "times" (tries left today), "score" and "boxes"
/// {score: 1 when taken}.
class StageActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"STAGEACTIVITY"};
  // Operations: to begin a fight, to report its result, and to take the reward for a score.
  static constexpr int kEnter = 101, kFinish = 102, kTakeBox = 103;
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    if (data.contains("points")) {
      _points.clear();
      for (std::size_t place = 1; place <= data["points"].size(); ++place)
        _points.push_back(data["points"][std::to_string(place)].text());
    }
    if (data.contains("times")) _times = data["times"].asInt();
    if (data.contains("score")) _score = data["score"].asInt();
    for (const auto& [score, taken] : data["boxes"].members()) {
      const int box = Value(score).asInt();
      std::erase(_taken, box);
      if (taken.integer() == 1) _taken.push_back(box);
    }
  }
  bool hasRewardToGet() const override {
    const auto all = getBoxes();
    return std::ranges::any_of(all, [](const Box& box) { return box.status == ActivityTaskStatus::kFinishNotGet; });
  }
  bool hasRedPoint() const override { return _times > 0 || hasRewardToGet(); }

  const std::vector<std::string>& getPoints() const { return _points; }
  bool hasPoint(std::string_view id) const { return std::ranges::find(_points, id) != _points.end(); }
  int getTimes() const { return _times; }
  int getScore() const { return _score; }
  /// The extra rules, {type, value, desc} each. The value of "skill", the rule without unique skills, is how many
  /// percent more combat power it takes.
  const Value& getExtra() const { return getActivityConfig()["extra"]; }
  /// What each chosen rule adds to the score of a win if the player has kept it.
  std::int64_t getExtraScore() const { return getActivityConfig()["extraScore"].integer(); }
  /// Whether the player has chosen a rule, counted from 0. `choose` has a 1 for each chosen rule, else a 0.
  static bool isChosen(const Value& choose, std::size_t rule) { return choose.at(rule).integer() == 1; }
  /// The team for a fight with the chosen rules: the main team, or the strongest heroes if the main team breaks a rule
  /// or has a free place.
  Team teamFor(const Value& choose) const;
  /// The combat power that a win with the chosen rules takes where it usually takes `usual`.
  double powerFor(const Value& choose, double usual) const;
  /// The score of a win that keeps all chosen rules.
  int scoreFor(const Value& choose) const;

  struct Box {
    int score = 0;
    std::string reward;
    ActivityTaskStatus status = ActivityTaskStatus::kUnfinish;
  };
  std::vector<Box> getBoxes() const {
    std::vector<Box> boxes;
    for (const Value& row : getActivityConfig()["ScoreReward"].items()) {
      Box box{row["Score"].asInt(), row["Reward"].text()};
      if (std::ranges::find(_taken, box.score) != _taken.end())
        box.status = ActivityTaskStatus::kGet;
      else if (_score >= box.score)
        box.status = ActivityTaskStatus::kFinishNotGet;
      boxes.push_back(box);
    }
    return boxes;
  }

 private:
  std::vector<std::string> _points;
  std::vector<int> _taken;
  int _times = 0, _score = 0;
};

}  // namespace qel
