#include "qel/gameplay/myth/model/MythPlayer.h"

#include <algorithm>
#include <stdexcept>

#include "config/ConfigReader.h"
#include "config/Strings.h"

namespace qel {
namespace {

const Value& itemRow(World& world, const std::string& id) {
  const Value& row = world.config().getRecordById("MythItem", id);
  if (row.isNull()) throw std::runtime_error("error:cannot find config id = " + id);
  return row;
}

template <class Number>
void take(const Value& from, std::string_view name, Number& to) {
  if (const Value& value = from[name]; !value.isNull()) to = static_cast<Number>(value.number());
}

}  // namespace

// --- fighters

MythFighter::MythFighter(const Value& config, std::string id)
    : _id(std::move(id)), _heroId(config["InheritFlags"].text()), _config(config) {}

void MythFighter::sync(const Value& data) {
  if (data["chief"].boolean()) _isChief = true;
  take(data, "teamIndex", _teamIndex);
  take(data, "combat", _combat);
  take(data["status"], "hp", _hp);
  take(data["status"], "hpMax", _maxHp);
  take(data["status"], "rp", _rp);
  if (const Value& info = data["inheritInfo"]; !info.isNull()) _inheritInfo = info;
}

void MythFighterBook::sync(const Value& heroes) {
  for (const auto& [id, record] : heroes.members()) {
    std::unique_ptr<MythFighter>& fighter = _fighters[std::string(id)];
    if (!fighter)
      fighter = std::make_unique<MythFighter>(_world.config().getRecordById("MythEnemy", id), std::string(id));
    fighter->sync(record);
  }
}

MythFighter* MythFighterBook::getFighterById(std::string_view id) const {
  const auto found = _fighters.find(id);
  return found == _fighters.end() ? nullptr : found->second.get();
}

std::vector<std::string> MythFighterBook::getFighterList() const {
  std::vector<std::string> ids;
  for (const auto& [id, fighter] : _fighters) ids.push_back(id);
  return ids;
}

std::string MythFighterBook::getMainHeroId() const {
  for (const auto& [id, fighter] : _fighters)
    if (fighter->getIsChief()) return fighter->getHeroId();
  return _fighters.empty() ? "H001" : _fighters.begin()->second->getHeroId();
}

// --- team

void MythTeam::sync(const Value& team) {
  const Value& waves = team["waves"];
  const Value& wave = waves.isList() ? waves.at(0) : waves;
  if (!wave.isMap()) return;
  _places.clear();
  for (const auto& [position, id] : wave.members()) _places[static_cast<int>(Value(position).integer())] = id.text();
}

void MythTeam::syncDelPlayer(const Value& deletions) {
  const Value& waves = deletions["team"]["waves"];
  const Value& wave = waves.isList() ? waves.at(0) : waves;
  for (const auto& [position, id] : wave.members()) _places.erase(static_cast<int>(Value(position).integer()));
}

std::string MythTeam::getMemberHeroId(int position) const {
  const auto found = _places.find(position);
  return found == _places.end() ? "" : found->second;
}

// --- pockets

MythItem::MythItem(World& world, std::string id)
    : _world(world), _itemId(std::move(id)), _config(itemRow(world, _itemId)) {}

void MythItem::sync(const Value& data) {
  if (data["itemId"].isText()) _itemId = data["itemId"].text();
  take(data, "amount", _amount);
}

std::string MythItem::getItemName() const { return _world.strings().get(_config["Name"].text()); }

void MythBag::sync(const Value& bag) {
  for (const auto& [key, record] : bag["items"].members()) {
    const auto [item, isNew] = _items.try_emplace(std::string(key), _world, record["itemId"].text());
    if (record["amount"].number() > 0)
      item->second.sync(record);
    else
      _items.erase(item);
  }
}

void MythBag::syncDel(const Value& bag) {
  for (const auto& [key, gone] : bag["items"].members()) _items.erase(std::string(key));
}

const MythItem* MythBag::getItem(std::string_view itemId) const {
  for (const auto& [key, item] : _items)
    if (item.getItemId() == itemId) return &item;
  return nullptr;
}

// --- player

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
  take(player, "reviveTimes", _reviveTimes);
  _bag.sync(player["bag"]);
  eachEffect(player["effects"], [](Value& to, std::string_view entry, const Value& value) { to.set(entry, value); });
  take(player, "buyPerksTimes", _curBuyPerkTime);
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
