#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/view/HomeMediator.h"
#include "qel/gameplay/home/view/MoreEntrancesMediator.h"
#include "qel/gameplay/home/view/NewFunctionMediator.h"

namespace qel::features {

void home(Client& client) {
  ViewRegistry& views = client.views();
  views.add<HomeMediator>(kHomeView, "asset/ui/HomeView.csb");
  views.add<MoreEntrancesMediator>(kMoreEntrancesView, "asset/ui/HomeMoreView.csb");
  views.add<NewFunctionMediator>(kNewFunctionView, "asset/ui/NewFunctionView.csb", {"Draw_Hero"});
}

}  // namespace qel::features
