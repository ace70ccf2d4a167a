#include "qel/gameplay/develop/model/PlayerSync.h"

#include <algorithm>

#include "common/Tree.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {
namespace {

// What has to be in place before others hear of a new level, and of a new patron level.
constexpr int kLevelIsUp = 545, kPatronIsUp = 555;

}  // namespace

PlayerSync::PlayerSync(World& world) : _world(world) {}

PlayerSync::Part& PlayerSync::find(const PlayerPart& part) {
  const auto known = std::ranges::find(_parts, part.path, [](const auto& entry) { return entry.second.path; });
  if (known == _parts.end()) {
    Part& added = _parts[{part.place, static_cast<int>(_parts.size())}];
    added.path = part.path;
    added.goes = part.goes;
    return added;
  }
  if (known->first.first == part.place || part.place == PlayerPart::kLast) return known->second;
  // Its owner comes after somebody who only listens.
  auto moved = _parts.extract(known);
  moved.key().first = part.place;
  moved.mapped().goes = part.goes;
  return _parts.insert(std::move(moved)).position->second;
}

Connection PlayerSync::onChange(const PlayerPart& wanted, Taker taker) {
  Part& found = find(wanted);
  if (const Value& known = part(wanted); known.present()) taker(known);
  return found.changed.connect(std::move(taker));
}

Connection PlayerSync::onDelete(const PlayerPart& part, Taker taker) {
  return find(part).deleted.connect(std::move(taker));
}

std::vector<std::string> PlayerSync::order() const {
  std::vector<std::string> paths;
  for (const auto& [place, part] : _parts) paths.push_back(part.path);
  return paths;
}

const Value& PlayerSync::part(std::string_view path) const { return tree::at(_tree["player"], path); }

void PlayerSync::apply(const Value& tree) {
  if (!tree.has("player")) return;
  // A copy keeps the parts alive, whatever takers do.
  const Value player = tree["player"];
  const bool newVipLevel = player.has("vipLevel") && player["vipLevel"].integer() != part("vipLevel").integer();
  const bool newLevel = player.has("level") || newVipLevel;
  if (player.has("level")) _world.dispatch(EVT_PLAYER_LEVEL_CHANGES);
  tree::merge(_tree, tree);

  handOut(player, 0, kLevelIsUp);
  if (newLevel || tree::at(player, "chargeGuideInfo.chargeGuides").present()) _world.dispatch(EVT_PLAYER_LEVELUP);
  handOut(player, kLevelIsUp, kPatronIsUp);
  if (newVipLevel) _world.dispatch(EVT_REFRESH_BUYGOLD_TIMES);
  handOut(player, kPatronIsUp, PlayerPart::kLast + 1);
}

void PlayerSync::handOut(const Value& player, int from, int to) {
  // By key: a taker may make a model that brings one more part.
  for (auto at = _parts.lower_bound({from, 0}); at != _parts.end() && at->first.first < to;) {
    const Place place = at->first;
    if (const Value& changed = tree::at(player, at->second.path); changed.present()) at->second.changed(changed);
    at = _parts.upper_bound(place);
  }
}

void PlayerSync::remove(const Value& tree) {
  if (!tree.has("player")) return;
  const Value player = tree["player"];
  // First: a model that is made meanwhile starts from what is left.
  tree::erase(_tree, tree);

  std::vector<Part*> parts;
  for (auto& [place, part] : _parts) parts.push_back(&part);
  std::ranges::stable_sort(parts, {}, [](const Part* part) { return part->goes ? part->goes : PlayerPart::kLast; });
  for (Part* part : parts)
    if (const Value& deleted = tree::at(player, part->path); deleted.present()) part->deleted(deleted);
}

}  // namespace qel
