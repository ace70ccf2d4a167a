/*
 * Holds the player's state in a run. sync passes each part of a server record on to the fighters,
 * the team or the items and merges the rest itself. Effects run through eachEffect in both
 * directions: sync sets the entries that it visits, and syncDelPlayer erases them.
 */
#include "qel/gameplay/myth/model/MythPlayer.h"

namespace qel {

MythPlayer::MythPlayer(World& world) : _fighterBook(world), _bag(world) { resetEffect(); }

void MythPlayer::resetEffect() {
  int index = 0;
  _effect = Value::map();
  for (const char* key : {"HERO", "ORSA", "TEAM"})
    _effect.set(key,
                Value::map({{"index", ++index}, {"key", key}, {"attrs", Value::map()}, {"features", Value::map()}}));
}

template <class Change>
void MythPlayer::eachEffect(const Value& effects, Change change) {
  // The effects lie three levels deep, and only single entries are touched: {TEAM: {attrs: {x:
  // 0.1}}} changes x and leaves TEAM's other entries alone. A category that resetEffect hasn't
  // created is skipped.
  for (const auto& [category, parts] : effects.members())
    for (const char* part : {"attrs", "features"})
      if (_effect.contains(category))
        for (const auto& [entry, value] : parts[part].members())
          change(_effect.edit(category).edit(part), entry, value);
}

void MythPlayer::sync(const Value& player) {
  if (const Value& chiefs = player["chiefHeroId"]; !chiefs.isNull()) _chiefHeroId = chiefs;
  _fighterBook.sync(player["heroes"]);
  _team.sync(player["team"]);
  _reviveTimes = player["reviveTimes"].asInt(_reviveTimes);
  _bag.sync(player["bag"]);
  eachEffect(player["effects"], [](Value& to, std::string_view entry, const Value& value) { to.set(entry, value); });
  _curBuyPerkTime = player["buyPerksTimes"].asInt(_curBuyPerkTime);
}

void MythPlayer::syncDelPlayer(const Value& deletions) {
  _team.syncDelPlayer(deletions);
  _bag.syncDel(deletions["bag"]);
  eachEffect(deletions["effects"], [](Value& to, std::string_view entry, const Value&) { to.erase(entry); });
}

void MythPlayer::resetPlayer() {
  _chiefHeroId = 0;
  _team.resetTeam();
  _fighterBook.resetFighterBook();
  _bag.resetBag();
  resetEffect();
}

}  // namespace qel
