/*
 * Turns config tables and player records into the setup from which a battle starts. duelBattle()
 * and stageBattle() take the same path: battle() reads the rules of the fight, human() or
 * opponents() builds a side, strategy() adds its AI, and setPlayers() puts both sides into the
 * setup. The order matters, because strategy() files rules under the ids of fighters, which must
 * be final by then, and because the changes for a campaign stage work on the players already in
 * the setup. Skills of heroes, enemies and environments all come from skill().
 */
#include "qel/battle/extensions/BattleBuilder.h"

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/battle/core/ComboRecipes.h"
#include "qel/battle/core/skill/SkillIndex.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/RateFields.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"

namespace qel {

namespace {

// Rage at the start of a battle, for fighters whose data have none.
constexpr double kStartRage = 400;

// Lets a table cell hold either a single text or a list of them. Callers get an empty list when
// there is nothing.
std::vector<std::string> texts(const Value& value) {
  std::vector<std::string> texts;
  if (value.isText()) texts.push_back(value.text());
  for (const Value& item : value.items()) texts.push_back(item.text());
  return texts;
}

VictoryRule ruleOf(const Value& condition) {
  VictoryRule rule;
  rule.type = condition["type"].text();
  rule.winner = texts(condition["winner"]);
  rule.loser = texts(condition["loser"]);
  rule.unitTag = condition["factor"]["unitTag"].text();
  rule.count = condition["factor"]["count"].asInt(1);
  if (condition["factor"]["side"].text() == "SideB") rule.side = kBattleSideB;
  return rule;
}

}  // namespace

// The gap is taken as a share of the recommended combat, times the first coefficient, with the
// second as upper limit. With 8000 of 10000 and coefficients 0.5 and 0.3, the bonus is 0.2 * 0.5 =
// 0.1. A recommendation of 0 or less gives no bonus, which also rules out a division by zero.
double CombatGap::bonus() const {
  if (recommended <= 0 || combat >= recommended) return 0;
  return std::min((recommended - combat) / recommended * coefficient.at(0).number(), coefficient.at(1).number());
}

// The same bonus goes to both the damage rate and the protection rate, on top of what the fighter
// has.
void strengthen(UnitData& fighter, double bonus) {
  fighter.values.hurtrate += bonus;
  fighter.values.unhurtrate += bonus;
}

BattleSetup BattleBuilder::battle(std::string_view configId, std::string_view matrixId,
                                  const Value& victoryConditions) const {
  const auto config = _world.config().row<"BattleConfig">(configId);
  const BattleMatrixRow& matrix = _world.config().row<BattleMatrixRow>(matrixId);
  BattleSetup setup;
  setup.configId = configId;
  if (config.has("BattleMode")) setup.mode = config["BattleMode"].text();
  setup.fieldCapacity = matrix.battleField;
  // From here on, a value that the config lacks keeps the default that BattleSetup came with,
  // since the current value is passed as the fallback.
  setup.timeLimit = config["TimeLimit"].number(setup.timeLimit);
  setup.breakingEnabled = config["SkillBreaking"].integer(1) != 0;
  setup.roundLimit = config["RoundLimit"].asInt(setup.roundLimit);
  setup.turnPrepareTime = config["TurnPrepareTime"].number(setup.turnPrepareTime);
  setup.comboTimeout = config["ComboTimeout"].number(setup.comboTimeout);
  setup.maxRevivals = config["MaxRevivalTimes"].asInt(setup.maxRevivals);
  for (const Value& condition : victoryConditions.items()) setup.victory.push_back(ruleOf(condition));
  for (const Value& environment : config["Environments"].items()) {
    EnvironmentData& added = setup.environments.emplace_back();
    if (environment["side"].text() == "SideB") added.side = kBattleSideB;
    // Skills of the environment have no level in the table, so they all run at level 1.
    for (const std::string& id : texts(environment["skills"])) added.skills.push_back(skill(id, 1, SkillKind::Passive));
  }
  return setup;
}

// Needs a setup from battle(), because the capacities come from the config row named by its
// configId. They overwrite whatever the given players had.
void BattleBuilder::setPlayers(BattleSetup& setup, PlayerSetup playerA, PlayerSetup playerB) const {
  setup.playerA = std::move(playerA);
  setup.playerB = std::move(playerB);
  const auto config = _world.config().row<"BattleConfig">(setup.configId);
  // The loop works through pointers to the players inside the setup, so both must have been moved
  // in before.
  for (const auto& [role, player] : {std::pair{"PlayerA", &setup.playerA}, std::pair{"PlayerB", &setup.playerB}}) {
    player->fighterCapacity = config["FightersCapacity"][role].asInt();
    player->refreshChances = config["RefreshChances"][role].asInt();
  }
}

SkillData BattleBuilder::skill(std::string_view id, int level, SkillKind kind) const {
  SkillData skill;
  skill.id = skill.proto = id;
  skill.kind = kind;
  skill.level = level;
  // The default price depends on the card's place: Card1 takes the first entry of kCardCosts,
  // Card2 the second. Other kinds of skill keep the cost that SkillData starts with.
  if (isCardSkill(kind)) skill.cost = rules::kCardCosts[static_cast<int>(kind) - static_cast<int>(SkillKind::Card1)];
  // A skill without a row in the table is still returned, with its id as proto, its level and the
  // default price, but without arguments.
  if (!_world.config().find<SkillRow>(id)) return skill;
  const BattleSkillData data = _world.get<PrototypeFactory>().getSkillPrototype(id).getBattleSkillData(level);
  skill.proto = data.proto;
  skill.args = data.args;
  // The table counts whole points and the battle thousandths, so 3 becomes 3000. A cost of 0 in
  // the table keeps the default from above.
  if (data.cost > 0) skill.cost = data.cost * 1000;
  return skill;
}

UnitData BattleBuilder::fighter(const Value& record) const {
  UnitData unit = readFields<UnitData>(record);
  // The id still names the hero here. human() later replaces it with a number for this battle, and
  // from then on only `proto` tells which hero it is.
  unit.proto = unit.id;
  // Only a missing entry gets the default. A fighter whose record says 0 starts without rage.
  if (!record.contains("rp")) unit.rp = kStartRage;
  if (unit.tags.empty()) unit.tags = {unit.trait, unit.sect, unit.gender == 1 ? "MALE" : "FEMALE"};
  // Skills find fighters by these two tags, so they are added even if the record brings its own
  // list, but not twice.
  for (const std::string& tag : {unit.proto, std::string("HERO")})
    if (std::ranges::find(unit.tags, tag) == unit.tags.end()) unit.tags.push_back(tag);

  // The skills are built anew from the nested record below, so anything that readFields() put here
  // has to go first.
  unit.skills.clear();
  const Value& skills = record["skills"];
  const auto add = [&](const Value& entry, SkillKind kind) {
    if (entry.has("id")) unit.skills.push_back(skill(entry["id"].text(), entry["level"].asInt(1), kind));
  };
  // The place in the list decides the kind of card, and entries after the third are ignored. An
  // entry without an id adds nothing, but the next one still keeps its own place: the second stays
  // the second card.
  for (std::size_t i = 0; i < std::min<std::size_t>(3, skills["cards"].size()); ++i)
    add(skills["cards"].at(i), cardKind(static_cast<int>(i) + 1));
  add(skills["unique"], SkillKind::Unique);
  add(skills["regular"], SkillKind::Regular);
  add(skills["debut"], SkillKind::Debut);
  for (const Value& passive : skills["passives"].items()) add(passive, SkillKind::Passive);
  return unit;
}

PlayerSetup BattleBuilder::human(const Value& data, std::string_view prefix, const CombatGap& gap) const {
  PlayerSetup player;
  player.id = data["rid"].text();
  player.prof = data["prof"];
  player.combat = data["combat"].number();
  const Value& attributes = data["playerAttrs"];
  player.energy.base += attributes["base"].number();
  // The record gives the speed in thousandths, so 150 raises the rate by 0.15.
  player.energy.speedRate += attributes["speed"].number() / 1000;
  player.energy.dieRecover += attributes["dieRecover"].number();
  player.energy.killRecover += attributes["killRecover"].number();
  for (const ComboRecipe& recipe : comboRecipes()) player.comboSeqs.push_back(recipe.costs);

  int count = 0;
  // The counter runs on through all waves and then the substitutes, so no id occurs twice on a
  // side: with the prefix "a" and six fighters in the waves, the first substitute is a7. The two
  // sides of a battle need different prefixes.
  const auto add = [&](const Value& entry) {
    UnitData unit = fighter(entry["fighter"]);
    unit.id = std::string(prefix) + std::to_string(++count);
    strengthen(unit, gap.bonus());
    return unit;
  };
  for (const Value& record : data["waves"].items()) {
    WaveData wave;
    for (const Value& entry : record["formation"].items())
      wave.formation.push_back({{entry["pos"].asInt()}, add(entry)});
    player.waves.push_back(std::move(wave));
  }
  for (const Value& entry : data["substitutes"].items()) player.substitutes.push_back(add(entry));
  for (const Value& entry : data["skills"].items())
    player.skills.push_back(skill(entry["id"].text(), entry["level"].asInt(1), SkillKind::Passive));
  return player;
}

std::optional<UnitData> BattleBuilder::enemy(std::string_view table, std::string_view id) const {
  const Value& record = _world.config().getRecordById(table, id);
  // An unknown id is no error here; the caller decides what to do without the enemy.
  if (record.isNull()) return std::nullopt;
  UnitData unit;
  unit.id = id;
  unit.proto = record["InheritFlags"].text();
  unit.name = record["Name"].text();
  unit.model = record["BattleModel"].text();
  unit.trait = record["Type"].text();
  unit.sect = record["Sect"].text();
  unit.figureState = record["FigureState"].text();
  unit.gender = record["Sex"].asInt();
  unit.level = record["Level"].asInt(1);
  unit.star = record["Star"].asInt();
  unit.quality = record["Quality"].asInt();
  unit.rarity = record["Rarity"].asInt();
  // Enemies begin with full HP, as the table has a single number for both.
  unit.hp = unit.hpMax = record["Hp"].number();
  unit.unDeadRate = record["UndeadRate"].number();
  unit.rp = record["RageBase"].number(kStartRage);
  unit.rageRules = readFields<RageRules>(record["RageRules"]);
  unit.tags = texts(record["Flags"]);
  for (const std::string& tag : {unit.trait, unit.sect, unit.proto})
    if (!tag.empty()) unit.tags.push_back(tag);
  unit.aiRules = texts(record["EnemyAI"]);
  unit.comboChance = readFields<ComboChance>(record["AiComboChance"]);

  // The table has its own column names. The values are gathered under the names of FightValues
  // first, so that readFields() can fill them in one go.
  Value values = Value::map({{"atk", record["Attack"]}, {"def", record["Defence"]}});
  for (const auto& [name, field] : kRateFields) values.set(name, record[field]);
  unit.values = readFields<FightValues>(values);

  const int level = unit.level;
  int card = 0;
  // The first three ids become the cards in their order, and further ones are dropped. The counter
  // goes up before cardKind() is called, so the first card is number 1, as in fighter().
  for (const std::string& id : texts(record["Skill"]))
    if (card < 3) unit.skills.push_back(skill(id, level, cardKind(++card)));
  struct Single {
    const char* field;
    SkillKind kind;
    int level;
  };
  // Level 0 of a unique skill is a simpler version, which may do what no other level does.
  const int uniqueLevel = record["UniqueLevel"].asInt(level);
  // Each of these fields may be empty, and then the enemy has no such skill. Only the unique skill
  // has a level of its own; without one it uses the enemy's level, like the others.
  for (const Single& one :
       {Single{"UniqueSkill", SkillKind::Unique, uniqueLevel}, Single{"NormalSkill", SkillKind::Regular, level},
        Single{"DebutSkill", SkillKind::Debut, level}})
    if (const std::string id = record[one.field].text(); !id.empty())
      unit.skills.push_back(skill(id, one.level, one.kind));
  for (const std::string& id : texts(record["PassiveSkill"]))
    unit.skills.push_back(skill(id, level, SkillKind::Passive));
  // Heroes have a passive skill by which they talk to certain other heroes. Enemies that are such heroes get it, too.
  if (const std::string banter = "EGGS_" + unit.proto + "_PASSIVE"; SkillIndex::instance().find(banter))
    unit.skills.push_back(skill(banter, 1, SkillKind::Passive));
  return unit;
}

PlayerSetup BattleBuilder::opponents(const Value& row, const CombatGap& gap, const RobotData& robot) const {
  PlayerSetup player;
  player.id = robot.id;
  player.prof = Value::map({{"name", "#" + row["EnemyName"].text()}, {"head", row["PointHead"]}});
  player.combos = robot.combos;
  int count = 0;
  for (const Value& armyId : row["StageArmy"].items()) {
    const Value& army = _world.config().getRecordById(robot.armyTable, armyId.text());
    // Must be asked before this wave is added at the end of the loop.
    const bool isFirst = player.waves.empty();
    WaveData wave;
    // Limits the energy that is left over from the wave before. Otherwise the next wave could begin with full energy,
    // before anybody can play.
    if (!isFirst) wave.energy = Value::map({{"name", "upper_limit"}, {"value", player.energy.base}});
    for (const Value& entry : army["enemies"].items()) {
      const std::optional<UnitData> enemy = this->enemy(robot.enemyTable, entry["id"].text());
      if (!enemy) Log("battle").warn("Army {} names the unknown enemy {}", armyId.text(), entry["id"].text());
      // An unknown enemy is left out and the rest of the army still fights.
      if (!enemy) continue;
      // One entry may name several cells, and each gets its own copy of the enemy with its own id.
      // An entry with the cells 1 and 4 at the start of the first wave gives b1 and b2. The
      // numbers go on through the later waves.
      for (const Value& cell : entry["pos"].items()) {
        WaveMember& member = wave.formation.emplace_back(WaveMember{{cell.asInt()}, *enemy});
        member.fighter.id = "b" + std::to_string(++count);
        // Fighters of later waves get kLaterWaveBonus on top of the bonus for the combat gap.
        strengthen(member.fighter, gap.bonus() + (isFirst ? 0 : rules::kLaterWaveBonus));
      }
    }
    if (wave.formation.empty()) Log("battle").warn("Army {} has nobody", armyId.text());
    player.waves.push_back(std::move(wave));
  }
  // Has to come after the waves are filled, since it collects the rules of the individual fighters
  // from them.
  player.ai = strategy(AIKind::Generic, row["AiRules"], player);
  return player;
}

// The AI gets its complete strategy but stays switched off, so that it is ready if something
// enables it during the battle. The fighters must already be in `player`.
void BattleBuilder::setPlayedByHand(PlayerSetup& player, const Value& ruleIds, const Value& playerData) const {
  player.ai = strategy(AIKind::ComboHuman, ruleIds, player, playerData);
  player.ai.enabled = false;
}

std::vector<AIRule> BattleBuilder::rules(const Value& ids) const {
  std::vector<AIRule> rules;
  // Keeps the order of the ids. Unknown ones are skipped with a warning, so the result may be
  // shorter than the list.
  for (const std::string& id : texts(ids)) {
    const auto record = _world.config().row<"AI">(id);
    if (record.isNull()) Log("battle").warn("There is no AI rule {}", id);
    if (record.isNull()) continue;
    AIRule rule;
    rule.id = id;
    rule.energy = record["Condition"]["energy"].number();
    rule.rageMax = record["Condition"]["rageMax"].text() == "TRUE";
    rule.army = record["Condition"]["army"].asInt();
    rule.actions = texts(record["Actions"]);
    rule.targetMode = record["TargetMode"].text();
    rule.costliestFirst = record["SkillUseMode"]["energyCost"].integer() == 1;
    rule.inCellOrder = record["SkillUseMode"]["skillOrder"].integer() == 1;
    rule.uniqueLast = record["SkillUseMode"]["uniqueOrder"].integer() == 1;
    rule.interval = record["Interval"].number();
    rules.push_back(std::move(rule));
  }
  return rules;
}

AISetup BattleBuilder::strategy(AIKind kind, const Value& ruleIds, const PlayerSetup& player,
                                const Value& playerData) const {
  AISetup setup;
  setup.kind = kind;
  setup.rules = rules(ruleIds);
  setup.comboProbability = playerData["autoCombo"].number();
  // Fighters with rules of their own are entered under their id, so an id that changes afterwards
  // would no longer match. Those without any get no entry.
  eachFighter(player, [&](const UnitData& fighter) {
    if (fighter.aiRules.empty()) return;
    Value ids = Value::list();
    for (const std::string& id : fighter.aiRules) ids.push(id);
    setup.fighterRules[fighter.id] = rules(ids);
  });
  return setup;
}

BattleSetup duelBattle(World& world, const Value& arena, const Value& playerA, const Value& playerB,
                       std::string_view punish) {
  if (arena.isNull()) throw std::runtime_error("No config for ArenaBattleSession");
  const BattleBuilder builder(world);
  BattleSetup setup =
      builder.battle(arena["StageBattleConfig"].text(), arena["BattleMatrix"].text(), arena["VictoryConditions"]);
  const bool turns = setup.mode == "TurnBased";
  // A battle in turns uses only the first of the arena's rules.
  const Value rules = turns ? Value::list({arena["AiRules"].at(0)}) : arena["AiRules"];
  const Value& coefficient = world.config().constant(punish);
  const auto side = [&](const Value& own, const Value& rival, std::string_view prefix) {
    // The rival's combat takes the place of the recommended one, so only the weaker side gets a
    // bonus. With equal combat neither does.
    PlayerSetup player = builder.human(own, prefix, {coefficient, rival["combat"].number(), own["combat"].number()});
    player.ai = builder.strategy(turns ? AIKind::Turns : AIKind::ComboHuman, rules, player, own);
    return player;
  };
  builder.setPlayers(setup, side(playerA, playerB, "a"), side(playerB, playerA, "b"));
  // The side with more base energy gets priority 1, and on a tie it is player A.
  const bool first = playerA["energyInfo"]["base"].number() >= playerB["energyInfo"]["base"].number();
  setup.playerA.ai.priority = first ? 1 : 2;
  setup.playerB.ai.priority = first ? 2 : 1;
  return setup;
}

namespace {

/// Adds the numbers of one record to the numbers of another, member by member.
Value withAdded(Value record, const Value& by) {
  // Only members named in `by` change, and nested maps are added in the same way: {atk: 100, hp:
  // 900} and {atk: 5} give {atk: 105, hp: 900}. `record` is a copy, so the caller's value stays as
  // it was.
  for (const auto& [name, change] : by.members())
    record.set(name, change.isMap() ? withAdded(record[name], change) : Value(record[name].number() + change.number()));
  return record;
}

void applyStorm(RowOf<"StageHardRule"> storm, const BattleBuilder& builder, BattleSetup& setup) {
  // Most of the setup is left alone when the point names no such rule.
  if (storm.isNull()) return;
  const auto change = [&](UnitData& fighter) {
    // The fighter is written out as a record and read back, so the table can change any numeric
    // field by its name without code for each one.
    fighter = readFields<UnitData>(withAdded(writeFields(fighter), storm["Fighter"]));
    if (const std::string skill = storm["Skill"].text(); !skill.empty())
      fighter.skills.push_back(builder.skill(skill, 1, SkillKind::Passive));
  };
  if (const double seconds = storm["Seconds"].number(); seconds > 0) setup.timeLimit = seconds * 1000;
  for (PlayerSetup* player : {&setup.playerA, &setup.playerB}) {
    // This is a factor, not an addition, and 1 when the table has none. Like the changes to the
    // fighters, it affects both sides.
    player->energy.speedRate *= storm["Energy"].number(1);
    eachFighter(*player, change);
  }
}

/// Raises or lowers the attack of some heroes at one point of the campaign: a list of {Hero, Value: the change in
/// percent}.
void applyCounterHeroes(const Value& counters, PlayerSetup& player) {
  for (const Value& counter : counters.items())
    for (const std::string& hero : texts(counter["Hero"]))
      eachFighter(player, [&](UnitData& fighter) {
        // Compares `proto`, because the fighter's id is only a number like a1 by now. A value of
        // 20 raises atkrate by 0.2, and a negative one lowers it.
        if (fighter.proto == hero) fighter.values.atkrate += counter["Value"].number() / 100;
      });
}

}  // namespace

BattleSetup stageBattle(World& world, const Value& point, const Value& playerData) {
  const BattleBuilder builder(world);
  // Points without a matrix of their own use the common one from the constants.
  const std::string matrix =
      point.has("BattleMatrix") ? point["BattleMatrix"].text() : world.config().constant("Stage_Matrix").text();
  BattleSetup setup = builder.battle(point["StageBattleConfig"].text(), matrix, point["VictoryConditions"]);
  setup.isPve = true;
  const double recommended = point["CombatValue"].number(), combat = playerData["combat"].number();

  // Both sides are measured by the same gap between the player's combat and the recommended one,
  // but each with its own coefficients.
  PlayerSetup player = builder.human(playerData, "a", {point["PlayPowPunish"], recommended, combat});
  builder.setPlayedByHand(player, point["PlayerAiRules"], playerData);
  builder.setPlayers(setup, std::move(player), builder.opponents(point, {point["PowPunish"], recommended, combat}));
  // These changes need the players inside the setup, so they come after setPlayers(). The counter
  // heroes concern only the player's side, while the hard rule changes both.
  applyCounterHeroes(point["CounterHero"], setup.playerA);
  applyStorm(world.config().row<"StageHardRule">(point["BuffSkill"].view()), builder, setup);
  return setup;
}

}  // namespace qel
