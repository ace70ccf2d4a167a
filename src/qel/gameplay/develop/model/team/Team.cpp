/*
 * Holds a formation as one sparse map from position to hero id for each wave, plus one for the
 * bench. The reader drops blank ids, so after a sync the size of a map is its number of heroes.
 * Lists and maps are both accepted as input, but toValue writes waves as a list and places as
 * maps, which keeps gaps between positions.
 */
#include "qel/gameplay/develop/model/team/Team.h"

#include <algorithm>

#include "common/Number.h"

namespace qel {
namespace {

// Lookups return a reference, so the empty answer has to be an object that outlives the call.
const std::string kNobody;
// More positions and waves than any fight has. TeamRules knows which there really are.
constexpr int kMostPlaces = 100;

Team::Places readPlaces(const Value& from) {
  Team::Places places;
  if (from.isList()) {
    // Blank entries still advance the position: ["H001", "", "H002"] fills positions 1 and 3.
    int position = 0;
    for (const Value& hero : from.items())
      if (++position; !hero.text().empty()) places[position] = hero.text();
    return places;
  }
  for (const auto& [position, hero] : from.members()) {
    // A key that isn't a number becomes 0, which the range check below rejects.
    const double number = parseNumber(position).value_or(0);
    if (number >= 1 && number <= kMostPlaces && !hero.text().empty()) places[static_cast<int>(number)] = hero.text();
  }
  return places;
}

Value writePlaces(const Team::Places& places) {
  Value to = Value::map();
  for (const auto& [position, hero] : places) to.set(std::to_string(position), hero);
  return to;
}

const std::string& heroAt(const Team::Places& places, int position) {
  const auto found = places.find(position);
  return found == places.end() ? kNobody : found->second;
}

}  // namespace

void Team::sync(const Value& team) {
  _waves.clear();
  const Value& waves = team["waves"];
  for (const Value& wave : waves.items())
    if (getWaveCount() < kMostPlaces) _waves.push_back(readPlaces(wave));
  // Reading a map stops at the first missing number, so keys "1" and "3" give one wave. Waves have
  // to be numbered without gaps.
  for (int number = 1; number <= kMostPlaces && waves.isMap() && waves.contains(std::to_string(number)); ++number)
    _waves.push_back(readPlaces(waves[std::to_string(number)]));
  _support = readPlaces(team["sub"]);
}

Value Team::toValue() const {
  Value waves = Value::list();
  for (const Places& wave : _waves) waves.push(writePlaces(wave));
  return Value::map({{"waves", waves}, {"sub", writePlaces(_support)}});
}

const std::string& Team::getMemberHeroId(int position, int wave) const {
  return wave >= 1 && wave <= getWaveCount() ? heroAt(_waves[wave - 1], position) : kNobody;
}

int Team::getOccupiedMemberCount(int wave) const {
  return wave >= 1 && wave <= getWaveCount() ? static_cast<int>(_waves[wave - 1].size()) : 0;
}

int Team::getOccupiedMemberCount() const {
  int count = 0;
  for (const Places& wave : _waves) count += static_cast<int>(wave.size());
  return count;
}

int Team::getPosition(std::string_view heroId) const {
  for (const Places& wave : _waves)
    for (const auto& [position, hero] : wave)
      if (hero == heroId) return position;
  return 0;
}

bool Team::isInTeam(std::string_view heroId) const {
  // getPosition gives 0 for heroes on the bench, so the bench needs a search of its own.
  return getPosition(heroId) != 0 ||
         std::ranges::any_of(_support, [&](const auto& place) { return place.second == heroId; });
}

}  // namespace qel
