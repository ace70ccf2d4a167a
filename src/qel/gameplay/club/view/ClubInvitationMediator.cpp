/*
 * Shows players who can be invited into the club and sends invitations to one of them or to the
 * whole list. The records belong to the club system: a tap sends it a request together with a
 * callback, and the callback runs refreshView, which draws the rows again from those records.
 * refreshView itself requests nothing, so it can run whenever the records may have changed.
 */
#include "qel/gameplay/club/view/ClubInvitationMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/utils/Audio.h"

namespace qel {

void ClubInvitationMediator::enterWithData() {
  auto& rows = view().child<TableView>("main.parentTableView");
  // Looks the record up at the moment of the tap, because the list may have changed since the row
  // was drawn. A row without a record gives an empty id.
  const auto rid = [this](int row) {
    const ClubMemberRecord* record = _clubs.getInviteRecordListOj().getRecordByRank(row);
    return record ? record->rid : std::string();
  };
  const auto redraw = [this] { return bind([this] { refreshView(); }); };
  rows.onTap("answer.inviteBtn", [this, rid, redraw](int row) {
    if (hasFreePlace()) _clubs.requestInviteOne(rid(row), redraw());
  });
  rows.onTap("iconpanel", [this, rid](int row) {
    get<Audio>().play("Se_Click_Open_2");
    dispatch(EVT_SHOW_PLAYER_INFO, {.rid = rid(row), .showType = {}, .extraData = {}});
  });
  onTap("main.bottomnode.changeBtn", [this, redraw] { _clubs.requestInviteList(redraw(), true); });
  onTap("main.bottomnode.allInviteBtn", [this, redraw] {
    if (!hasFreePlace()) return;
    std::vector<std::string> rids;
    // Takes the ids from the records, not from the table's rows, so players who are scrolled out
    // of sight are invited too.
    for (const auto& [place, record] : _clubs.getInviteRecordListOj().getList()) rids.push_back(record.rid);
    _clubs.requestInviteAll(rids, redraw());
  });
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, &ClubInvitationMediator::refreshView);
}

// Has a side effect: if the club is full, it shows the tip itself. Callers therefore just stop on
// false, and it belongs in answers to taps, not in drawing code.
bool ClubInvitationMediator::hasFreePlace() {
  const bool full = _clubs.getClubInfoOj().isFull();
  if (full) showTip(text("ClubInvitation_Full1"));
  return !full;
}

void ClubInvitationMediator::refreshView() {
  const ClubRecordList& list = _clubs.getInviteRecordListOj();
  child("main.noPlayerLab").setVisible(!list.hasData());
  child("main.bottomnode.allInviteBtn").setVisible(list.hasData());
  // Other players can be offered only if there are more than one list holds. If the constant were
  // 10, the button would appear from a total of 11.
  child("main.bottomnode.changeBtn")
      .setVisible(list.invitationTotalNum > world().config().constant("Club_InviteNumber").integer());
  view()
      .child<TableView>("main.parentTableView")
      .show(
          static_cast<std::size_t>(list.getRecordCount()),
          [this](Node& row, int place) {
            // The list is read again for each row instead of being captured, so a row drawn later
            // shows the current record. Without a record the row is left as it is.
            if (const ClubMemberRecord* record = _clubs.getInviteRecordListOj().getRecordByRank(place))
              fill(row, *record);
          },
          true);
}

void ClubInvitationMediator::fill(Node& row, const ClubMemberRecord& record) {
  get<IconFactory>().showPlayer(row.child("iconpanel"), record.headImg, record.headFrame);
  row.child<Label>("playerName").setText(record.nickname);
  row.child("paper").setVisible(record.isNeighbour);
  row.child<Label>("playerlevellabel").setText(text("Friend_Level", Value::map({{"level", record.level}})));
  row.child<Label>("vipLevel").setText(record.vip > 0 ? "VIP " + std::to_string(record.vip) : "");
  row.child<Label>("combatlabel").setText(GameStyle::amountText(static_cast<std::int64_t>(record.combat)));
  // A rank of 0 means that the player has none, and reads "Common_None".
  row.child<Label>("rankLable")
      .setText(record.rank > 0 ? text("ArenaCurRank_Text", Value::map({{"rank", record.rank}})) : text("Common_None"));
  auto& state = row.child<Label>("stateLable");
  const std::int64_t away = world().get<TimeUtil>().now() - record.lastOnlineTime;
  // A lastOnlineTime of 0 means that the time is unknown. It needs its own text, because away
  // would then be as large as now() itself.
  state.setText(record.online           ? text("Common_Online")
                : record.lastOnlineTime ? _clubs.getTimeStr(away)
                                        : text("Friend_Away"));
  state.setStyle(Skin::text(record.online ? "small good left" : "small quiet left"));
  row.child("answer.inviteBtn").setVisible(!record.isInvited);
  row.child("answer.Image_invited").setVisible(record.isInvited);
}

}  // namespace qel
