/*
 * Copies one row of settings, and each card's price from its "Skill" row, into plain fields when
 * it is built. Lists keep the order of the table, which matters: cards are known by their place,
 * and speeds and acts are used in turn.
 */
#include "qel/gameplay/minigame/model/breakout/BreakoutPoint.h"

#include "common/Value.h"
#include "config/ConfigReader.h"

namespace qel {
namespace {

int whole(const Value& value) { return value.asInt(); }

BreakoutPoint::Wave readWave(const Value& row) {
  BreakoutPoint::Wave wave{.next = whole(row["next"])};
  for (const Value& foe : row["foes"].items())
    wave.foes.push_back({.at = whole(foe["at"]), .road = whole(foe["road"]), .id = foe["id"].text()});
  return wave;
}

}  // namespace

BreakoutPoint::BreakoutPoint(ConfigReader& config, std::string_view pointId) : id(pointId) {
  const auto row = config.requireRow<"BreakoutPoint">(pointId);
  role = row["Role"].text();
  boss = row["Boss"].text();
  maxHp = whole(row["MaxHp"]);
  immortalTime = whole(row["ImmortalTime"]);
  distance = whole(row["Distance"]);
  background = whole(row["Background"]);
  // At least one speed is needed, because the figure starts with the first one.
  for (const Value& step : row["Speed"].items()) speeds.push_back({whole(step["speed"]), whole(step["time"])});
  energyAtStart = row["Energy"]["start"].number();
  secondsForEnergy = row["Energy"]["second"].number();
  mostEnergy = whole(row["Energy"]["most"]);
  rageOfKill = whole(row["Rage"]["kill"]);
  rageOfHurt = whole(row["Rage"]["hurt"]);
  neededRage = whole(row["Rage"]["need"]);
  for (const Value& card : row["Cards"].items()) {
    const std::string skill = card["skillId"].text();
    // A "Cost" of 2500 is a price of 2.5 energy.
    const Value& thousandths = config.requireRow<"Skill">(skill)["Cost"];
    cards.push_back({.skillId = skill, .dmg = whole(card["dmg"]), .cost = thousandths.number() / 1000});
  }
  for (const Value& act : row["Acts"].items()) {
    acts.push_back({.length = whole(act["length"])});
    // Each act needs a wave, because startWave() draws one from this list.
    for (const Value& wave : act["waves"].items()) acts.back().waves.push_back(readWave(wave));
  }
}

}  // namespace qel
