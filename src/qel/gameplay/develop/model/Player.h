#pragma once

#include <cstdint>
#include <string>

#include "common/Fields.h"
#include "legs/World.h"

namespace qel {

/// A change of the player's data has named the level, a new VIP level or charge guides. Heroes and goods are up to date
/// by then.
inline constexpr Event<> EVT_PLAYER_LEVELUP{"EVT_PLAYER_LEVELUP"};
/// The VIP level has changed, on which depends how often gold can be bought.
inline constexpr Event<> EVT_REFRESH_BUYGOLD_TIMES{"EVT_REFRESH_BUYGOLD_TIMES"};

/// Who plays: name, level, looks. Heroes, goods and teams are models of their own (HeroList, Bag, TeamBook).
class Player {
 public:
  explicit Player(World& world);

  /// The role id: account id, "_", server id. It starts every storage key of this player.
  const std::string& getRid() const { return _data.rid; }
  const std::string& getNickName() const { return _data.nickname; }
  const std::string& getSlogan() const { return _data.slogan; }
  int getLevel() const { return _data.level; }
  /// Experience gathered since the last level.
  std::int64_t getExp() const { return _data.exp; }
  /// Experience from this level to the next; 0 at the highest level.
  std::int64_t getNeedExp() const;
  int getVipLevel() const { return _data.vipLevel; }
  std::int64_t getVipExp() const { return _data.vipExp; }
  /// The money that the player has spent. Each unit brings 10 VIP experience.
  std::int64_t getPaid() const { return _data.vipExp / 10; }
  int getWorldLevel() const { return _data.worldLevel; }
  std::int64_t getCreateTime() const { return _data.createTime; }
  /// The id of the player's camp, or "".
  const std::string& getGroupId() const { return _data.groupId; }
  const std::string& getHeadId() const { return _data.headImg; }
  const std::string& getHeadFrame() const { return _data.headFrame; }
  const Value& getHasHeadImg() const { return _data.hasHeadImg; }
  const Value& getHeadFrames() const { return _data.headFrames; }
  double getTopHeroesCombat() const { return _data.topHeroesCombat; }
  int getLeftShareRewardTimes() const { return _data.leftShareRewardTimes; }
  const Value& getBonusRewardInfo() const { return _data.bonusRewardInfo; }
  /// {id of a combo's effect: kComboKnown once the player has made that combo}
  const Value& getCombo() const { return _data.combo; }
  static constexpr int kComboKnown = 2;
  /// A title that lasts for some time; "" when the player has none.
  std::string getGBTitle() const;
  bool isNew() const { return _data.isNew; }

  /// A level, and the experience left over after it.
  struct LevelAndExp {
    int level = 1;
    std::int64_t exp = 0;
  };
  /// The level and the experience that the player will have after gaining `gainedExp`.
  LevelAndExp afterExp(std::int64_t gainedExp) const;

 private:
  struct Data {
    std::string rid, nickname, slogan, groupId, headImg, headFrame, gbTitle;
    int level = 1, vipLevel = 0, worldLevel = 0, leftShareRewardTimes = 0;
    std::int64_t exp = 0, vipExp = 0, createTime = 0, gbTitleEndTime = 0;
    double topHeroesCombat = 0;
    bool isNew = false;
    Value hasHeadImg, headFrames, combo, bonusRewardInfo;
    FIELDS(rid, nickname, slogan, groupId, headImg, headFrame, gbTitle, gbTitleEndTime, level, exp, vipLevel, vipExp,
           worldLevel, createTime, topHeroesCombat, leftShareRewardTimes, isNew, hasHeadImg, headFrames, combo,
           bonusRewardInfo)
  };
  void synchronize(const Value& player);

  World& _world;
  Data _data;
  Connection _synced;
};

}  // namespace qel
