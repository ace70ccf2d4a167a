#include "qel/gameplay/ladder/view/FriendPvpInvitePopMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/CheckBox.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void FriendPvpInvitePopMediator::enterWithData(const FriendPvpInvitation& invitation) {
  setText("main.title", text("FriendPvp_InviteTitle", Value::map({{"name", invitation.nickname}})));
  get<IconFactory>().showPlayer(child("main.head"), invitation.headImg, invitation.headFrame);
  onTap("main.btn_yes", [this, id = invitation.id] {
    get<FriendPvpSystem>().requestAcceptInvitation(id);
    close();
  });
  onTap("main.btn_no", [this, id = invitation.id] {
    get<FriendPvpSystem>().requestRefuseInvitation(id, view().child<CheckBox>("main.today").on());
    close();
  });
  after(static_cast<float>(world().config().constant("FriendPvp_InviteTime").number()), [this] { close(); });
}

}  // namespace qel
