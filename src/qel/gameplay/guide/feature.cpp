/*
 * Plugs the guide into the client: it starts the tutorials, registers the two views with their
 * layouts, and puts the entrance of the guide book on the home screen.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/guide/GuideBookSystem.h"
#include "qel/gameplay/guide/api.h"
#include "qel/gameplay/guide/controller/GuideSystem.h"
#include "qel/gameplay/guide/view/GuideBookMediator.h"
#include "qel/gameplay/guide/view/GuideNoticeMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {

void guide(Client& client) {
  // This system works from signals that its constructor subscribes to, so it must exist before the
  // first of them is sent.
  client.startWith<GuideSystem>();
  client.views().add<GuideNoticeMediator>(kGuideNoticeView, "asset/ui/GuideNoticeView.csb");
  client.views().add<GuideBookMediator>(kGuideBookView, "asset/ui/GuideBookView.csb").unlock = "Guide_Book";
  // The unlock key is the same as that of the view above; change both together, or the entrance
  // and the view unlock at different times.
  client.get<HomeEntrances>().add({.id = "guideBook",
                                   .place = HomeEntrance::Place::Left,
                                   .order = 900,
                                   .icon = "book",
                                   .name = "Unlock_Guide_Book_Name",
                                   .unlock = "Guide_Book",
                                   .open = [&client] { client.get<GuideBookSystem>().tryEnter(); },
                                   .hasNew = [&client] { return client.get<GuideBookSystem>().hasNew(); },
                                   .subtitle = {}});
}

}  // namespace qel::features
