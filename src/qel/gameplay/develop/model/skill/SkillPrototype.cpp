/*
 * Reads a row of the "Skill" table and works out its numbers and texts at a given level. Arguments
 * come first: getEvalArgs() turns either of two notations into a plain map of values, from which
 * battle data starts as well. Texts are then filled by fillFrom(), which looks each placeholder up
 * in a list of tables, the earliest match winning, with a set of converters at hand. Level 0 is a
 * case of its own, with separate columns that can replace the regular ones. Results are not
 * cached: each call evaluates again.
 */
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

#include <cmath>
#include <iterator>
#include <stdexcept>

#include "common/Formula.h"
#include "common/Number.h"
#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {
namespace {

// Takes one text or a list of them. A single empty text gives no entry, but an empty text inside a
// list is kept.
std::vector<std::string> texts(const Value& list) {
  std::vector<std::string> all;
  if (list.isText() && !list.text().empty()) all.push_back(list.text());
  for (const Value& one : list.items()) all.push_back(one.text());
  return all;
}

bool filled(const Value& value) { return value.present() && !(value.isText() && value.view().empty()); }

// Level 1 gives `first` itself; 2 and 0.5 give 4 at level 5.
double linear(const Value& first, const Value& step, double level) {
  return first.number() + step.number() * (level - 1);
}

/// The functions that formulas may call. Their second argument is the level.
const Formula::Functions kGrowth = {
    {"LINEAR",
     [](Formula::Values given, Formula::Values level) -> Value {
       if (given.size() != 2) return {};
       return linear(given[0], given[1], level[0].number());
     }},
    {"MAPPED",
     [](Formula::Values given, Formula::Values level) -> Value {
       // MAPPED(5,7,9) gives 7 at level 2, and an empty value at level 0 or 4, where the list has
       // no entry.
       const std::int64_t at = level[0].integer() - 1;
       return at >= 0 && at < std::ssize(given) ? given[static_cast<std::size_t>(at)] : Value();
     }},
};

/// Works out "`LINEAR(2,0.5)`" and "`MAPPED(5,7,9)`": a name with nothing but numbers. Any other text stays as it is.
Value textAtLevel(const Value& value, int level) {
  const std::string_view text = value.view();
  const bool named = text.starts_with("`LINEAR(") || text.starts_with("`MAPPED(");
  // Only digits, commas, dots, minus signs and spaces may stand between the brackets. In
  // "`LINEAR(2,0.5)`" the first other character is the bracket at index 13, which is the size of
  // 15 less 2.
  const std::size_t behindNumbers = text.find_first_not_of("0123456789.,- ", text.find('(') + 1);
  if (!named || behindNumbers != text.size() - 2 || !text.ends_with(")`")) return value;
  const Formula formula = compileExpression(text.substr(1, text.size() - 2), "level", kGrowth);
  return formula ? formula({level}) : value;
}

Value atLevel(const Value& value, int level) {
  if (value.isText()) return textAtLevel(value, level);
  if (value.isList()) {
    Value list = Value::list();
    for (const Value& item : value.items()) list.push(atLevel(item, level));
    return list;
  }
  if (!value.isMap()) return value;
  Value map = Value::map();
  for (const auto& [key, item] : value.members()) map.set(key, atLevel(item, level));
  return map;
}

// Reads the notation with one entry per parameter. For a value of {10, 2}, FIXED gives 10 at any
// level, LINEAR gives 14 at level 3, and CUSTOM gives 2 at level 2 but sets nothing at level 3.
Value fromParameters(const Value& parameters, int level) {
  Value args = Value::map();
  for (const Value& parameter : parameters.items()) {
    const std::string_view type = parameter["type"].view();
    const Value& value = parameter["value"];
    if (type == "FIXED") args.set(parameter["id"].view(), value.at(0));
    if (type == "CUSTOM" && level >= 1 && level <= static_cast<int>(value.size()))
      args.set(parameter["id"].view(), value.at(level - 1));
    if (type == "LINEAR") args.set(parameter["id"].view(), linear(value.at(0), value.at(1), level));
  }
  // The three factors are also offered together as one list, but only if all three are there; the
  // single ones stay.
  if (args.contains("dmgFactor1") && args.contains("dmgFactor2") && args.contains("dmgFactor3"))
    args.set("dmgFactor", Value::list({args["dmgFactor1"], args["dmgFactor2"], args["dmgFactor3"]}));
  return args;
}

/// How much every number has grown; values that are no numbers become empty.
Value difference(const Value& to, const Value& from) {
  if (to.isNumber()) return to.number() - from.number();
  if (to.isList()) {
    Value list = Value::list();
    // Follows the shape of `to`: going from {10, 25} to {12, 30} gives {2, 5}, and map entries
    // that only `from` has are left out.
    for (std::size_t i = 0; i < to.size(); ++i) list.push(difference(to.at(i), from.at(i)));
    return list;
  }
  if (!to.isMap()) return {};
  Value map = Value::map();
  for (const auto& [key, value] : to.members()) map.set(key, difference(value, from[key]));
  return map;
}

/// The number at `level` from a list that a row writes for the formula "LINEAR": {at level 1, more for each further
/// level}. Some texts name such a list itself.
std::string linearAt(const Value& list, int level) {
  return list.isList() ? numberText(linear(list.at(0), list.at(1), level)) : std::string();
}
/// The number at `level` from a list that a row writes for the formula "CUSTOM": a number for each level from 1 on.
std::string customAt(const Value& list, int level) {
  return list.isList() ? numberText(level >= 1 ? list.at(level - 1).number() : 0) : std::string();
}

/// One more than the level that "DescFactor" of a row points at.
int maxLevel(World& world, const Value& row) {
  const Value& where = row["DescFactor"]["MaxLevel"];
  return 1 + world.config()
                 .getDataByNameIdAndKey(where["ConfigName"].text(), where["Id"].text(), where["Key"].text())
                 .asInt();
}

std::string nameOf(World& world, std::string_view table, const std::string& id) {
  const Value& row = world.config().getRecordById(table, id);
  return row.isNull() ? "null" : world.strings().get(row["Name"].text());
}

/// From 100% on, tenths are left out at level 1. At higher levels they stay, because a level may add no more than that.
std::string percentText(double share, int level) {
  // 0.256 gives 25.6 at any level; 1.234 gives 123 at level 1 and 123.4 from level 2 on.
  return numberText(std::abs(share) < 1 || level > 1 ? std::round(share * 1000) / 10 : std::round(share * 100));
}

/// What a text may do with the numbers in it: "${damage:percent}%".
TextTemplate::Converters converters(World& world, const Value& row, int level) {
  // The two converters that end in "ByMaxLevel" ignore the text's own level, and "effectDesc"
  // always describes the effect at level 1. "seconds" cuts to tenths and does not round up: 1290
  // gives 1.2. The functions keep a reference to the world, so it must outlive them.
  return {
      {"percent", [level](const Value& value) { return percentText(value.number(), level); }},
      {"whole", [](const Value& value) { return numberText(std::round(value.number())); }},
      {"seconds", [](const Value& value) { return numberText(floorFixed(value.number() / 100) / 10); }},
      {"linear", [level](const Value& value) { return linearAt(value, level); }},
      {"custom", [level](const Value& value) { return customAt(value, level); }},
      {"linearByMaxLevel", [&world, row](const Value& value) { return linearAt(value, maxLevel(world, row)); }},
      {"customByMaxLevel", [&world, row](const Value& value) { return customAt(value, maxLevel(world, row)); }},
      {"getSkillName", [&world](const Value& id) { return nameOf(world, "Skill", id.text()); }},
      {"HeroName", [&world](const Value& id) { return nameOf(world, "HeroBase", id.text()); }},
      {"effectDesc",
       [&world](const Value& id) { return SkillPrototype::getEffectDescByEffectId(world, id.text(), 1); }},
      {"SoulName",
       [&world](const Value& id) {
         return nameOf(world, "Skill", world.config().row<HeroSoulLibRow>(id.text()).soulSkill);
       }},
  };
}

/// Fills the names in a text from `tables`, the first one first: "Args.damage", "damage", "Value.0".
std::string fillFrom(World& world, std::string_view textKey, const std::vector<Value>& tables, const Value& row,
                     int level) {
  const auto text = world.strings().find(textKey);
  // A key without a text is returned itself.
  if (!text) return std::string(textKey);
  const auto look = [&](std::string_view name) -> Value {
    // A table where the name is missing or null passes the search on to the next; a name found
    // nowhere gives an empty value.
    for (const Value& table : tables)
      if (const Value& found = tree::at(table, name); !found.isNull()) return found;
    return {};
  };
  return TextTemplate(*text).stringify(look, converters(world, row, level));
}

/// The row of "SkillAttrEffect" or "SkillSpecialEffect"; null for an unknown id.
const Value& effectRow(World& world, std::string_view effectId) {
  // The two tables are searched in this order, so an id in both means the row of
  // "SkillAttrEffect".
  const auto attributes = world.config().row<"SkillAttrEffect">(effectId);
  return attributes.isNull() ? world.config().row<"SkillSpecialEffect">(effectId).record() : attributes.record();
}

}  // namespace

const RowKind SkillRow::kTable = readRows<SkillRow>("Skill");

SkillPrototype::SkillPrototype(World& world, std::string id)
    : _world(world), _id(std::move(id)), _config(world.config().row<"Skill">(_id)) {
  // Past this point the row is known to exist, so the other methods read it without asking again.
  if (_config.isNull()) throw std::runtime_error("No skillId config:" + _id);
}

std::string SkillPrototype::getName() const { return _world.strings().get(_config["Name"].text()); }

const Value& SkillPrototype::getArgsConfig(int level) const {
  // An empty ZeroArgs does not count: level 0 then uses the regular arguments.
  return level == 0 && filled(_config["ZeroArgs"]) ? _config["ZeroArgs"] : _config["Args"];
}

Value SkillPrototype::getEvalArgs(int level) const {
  const Value& args = getArgsConfig(level);
  // A list is the notation with typed parameters, while a map holds values and expressions by
  // name. Anything else gives an empty map, so that callers can still add entries to the result.
  if (args.isList()) return fromParameters(args, level);
  return args.isMap() ? atLevel(args, level) : Value::map();
}

BattleSkillData SkillPrototype::getBattleSkillData(int level, const Value& extraArgs) const {
  BattleSkillData data{.id = _id, .model = _id, .level = level, .args = getEvalArgs(level)};
  // Set after the row's own arguments, so an extra one with the same name wins.
  for (const auto& [name, value] : extraArgs.members()) data.args.set(name, value);
  data.duration = _config["Duration"].number();
  data.cost = _config["Cost"].number();
  data.feature = _config["ComboType"].text();
  data.enterance = _config["Enterance"].text();
  data.proto = (level == 0 && filled(_config["ZeroActions"]) ? _config["ZeroActions"] : _config["Actions"]).text();
  return data;
}

std::vector<std::string> SkillPrototype::getAttrEffectIds(int level) const {
  // Here ZeroEffect needs only to be present, unlike ZeroArgs: an empty one means that the skill
  // has no attribute effects at level 0.
  return texts(level == 0 && _config["ZeroEffect"].present() ? _config["ZeroEffect"] : _config["AttrEffect"]);
}

std::vector<std::string> SkillPrototype::getSpecialEffectIds() const { return texts(_config["SpecialEffect"]); }

std::string SkillPrototype::fill(std::string_view textKey, int level, const Value& style) const {
  Value args = getEvalArgs(level);
  if (_config.contains("AttrEffect") || _config.contains("SpecialEffect")) {
    std::string effects;
    for (const std::string& one : getEffectDescs(level, style)) effects += (effects.empty() ? "" : "\n") + one;
    // Puts the finished texts of all effects under one name, a line each, so a skill's text can
    // include them with "effects".
    args.set("effects", effects);
  }
  // The worked-out arguments can be named with or without "Args.". They come before the row
  // because its own "Args" column still holds the unevaluated ones.
  return fillFrom(_world, textKey, {style, args, Value::map({{"Args", args}}), _config}, _config, level);
}

std::string SkillPrototype::getDesc(int level, const Value& style) const {
  const std::vector<std::string> keys = texts(_config["Desc"]);
  if (keys.empty()) return {};
  level = std::max(level, 1);
  // Each level has its own text as far as the list goes, and later levels share the last: with 3
  // texts, level 5 uses the third. The lower limit of 1 above keeps the index from falling below
  // 0.
  const std::string desc = fill(keys[std::min(static_cast<std::size_t>(level), keys.size()) - 1], level, style);
  // What potentials add is left out until the player has unlocked them.
  const std::string_view more = _config["BreakDesc"].view();
  return more.empty() || !SystemKeeper(_world).isUnlock("Hero_Potential") ? desc
                                                                          : desc + " " + fill(more, level, style);
}

std::vector<std::string> SkillPrototype::getBattleEffectsDesc(int level, const Value& style) const {
  std::vector<std::string> descs;
  const Value& keys =
      level == 0 && _config["ZeroFightDesc"].present() ? _config["ZeroFightDesc"] : _config["FightDesc"];
  for (const std::string& key : texts(keys)) descs.push_back(fill(key, level, style));
  return descs;
}

std::string SkillPrototype::getBattleLevelUpDesc(std::string_view textKey, int level, int newLevel,
                                                 const Value& style) const {
  const Value args = getEvalArgs(level);
  // A text can show both the value and its growth: a damage of 100 at `level` and 120 at
  // `newLevel` gives 100 for Args.damage and 20 for Args_Diff.damage.
  const Value change = Value::map({{"Args", args}, {"Args_Diff", difference(getEvalArgs(newLevel), args)}});
  return fillFrom(_world, textKey, {style, change, _config}, _config, level);
}

std::vector<std::string> SkillPrototype::getAttrEffectDescs(const std::vector<std::string>& effects, int level,
                                                            const Value& style) const {
  std::vector<std::string> descs;
  for (const std::string& id : effects) descs.push_back(getEffectDescByEffectId(_world, id, level, style));
  return descs;
}

std::vector<std::string> SkillPrototype::getEffectDescs(int level, const Value& style) const {
  std::vector<std::string> ids = getAttrEffectIds(level);
  for (std::string& id : getSpecialEffectIds()) ids.push_back(std::move(id));
  return getAttrEffectDescs(ids, level, style);
}

/// Texts of effects can use these placeholders, with the numbers at `level`: attr1, attr2 ... for the names of the
/// attributes, show1 ... for what the effect adds to each, as players read it, num1 ... for the same as bare numbers,
/// and group for the heroes who get the effect.
std::string SkillPrototype::getEffectDescByEffectId(World& world, std::string_view effectId, int level,
                                                    const Value& style) {
  const Value& row = effectRow(world, effectId);
  const std::string_view textKey = row[row.contains("AttrType") ? "EffectDesc" : "Desc"].view();
  // An unknown id ends here too, since its row is null and has no text key.
  if (textKey.empty()) return {};
  Value numbers = Value::map();
  for (std::size_t i = 0; i < row["Value"].size(); ++i) {
    const std::string place = std::to_string(i + 1);
    const double number = AttrEffectFormula::getAddNumByConfig(row, i, level);
    numbers.set("num" + place, number);
    numbers.set("show" + place, AttrEffectFormula::changeAddNumForShow(row, i, number));
    // Numbering goes by the position in "Value", so an entry without a type leaves a gap: attr1
    // and attr3 can exist without attr2.
    if (const std::string_view type = row["AttrType"].at(i).view(); !type.empty())
      numbers.set("attr" + place, HeroAttrTypeConfig::getAttName(world.strings(), type));
  }
  numbers.set("group", world.strings().get(world.config().constant("Arti_Range_Text")[row["Target"].text()].text()));
  return fillFrom(world, textKey, {style, numbers, row}, row, level);
}

// `index` counts from 0, so index 0 is what the texts call num1 and show1. An unknown effect gives
// 0 and an empty text.
std::pair<double, std::string> SkillPrototype::getAddNumByConfig(World& world, std::string_view effectId, int level,
                                                                 std::size_t index) {
  const Value& row = effectRow(world, effectId);
  if (row.isNull()) return {0, ""};
  const double number = AttrEffectFormula::getAddNumByConfig(row, index, level);
  return {number, AttrEffectFormula::changeAddNumForShow(row, index, number)};
}

}  // namespace qel
