#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/activity/model/TaskActivity.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Draws for some days: each one scores, scores open boxes, and a ranking tells who has scored most. Tasks bring a few
/// more draws. The server keeps "score", "obtainedRewardBoxes" {score: 1}, "pr" {rank, value} and "lb", the first
/// places.
class LimitRecruitActivity : public TaskActivity {
 public:
  static constexpr std::string_view kTypes[] = {"ACTIVITYTIMELIMIT", "TIME_LIMIT_EQUIP"};
  // Values of "doActivityType" in requests.
  static constexpr int kDraw = 101, kTakeBox = 102, kClaimTask = 103;

  LimitRecruitActivity(World& world, std::string id);
  void synchronize(const Value& data) override;
  bool hasRewardToGet() const override;
  bool isFinished() const override { return false; }
  std::string getSwitch() const override { return "closeLimitRecruit"; }
  int getClaimType() const override { return kClaimTask; }

  struct Box {
    // From 1
    int index = 0;
    int score = 0;
    std::string rewardId;
    ActivityTaskStatus status = ActivityTaskStatus::kUnfinish;
  };
  const std::vector<Box>& getScoreRewardList() const { return _boxes; }
  struct Place {
    int rank = 0;
    std::string rid, nickname;
    int value = 0;
    FIELDS(rank, rid, nickname, value)
  };
  /// The first places of the ranking, getRankAmount() at most.
  const std::vector<Place>& getRankList() const { return _places; }
  std::size_t getRankAmount() const { return static_cast<std::size_t>(getActivityConfig()["rankAmount"].integer()); }
  struct Prize {
    // A row of "Reward"
    std::string rewardId;
    int score = 0;
    bool operator==(const Prize&) const = default;
  };
  /// The prizes by the rank that a player has at the end.
  const std::map<int, Prize>& getRewardList() const { return _prizes; }
  int getCurScore() const { return _score; }
  /// -1 for a player who has not drawn.
  int getCurRank() const { return _rank; }

  std::string getHeroId() const { return getActivityConfig()["hero"].text(); }
  std::string getDrawCardId(std::size_t index) const { return getActivityConfig()["drawCardId"].at(index).text(); }
  int getOnceScore() const { return getActivityConfig()["OnceScore"].asInt(); }
  /// The recommended hero, and what is said of him.
  struct Recommended {
    // The hero's id, and the keys of two texts
    std::string hero, name, desc;
  };
  Recommended getRecommendData() const {
    const Value& settings = getActivityConfig();
    return {settings["recommendHero"].text(), settings["recommendName"].text(), settings["recommendDesc"].text()};
  }
  /// Rewards that a draw may bring.
  Rewards getPreviewData() const { return readFields<Rewards>(getActivityConfig()["rewardShow"]); }
  /// Whether the item is one of the best rewards, which shine on the screen.
  bool isShineItem(std::string_view id) const;
  /// The highest score. Further draws add nothing to it.
  int getMostScore() const { return getActivityConfig()["most"].asInt() * getOnceScore(); }

 private:
  void updateBoxes();
  std::vector<Box> _boxes;
  std::map<int, Prize> _prizes;
  std::vector<Place> _places;
  // The scores of the boxes that the player has taken.
  std::set<std::string> _taken;
  int _score = 0, _rank = -1;
};

}  // namespace qel
