/*
 * Keeps a posture's synced level and quality, reads prices, cool-downs and skills for them from
 * the tables, and holds two effects. The normal effect is raised by the share from the catalog,
 * the special one is not. `sync` replaces the data first and then rebuilds or removes both effects
 * from it.
 */
#include "qel/gameplay/develop/model/sect/SectPosture.h"

#include "common/Fields.h"
#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

SectPosture::SectPosture(World& world, std::string id, int index)
    : _world(world),
      _id(std::move(id)),
      _index(index),
      _config(world.config().requireRow<"SectPosture">(_id)),
      _attributes(world, AttrSystemName::kSectPostureNormal, _id),
      _special(world, AttrSystemName::kSectPostureSpecial, _id) {}

std::string SectPosture::getName() const { return _world.strings().get(_config["Name"].text()); }
std::string SectPosture::getDesc() const { return _world.strings().get(_config["Desc"].text()); }

RowOf<"SectPostureLevel"> SectPosture::levelConfig(int level) const {
  return _world.config().row<"SectPostureLevel">(_config["LevelData"].at(static_cast<std::size_t>(level)).text());
}

Amounts SectPosture::getUpgradeCostItem(int level) const {
  Amounts costs;
  // A negative `level` stands for the posture's own.
  for (const Value& cost : levelConfig(level < 0 ? _data.level : level)["Cost"].items())
    if (cost["amount"].integer() > 0) costs.push_back(readFields<Amount>(cost));
  return costs;
}

SectCoolDown SectPosture::getCDData() const {
  return {levelConfig(_data.level - 1)["CD"].number(), getLevelConfig()["CDCost"].integer()};
}

int SectPosture::getCurQualityUp() const {
  int quality = 0;
  // Qualities are numbered from 1 in table order. With steps at levels 10 and 20, quality 1 and
  // level 20, the first step is skipped as already reached and the second returns 2. The level has
  // to match exactly, so at level 19 nothing is due.
  for (const Value& step : _config["QualityData"].items())
    if (++quality > _data.quality && step["Level"].integer() == _data.level) return quality;
  return 0;
}

std::string SectPosture::firstEffect(const std::string& skillId) const {
  if (skillId.empty()) return {};
  const auto ids = _world.get<PrototypeFactory>().getSkillPrototype(skillId).getAttrEffectIds(0);
  // Only the first effect id of the skill is used.
  return ids.empty() ? std::string() : ids.front();
}

int SectPosture::getSpSkillLevel(int level) const {
  if (level < 0) level = _data.level;
  const Value& steps = _config["SpSkill"]["level"];
  int reached = 0;
  for (std::size_t i = 0; i < steps.size(); ++i)
    if (steps.at(i).integer() <= level) reached = static_cast<int>(i) + 1;
  return reached;
}

SectPosture::AttrMap SectPosture::getAttrMapByEvn(bool isAllEvn, int level) const {
  // These values come straight from the tables, without the share that `sync` adds for the
  // catalog.
  return attrMap(getSkillAttrId(), level < 0 ? _data.level : level, isAllEvn);
}

SectPosture::AttrMap SectPosture::attrMap(const std::string& effectId, int level, bool isAllEvn) const {
  AttrMap map = AttrEffectFormula::getAttrMapByEffectId(_world.config(), effectId, level);
  // The first entry of "EffectRange" decides the kind, and a map of the other kind is returned as
  // empty.
  if (!map || (map->config["EffectRange"].at(0).view() == GameEnvType::kAll) != isAllEvn) return {};
  return map;
}

void SectPosture::sync(const Value& posture, double buff) {
  // Owned means that data exists, even at level 0; SectList relies on this to spot new postures.
  _isOwned = !posture.isNull();
  _data = readFields<Data>(posture);
  limitSteps({&_data.level});
  // At level 0 both effects must go, or those of an earlier sync would go on counting.
  if (_data.level <= 0) {
    _attributes.removeEffect();
    _special.removeEffect();
    return;
  }
  auto effects = AttrEffectFormula::createAttEffect(_world.config(), {getSkillAttrId(), _data.level});
  // The effects are made afresh on each sync, so the share never piles up: with a share of 0.1,
  // 100 becomes 110 every time.
  for (AttrEffect& effect : effects) effect.attrNum *= 1 + buff;
  _attributes.createEffect(std::move(effects));
  if (getSpSkillId().empty()) return;
  _special.refreshEffectBySkillId(getSpSkillId(), getSpSkillLevel());
}

}  // namespace qel
