/*
 * Joins the open run with the progress that outlasts it. Run data enters through synchronize() and
 * is dropped by resetGameData(), while lasting data is read from PlayerSync on demand, except
 * achievements, which a subscription copies into their own model. The queries combine these two
 * sources with config rows to work out rewards, prices, open points and claimable rewards.
 */
#include "qel/gameplay/myth/model/MythGame.h"

#include <algorithm>

#include "common/Fields.h"
#include "common/Number.h"
#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/ResetRow.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/myth/model/MythStageRow.h"

namespace qel {

const RowKind MythStageRow::kTable = readRows<MythStageRow>("MythStage");

MythGame::MythGame(World& world)
    : _world(world), _player(world), _floor({&world.config(), "MythStage"}), _achieveMent(world) {
  _syncing = world.get<PlayerSync>().onChange("mythData", [this](const Value& data) { _achieveMent.sync(data); });
}

void MythGame::synchronize(const Value& data) {
  // Replaces the info as a whole; without a map in the data the old one stays.
  if (data["gameInfo"].isMap()) _info = data["gameInfo"];
  _player.sync(data["player"]);
  if (data["cells"].isList()) _floor.sync(data["cells"]);
  // Asks for the key and not for a value, so a status sent as null replaces a sweep that has been
  // settled.
  if (data.contains("status")) _status = data["status"];
}

void MythGame::resetGameData() {
  _player.resetPlayer();
  // Without its pointId the run counts as closed in isOpen(). The floor keeps its cells until the
  // next synchronize() that brings some.
  _info = _status = {};
}

int MythGame::getKeys() const {
  const MythItem* key = _player.getBag().getItem("MI_Key");
  return key ? key->getAmount() : 0;
}

double MythGame::getCombat(std::string_view mapId) {
  // Without a run there are no fighters to add up, so the strength stored for the map is used.
  return isOpen() ? _player.getFighterBook().getCombat(_player.getTeam().getPlaces())
                  : data()["strength"][mapId].number();
}

VictoryRewards MythGame::getVictoryRewards(const Value& party) const {
  const MythStageRow& stage = _world.config().row<MythStageRow>(party["stageId"].view());
  const Value& perks = _player.getEffect()["TEAM"]["features"];
  // A perk adds a share of the amount: 0.2 on 50 dust gives 50 * 1.2 = 60.
  const auto with = [&perks](const char* perk, double amount) {
    return static_cast<std::int64_t>(floorFixed(amount * (1 + perks[perk].number())));
  };
  // The score grows with the floor before the perk applies: 10 points on floor 3 with a perk of
  // 0.5 give 30 * 1.5 = 45.
  return {.dust = with("dust", stage.perks),
          .moths = with("moths", party["coin"].number()),
          .score = with("score", stage.score * getFloorLevel())};
}

int MythGame::getMaxReviveCount() const { return _world.config().constant("Myth_MaxRevive").asInt(); }

std::int64_t MythGame::getCurReviveCost() const {
  // The price depends on how many revives the player has already used.
  return stepAt(_world.config().constant("Myth_ReviveConfig").at(0)["price"], _player.getReviveTimes()).integer();
}

bool MythGame::getIsHaveUnTeamHero(const std::map<int, std::string>& places) {
  const auto& all = _player.getFighterBook().getFightersMap();
  // Compares fighter ids, not hero ids. With A and B placed, a living C makes this true and a
  // defeated C doesn't.
  return std::ranges::any_of(all, [&places](const auto& one) {
    return one.second->getHp() > 0 &&
           std::ranges::none_of(places, [&one](const auto& place) { return place.second == one.first; });
  });
}

// --- what lasts for all runs

const Value& MythGame::data() const { return _world.get<PlayerSync>().part("mythData"); }

std::int64_t MythGame::getPerks() const { return _world.get<Bag>().count(CurrencyIdKind::kMythGrow); }

std::vector<MythMap> MythGame::getMapList() const {
  std::vector<MythMap> maps;
  for (const std::string& id : _world.config().getKeysOfTable("MythMap")) maps.emplace_back(_world, id);
  return maps;
}

std::vector<MythGrowPage> MythGame::getGrowPageList() const {
  std::vector<MythGrowPage> pages;
  for (const Value& page : _world.config().constant("Myth_GrowPages").items())
    pages.push_back({_world.strings().get(page["name"].text()), static_cast<MythGrowLineType>(page["type"].integer()),
                     readFields<std::vector<std::string>>(page["growList"])});
  return pages;
}

bool MythGame::getGrowCanActive() const {
  const auto& all = _world.config().getKeysOfTable("MythGrow");
  // MythGrow looks up its level on demand, so a temporary one shows the current state.
  return std::ranges::any_of(all, [this](const std::string& id) { return MythGrow(_world, id).canActive(); });
}
bool MythGame::getGrowCanUpLv() const {
  const auto& all = _world.config().getKeysOfTable("MythGrow");
  return std::ranges::any_of(all, [this](const std::string& id) { return MythGrow(_world, id).canUpLv(); });
}

int MythGame::getTimes() const {
  const Value& times = data()["times"];
  const auto& rule = _world.config().row<ResetRow>("Myth_Times");
  // Without a stored count the reset value applies; a stored 0 stays 0.
  return times.isNull() ? rule.resetValue() : times.asInt();
}

int MythGame::getBestFloor(std::string_view pointId) const { return data()["points"][pointId].asInt(); }

bool MythGame::isPassed(std::string_view pointId) const {
  const MythPoint point(_world, pointId);
  // Each room counts as one floor: with 5 rooms a best floor of 5 passes and 4 doesn't. An endless
  // point never counts as passed.
  return !point.isEndless() && getBestFloor(pointId) >= static_cast<int>(point.getRoom().size());
}

bool MythGame::isPointOpen(std::string_view pointId) const {
  const MythPoint point(_world, pointId);
  const auto& needed = point.getCondition().items();
  // A point without conditions is open, since all_of is true for an empty list.
  return std::ranges::all_of(needed, [this](const Value& one) { return isPassed(one.view()); });
}

bool MythGame::isFirstEnter() const { return data()["floors"].empty(); }

// --- rewards for achievements

bool MythGame::getRewardState(int index, const Value& takenRewards) {
  // The claimed rewards are keyed by the index as text, so the first reward is under "1".
  return takenRewards[std::to_string(index)].integer() != 0;
}

bool MythGame::canTake(const MythGlobalDp& progress, int index) const {
  // Must come before the lookup below, which subtracts 1. With three rewards, 1 to 3 go on, while
  // 0 and 4 end here.
  if (index < 1 || index > static_cast<int>(progress.getRewardList().size())) return false;
  const std::string id = progress.getRewardList().at(static_cast<std::size_t>(index) - 1).text();
  // Reaching the required score exactly is enough.
  return !getRewardState(index, progress.getTakenRewards()) &&
         progress.getScore() >= _world.config().row<"MythDPReward">(id)["ScoreCondition"].number();
}

bool MythGame::checkDpCanGetRewardByIndex(int index) const {
  const auto& maps = _achieveMent.getMapList();
  if (index > static_cast<int>(maps.size())) return false;
  // Index 0 is taken by the shared record, so map 1 is maps[0].
  const MythGlobalDp& progress = index == 0 ? _achieveMent.getGlobalDp() : *maps[static_cast<std::size_t>(index) - 1];
  for (int place = 1; place <= static_cast<int>(progress.getRewardList().size()); ++place)
    if (canTake(progress, place)) return true;
  return false;
}

bool MythGame::checkCanGetReward() const {
  // The end is included because of the shared record at 0: two maps give the indexes 0, 1 and 2.
  for (int index = 0; index <= static_cast<int>(_achieveMent.getMapList().size()); ++index)
    if (checkDpCanGetRewardByIndex(index)) return true;
  return false;
}

}  // namespace qel
