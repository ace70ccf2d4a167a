/*
 * Turns the different boxes of the campaign into one RewardBox, which holds a text, rewards and a
 * state for a popup. Each function reads the state from its model, passes it through stateOf() and
 * looks up the texts and rewards in the config. Nothing is claimed or changed here.
 */
#include "qel/gameplay/stage/controller/StageBoxes.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/stage/model/EliteStageMap.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

namespace {

// Every state other than these two is shown as closed, including one that is added to
// StageBoxState later.
RewardBox::State stateOf(StageBoxState state) {
  switch (state) {
    case StageBoxState::kCanReceive:
      return RewardBox::State::kReady;
    case StageBoxState::kHasReceived:
      return RewardBox::State::kReceived;
    default:
      return RewardBox::State::kClosed;
  }
}

}  // namespace

RewardBox contentOf(World& world, const BaseStageMap& map, const MapBox& box) {
  // The count is capped at what the box asks for: with 12 stars, a box for 10 gets 10 and 10, not
  // 12 and 10.
  const Value stars = Value::map({{"num1", std::min(map.getCurrentStarCount(), box.stars)}, {"num2", box.stars}});
  return {.title = {},
          .desc = world.strings().get("Stage_StarBox", stars),
          .rewards = world.get<RewardSystem>().getContent(box.rewardId),
          .state = stateOf(box.boxState),
          .counts = true};
}

RewardBox contentOf(World& world, const StagePointBox& box) {
  const Value point = Value::map({{"name", box.getOwner().getName()}});
  // After the first opening a HopPointBox looks as if it were taken, but it may be opened again.
  const auto* hop = dynamic_cast<const HopPointBox*>(&box);
  // The state is optional. Where it is missing, the code below reads it as kCannotReceive, so the
  // box is shown as closed.
  const auto state = hop ? hop->getRealBoxState() : box.getBoxState();
  // The box's own reward goes before the one in its config row, and the reward of its next
  // opening, if there is one, replaces both.
  std::string reward = box.getReward().empty() ? box.getConfig()["reward"].text() : box.getReward();
  // Some boxes can be opened several times, with a different reward each time.
  if (const auto opening = box.open(0)) reward = opening->reward;
  // A TrapPointBox can be opened before the point is won.
  const bool early =
      !box.getOwner().isPass() && state.value_or(StageBoxState::kCannotReceive) != StageBoxState::kCannotReceive;
  const char* desc = early ? "Stage_PointBox_Early" : box.getOwner().isPass() ? "Stage_PointBox_Won" : "Stage_PointBox";
  return {.title = {},
          .desc = world.strings().get(desc, point),
          .rewards = world.get<RewardSystem>().getContent(reward),
          .state = stateOf(state.value_or(StageBoxState::kCannotReceive))};
}

RewardBox diamondsOf(World& world, const EliteStageMap& map) {
  const RewardBox::State state = stateOf(map.getDiamondState());
  const char* desc = state == RewardBox::State::kReady      ? "Stage_MapDiamond_Ready"
                     : state == RewardBox::State::kReceived ? "Stage_MapDiamond_Taken"
                                                            : "Stage_MapDiamond_Closed";
  // The diamonds of all passed maps are claimed together. A map that isn't passed yet shows what it would add.
  const BaseStage& elite = map.getOwner();
  // When maps 1 to 3 are passed, each of them shows three times the constant. For a map that isn't
  // passed the loop never runs, the count stays 0, and max() below raises it to 1.
  std::int64_t passedMaps = 0;
  for (int index = 1; map.isPass() && index <= elite.getMapCount(); ++index)
    passedMaps += elite.getMapByIndex(index)->isPass();
  return {.title = world.strings().get("Stage_MapDiamond_Title"),
          .desc = world.strings().get(desc),
          .rewards = {{.code = std::string(CurrencyIdKind::kDiamond),
                       .amount = world.config().constant("EliteStage_MapDiamond").integer() *
                                 std::max<std::int64_t>(passedMaps, 1)}},
          .state = state};
}

RewardBox contentOf(World& world, const RunPointBox& box) {
  const Value point = Value::map({{"name", box.getOwner().getName()}});
  // Until the point is won, the box is shown as closed whatever its initial status says.
  return {.title = {},
          .desc = world.strings().get("Stage_RunBox", point),
          .rewards = world.get<RewardSystem>().getContent(box.getConfig()["reward"].text()),
          .state = stateOf(box.getOwner().isPass() ? box.getInitialStatus() : StageBoxState::kCannotReceive)};
}

}  // namespace qel
