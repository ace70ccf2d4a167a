#pragma once

#include <string>

#include "common/Fields.h"

namespace qel {

/// One row of a ranking. Fields that a kind of ranking does not tell keep their defaults.
class BaseRankRecord {
 public:
  virtual ~BaseRankRecord() = default;
  /// Fields that `row` lacks stay as they were.
  virtual void synchronize(const Value& row);

  /// The place from 1; -1 for a player without a rank.
  int getRank() const { return _row.rank; }
  const std::string& getRid() const { return _row.rid; }
  const std::string& getNickName() const { return _row.nickname; }
  const std::string& getUnionName() const { return _row.clubName; }
  /// The icon of the club in rankings of clubs; "" in rankings of players.
  const std::string& getClubIcon() const { return _row.clubIcon; }
  /// The name of the ranked club, with its leader as subtitle, or of the ranked player, with his club.
  const std::string& getTitle() const { return _row.clubIcon.empty() ? _row.nickname : _row.clubName; }
  const std::string& getSubtitle() const { return _row.clubIcon.empty() ? _row.clubName : _row.nickname; }
  const std::string& getHeadId() const { return _row.headImg; }
  const std::string& getHeadFrameId() const { return _row.headFrame; }
  const std::string& getCampId() const { return _row.groupId; }
  /// The hero who stands for the player on the podium.
  const std::string& getAvatarId() const { return _row.avatar; }
  int getLevel() const { return _row.level; }
  /// The value that the ranking is sorted by.
  double getScore() const { return _row.value; }
  bool isNeighbour() const { return _row.isNeighbour; }

  /// The ranked hero: [id, level, star, quality] by hero id.
  const Value& getHeroInfo() const { return _row.heroInfo; }
  double getHeroCombat() const { return _row.heroCombat; }
  /// Places that the player has gained since yesterday; below 0 when he has lost some.
  int getChangeNum() const { return _row.changeNum; }
  /// Days for which the leader has held the first place.
  int getRetainsDay() const { return _row.retainsDay; }
  /// In the ranking of the World Stage: the player's grade, and his place in it. 0 without one.
  int getStage() const { return _row.stage; }
  int getRankInStage() const { return _row.rankInStage; }
  double getFightTime() const { return _row.fightTime; }
  double getLowestCombat() const { return _row.lowestCombat; }

 private:
  struct Row {
    int rank = -1, level = 0, changeNum = 0, retainsDay = 0, stage = 0, rankInStage = 0;
    std::string rid, nickname, clubName, clubIcon, headImg, headFrame, groupId, avatar;
    double value = 0, heroCombat = 0, fightTime = 0, lowestCombat = 0;
    bool isNeighbour = false;
    Value heroInfo;
    template <class F>
    void fields(F& f) {
      f("rank", rank), f("level", level), f("changeNum", changeNum), f("retainsDay", retainsDay), f("rid", rid);
      f("stage", stage), f("rankInStage", rankInStage), f("nickname", nickname), f("clubName", clubName);
      f("clubIcon", clubIcon), f("headImg", headImg), f("headFrame", headFrame), f("groupId", groupId);
      f("avatar", avatar), f("value", value), f("heroCombat", heroCombat), f("fightTime", fightTime);
      f("lowestCombat", lowestCombat), f("paper", isNeighbour), f("heroInfo", heroInfo);
    }
  };
  Row _row;
};

}  // namespace qel
