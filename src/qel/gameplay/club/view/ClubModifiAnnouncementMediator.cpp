/*
 * Shows the club's notice in an edit box that only the leader can change, and closes on
 * confirmation without waiting for an answer.
 */
#include "qel/gameplay/club/view/ClubModifiAnnouncementMediator.h"

#include "engine/widgets/EditBox.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

void ClubModifiAnnouncementMediator::enterWithData() {
  const ClubInfo& info = get<ClubSystem>().getClubInfoOj();
  auto& field = view().child<EditBox>("main.exit_box");
  field.setText(info.manifesto);
  field.setTouchable(info.isProprieter());
  // The present notice is passed along with the field and the button it concerns.
  refuseBadWords(*this, field, child("main.btn_ok"), "Input_Tip1", info.manifesto);
  onTap("main.btn_welcome", [this] { popup(kClubWelcomeView); });
  onTap("main.btn_ok", [this, &field] {
    get<ClubSystem>().requestModifiAnnouncement(field.text());
    close();
  });
}

}  // namespace qel
