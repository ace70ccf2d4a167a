#include "server/features/develop/Develop.h"

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <set>
#include <utility>

#include "common/Fields.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/setting/model/PlayerName.h"
#include "qel/gameplay/setting/model/RandomName.h"
#include "server/core/Interval.h"
#include "server/core/Timing.h"

namespace qel {
namespace {

using namespace protocol::develop;

// Milliseconds. When the clock jumps by more, writeRecovery() runs for everybody who is online.
constexpr std::int64_t kClockStep = 60'000;

/// The name of a new player: as near to the account's name as the rules for names allow. That one may have blanks, or
/// be long, or look like somebody else's.
std::string startingName(Server& server, PlayerData& player) {
  const std::string account = player.at(kPlayer + "nickname").text();
  std::string plain;
  for (std::size_t at = 0; at < account.size();) {
    const std::size_t from = at;
    if (!looksBlank(nextCharacter(account, at))) plain += account.substr(from, at - from);
  }
  const auto most = static_cast<std::size_t>(player.world().config().constant("Player_NameLength").at(1).integer());
  std::string name(utf8Part(plain, 0, most));
  // When the rules refuse a name, a number behind it doesn't help. Then the name is drawn.
  int number = qel::refusedName(player.world(), name).empty() ? 2 : 10;
  for (int tries = 0; tries < 30 && !qel::develop::refusedName(server, player, name).empty(); ++tries)
    name = number < 10 ? std::string(utf8Part(plain, 0, most - 1)) + std::to_string(number++)
                       : randomName(player.world(), true);
  return name;
}

/// Gives a new player two heroes who can fight at once, and something to spend.
void begin(Server& server, PlayerData& player) {
  World& world = player.world();
  ConfigReader& config = world.config();
  const auto preset = [&](const char* field, Value value) {
    if (player.at(kPlayer + field).isNull()) player.set(kPlayer + field, std::move(value));
  };
  preset("rid", player.roleId());
  player.set(kPlayer + "nickname", startingName(server, player));
  preset("level", 1);
  preset("exp", 0);
  preset("vipLevel", 0);
  preset("vipExp", 0);
  preset("createTime", world.serverMillis());
  preset("headImg", config.constant("Player_StartHead").text());
  preset("headFrame", config.constant("Player_StartFrame").text());
  for (const Value& goods : config.constant("Player_StartGoods").items())
    give(player, Amounts{readFields<Amount>(goods)});
  for (const Value& hero : config.constant("Player_StartHeroes").items())
    give(player,
         Value::list({Value::map({{"type", static_cast<int>(RewardType::kHero)}, {"code", hero}, {"amount", 1}})}));
  player.set(kPlayer + "teams." + std::string(TeamType::kMain), TeamRules(world).strongest(TeamType::kMain).toValue());
}

/// Requests that are refused until their function, a row of "UnlockSystem", is unlocked. Screens hide the buttons, but
/// a client can still ask.
const std::pair<const char*, std::vector<int>> kOpenings[] = {
    {"Hero_LevelUp", {kHeroLvlUp, kUseCommonExpItems, kUseSpExpItems, kBuyEatItem}},
    {"Hero_Skill", {kHeroSkillUp, kUnLockHeroSkill, kHeroSkillQuickLvUp, kBuySkillPoint}},
    {"Hero_Quality", {kHeroEvolutionUp}},
    {"Hero_StarUp", {kHeroStarUp, kNewHeroStarUp}},
    {"Hero_Equip", {kUpEquipLevel, kOnceUpEquipLevel, kUpEquipQuality, kUpEquipQualityByDiamond, kUpEquipStar}},
    {"Hero_Relation", {kAwakenEquip, kRelationUnlock, kRelationLvlUp}},
    {"Equip_Refine",
     {kEquipRefine, kEquipRefineSave, kEquipRefineUpLimit, kEquipRefineUpLimitSave, kClearEquipRefineLimit}},
    {"Hero_Soul",
     {kGetHeroSoul, kUpHeroSoul, kSoulUpByItem, kSoulUpByDiamond, kPutHeroSoul, kDownHeroSoul, kDownAndPutHeroSoul,
      kSoulUnlock, kAwakenHeroSoulSlot, kSoulFreeRebirth, kSoulCostRebirth}},
    {"Soul_Temple", {kHeroSoulCompare, kCompareHeroSoulItem}},
    {"Hero_Reborn", {kHeroExpReborn, kHeroQualityReborn, kHeroSkillReborn, kEquipQualityReborn, kEquipStarReborn}},
    {"Hero_Potential", {kPotentialStart, kPotentialUp, kPotentialBreak, kPotentialCancelSkill}},
    {"Heritage", {kUnLockHeritage, kUnLockHeritageHero, kChangeHeritageHero, kUnLockHeritageSkill, kUpHeritageSkill}},
    {"Sect", {kUpSectCatalog, kUpSectPosture, kEndSectCd}},
    {"Signet", {kPutSignet, kUpSignet}},
    {"Inner_Attr", {kUpInnerAttributePoint, kUpInnerAttribute}},
    {"Draw_Hero", {kRecruit, kFreeRecruit, kOpenRecruitBox}},
    {"ChangeName", {kChangePlayerName}},
};

int refuseLockedRequest(PlayerData& player, int opcode) {
  for (const auto& [function, opcodes] : kOpenings)
    if (std::ranges::find(opcodes, opcode) != opcodes.end()) return refuseLocked(player, function);
  return 0;
}

void newDay(PlayerData& player) {
  for (std::string_view record : {TimeRecordType::kBuyStamina, TimeRecordType::kBuyGold, TimeRecordType::kBuySkillPoint,
                                  TimeRecordType::kBuyRareFood})
    player.set(kPlayer + "timeRecord." + std::string(record), Value::map({{"time", 0}}));
  player.remove(kDevelop + "reborn");
  player.remove(kPlayer + "drawInfo.daily");
  const Value pools = player.at(kPlayer + "drawInfo.pools");
  for (const auto& [pool, data] : pools.members())
    if (data.has("freeCount")) player.set(kPlayer + "drawInfo.pools." + std::string(pool) + ".freeCount", 0);
}

/// Goods that recover, such as stamina, count from when they last changed. After a clock was set back they would stand
/// still until it has caught up; one that was set ahead may go over hours that have counted already.
void writeRecoveryWhenClockSteps(Server& server) {
  server.onPoll([&server, latest = std::int64_t{0}]() mutable {
    const std::int64_t before = std::exchange(latest, server.world().serverMillis());
    if (std::abs(latest - before) > kClockStep) server.forEverybody(writeRecovery);
  });
}

/// Stores the new combat of players whose heroes have grown, some seconds later: clubs, partners and rivals go by it.
void followGrowth(Server& server) {
  constexpr std::int64_t kPause = 10'000;
  const auto grown = std::make_shared<std::set<std::string>>();
  server.onSync([grown](PlayerData& player, const Value& changes, const Value&) {
    if (changes["player"].has("develop")) grown->insert(player.roleId());
  });
  server.onPoll([&server, grown, beat = Interval(kPause)]() mutable {
    if (grown->empty() || !beat.due(server.world().serverMillis())) return;
    server.forEverybody([those = std::exchange(*grown, {})](PlayerData& player) {
      if (those.contains(player.roleId())) qel::develop::storeTopCombat(player);
    });
  });
}

}  // namespace

namespace features {

void develop(Server& server) {
  server.onSync([](PlayerData& player, const Value& changes, const Value& deletions) {
    auto& sync = player.world().get<PlayerSync>();
    sync.remove(deletions);
    sync.apply(changes);
  });
  server.onRequest(refuseLockedRequest);
  server.onNewPlayer([&server](PlayerData& player) { begin(server, player); });
  server.onLogin([](PlayerData& player) {
    writeRecovery(player);
    qel::develop::storeTopCombat(player);
  });
  followGrowth(server);
  writeRecoveryWhenClockSteps(server);
  server.onNewDay(newDay);

  qel::develop::heroes(server);
  qel::develop::skills(server);
  qel::develop::equips(server);
  qel::develop::souls(server);
  qel::develop::sects(server);
  qel::develop::heritage(server);
  qel::develop::potentials(server);
  qel::develop::reborn(server);
  qel::develop::bag(server);
  qel::develop::recruit(server);
  qel::develop::teams(server);
  qel::develop::profile(server);
}

}  // namespace features
}  // namespace qel
