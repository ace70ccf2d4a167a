#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "qel/gameplay/reward/model/RewardRow.h"

namespace qel {

/// Days on which one hero is more likely, with pools of their own ("ActivityConfig.drawCardId") beside the usual ones,
/// and boxes for many draws. The server keeps "drawTimes" and "boxes" {place from 0: 1 when taken}.
class LimitHeroUpActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"TIMELIMITUP"};
  // Values of "doActivityType" in requests.
  static constexpr int kDraw = 101, kTakeBox = 102;
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    if (data.contains("drawTimes")) _drawTimes = data["drawTimes"].asInt();
    for (const auto& [place, taken] : data["boxes"].members()) {
      std::erase(_taken, place);
      if (taken.integer() == 1) _taken.emplace_back(place);
    }
  }
  bool hasRewardToGet() const override {
    const auto boxes = getTimesBoxList();
    return std::ranges::any_of(boxes,
                               [](const Recruit::Box& box) { return box.state == RecruitBoxState::kCanReceive; });
  }

  std::string getTabName() const { return getTitle(); }
  std::string getHeroId() const { return getActivityConfig()["hero"].text(); }
  int getDrawTimes() const { return _drawTimes; }
  std::vector<Recruit::Box> getTimesBoxList() const {
    std::vector<Recruit::Box> boxes;
    for (const Value& row : getActivityConfig()["boxes"].items()) {
      Recruit::Box box{.times = row["times"].asInt()};
      box.rewards = &_world.config().row<RewardRow>(row["reward"].view()).content.written();
      if (std::ranges::find(_taken, std::to_string(boxes.size())) != _taken.end())
        box.state = RecruitBoxState::kHasReceived;
      else if (_drawTimes >= box.times)
        box.state = RecruitBoxState::kCanReceive;
      boxes.push_back(box);
    }
    return boxes;
  }

 private:
  std::vector<std::string> _taken;
  int _drawTimes = 0;
};

}  // namespace qel
