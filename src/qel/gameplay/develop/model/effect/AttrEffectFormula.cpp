/*
 * Turns effect rows and a level into numbers, and those numbers into effects. Everything that
 * reads a value goes through getAddNumByConfig to numberAtLevel, so growth has one set of rules
 * for both tables. createEffect then adds the element, which says where the number enters the
 * hero's sum. No state is kept; rows come from the reader that the caller passes.
 */
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"

#include <stdexcept>

#include "common/Number.h"
#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"

namespace qel {

double numberAtLevel(std::string_view growType, const Value& value, int level) {
  // FIXED comes before the level check, so it also counts at level 0.
  if (growType == "FIXED") return value.number();
  if (level <= 0) return 0;
  // The first number belongs to level 1: [5, 2] at level 3 gives 5 + 2 * 2 = 9.
  if (growType == "LINEAR") return value.at(0).number() + (level - 1) * value.at(1).number();
  // CUSTOM reads the step at index 2 for level 3. An unknown growth type gives 0.
  return growType == "CUSTOM" ? stepAt(value, level - 1).number() : 0;
}

// For "ALL", CRITRATE gives 'a', ATK_RATE 'b' and ATK 'c'; in a narrower environment they give
// 'b', 'd' and 'f'. So 'b' holds both general shares of attack, defence and health and the limited
// numbers of other attributes.
char AttrEffectFormula::getElementByConfig(std::string_view attrType, std::string_view environment) {
  const bool everywhere = environment == "ALL";
  if (!HeroAttrTypeConfig::isAttrBaseType(attrType)) return everywhere ? 'a' : 'b';
  if (HeroAttrTypeConfig::isAttrPercentageType(attrType)) return everywhere ? 'b' : 'd';
  return everywhere ? 'c' : 'f';
}

double AttrEffectFormula::getAddNumByConfig(const Value& config, std::size_t index, int level) {
  // One GrowType serves the whole row, while each entry of Value has its own numbers.
  return numberAtLevel(config["GrowType"].view(), config["Value"].at(index), level);
}

std::string AttrEffectFormula::changeAddNumForShow(const Value& config, std::size_t index, double number) {
  // Where the row names attributes, the type of the entry decides about the "%". Other rows say it
  // with Percent, and 0.05 is then shown as "5%".
  if (config.contains("AttrType"))
    return HeroAttrTypeConfig::changePercentAttrNumStr(config["AttrType"].at(index).view(), number);
  return config["Percent"].integer() ? numberText(number * 100) + "%" : numberText(number);
}

AttrEffect AttrEffectFormula::createEffect(std::string_view attrType, double attrNum, std::string_view environment,
                                           std::string_view target) {
  // The element must come from the type as the row writes it. After the change ATK_RATE is just
  // ATK, and a share would be counted as a plain number.
  return {.attrType = std::string(HeroAttrTypeConfig::changeBaseAttrType(attrType)),
          .attrNum = attrNum,
          .elementType = getElementByConfig(attrType, environment),
          .effectEvn = std::string(environment),
          .target = std::string(target)};
}

std::vector<AttrEffect> AttrEffectFormula::createAttEffect(ConfigReader& reader, const EffectLevel& effect) {
  const auto config = reader.row<"SkillAttrEffect">(effect.id);
  if (config.isNull()) throw std::logic_error("effectId =" + effect.id + " is not in SkillAttrEffect Config");
  std::vector<AttrEffect> effects;
  // Two environments and three entries make six effects, grouped by environment. A row without
  // environments makes none.
  for (const Value& environment : config["EffectRange"].items())
    for (std::size_t i = 0; i < config["Value"].size(); ++i)
      effects.push_back(createEffect(config["AttrType"].at(i).view(), getAddNumByConfig(config, i, effect.level),
                                     environment.view(), config["Target"].view()));
  return effects;
}

std::optional<AttrEffectFormula::AttrMap> AttrEffectFormula::getAttrMapByEffectId(ConfigReader& reader,
                                                                                  std::string_view effectId,
                                                                                  int level) {
  const auto config = reader.row<"SkillAttrEffect">(effectId);
  if (config.isNull()) return {};
  AttrMap result{config, {}, {}};
  for (std::size_t i = 0; i < config["AttrType"].size(); ++i) {
    const AttrOfEffect attr{config["AttrType"].at(i).text(), getAddNumByConfig(config, i, level)};
    // Types keep their names here, unlike in createEffect, so ATK and ATK_RATE stay separate
    // entries.
    result.attrMap.edit(attr.attrType) = attr.attrNum;
    result.attrList.push_back(attr);
  }
  return result;
}

std::vector<SpecialEffect> SpecialEffectFormula::createEffect(ConfigReader& reader, const EffectLevel& effect,
                                                              std::string_view heroId) {
  const auto config = reader.row<"SkillSpecialEffect">(effect.id);
  if (config.isNull()) return {};
  // Only the first entry of Value counts for a special effect.
  return {{config["EffectType"].text(), AttrEffectFormula::getAddNumByConfig(config, 0, effect.level),
           config["Parameter"], std::string(heroId)}};
}

}  // namespace qel
