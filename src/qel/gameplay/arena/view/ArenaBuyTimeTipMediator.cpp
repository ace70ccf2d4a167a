/*
 * Works out which tries a player can get and at what price, then waits for one of two buttons. The
 * opening data decides between tickets and diamonds once, and that choice is kept for the answer.
 * A tap goes through the diamond check if diamonds are the means, and then closes the popup with
 * the chosen number. Nothing is bought here: the caller gets the answer and acts on it.
 */
#include "qel/gameplay/arena/view/ArenaBuyTimeTipMediator.h"

#include <algorithm>

#include "engine/widgets/Sprite.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/arena/controller/Arenas.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

void ArenaBuyTimeTipMediator::enterWithData(const BuyArenaTimes& data) {
  constexpr int kMany = 5;
  const AnyArena& arena = arenaOf(client(), data.type);
  // Tickets count as zero when the caller doesn't want them used, so everything below falls back
  // to diamonds.
  const int tickets = data.useTicket ? arena.getTicketCount() : 0, bought = arena.getBuyChallengeTimes();
  _useTicket = tickets > 0;
  // With 3 tickets the second button offers 3 tries; with 8 tickets, or with diamonds, it offers
  // 5.
  int several = _useTicket ? std::min(tickets, kMany) : kMany, price = 0;
  const int one = arena.getBuyChallengeCost(bought);
  // The price depends on how many tries were bought before, so it is summed try by try. After 2
  // purchases, five tries add up the costs for 2, 3, 4, 5 and 6.
  for (int i = 0; i < several; ++i) price += arena.getBuyChallengeCost(bought + i);
  // Zero hides the second button. This must come after the sum, which needs the real number.
  if (data.battle || data.type == ArenaSystemType::kCrossArena || several == 1) several = 0;

  // Rows: tries for later, for a fight that follows, for a win without a fight. Columns: paid with diamonds, with the
  // last ticket, with one of several tickets.
  constexpr const char* kOffers[][3] = {{"Arena_BuyTimes", "Arena_ExchangeTimes", "Arena_ExchangeTimes"},
                                        {"Arena_UI_1", "Arena_UI_2", "Arena_UI_2"},
                                        {"Arena_UI_8", "Arena_UI_7", "Arena_UI_6"}};
  const auto& offers = kOffers[data.isWipe ? 2 : data.battle ? 1 : 0];
  // The column is the ticket count capped at 2, so 0, 1 and 7 tickets give columns 0, 1 and 2.
  std::string words = text(offers[std::min(tickets, 2)], Value::map({{"count", one}, {"num", tickets}}));
  // Tells the player why five tries cost more than five times one.
  if (const int last = arena.getBuyChallengeCost(bought + several - 1); !_useTicket && several > 0 && last > one)
    words += " " + text("Arena_PriceRises", Value::map({{"most", last}}));
  setText("words", words);
  if (_useTicket) view().child<Sprite>("ticket").setPicture(get<IconFactory>().createPic(arena.getTicketId()));
  const auto offer = [&](const std::string& button, int times, int diamonds) {
    child(button).setVisible(times > 0);
    setText(button + ".times", text("Arena_Times", Value::map({{"num", times}})));
    child(button + ".tickets").setVisible(_useTicket);
    setText(button + ".tickets.num", std::to_string(times));
    child(button + ".cost").setVisible(!_useTicket);
    CostWidget::show(client(), child(button + ".cost"),
                     {.id = std::string(CurrencyIdKind::kDiamond), .amount = diamonds});
    onTap(button, [this, times, diamonds] { choose(times, diamonds); });
  };
  offer("buttons.okbtn", 1, one);
  offer("buttons.okbtn_5time", several, price);
  // The base class's close() is called by name because these events end the popup without a
  // choice.
  for (const auto& event : {EVT_ARENA_GETDATACLOSEVIEW, EVT_ARENA_REFRESHARENABYERROR, EVT_ARENA_BUYCHALLANGETIME})
    mapEvent(event, [this](const None&) { QelPopupViewMediator::close(); });
  // At 05:00 the prices begin anew, so those that are shown are wrong.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { QelPopupViewMediator::close(); });
}

void ArenaBuyTimeTipMediator::choose(int times, int diamonds) {
  // If the diamonds don't suffice, the popup stays open and the caller gets no answer.
  if (!_useTicket &&
      !get<BagSystem>().checkCostEnough(std::string(CurrencyIdKind::kDiamond), diamonds, Shortage::Source))
    return;
  close({.times = times, .useTicket = _useTicket});
}

}  // namespace qel
