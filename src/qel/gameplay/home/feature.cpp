#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/view/HomeMediator.h"

namespace qel::features {

void home(Client& client) { client.views().add<HomeMediator>(kHomeView, "asset/ui/HomeView.csb"); }

}  // namespace qel::features
