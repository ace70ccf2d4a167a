/*
 * Registers the three advice views with their layouts, and puts an entrance to the first of them
 * on the right side of the home screen.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/strong/view/GodStrategyMediator.h"
#include "qel/gameplay/strong/view/StrongDetailMediator.h"
#include "qel/gameplay/strong/view/StrongMediator.h"

namespace qel::features {

void strong(Client& client) {
  ViewRegistry& views = client.views();
  views.add<StrongMediator>(kStrongView, "asset/ui/StrongView.csb").unlock = "BeStronger_System";
  views.add<StrongDetailMediator>(kStrongDetailView, "asset/ui/StrongDetailView.csb");
  views.add<GodStrategyMediator>(kGodGuideWebView, "asset/ui/GodGuideWebView.csb");
  // Opening goes through tryEnter(), which checks the unlock itself and shows a tip instead of the
  // view if it's closed. The lambda holds `client` by reference, so the client must outlive the
  // entrance.
  client.get<HomeEntrances>().add({.id = "strong",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 950,
                                   .icon = "buff",
                                   .name = "BeStronger_Short",
                                   .unlock = "BeStronger_System",
                                   .open = [&client] { client.get<StrongSystem>().tryEnter(); },
                                   .hasNew = {},
                                   .subtitle = {}});
}

}  // namespace qel::features
