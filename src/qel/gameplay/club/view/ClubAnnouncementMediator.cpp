/*
 * Fills the notice popup from the club's info and marks the notice as seen as soon as it opens.
 */
#include "qel/gameplay/club/view/ClubAnnouncementMediator.h"

#include "qel/gameplay/club/api.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

void ClubAnnouncementMediator::enterWithData() {
  ClubInfo& info = get<ClubSystem>().getClubInfoOj();
  info.hasNewManifesto = false;
  setText("main.Text_content", info.manifesto);
  setText("main.Text_tail", text("ClubBoard_Text4", Value::map({{"name", info.proprieterName}})));
  const auto open = SystemKeeper(world()).isUnlock("Club_Announce");
  // Only the leader is told that Club_Announce is still locked.
  child("main.Text_locked").setVisible(info.isProprieter() && !open);
  setText("main.Text_locked", open.tip);
  onTap("main.Button_back", [this] { close(); });
}

}  // namespace qel
