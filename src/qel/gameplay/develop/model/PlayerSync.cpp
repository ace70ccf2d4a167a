/*
 * Keeps one tree of all the player's data and passes each change or deletion to the functions that
 * registered for the parts it touches. apply() compares the change with the old data, merges it,
 * and only then hands out the parts by their place in kOrder, with the level and VIP events sent
 * between ranges of places. remove() erases first and hands out in an order of its own. Either way
 * the tree is up to date before a taker runs, so a taker can read other parts through part(), even
 * those whose models haven't been called yet.
 */
#include "qel/gameplay/develop/model/PlayerSync.h"

#include <algorithm>

#include "common/Tree.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {
namespace {

// Entries of kOrder that are no parts of the data: where EVT_PLAYER_LEVELUP and EVT_REFRESH_BUYGOLD_TIMES are sent.
constexpr std::string_view kLevelupEvent = "(level)", kVipEvent = "(patron)";

// The order in which parts are handed out. Some models read others when they take their part: heroes come after the
// souls that they wear, teams after their heroes. Parts on which no other model depends need no place here.
constexpr std::string_view kOrder[] = {"mysteryShop.mysteryShops",
                                       "",
                                       "bag",
                                       "timeRecord",
                                       "clubId",
                                       "playerClub.playerMGsInfo.playerClubMGs",
                                       "playerClub",
                                       "playerClub.clubBossInfo",
                                       "develop.souls",
                                       "develop.heroes",
                                       "develop.artifacts",
                                       "develop.sectInfo",
                                       "develop.developTaskCenter",
                                       "develop.signetInfo.signets",
                                       "develop.signetInfo.signetForms",
                                       "develop.inheritanceMuseumData",
                                       "develop",
                                       "mythData.dpSkills",
                                       "teams",
                                       "stages",
                                       "practice.stageMaps",
                                       "mallInfo",
                                       "friendInfo",
                                       "eventPoints",
                                       "limitEventPoints.timeLimitEventPoints",
                                       "activities.activityMap",
                                       "taskCenter",
                                       "taskCenter.clubPlayerTaskManager",
                                       "mythData",
                                       "privilegeInfo",
                                       "dateBattle",
                                       "playerShareInfo",
                                       "fightCardData",
                                       "chargeGuideInfo.chargeGuides",
                                       "tower",
                                       kLevelupEvent,
                                       "luckCard",
                                       kVipEvent,
                                       "stageBadgeInfo",
                                       "globalEggs",
                                       "globalEggs.customEgg.continueDiamondInfos",
                                       "playerWorship",
                                       "playerClub.playerTVInfo",
                                       "recoverInfo",
                                       "fightCardPlayData"};
// Deletions of these parts are handed out first, in this order.
constexpr std::string_view kDeletedFirst[] = {"bag",
                                              "develop.signetInfo.signets",
                                              "develop.signetInfo.signetForms",
                                              "develop.souls",
                                              "develop.heroes",
                                              "develop.sectInfo",
                                              "mallInfo",
                                              "activities.activityMap",
                                              "playerClub.playerTVInfo",
                                              "playerClub",
                                              "playerClub.playerMGsInfo.playerClubMGs",
                                              "recoverInfo"};

// The index in kOrder, or the size of kOrder for a path that it doesn't name; find() tells the two
// cases apart by that.
constexpr std::size_t placeOf(std::string_view path) {
  return static_cast<std::size_t>(std::ranges::find(kOrder, path) - std::begin(kOrder));
}

}  // namespace

PlayerSync::PlayerSync(World& world) : _world(world) {}

// The references returned stay valid while more parts are added, because a std::map doesn't move
// its entries. onChange() relies on this when its taker makes further models.
PlayerSync::Part& PlayerSync::find(std::string_view path) {
  const auto known = std::ranges::find(_parts, path, [](const auto& entry) { return entry.second.path; });
  if (known != _parts.end()) return known->second;
  const std::size_t place = placeOf(path);
  // Parts without a place in kOrder line up behind it in the order in which they were first asked
  // for. No part is ever taken out of _parts, so its size grows with each one and no key comes up
  // twice: with three parts known, the key is the size of kOrder plus 3.
  Part& added = _parts[place < std::size(kOrder) ? place : place + _parts.size()];
  added.path = path;
  return added;
}

// The taker is called here before it is moved into the signal; after the move it would be empty.
// When nothing is known of the part yet, the first call comes with a later apply().
Connection PlayerSync::onChange(std::string_view path, Taker taker) {
  Part& found = find(path);
  if (const Value& known = part(path); known.present()) taker(known);
  return found.changed.connect(std::move(taker));
}

Connection PlayerSync::onDelete(std::string_view path, Taker taker) {
  return find(path).deleted.connect(std::move(taker));
}

const Value& PlayerSync::part(std::string_view path) const { return tree::at(_tree["player"], path); }

void PlayerSync::apply(const Value& tree) {
  if (!tree.has("player")) return;
  // A copy stays as it is, whatever the functions from onChange() do.
  const Value player = tree["player"];
  // Must be worked out before the merge, since part() would give the new level afterwards. With 3
  // known, a tree that repeats 3 is no new VIP level, but 4 is. For "level" it is enough that the
  // tree names it, even with the same number.
  const bool newVipLevel = player.has("vipLevel") && player["vipLevel"].integer() != part("vipLevel").integer();
  const bool newLevel = player.has("level") || newVipLevel;
  if (player.has("level")) _world.dispatch(EVT_PLAYER_LEVEL_CHANGES);
  // Merged as a whole before the first part is handed out. Takers get only the change, so those
  // that need the full state, such as Player with its maps, read it from part().
  tree::merge(_tree, tree);

  // The three calls cover ranges that include their start and leave out their end, so each part
  // has its turn once. Parts before "(level)", heroes and bag among them, are done when
  // EVT_PLAYER_LEVELUP goes out. The last range has no real end and so takes in the parts that
  // kOrder doesn't name.
  handOut(player, 0, placeOf(kLevelupEvent));
  if (newLevel || tree::at(player, "chargeGuideInfo.chargeGuides").present()) _world.dispatch(EVT_PLAYER_LEVELUP);
  handOut(player, placeOf(kLevelupEvent), placeOf(kVipEvent));
  if (newVipLevel) _world.dispatch(EVT_REFRESH_BUYGOLD_TIMES);
  handOut(player, placeOf(kVipEvent), std::string::npos);
}

void PlayerSync::handOut(const Value& player, std::size_t from, std::size_t to) {
  // Looked up anew each time, because a function from onChange() may make a model that adds a part.
  for (auto at = _parts.lower_bound(from); at != _parts.end() && at->first < to;) {
    const std::size_t place = at->first;
    // A part that a taker adds at a later place is still reached by this loop. Its own taker then
    // gets the whole part on joining and the change after that, so takers have to bear the same
    // data twice.
    if (const Value& changed = tree::at(player, at->second.path); changed.present()) at->second.changed(changed);
    at = _parts.upper_bound(place);
  }
}

void PlayerSync::remove(const Value& tree) {
  if (!tree.has("player")) return;
  const Value player = tree["player"];
  // Erased before the functions from onDelete() run, because they may make a model that reads this tree.
  tree::erase(_tree, tree);

  // Pointers to the parts known now. A part added by a taker during the deletion isn't among them
  // and needs no call, because it was made from the tree that is already erased.
  std::vector<Part*> parts;
  for (auto& [place, part] : _parts) parts.push_back(&part);
  // Parts that kDeletedFirst doesn't name all compare as its end. They come last, and the stable
  // sort leaves them in the order of _parts, which is that of kOrder.
  std::ranges::stable_sort(parts, {}, [](const Part* part) { return std::ranges::find(kDeletedFirst, part->path); });
  for (Part* part : parts)
    if (const Value& deleted = tree::at(player, part->path); deleted.present()) part->deleted(deleted);
}

}  // namespace qel
