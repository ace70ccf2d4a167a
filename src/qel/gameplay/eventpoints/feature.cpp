/*
 * Registers the three popups of the event points, each with its mediator, layout and a data value,
 * and has the service created at the start.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/eventpoints/view/DescRewardMediator.h"
#include "qel/gameplay/eventpoints/view/EventPointsGetBuffMediator.h"
#include "qel/gameplay/eventpoints/view/EventPointsTimerMediator.h"

namespace qel::features {

void eventpoints(Client& client) {
  // The service subscribes to EVT_VIEW_SHOWN in its constructor, so it must exist before the first
  // view that should get event points.
  client.atStart([](Client& started) { started.get<EventPointsSystem>(); });
  ViewRegistry& views = client.views();
  views.add<DescRewardMediator>(kDescRewardView, "asset/ui/DescRewardView.csb", {"EP_Sock", "EP_Sock_Text"});
  views.add<EventPointsTimerMediator>(kEventPointsTimerView, "asset/ui/EventPointsTimerView.csb",
                                      {"StageEPPot_Text3", client.clock().wallMillis() / 1000 + 5000});
  views.add<EventPointsGetBuffMediator>(kEventPointsGetBuffView, "asset/ui/EventPointsGetBuffView.csb",
                                        {"EP_Buff_Sock"});
}

}  // namespace qel::features
