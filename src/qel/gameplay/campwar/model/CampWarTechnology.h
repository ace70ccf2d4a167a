#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "config/ConfigReader.h"
#include "qel/gameplay/campwar/model/GBCMapRow.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

/// The techs of the Seat War, which players know as inventions: the player's own, which depend on the level of his
/// base, and those that the whole camp raises together. From their levels it tells what can be raised and what it all
/// gives, for client and server alike.
class CampWarTechnology {
 public:
  struct Shared {
    int level = 0;
    // What players have given since the level was reached.
    std::int64_t exp = 0;
    FIELDS(level, exp)
  };
  using Levels = std::map<std::string, int>;
  using SharedLevels = std::map<std::string, Shared>;

  /// `week` is the last week of the season that has begun, from 1. Each week opens a line of the camp's techs.
  CampWarTechnology(ConfigReader& config, std::string_view mapId, int base, Levels own, SharedLevels camp, int week);

  RowOf<"GBCTechMain"> getPoint(std::string_view id) const { return _config.row<"GBCTechMain">(id); }
  bool isShared(std::string_view id) const { return getPoint(id)["Type"].view() == "GROUP"; }
  int getLevel(const std::string& id) const;
  int getMaxLevel(std::string_view id) const { return getPoint(id)["MaxLevel"].asInt(); }
  std::int64_t getExp(const std::string& id) const;
  /// What the next level costs: for the player's techs an amount of getCurrency, for the camp's techs exp.
  std::int64_t getPrice(const std::string& id) const;
  std::string getCurrency(std::string_view id) const { return getPoint(id)["PersonConsume"].at(0)["id"].text(); }
  /// The tech can be raised now, if the player pays for it.
  bool isTechPointCanUnlock(const std::string& id) const;
  /// What one of the player's techs still needs: a level of the base ("GBMap6_6_Base_3") or another tech ("GBT_P_Hat");
  /// "" for nothing.
  std::string getMissing(const std::string& id) const;

  /// The camp's techs of this week can be raised.
  bool isOpen(int week) const { return week <= _week; }
  /// The week of the season that opens one of the camp's techs, from 1.
  int getWeek(std::string_view id) const;

  int getBaseLevel() const { return _baseLevel; }
  /// The price of the base's next level; empty when there is none.
  Amount getBasePrice() const;
  int getMaxBaseLevel() const { return static_cast<int>(_map.baseConfig.size()) - 1; }
  /// The row of a level of the base; null beyond the last level.
  RowOf<"GBCTechBase"> getBase(int level) const;
  /// The player's techs as they are shown: rows of up to four ids, "" for an empty place.
  const Value& getPersonPosPointList() const { return _map.techConfig; }
  /// The ids of the camp's techs, a list for each week.
  std::vector<Value> getGroupTechPointIdList() const;
  /// The weeks of the season, without the days on which no army marches.
  std::vector<RowOf<"GBCPhase">> getNormalPhaseList() const;

  // --- what the levels give
  /// Attributes for all the player's heroes, in this mode alone.
  std::vector<AttrEffect> createEffectData() const;
  int getTeamCount() const;
  std::string getMatrixId() const;
  /// The share of its health that a rival's army loses before the fight.
  double getBoom() const;
  /// The factor for what seats earn.
  double getSeatRate() const;

 private:
  template <class Each>
  void eachEffect(std::string_view type, const Each& each) const;
  /// Of all effects of the type "TEAM" only the one with the highest priority counts.
  Value teamEffect() const;

  ConfigReader& _config;
  const GBCMapRow& _map;
  // The level of the player's base, and the week of the season, from 1.
  int _baseLevel, _week;
  Levels _own;
  SharedLevels _camp;
};

}  // namespace qel
