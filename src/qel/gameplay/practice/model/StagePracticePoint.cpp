/*
 * Builds a lesson from its config row and lays the player's progress over it. The constructor
 * fills the team with the heroes that the row lends; later sync merges partial data and forget
 * takes the progress back to its locked start. The other methods look up texts and numbers through
 * the row whenever they are called.
 */
#include "qel/gameplay/practice/model/StagePracticePoint.h"

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/stage/model/StageResult.h"

namespace qel {

StagePracticePoint::StagePracticePoint(World& world, std::string id, std::string mapId)
    : _world(world),
      _id(std::move(id)),
      _mapId(std::move(mapId)),
      _config(world.config().row<"StagePracticePoint">(_id)) {
  Value wave = Value::map(), bench = Value::map();
  const Value& formation = _config["Formation"];
  // Places count from 1, and "EMPTY" ones are left out without closing the gap: a formation of A,
  // EMPTY, B gives {"1": A, "3": B}.
  for (std::size_t i = 0; i < formation.size(); ++i)
    if (formation.at(i)["type"].view() != "EMPTY") wave.set(std::to_string(i + 1), formation.at(i)["id"].text());
  const Value& fixed = _config["SubFixed"];
  for (std::size_t i = 0; i < fixed.size(); ++i) bench.set(std::to_string(i + 1), fixed.at(i).text());
  Value waves = Value::list();
  waves.push(wave);
  _team.sync(Value::map({{"waves", waves}, {"sub", bench}}));
}

void StagePracticePoint::sync(const Value& data) {
  _hasPlay = true;
  if (data.has("passed")) _passed = data["passed"].boolean(true);
  if (data.has("starIds")) {
    // A list that comes replaces the old one. The count is the list's length, so it doesn't depend
    // on the set.
    _starIds.clear();
    for (const Value& id : data["starIds"].items()) _starIds.insert(id.asInt());
    _starCount = static_cast<int>(data["starIds"].size());
  }
  if (data.has("firstPassReward"))
    _firstPassState = static_cast<SPracticeRewardState>(data["firstPassReward"].integer());
  if (data.has("fullStarReward")) _fullStarReward = static_cast<SPracticeRewardState>(data["fullStarReward"].integer());
  if (data.has("stars")) _star = stepsOf(data["stars"]);
  if (data.has("teams")) _team.sync(data["teams"]);
  // Having an entry is what unlocks a lesson, so this happens even when the data has none of the
  // fields above.
  _lockState = StagePracticeLockState::kUnLock;
}

void StagePracticePoint::forget() {
  _star = _starCount = 0;
  _starIds.clear();
  _passed = _hasPlay = false;
  _lockState = StagePracticeLockState::kLock;
  _firstPassState = _fullStarReward = SPracticeRewardState::kNotCanGet;
}

std::string StagePracticePoint::getName() const { return _world.strings().get(_config["Name"].text()); }

std::string StagePracticePoint::getStageDesc() const {
  const std::string key = _config["StageDesc"].text();
  return key.empty() ? "" : _world.strings().get(key);
}

std::vector<StagePracticePoint::StarCond> StagePracticePoint::getStarCondDescs() const {
  const Value& texts = _world.config().constant("Stage_StarConditionDesc");
  std::vector<StarCond> stars;
  // The size is read before the push, so the first condition looks for star id 1, the second for
  // 2, and so on.
  for (const Value& condition : _config["StarCondition"].items())
    stars.push_back({_world.strings().get(texts[condition["type"].view()].text(), condition),
                     _starIds.contains(static_cast<int>(stars.size()) + 1)});
  return stars;
}

std::set<int> StagePracticePoint::starsOf(bool won, int fallen) const {
  return starsMet(_config["StarCondition"], won, fallen);
}

const BattleMatrixRow& StagePracticePoint::matrix() const {
  return _world.config().row<BattleMatrixRow>(_config["BattleMatrix"].view());
}

// Takes two steps: the lesson's row names a row of "BattleConfig", and that one holds the energy.
double StagePracticePoint::getPlayerEnergy() const {
  return _world.config().row<"BattleConfig">(_config["StageBattleConfig"].view())["StageEnergy"].number();
}

}  // namespace qel
