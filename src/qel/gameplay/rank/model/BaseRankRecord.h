#pragma once

#include <string>

#include "common/Fields.h"

namespace qel {

/// One row of a ranking. Fields that a kind of ranking does not tell keep their defaults.
class BaseRankRecord {
 public:
  virtual ~BaseRankRecord() = default;
  /// What the row lacks stays as it was.
  virtual void synchronize(const Value& row);

  /// From 1; -1 for who is not ranked.
  int getRank() const { return _row.rank; }
  const std::string& getRid() const { return _row.rid; }
  const std::string& getNickName() const { return _row.nickname; }
  const std::string& getUnionName() const { return _row.clubName; }
  /// Where clubs are ranked, and "" where people are.
  const std::string& getClubIcon() const { return _row.clubIcon; }
  /// Whose row it is: the club's, with who leads it below, or the player's, with his club.
  const std::string& getTitle() const { return _row.clubIcon.empty() ? _row.nickname : _row.clubName; }
  const std::string& getSubtitle() const { return _row.clubIcon.empty() ? _row.clubName : _row.nickname; }
  const std::string& getHeadId() const { return _row.headImg; }
  const std::string& getHeadFrameId() const { return _row.headFrame; }
  const std::string& getCampId() const { return _row.groupId; }
  /// The hero shown for the player.
  const std::string& getAvatarId() const { return _row.avatar; }
  int getLevel() const { return _row.level; }
  /// What the ranking is about.
  double getScore() const { return _row.value; }
  bool isPaper() const { return _row.paper; }

  /// By hero id: id, level, star, quality.
  const Value& getHeroInfo() const { return _row.heroInfo; }
  double getHeroCombat() const { return _row.heroCombat; }
  /// Above 0 is up.
  int getChangeNum() const { return _row.changeNum; }
  int getRetainsDay() const { return _row.retainsDay; }
  /// On the World Stage: a grade, and the place in it. 0 for who is not there.
  int getStage() const { return _row.stage; }
  int getRankInStage() const { return _row.rankInStage; }
  double getFightTime() const { return _row.fightTime; }
  double getLowestCombat() const { return _row.lowestCombat; }

 private:
  struct Row {
    int rank = -1, level = 0, changeNum = 0, retainsDay = 0, stage = 0, rankInStage = 0;
    std::string rid, nickname, clubName, clubIcon, headImg, headFrame, groupId, avatar;
    double value = 0, heroCombat = 0, fightTime = 0, lowestCombat = 0;
    bool paper = false;
    Value heroInfo;
    FIELDS(rank, level, changeNum, retainsDay, rid, stage, rankInStage, nickname, clubName, clubIcon, headImg,
           headFrame, groupId, avatar, value, heroCombat, fightTime, lowestCombat, paper, heroInfo)
  };
  Row _row;
};

}  // namespace qel
