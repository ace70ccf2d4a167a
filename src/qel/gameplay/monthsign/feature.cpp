/*
 * Plugs the monthly sign-in into the client: its service, its two popups and its entrance on the
 * home screen. The popup and the entrance hang on the same unlock, "Activity", which the service
 * also checks before it opens the popup by itself.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/monthsign/view/MonthSignInMediator.h"
#include "qel/gameplay/monthsign/view/MonthSignInRecTipsMediator.h"
#include "qel/gameplay/monthsign/view/ScratchCardWidget.h"

namespace qel::features {

void monthsign(Client& client) {
  // The service's constructor subscribes to the events that open the popup and follow the days, so
  // it has to exist before they come.
  client.startWith<MonthSignInSystem>();
  client.views().add<MonthSignInMediator>(kMonthSignInView, "asset/ui/MonthSignInView.csb").unlock = "Activity";
  client.views().add<MonthSignInRecTipsMediator>(kMonthSignInRecTipsView, "asset/ui/MonthSignInRecTipsView.csb",
                                                 {.code = "IR_Diamond", .amount = 50});
  client.get<HomeEntrances>().add({.id = "monthSign",
                                   .place = HomeEntrance::Place::Left,
                                   .order = 45,
                                   .icon = "windowLit",
                                   .name = "QianDao_Title",
                                   .unlock = "Activity",
                                   .open = [&client] { client.open(Route::to(kMonthSignInView)); },
                                   .hasNew =
                                       [&client] {
                                         // Either source is enough for the mark; the scratch card
                                         // is asked only when the sign-in itself has nothing to
                                         // give.
                                         return client.get<MonthSignInSystem>().getMonthSignModel().hasRewardToGet() ||
                                                ScratchCardWidget::isWaiting(client);
                                       },
                                   .subtitle = {}});
}

}  // namespace qel::features
