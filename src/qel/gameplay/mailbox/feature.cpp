/*
 * Hooks the mailbox into the client: a listener that asks for the unread count, an entrance on the
 * home view, and the mailbox view itself. All three depend on the unlock key "MailBox_System", and
 * the entrance shows news while the count in MailboxModel is above 0.
 */
#include "qel/base/Events.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/mailbox/api.h"
#include "qel/gameplay/mailbox/view/MailboxMediator.h"

namespace qel::features {

void mailbox(Client& client) {
  client.atStart([](Client& started) {
    auto& mails = started.get<MailboxSystem>();
    mails.mapEvent<ViewShown>(EVT_VIEW_SHOWN, [&mails](const ViewShown& shown) {
      // Showings flagged `again` are skipped, so returning to the home view sends no further
      // request.
      if (shown.view == kHomeView.name && !shown.again && SystemKeeper(mails.world()).isUnlock("MailBox_System"))
        mails.requestUnreadMailCount();
    });
  });
  client.get<HomeEntrances>().add(
      {.id = "mailbox",
       .place = HomeEntrance::Place::Left,
       .order = 30,
       .icon = "letter",
       .name = "Mail_UI1",
       .unlock = "MailBox_System",
       .open = [&client] { client.get<MailboxSystem>().push(kMailboxView); },
       .hasNew = [&client] { return client.get<MailboxSystem>().getMailboxModel().getUnreadCnt() > 0; },
       .subtitle = {}});
  client.views().add<MailboxMediator>(kMailboxView, "asset/ui/MailboxView.csb").unlock = "MailBox_System";
}

}  // namespace qel::features
