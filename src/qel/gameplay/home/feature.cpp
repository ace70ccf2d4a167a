/*
 * Registers the views of the home feature with their layouts, and prepares sample data for the
 * popup with more entrances.
 */
#include <algorithm>

#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/view/HomeMediator.h"
#include "qel/gameplay/home/view/MoreEntrancesMediator.h"
#include "qel/gameplay/home/view/NewFunctionMediator.h"

namespace qel::features {

void home(Client& client) {
  ViewRegistry& views = client.views();
  views.add<HomeMediator>(kHomeView, "asset/ui/HomeView.csb");
  ViewInfo& more = views.add<MoreEntrancesMediator>(kMoreEntrancesView, "asset/ui/HomeMoreView.csb");
  // Only at the start, when all features have added their entrances.
  client.atStart([&more](Client& started) {
    auto some = started.get<HomeEntrances>().at(HomeEntrance::Place::Right);
    // The minimum keeps resize() from padding a short list with null pointers: six entrances
    // become four, but two stay two.
    some.resize(std::min<std::size_t>(some.size(), 4));
    more.sample = Payload::of(MoreEntrances{.entrances = std::move(some)});
  });
  views.add<NewFunctionMediator>(kNewFunctionView, "asset/ui/NewFunctionView.csb", {"Draw_Hero"});
}

}  // namespace qel::features
