/*
 * Decides when the popup with missed resources opens by itself and when its entrance gets a red
 * point, and sends the claims for single shares. What can be taken is read anew from QelSupply on
 * each call, while the mark that the popup was shown today lies under kShown. The popup sets that
 * mark as it opens, which stops it from opening by itself again that day.
 */
#include "protocol/supply.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/RewardWords.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/supply/api.h"
#include "qel/gameplay/supply/model/QelSupply.h"

namespace qel {

namespace {
// The key for whether the popup was shown today.
constexpr const char* kShown = "qel_supply";
}  // namespace

QelSupplySystem::QelSupplySystem(Client& client) : Service(client) {
  keep(world().get<PlayerSync>().onChange("recoverInfo", [this](const Value& info) {
    // A change that lacks isOpen says nothing about closing, so it must not end the popup.
    if (info.contains("isOpen") && info["isOpen"].integer() == 0) dispatch(EVT_SUPPLY_FINISH);
  }));
  mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
    // Other popups come first, and this one must not cover what a tutorial points at.
    const bool free = !isInStoryOrGuide(this->client()) && this->client().scene().popups().getViewCount() == 0;
    if (shown.view == kHomeView.name && free && getIsOpen() && !getCurLoginShown()) tryEnter();
  });
}

bool QelSupplySystem::getIsOpen() const { return QelSupply(world()).getIsOpen(); }

void QelSupplySystem::tryEnter() {
  if (!getIsOpen()) return showTip(text("Supply_Nothing"));
  popup(kQelSupplyView);
}

// With a free share left the point stays even after the popup was shown; without one it goes once
// the day is marked.
bool QelSupplySystem::hasRedPoint() const { return QelSupply(world()).isWaiting() || !wasShownToday(); }

// Also true when no free share waits, so the popup doesn't open by itself just to offer shares
// with a price.
bool QelSupplySystem::getCurLoginShown() const { return wasShownToday() || !QelSupply(world()).isWaiting(); }

bool QelSupplySystem::wasShownToday() const { return hasSeenToday(client(), kShown); }

void QelSupplySystem::setCurLoginShown() {
  markSeenToday(client(), kShown);
  dispatch(EVT_REDPOINT_REFRESH);
}

void QelSupplySystem::requestGetSupplyReward(const std::string& positionId, const std::string& stageId, bool paid) {
  ask(protocol::supply::kGetSupplyReward, {positionId, stageId}, [this, paid](const protocol::supply::Taken& taken) {
    const Rewards rewards = taken.rewards.read();
    if (paid) return popup(kGetRewardView, {.rewards = rewards});
    // The free share needs no popup: its row shows what is left.
    showTip(inWords(world(), rewards));
  });
}

}  // namespace qel
