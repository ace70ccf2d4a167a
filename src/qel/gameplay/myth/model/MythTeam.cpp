/*
 * Keeps the team of a run from server records, where "waves" is either a list, of which the first
 * wave counts, or a single wave.
 */
#include "qel/gameplay/myth/model/MythTeam.h"

namespace qel {

void MythTeam::sync(const Value& team) {
  const Value& waves = team["waves"];
  const Value& wave = waves.isList() ? waves.at(0) : waves;
  if (!wave.isMap()) return;
  // A wave replaces the whole team, so that places missing from it become empty.
  _places.clear();
  for (const auto& [position, id] : wave.members()) _places[Value(position).asInt()] = id.text();
}

void MythTeam::syncDelPlayer(const Value& deletions) {
  const Value& waves = deletions["team"]["waves"];
  const Value& wave = waves.isList() ? waves.at(0) : waves;
  for (const auto& [position, id] : wave.members()) _places.erase(Value(position).asInt());
}

std::string MythTeam::getMemberHeroId(int position) const {
  const auto found = _places.find(position);
  return found == _places.end() ? "" : found->second;
}

}  // namespace qel
