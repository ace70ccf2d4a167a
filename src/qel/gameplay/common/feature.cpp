/*
 * Connects the shared popups and the player's data to a client. `common` installs a handler for
 * the player data in server answers, a function that explains why a system is locked, and the
 * mediator, layout and data of each popup. When an answer arrives, the handler first updates the
 * models and then dispatches events, so that widgets which listen can read the new state.
 */
#include "qel/base/Client.h"
#include "qel/base/Events.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/common/GetHeroCardFrameRewardMediator.h"
#include "qel/gameplay/common/GetRewardMediator.h"
#include "qel/gameplay/common/ItemTipsMediator.h"
#include "qel/gameplay/common/RewardBoxMediator.h"
#include "qel/gameplay/common/SourceMediator.h"
#include "qel/gameplay/common/StageElementBoardMediator.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel::features {

namespace {

/// Passes the changes in a server's answer to the models of the player, and then tells all screens to refresh.
void takePlayerData(World& world, const Value& answer) {
  auto& player = world.get<PlayerSync>();
  // Removal comes before the new values, so that `del` can't take away what `d` of the same answer
  // brings.
  player.remove(answer["del"]);
  player.apply(answer["d"]);
  // Dispatched only after both model updates, because listeners such as TopInfoWidget read their
  // amounts from the models again. Without `d` the event carries an empty map, and it is sent even
  // then, since the answer may have removed something.
  world.dispatch(EVT_PLAYER_SYNCHRONIZED, answer.has("d") ? answer["d"] : Value::map());
  world.dispatch(EVT_REDPOINT_REFRESH);
  world.dispatch(EVT_EVEVTPOINTS_REFRESH);
  world.dispatch(EVT_RESOURCEDOUBLE_REFRESH);
}

}  // namespace

void common(Client& client) {
  World& world = client.world();
  // The captured reference stays good after this function returns, because it refers to the
  // client's World and not to a local object. That World has to outlive the handler.
  client.takePlayerDataWith([&world](const Value& answer) { takePlayerData(world, answer); });

  ViewRegistry& views = client.views();
  views.setWhyLocked([&world](std::string_view system) {
    // The result serves both as a condition and as the source of the tip: an unlocked system gives
    // "", a locked one the reason.
    const auto unlock = SystemKeeper(world).isUnlock(system);
    return unlock ? std::string() : unlock.tip;
  });
  views.add<RewardBoxMediator>(kRewardBoxView, "asset/ui/RewardBoxView.csb",
                               {.desc = "Play three shows before the lamp is filled.",
                                .rewards = {{.code = "IR_Diamond", .amount = 50},
                                            {.code = "IM_Cocoa2", .amount = 5},
                                            {.code = "IR_Gold", .amount = 20000}},
                                .state = RewardBox::State::kReady});
  views.add<ItemTipsMediator>(kItemTipsView, "asset/ui/ItemTipsView.csb", {.code = "IM_Cocoa2", .amount = 3});
  views.add<StageElementBoardMediator>(kStageElementBoardView, "asset/ui/StageElementBoardView.csb",
                                       {.title = "How the map works", .text = "Stage_Help"});
  views.add<SourceMediator>(kSourceView, "asset/ui/SourceView.csb", {.id = "IM_Cocoa2", .needNum = 120});
  views.add<GetRewardMediator>(kGetRewardView, "asset/ui/GetRewardView.csb",
                               {.rewards = {{.code = "IR_Diamond", .amount = 120},
                                            {.code = "IM_Cocoa2", .amount = 15},
                                            {.code = "IM_QualityUp", .amount = 2, .isSurprise = true},
                                            {.code = "IR_Gold", .amount = 9000},
                                            {.code = "IM_FH002", .amount = 8},
                                            {.code = "IM_QS201"},
                                            {.code = "IR_Power", .amount = 20}}});
  views.add<GetHeroCardFrameRewardMediator>(
      kGetHeroCardFrameRewardView, "asset/ui/GetHeroCardFrameRewardView.csb",
      {.heroData = {.type = RewardType::kHeadFrame, .code = "F006"}, .callback = {}});
}

}  // namespace qel::features
