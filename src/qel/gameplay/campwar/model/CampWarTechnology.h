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

/// Inventions of the Seat War: the levels of somebody's own box, what hangs on them, and what the whole camp raises
/// together. Levels go in, and what they allow and give comes out; client and server ask the same.
class CampWarTechnology {
 public:
  struct Shared {
    int level = 0;
    // Within the level
    std::int64_t exp = 0;
    FIELDS(level, exp)
  };
  using Levels = std::map<std::string, int>;
  using SharedLevels = std::map<std::string, Shared>;

  /// `week` is the last one of the season that has opened its doors, from 1, and with them a line of the camp's
  /// inventions.
  CampWarTechnology(ConfigReader& config, std::string_view mapId, int base, Levels own, SharedLevels camp, int week);

  RowOf<"GBCTechMain"> getPoint(std::string_view id) const { return _config.row<"GBCTechMain">(id); }
  bool isShared(std::string_view id) const { return getPoint(id)["Type"].view() == "GROUP"; }
  int getLevel(const std::string& id) const;
  int getMaxLevel(std::string_view id) const { return getPoint(id)["MaxLevel"].asInt(); }
  std::int64_t getExp(const std::string& id) const;
  /// For the next level of an own one, in `getCurrency`'s currency; experience for the camp's.
  std::int64_t getPrice(const std::string& id) const;
  std::string getCurrency(std::string_view id) const { return getPoint(id)["PersonConsume"].at(0)["id"].text(); }
  /// It could be raised now, if paid for.
  bool isTechPointCanUnlock(const std::string& id) const;
  /// What an own one waits for: a level of the box ("GBMap6_6_Base_3"), another one ("GBT_P_Hat"); "" for nothing.
  std::string getMissing(const std::string& id) const;

  /// The lines of this week can be raised.
  bool isOpen(int week) const { return week <= _week; }
  /// The week of the season that opens one of the camp's, from 1.
  int getWeek(std::string_view id) const;

  int getBaseLevel() const { return _base; }
  /// Of the next level of the box; of nothing when there is none.
  Amount getBasePrice() const;
  int getMaxBaseLevel() const { return static_cast<int>(_map.baseConfig.size()) - 1; }
  /// Of a level of the box; null beyond the last.
  RowOf<"GBCTechBase"> getBase(int level) const;
  /// Rows of up to four, "" for nothing.
  const Value& getPersonPosPointList() const { return _map.techConfig; }
  /// For each week a list.
  std::vector<Value> getGroupTechPointIdList() const;
  /// The hall's weeks; each has a name.
  std::vector<RowOf<"GBCPhase">> getNormalPhaseList() const;

  // --- what it all gives
  /// For all the player's heroes, in this mode alone.
  std::vector<AttrEffect> createEffectData() const;
  int getTeamCount() const;
  std::string getMatrixId() const;
  /// The share of its health that a rival's army loses before the fight.
  double getBoom() const;
  /// How much more seats give.
  double getSeatRate() const;

 private:
  template <class Each>
  void eachEffect(std::string_view type, const Each& each) const;
  /// The one with the highest priority counts alone.
  Value teamEffect() const;

  ConfigReader& _config;
  const GBCMapRow& _map;
  int _base, _week;
  Levels _own;
  SharedLevels _camp;
};

}  // namespace qel
