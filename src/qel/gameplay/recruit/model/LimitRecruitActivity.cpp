/*
 * Builds the score boxes and the prizes by rank from the config once, then merges partial server
 * data into score, rank and taken boxes. updateBoxes derives the status of the boxes from _score
 * and _taken, and hasRewardToGet reads it together with the tasks of the base class.
 */
#include "qel/gameplay/recruit/model/LimitRecruitActivity.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

LimitRecruitActivity::LimitRecruitActivity(World& world, std::string id) : TaskActivity(world, std::move(id)) {
  for (const Value& row : getActivityConfig()["ScoreReward"].items())
    _boxes.push_back({static_cast<int>(_boxes.size()) + 1, row["Score"].asInt(), row["Reward"].text()});
  for (const Value& prize : getActivityConfig()["activityTimeLimit"].items()) {
    // Spreads a range of ranks over single entries, both ends included: [4, 10] gives seven equal
    // prizes. A first rank of 0 gives none, and a later row replaces an earlier one for the same
    // rank.
    const auto row = world.config().row<"ActivityTimeLimit">(prize.view());
    for (std::int64_t place = row["Rank"].at(0).integer(); place > 0 && place <= row["Rank"].at(1).integer(); ++place)
      _prizes[static_cast<int>(place)] = {row["Reward"].text(), row["Score"].asInt()};
  }
}

void LimitRecruitActivity::synchronize(const Value& data) {
  TaskActivity::synchronize(data);
  if (data.contains("lb")) _places = readFields<std::vector<Place>>(data["lb"]);
  if (const Value& own = data["pr"]; own.isMap()) {
    if (own.contains("rank")) _rank = own["rank"].asInt();
    if (own.contains("value")) _score = own["value"].asInt();
  }
  // Read after "pr", so "score" wins when both arrive.
  if (data.contains("score")) _score = data["score"].asInt();
  for (const auto& [score, taken] : data["obtainedRewardBoxes"].members())
    if (taken.integer() == 1) _taken.emplace(score);
  if (data.contains("score") || data.contains("obtainedRewardBoxes")) updateBoxes();
}

/// Opens the boxes that the score has reached. None closes again, because each run of the activity has a new model.
void LimitRecruitActivity::updateBoxes() {
  // Taken is tested first, because the score still reaches a taken box. With a score of 300 and
  // box 100 taken, box 100 becomes kGet, box 300 kFinishNotGet, and box 500 stays as it is.
  for (Box& box : _boxes) {
    if (_taken.contains(std::to_string(box.score)))
      box.status = ActivityTaskStatus::kGet;
    else if (_score >= box.score)
      box.status = ActivityTaskStatus::kFinishNotGet;
  }
}

bool LimitRecruitActivity::isShineItem(std::string_view id) const {
  return std::ranges::any_of(getActivityConfig()["shineItem"].items(),
                             [id](const Value& item) { return item.view() == id; });
}

bool LimitRecruitActivity::hasRewardToGet() const {
  return TaskActivity::hasRewardToGet() ||
         std::ranges::any_of(_boxes, [](const Box& box) { return box.status == ActivityTaskStatus::kFinishNotGet; });
}

}  // namespace qel
