/*
 * Turns changes of the bag into one event, whether they come with the player's data or by a push
 * that the bag is gone. Listeners then read the shared model again. Exchanges and the one-time
 * announcement also start here.
 */
#include "protocol/luckybag.h"
#include "qel/base/Events.h"
#include "qel/gameplay/luckybag/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

using namespace protocol::luckybag;

LuckBagSystem::LuckBagSystem(Client& client) : Service(client) {
  // Creates the model before this system listens, so that the model gets all changes first.
  getShopModel();
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value& changes) {
    if (changes["player"].contains("mysteryShop")) dispatch(EVT_LUCKBAG_DIFFSTATE);
  });
  onPush(kBagGone, [this](const Value&) { clear(); });
}

void LuckBagSystem::requestNewTimeLimitRefresh(std::function<void()> callback) {
  ask(kSwapBag, {.shopId = getShopModel().getShopType()}, [callback = std::move(callback)](const Nothing&) {
    if (callback) callback();
  });
}

void LuckBagSystem::announce() {
  if (getShopModel().getShopType().empty() || getShopModel().isSoldOut()) return;
  constexpr const char* kTold = "_luckyBag";
  // The end time in seconds stands for the offer: the same value in the notes means that the
  // player was told already.
  const std::int64_t visit = getShopModel().getEndTime() / 1000;
  if (notesOf(client()).integer(kTold) == visit) return;
  notesOf(client()).set(kTold, visit);
  popup(kLuckBagTipView);
}

void LuckBagSystem::clear() {
  // The model is emptied before the event, because listeners look at it to learn whether a bag is
  // left.
  world().get<LuckBagModel>().clear();
  dispatch(EVT_LUCKBAG_DIFFSTATE);
}

}  // namespace qel
