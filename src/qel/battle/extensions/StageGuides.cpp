#include "qel/battle/extensions/StageGuides.h"

#include "common/Log.h"
#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/ScriptRecords.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/extensions/GuideBattleLogic.h"

namespace qel {

namespace {

constexpr const char* kTouchEnabled = "TouchEnabled";

/// Explains turns, energy and perfect timing. The rival begins, so that the player sees a whole combo before the own
/// one.
GuideScript stageGuideM01P03(GuideThread& guide, BattleContext& battle) {
  // The guide waits so many milliseconds for the rival's combo. A rival without fighters plays none.
  constexpr double kLongestWait = 30000;
  const auto prompt = [&battle](const char* name, const char* style = "") {
    battle.recorder.record(kBRGuideLine, record::StartGuide{.fileName = name, .style = style});
  };
  co_await guide.waitBattleEvent(battle.events.goFighting);
  battle.recorder.record(kBRGuideLine, kTouchEnabled, false);
  prompt("guide_click_point3_1");
  co_await guide.sleepForTime(1770);
  prompt("guide_click_point3_2");
  const auto ended = guide.wakeupOnBattleEvent(battle.events.comboEnded,
                                               [](BattlePlayer& player) { return player.side() == kBattleSideB; });
  co_await guide.suspend(ended, guide.wakeupLaterInTime(kLongestWait));
  co_await guide.sleepForTime(1000);
  // The player can play only from here on: earlier the texts would lie over the combo.
  battle.recorder.record(kBRGuideLine, kTouchEnabled, true);
  prompt("guide_click_point3_3");
  const auto isOwn = [](BattlePlayer& player) { return player.side() == kBattleSideA; };
  bool plays = false;
  const auto begun = guide.wakeupOnBattleEvent(battle.events.comboStarted,
                                               [&plays, isOwn](BattlePlayer& player) { return plays = isOwn(player); });
  co_await guide.suspend(begun, guide.wakeupLaterInTime(1800));
  // A player who plays at once needs no prompt for the first card, and goes on with the one about the next card.
  if (!plays) {
    prompt("guide_click_point3_4", "card");
    co_await guide.waitBattleEvent(battle.events.comboStarted, isOwn);
  }
  // Waits until the text that asked for the first card is gone.
  co_await guide.sleepForTime(500);
  prompt("guide_click_point3_5", "next");
}

/// This fight has nothing new to explain any more, but the table still names its guide.
GuideScript stageGuideM02P01(GuideThread&, BattleContext&) { co_return; }

}  // namespace

BattleSimulator::Wrap stageGuide(const Value& point) {
  static const std::map<std::string, GuideScript (*)(GuideThread&, BattleContext&), std::less<>> kGuides{
      {"StageGuideM01P03", stageGuideM01P03}, {"StageGuideM02P01", stageGuideM02P01}};
  const std::string name = point["StageGuide"].text();
  if (name.empty()) return {};
  const auto found = kGuides.find(name);
  if (found != kGuides.end()) return guidedBy(found->second);
  Log("battle").warn("There is no guide {}", name);
  return {};
}

std::optional<UnitData> newUnitData(World& world, std::string_view enemyId, std::string fighterId) {
  std::optional<UnitData> fighter = BattleBuilder(world).enemy(RobotData().enemyTable, enemyId);
  if (fighter) fighter->id = std::move(fighterId);
  return fighter;
}

Outcome spawnUnit(BattleContext& battle, BattlePlayer& player, int cell, const UnitData& fighter) {
  const Outcome spawned = battle.logic().spawnUnit(player, cell, fighter);
  if (!spawned) Log("battle").debug("failReason: {}", spawned.reason);
  return spawned;
}

}  // namespace qel
