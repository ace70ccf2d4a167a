/*
 * Credits damage to heroes in two passes over the recorded timelines: the first notes which of the
 * player's heroes ran each skill, the second adds up the damage by skill run.
 */
#include "qel/battle/controller/MostValuable.h"

#include <algorithm>
#include <map>

#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/BattleRecords.h"

namespace qel {

std::string mostValuableHero(const BattleRecorder& records, std::string_view playerId) {
  // The hero who uses the skill, for each skill run.
  std::map<RunId, std::string> heroOf;
  for (const Timeline& line : records.timelines()) {
    std::string hero;
    for (const RecordedEvent& event : line.events) {
      // A timeline's skills belong to the unit spawned last on it; a rival's unit clears the name,
      // so its skills are left out.
      if (const auto* unit = event.as<record::SpawnUnit>()) hero = unit->owner == playerId ? unit->proto : "";
      if (const auto* skill = event.as<record::BeginSkill>(); skill && !hero.empty()) heroOf[skill->act] = hero;
    }
  }
  std::map<std::string, double> harm;
  for (const Timeline& line : records.timelines())
    for (const RecordedEvent& event : line.events)
      if (const auto* hurt = event.as<record::Hurt>())
        if (const auto hero = heroOf.find(hurt->act); hero != heroOf.end()) harm[hero->second] += hurt->eft;
  // On a tie the first id in map order wins.
  const auto most =
      std::ranges::max_element(harm, [](const auto& one, const auto& other) { return one.second < other.second; });
  return most == harm.end() ? std::string() : most->first;
}

}  // namespace qel
