/*
 * Builds the rules of darts from the tables and constants, and adds up prizes by them. `sumOf`
 * finds only prizes that `readDartsRules` has entered.
 */
#include "qel/gameplay/minigame/model/darts/DartsStage.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/reward/model/RewardRow.h"

namespace qel {

DartsRules readDartsRules(ConfigReader& config) {
  DartsRules rules;
  // Rows are fetched by name, from "Stage1" on without gaps, so their order in the table doesn't
  // matter.
  for (std::size_t level = 1; level <= config.getKeysOfTable("DartsStage").size(); ++level)
    rules.stages.push_back(readFields<DartsStage>(config.requireRow<"DartsStage">("Stage" + std::to_string(level))));
  for (const DartsStage& stage : rules.stages)
    for (const std::string& id : stage.reward) {
      // Only the first entry of a reward row counts as the prize.
      const Value& entry = config.row<RewardRow>(id).content.written().at(0);
      rules.prizes[id] = {entry["code"].text(), entry["amount"].integer()};
    }
  rules.perScore = config.constant("NinjaScore").asInt();
  rules.revertGap = config.constant("NinjaRevertGapTime").number();
  rules.accelerateTime = config.constant("NinjaAccelerateTime").number();
  return rules;
}

Amounts sumOf(const DartsRules& rules, const std::vector<std::string>& prizes) {
  Amounts all;
  // A prize won twice counts twice; an unknown one throws.
  for (const std::string& id : prizes) all.push_back(rules.prizes.at(id));
  return merged(all);
}

}  // namespace qel
