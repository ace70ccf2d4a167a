/*
 * Gathers what a player should know before a fight at a campaign point: opponents, rewards, stars,
 * unusual ways for the battle to end, and the needed and own combat values. PointSummary::of()
 * reads the configuration and the player's progress once and returns finished texts and numbers,
 * so a summary doesn't follow later changes. setOddsText() and showEnds() then put parts of it on
 * labels.
 */
#include "qel/gameplay/stage/controller/PointSummary.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/widgets/Label.h"
#include "legs/World.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"

namespace qel {

namespace {

/// The name of the enemy whose defeat wins the battle.
std::string keyEnemyName(World& world, const Value& armies, const Value& tag) {
  // Searches the armies in order and takes the first enemy with this tag among its flags. Without
  // a match the name is empty.
  for (const Value& army : armies.items())
    for (const Value& enemy : world.config().row<"StageArmy">(army.view())["enemies"].items()) {
      const auto row = world.config().row<"StageEnemy">(enemy["id"].view());
      if (std::ranges::any_of(row["Flags"].items(), [&](const Value& flag) { return flag == tag; }))
        return world.strings().get(row["Name"].view());
    }
  return {};
}

}  // namespace

std::string starText(World& world, const Value& condition) {
  const std::int64_t value = condition["value"].integer();
  // A value of 1 has a text of its own, with "_None" at the end of the key; a value of 3 uses the
  // plain key and fills in 3.
  const std::string key = "Stage_Star_" + condition["type"].text() + (value == 1 ? "_None" : "");
  return world.strings().get(key, Value::map({{"num", value}}));
}

std::vector<std::string> unusualEnds(World& world, const Value& point) {
  constexpr const char* kUsualRules = "SB_Stage";
  constexpr std::size_t kUsualWaves = 2;
  ConfigReader& config = world.config();
  const auto timeLimit = [&](std::string_view rules) {
    return config.row<"BattleConfig">(rules)["TimeLimit"].integer();
  };
  const std::int64_t time = timeLimit(point["StageBattleConfig"].view());
  const Value& armies = point["StageArmy"];
  std::vector<std::string> ends;
  const auto add = [&](std::string_view key, const Value& words) { ends.push_back(world.strings().get(key, words)); };
  for (const Value& rule : point["VictoryConditions"].items()) {
    const bool wins = rule["winner"].view() == "SideA";
    // A timeout is worth telling if the player's side wins by it, or if it comes sooner than under
    // the usual rules. A lost timeout at the usual limit or later is left out. The limit is in
    // milliseconds: 90500 is shown as 90 seconds.
    if (rule["type"].view() == "TimeOut" && (wins || time < timeLimit(kUsualRules)))
      add(wins ? "Battle_Ends_Time" : "Battle_Ends_Late", Value::map({{"seconds", time / 1000}}));
    if (rule["type"].view() == "KeyUnitsDied" && wins)
      add("Battle_Ends_Key", Value::map({{"name", keyEnemyName(world, armies, rule["factor"]["unitTag"])}}));
  }
  // Three waves are mentioned, two or fewer aren't.
  if (armies.size() > kUsualWaves) add("Battle_Ends_Waves", Value::map({{"num", armies.size()}}));
  return ends;
}

void setOddsText(Label& label, PointSummary::Odds odds) {
  // Three odds need two style calls: good odds use the trend style, while even and weak ones use
  // the cost style as affordable and not affordable.
  if (odds == PointSummary::Odds::Good) return GameStyle::setTrendText(label, true);
  GameStyle::setCostText(label, odds != PointSummary::Odds::Weak);
}

void showEnds(Label& label, const PointSummary& summary) {
  std::string words;
  for (const std::string& end : summary.ends) words += (words.empty() ? "" : " ") + end;
  label.setText(words);
  // The label is reused, so it is also shown again when there are words.
  label.setVisible(!words.empty());
}

std::string_view teamTypeOf(const BaseStagePoint& point) {
  if (point.getType() == StageType::kHard) return TeamType::kHard;
  return point.getType() == StageType::kElite ? TeamType::kElite : TeamType::kMain;
}

PointSummary PointSummary::of(World& world, const BaseStagePoint& point) {
  PointSummary summary;
  const Value& config = point.getConfig();
  // The main opponent goes in first and takes its name from the point. The search for duplicates
  // below then skips its model in the waves, so that name stays.
  summary.enemies.push_back({point.getHeadId(), world.strings().get(config["EnemyName"].text())});
  const Value armies = point.getStageArmy();
  // Goes from the last wave to the first. The index is unsigned, so it is tested before it is
  // lowered: three waves give 2, 1, 0, and no waves end the loop at once.
  for (std::size_t wave = armies.size(); wave-- > 0;)
    for (const Value& enemy : world.config().row<"StageArmy">(armies.at(wave).text())["enemies"].items()) {
      const auto row = world.config().row<"StageEnemy">(enemy["id"].text());
      const std::string model = row["BattleModel"].text();
      if (std::ranges::find(summary.enemies, model, &PointSummary::Enemy::model) == summary.enemies.end())
        summary.enemies.push_back({model, world.strings().get(row["Name"].text())});
    }

  summary.firstTime = !point.isPass();
  const RewardSystem& rewards = world.get<RewardSystem>();
  summary.rewards = rewards.withoutOwnedHeroes(
      rewards.getContent((summary.firstTime ? config["FirstKillReward"] : config["ShowItem"]).text()));

  const Value& conditions = config["StarCondition"];
  // Only the number of stars is known here, so they count from the front: with 2 stars the first
  // two conditions appear as earned.
  for (std::size_t i = 0; i < conditions.size(); ++i)
    summary.stars.push_back({starText(world, conditions.at(i)), static_cast<int>(i) < point.getStarCount()});

  summary.ends = unusualEnds(world, config);

  // Points for two teams have two values, which are added up.
  for (const Value& needed : config["CombatValue"].items()) summary.neededCombat += needed.number();
  // A list such as 1200 and 1500 has been added up to 2700. A single value isn't a list, and the
  // recommended combat of the point replaces the sum.
  if (!config["CombatValue"].isList()) summary.neededCombat = point.getRecommendCombat();
  summary.ownCombat =
      CombatSystem(world).combatWithBench(TeamRules(world).forFight(teamTypeOf(point)), point.getType());
  return summary;
}

}  // namespace qel
