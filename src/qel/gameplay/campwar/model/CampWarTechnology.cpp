/*
 * Works out from tech and base levels what can be raised, what it costs and what it gives. The
 * object keeps its own copy of the levels, while the tables stay in the ConfigReader. The checks
 * in isTechPointCanUnlock split by kind: a camp tech waits for its week, a player's own tech for a
 * base level and earlier techs. On the giving side, eachEffect walks the effects of all raised
 * techs, and the getters pick a type and add up or choose.
 */
#include "qel/gameplay/campwar/model/CampWarTechnology.h"

#include <algorithm>
#include <utility>

#include "qel/gameplay/campwar/model/GBCMapRow.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"

namespace qel {

CampWarTechnology::CampWarTechnology(ConfigReader& config, std::string_view mapId, int base, Levels own,
                                     SharedLevels camp, int week)
    : _config(config),
      _map(config.row<GBCMapRow>(mapId)),
      _baseLevel(base),
      _week(week),
      _own(std::move(own)),
      _camp(std::move(camp)) {}

// The player's own techs are looked up first, then the camp's. A tech in neither map counts as
// level 0.
int CampWarTechnology::getLevel(const std::string& id) const {
  if (const auto own = _own.find(id); own != _own.end()) return own->second;
  const auto camp = _camp.find(id);
  return camp == _camp.end() ? 0 : camp->second.level;
}
std::int64_t CampWarTechnology::getExp(const std::string& id) const {
  const auto camp = _camp.find(id);
  return camp == _camp.end() ? 0 : camp->second.exp;
}
std::int64_t CampWarTechnology::getPrice(const std::string& id) const {
  const auto point = getPoint(id);
  // Prices are listed from the first level on, so the present level is the index of the next one's
  // price: at level 2, entry 2 is the cost of level 3.
  const auto next = static_cast<std::size_t>(getLevel(id));
  return (isShared(id) ? point["GroupExp"] : point["PersonConsume"].at(0)["amount"]).at(next).integer();
}

Amount CampWarTechnology::getBasePrice() const {
  const Value& price = getBase(_baseLevel + 1)["Cost"].at(0);
  return {price["id"].text(), price["amount"].at(0).integer()};
}

std::string CampWarTechnology::getMissing(const std::string& id) const {
  const auto point = getPoint(id);
  // The base is checked before other techs. With a base at level 2, a tech in row 3 yields the id
  // of the base's level 3, and its FormalTech is not looked at yet.
  if (const std::int64_t row = point["Row"].integer(); row > _baseLevel)
    return getBase(static_cast<int>(row))["Id"].text();
  for (const Value& before : point["FormalTech"].items())
    if (getLevel(before.text()) < 1) return before.text();
  return {};
}

// Whether the player can pay is not checked here. An unknown id and a tech at its highest level
// are both refused.
bool CampWarTechnology::isTechPointCanUnlock(const std::string& id) const {
  if (getPoint(id).isNull() || getLevel(id) >= getMaxLevel(id)) return false;
  return isShared(id) ? isOpen(getWeek(id)) : getMissing(id).empty();
}

int CampWarTechnology::getWeek(std::string_view id) const {
  int number = 0;
  for (const Value& week : getGroupTechPointIdList()) {
    ++number;
    for (const Value& one : week.items())
      if (one.view() == id) return number;
  }
  // The tech belongs to no week of this map.
  return number + 1;
}

RowOf<"GBCTechBase"> CampWarTechnology::getBase(int level) const {
  // Level 0 is the first entry of baseConfig. A negative level turns into a huge number here, so
  // it gets the empty id just as a level beyond the end does.
  const auto place = static_cast<std::size_t>(level);
  return _config.row<"GBCTechBase">(place < _map.baseConfig.size() ? _map.baseConfig[place] : "");
}

std::vector<Value> CampWarTechnology::getGroupTechPointIdList() const {
  std::vector<Value> weeks;
  for (const auto& phase : getNormalPhaseList()) weeks.push_back(phase["Tech"]);
  return weeks;
}

std::vector<RowOf<"GBCPhase">> CampWarTechnology::getNormalPhaseList() const {
  std::vector<RowOf<"GBCPhase">> weeks;
  // Weeks are counted by their order in phaseConfig with other types left out, so getWeek depends
  // on that order.
  for (const std::string& id : _map.phaseConfig)
    if (const auto phase = _config.row<"GBCPhase">(id); phase["Type"].view() == "NORMAL") weeks.push_back(phase);
  return weeks;
}

template <class Each>
void CampWarTechnology::eachEffect(std::string_view type, const Each& each) const {
  const auto look = [&](const std::string& id, int level) {
    // Level 0 has no numbers, and level - 1 would wrap round to a huge index.
    if (level < 1) return;
    for (const Value& effect : getPoint(id)["Effect"].items())
      if (const auto row = _config.requireRow<"GBCTechEffect">(effect.view()); row["Type"].view() == type)
        each(row["Param"], static_cast<std::size_t>(level - 1));
  };
  for (const auto& [id, level] : _own) look(id, level);
  for (const auto& [id, shared] : _camp) look(id, shared.level);
}

std::vector<AttrEffect> CampWarTechnology::createEffectData() const {
  std::vector<AttrEffect> effects;
  eachEffect("ATTR", [&](const Value& param, std::size_t level) {
    const bool shares = param.has("rate");
    // Numbers are nested by attribute, then by level: the second attribute of a level 3 tech is
    // at(1).at(2).
    const Value& numbers = shares ? param["rate"] : param["value"];
    for (std::size_t i = 0; i < param["attrType"].size(); ++i) {
      const std::string type = param["attrType"].at(i).text();
      // "ATK" raised by a share is the attribute "ATK_RATE".
      const bool ofBase = shares && HeroAttrTypeConfig::isAttrBaseType(type);
      effects.push_back(AttrEffectFormula::createEffect(
          ofBase ? type + "_RATE" : type, numbers.at(i).at(level).number(), GameEnvType::kCampWar, "ALL"));
    }
  });
  return effects;
}

Value CampWarTechnology::teamEffect() const {
  Value chosen;
  double priority = 0;
  eachEffect("TEAM", [&](const Value& param, std::size_t) {
    // On equal priority the first one visited stays, and own techs come before the camp's. An
    // effect whose priority is not above 0 is never chosen.
    if (param["priority"].number() <= priority) return;
    priority = param["priority"].number();
    chosen = param;
  });
  return chosen;
}
int CampWarTechnology::getTeamCount() const { return _map.teamNumBase + teamEffect()["extraTeam"].at(0).asInt(); }
std::string CampWarTechnology::getMatrixId() const {
  const std::string matrix = teamEffect()["matrixId"].at(0).text();
  return matrix.empty() ? _map.battleMatrix : matrix;
}

double CampWarTechnology::getBoom() const {
  // Boom is a percentage, while the techs' damage is already a share: a Boom of 5 and a damage of
  // 0.1 make 0.15.
  double boom = getBase(_baseLevel)["Boom"].number() / 100;
  eachEffect("BOOM", [&](const Value& param, std::size_t level) { boom += param["damage"].at(level).number(); });
  return boom;
}
double CampWarTechnology::getSeatRate() const {
  double rate = 1;
  // Bonuses add up and don't multiply: 0.1 and 0.2 make 1.3, not 1.32.
  eachEffect("PRODUCE", [&](const Value& param, std::size_t level) { rate += param["rate"].at(0).at(level).number(); });
  return rate;
}

}  // namespace qel
