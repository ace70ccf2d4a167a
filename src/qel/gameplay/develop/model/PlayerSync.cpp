#include "qel/gameplay/develop/model/PlayerSync.h"

#include <algorithm>

#include "common/Tree.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {
namespace {

// The order in which parts are handed out. "" is everything below "player". Heroes come after the souls that they wear,
// teams after the heroes in them, and what depends on the player's level after that level. Parts that nobody waits for
// need no place here: they follow in the order in which their models came.
constexpr std::string_view kOrder[] = {
    "mysteryShop.mysteryShops",
    "",
    "bag",
    "timeRecord",
    "clubId",
    "playerClub.playerMGsInfo.playerClubMGs",
    "playerClub",
    "playerClub.clubBossInfo",
    "playerClub.training",
    "develop.reborn",
    "develop.souls",
    "develop.heroes",
    "develop.artifacts",
    "develop.sectInfo",
    "develop.developTaskCenter",
    "develop.collectInfo.groups",
    "develop.collectInfo.memories",
    "develop.collectInfo.files",
    "develop.signetInfo.signets",
    "develop.signetInfo.signetForms",
    "develop.inheritanceMuseumData",
    "develop.starUpLock",
    "develop",
    "mythData.dpSkills",
    "teams",
    "stages",
    "practice.stageMaps",
    "spStages",
    "mallInfo",
    "drawInfo",
    "friendInfo",
    "eventPoints",
    "limitEventPoints.timeLimitEventPoints",
    "checkin",
    "activities.activityMap",
    "tbInfo",
    "taskCenter",
    "taskCenter.rtpkTaskManager",
    "taskCenter.clubPlayerTaskManager",
    "mythData",
    "level",  // also when only the patron level has changed
    "privilegeInfo",
    "privilegeInfo.VVip",
    "payShopInfo",
    "hardStages",
    "dateBattle",
    "rtpkInfo",
    "saStages",
    "playerShareInfo",
    "fightCardData",
    "playerBackground",
    "hasPlayerBackground",
    "chargeGuideInfo.chargeGuides",
    "tower",     // EVT_PLAYER_LEVELUP follows
    "luckCard",  // EVT_REFRESH_BUYGOLD_TIMES follows
    "shops",
    "arena",
    "groupArena",
    "playerClubArena",
    "stagePresenInfo",
    "stageBadgeInfo",
    "globalEggs",
    "globalEggs.customEgg.continueDiamondInfos",
    "playerWorship",
    "tourData",
    "playerClub.playerTVInfo",
    "recoverInfo",
    "crossArena",
    "fightCardPlayData",
};

// Deletions have an order of their own; those of all other parts follow in the order above.
constexpr std::string_view kDeletedFirst[] = {"bag",
                                              "develop.signetInfo.signets",
                                              "develop.signetInfo.signetForms",
                                              "develop.souls",
                                              "develop.heroes",
                                              "develop.sectInfo",
                                              "develop.collectInfo.files",
                                              "checkin",
                                              "mallInfo",
                                              "activities.activityMap",
                                              "playerClub.playerTVInfo",
                                              "playerClub",
                                              "playerClub.playerMGsInfo.playerClubMGs",
                                              "recoverInfo"};

}  // namespace

PlayerSync::PlayerSync(World& world) : _world(world) {
  for (std::string_view path : kOrder) find(path);
}

PlayerSync::Part& PlayerSync::find(std::string_view path) {
  for (const auto& part : _parts)
    if (part->path == path) return *part;
  _parts.push_back(std::make_unique<Part>());
  _parts.back()->path = path;
  return *_parts.back();
}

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
  const Value player = tree["player"];  // a copy keeps the parts alive, whatever takers do
  const bool newVipLevel = player.has("vipLevel") && player["vipLevel"].integer() != part("vipLevel").integer();
  const bool newLevel = player.has("level") || newVipLevel;
  if (player.has("level")) _world.dispatch(EVT_PLAYER_LEVEL_CHANGES);
  tree::merge(_tree, tree);

  for (std::size_t i = 0; i < _parts.size(); ++i) {  // a taker may make a model that brings one more
    Part& step = *_parts[i];
    if (const Value& changed = tree::at(player, step.path); changed.present() || (step.path == "level" && newLevel))
      step.changed(changed);
    if (step.path == "tower" && (newLevel || tree::at(player, "chargeGuideInfo.chargeGuides").present()))
      _world.dispatch(EVT_PLAYER_LEVELUP);
    if (step.path == "luckCard" && newVipLevel) _world.dispatch(EVT_REFRESH_BUYGOLD_TIMES);
  }
}

void PlayerSync::remove(const Value& tree) {
  if (!tree.has("player")) return;
  const Value player = tree["player"];
  tree::erase(_tree, tree);  // first: a model that is made meanwhile starts from what is left

  const auto handOut = [&](Part& step) {
    if (const Value& deleted = tree::at(player, step.path); deleted.present()) step.deleted(deleted);
  };
  const auto isFirst = [](const Part& step) {
    return std::find(std::begin(kDeletedFirst), std::end(kDeletedFirst), step.path) != std::end(kDeletedFirst);
  };
  for (std::string_view path : kDeletedFirst) handOut(find(path));
  for (std::size_t i = 0; i < _parts.size(); ++i)
    if (!isFirst(*_parts[i])) handOut(*_parts[i]);
}

}  // namespace qel
