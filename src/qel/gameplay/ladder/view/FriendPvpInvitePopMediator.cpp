/*
 * Fills the popup from an invitation and answers it through FriendPvpSystem. Yes accepts; No and a
 * tap beside the popup refuse. When the timer ends, it refuses only with main.today ticked and
 * otherwise just closes.
 */
#include "qel/gameplay/ladder/view/FriendPvpInvitePopMediator.h"

#include "engine/widgets/CheckBox.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void FriendPvpInvitePopMediator::enterWithData(const FriendPvpInvitation& invitation) {
  setText("main.title", text("FriendPvp_InviteTitle", Value::map({{"name", invitation.nickname}})));
  get<IconFactory>().showPlayer(child("main.head"), invitation.headImg, invitation.headFrame);
  _host = invitation.id;
  onTap("main.btn_yes", [this] {
    get<FriendPvpSystem>().requestAcceptInvitation(_host);
    close();
  });
  onTap("main.btn_no", [this] { refuse(); });
  // A second before the invitation ends, because the server takes no refusal after that.
  after(static_cast<float>(invitation.until - world().serverMillis()) / 1000 - 1,
        [this] { view().child<CheckBox>("main.today").on() ? refuse() : close(); });
}

// Reads the box only now and before close(), so the request carries its last state.
void FriendPvpInvitePopMediator::refuse() {
  get<FriendPvpSystem>().requestRefuseInvitation(_host, view().child<CheckBox>("main.today").on());
  close();
}

}  // namespace qel
