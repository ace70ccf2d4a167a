/*
 * Runs the screen of club members: a paged list, the details of one chosen member beside it, and
 * two more tabs for applicants and invitations. The choice is kept as a role id and looked up
 * again in the club system's records, so it survives reloads and falls back to the first member
 * when it is gone. Buttons send requests through the club system, and the replies redraw the
 * details or restart the list. Events about the club, positions, the daily reset and red points
 * keep the open screen up to date.
 */
#include "qel/gameplay/club/view/ClubMembersMediator.h"

#include <utility>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Tab.h"
#include "engine/widgets/TableView.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/club/view/ClubViews.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/common/RewardWords.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

using namespace protocol::club;

void ClubMembersMediator::enterWithData() {
  _top = &showTopInfo(*this, "");
  addCardButtons();
  onTap("tools.btn_mail", [this] { popup(kClubMailTipView); });
  onTap("tools.btn_log", [this] { popup(kClubLogView); });
  onTap("tools.btn_rename", [this] { popup(kClubNameView, {}, [this](const None&) { showClub(); }); });
  onTap("tools.btn_leave", &ClubMembersMediator::leave);

  // A row without a loaded record empties the choice, and refresh then falls back to the first
  // member through showChosen.
  view().child<TableView>("wall.people.rows").onTap("", [this](int row) {
    const ClubMemberRecord* one = _clubs.getMemberRecordListOj().getRecordByRank(row);
    _chosen = one ? one->rid : "";
    refresh();
  });
  _list = &bindWidget<PagedList>(
      "wall.people",
      {.ask =
           [this](int first, int last, PagedList::PageLoaded came) {
             // The list gets the total number of records on success and nullopt on failure. The
             // details are redrawn in both cases.
             _clubs.requestMemberList(
                 first, last, bind([this, came](bool ok) {
                   came(ok ? std::optional(_clubs.getMemberRecordListOj().getRecordCount()) : std::nullopt);
                   showChosen();
                 }));
           },
       .fill = [this](Node& cell, int row) { fill(cell, row); },
       .fillOwn = {},
       .empty = {}});

  // Tabs are counted from 1 in this order: 1 members, 2 applicants, 3 invitations. showTab and
  // showClub rely on these numbers.
  _tabs = &bindWidget<TabBtnWidget>(
      "tabs", {.btnDatas = {{.tabText = text("Club_Members"), .picture = {}, .lock = {}, .redPointFunc = {}},
                            {.tabText = text("Club_Asking"),
                             .picture = {},
                             .lock = {},
                             .redPointFunc = [this] { return _clubs.hasApplicants(); }},
                            {.tabText = text("Club_Invite"), .picture = {}, .lock = {}, .redPointFunc = {}}},
               .onClickTab = [this](int tab) { showTab(tab); }});
  // This uses _top and _tabs, so both must be set before it runs.
  showClub();
  mapEvent(EVT_CLUB_REFRESHCLUBINFO_SUCC, &ClubMembersMediator::refresh);
  mapEvent(EVT_CLUB_PUSHPOSITIONCHANGE_SUCC, [this](const None&) { _list->restart(); });
  // On a new day every member can be cheered again.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { _list->restart(); });
  // The count at opening is the first value to compare with. std::exchange below stores the new
  // count and returns the old one, so going from 30 to 31 restarts the list, while a push that
  // leaves it at 30 only runs showClub.
  _members = _clubs.getClubInfoOj().playerCount;
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, [this](const None&) {
    const int members = _clubs.getClubInfoOj().playerCount;
    // A member has joined or left.
    if (std::exchange(_members, members) != members) _list->restart();
    showClub();
  });
}

/// Connects the buttons beside the details of the chosen member.
void ClubMembersMediator::addCardButtons() {
  onTap("wall.chosen.btn_write", [this] {
    if (const ClubMemberRecord* one = chosen()) popup(kChatTalkView, {.rid = one->rid, .nickname = one->nickname});
  });
  onTap("wall.chosen.btn_card", [this] {
    if (const ClubMemberRecord* one = chosen()) {
      // The card gets its own copy, so the two flags set for it don't change the record in the
      // member list.
      ClubMemberRecord card = *one;
      card.hasReport = card.blacklist = !card.isNeighbour;
      _clubs.showMember(std::move(card));
    }
  });
  onTap("wall.chosen.btn_cheer", [this] {
    // The id is captured by value, because the player may choose another member before the reply
    // comes. The cheer is then still marked on the one it was meant for.
    if (const ClubMemberRecord* one = chosen())
      _clubs.ask(kBoostPlayer, {.rid = one->rid}, bind([this, rid = one->rid](const Trained& now) {
                   if (now.rewards) tellGoods(*this, "Club_Pleased", now.rewards->read());
                   _clubs.getMemberRecordListOj().markCheered(rid);
                   refresh();
                 }));
  });
  // Works as a switch: an elite member becomes a plain member, and a member in another position
  // becomes elite.
  onTap("wall.chosen.lead.btn_position", [this] {
    if (const ClubMemberRecord* one = chosen())
      changePosition(one->position == ClubPosition::kElite ? ClubPosition::kMember : ClubPosition::kElite);
  });
  onTap("wall.chosen.lead.btn_kick", [this] {
    if (const ClubMemberRecord* one = chosen())
      askThenSend(text("Club_SendHomeAsk", Value::map({{"name", one->nickname}})), "Club_SendHome", kKickOut,
                  {.rid = one->rid});
  });
  // One button has two uses: the leader hands the club over, or the player asks to lead it
  // himself. changePosition tells them apart by comparing the chosen id with the player's own.
  onTap("wall.chosen.btn_key", [this] { changePosition(ClubPosition::kProprieter); });
}

/// Shows the club's name, and the tabs and buttons that the player's position allows. Both can change while the screen
/// is open.
void ClubMembersMediator::showClub() {
  const ClubInfo& info = _clubs.getClubInfoOj();
  _top->updateTitle(info.name);
  for (const int tab : {2, 3}) _tabs->getTab(tab).setVisible(info.mayAnswerApplicants());
  // If the player loses this right while tab 2 or 3 is open, he is sent back to the members, since
  // the tab he was on has just been hidden.
  if (!info.mayAnswerApplicants() && _tabs->selected() > 1) _tabs->selectTabByTag(1);
  child("tools.btn_mail").setVisible(info.isProprieter());
  child("tools.btn_rename").setVisible(info.isProprieter());
}

void ClubMembersMediator::showTab(int tab) {
  child("wall").setVisible(tab == 1);
  child("page").setVisible(tab != 1);
  child("tools").setVisible(tab == 1);
  // The members tab ends here. For the other two, the page is only put in place when the answer to
  // its request arrives.
  if (tab == 1) return _list->restart();
  if (tab == 2)
    _clubs.requestAuditList(1, 20, Service::Waiting::Shown,
                            bind([this](bool) { showPage("page", kClubAuditView).refreshView(); }));
  else
    _clubs.requestInviteList(bind([this] { showPage("page", kClubInvitationView).refreshView(); }));
}

// Draws one member's photograph. The tilt comes from the row number, so a row keeps it however
// often its cell is filled: row 1 gives 7 % 5 - 2 = 0, row 3 gives 21 % 5 - 2 = -1.
void ClubMembersMediator::fill(Node& cell, int row) {
  const ClubMemberRecord* one = _clubs.getMemberRecordListOj().getRecordByRank(row);
  if (!one) return;
  const bool chosen = one->rid == _chosen;
  // The chosen mark takes the place of the online mark, so the two are never shown together.
  cell.child("here").setVisible(one->online && !chosen);
  cell.child("chosen").setVisible(chosen);
  Node& photo = cell.child("photo");
  photo.setOpacity(one->online || chosen ? 255 : 170);
  // Each photograph is turned a little, by -2 to 2 degrees.
  photo.setRotation(static_cast<float>(row * 7 % 5 - 2));
  get<IconFactory>().showPlayer(photo.child("head"), one->headImg);
  photo.child("key").setVisible(one->position == ClubPosition::kProprieter);
  photo.child("keySmall").setVisible(one->position == ClubPosition::kElite);
  photo.child("paper").setVisible(one->isNeighbour);
  photo.child<Label>("sign.name").setText(one->nickname);
}

// Searches the loaded records for the chosen id and returns nullptr if it is empty or not among
// them. The pointer leads into the record list, so code that runs after a reply keeps a copy of
// the id instead.
const ClubMemberRecord* ClubMembersMediator::chosen() {
  for (const auto& [rank, record] : _clubs.getMemberRecordListOj().getList())
    if (record.rid == _chosen) return &record;
  return nullptr;
}

void ClubMembersMediator::refresh() {
  _list->reload(_clubs.getMemberRecordListOj().getRecordCount());
  showChosen();
}

void ClubMembersMediator::showChosen() {
  // The choice may be empty on opening, or its member may have left the list. The first member
  // then takes over, and the rows are reloaded so that fill can mark him. With no members at all
  // the choice stays empty and the details are hidden.
  if (!chosen()) {
    const ClubMemberRecord* first = _clubs.getMemberRecordListOj().getRecordByRank(1);
    _chosen = first ? first->rid : "";
    if (first) view().child<TableView>("wall.people.rows").reload();
  }
  const ClubMemberRecord* one = chosen();
  child("wall.chosen").setVisible(one != nullptr);
  if (!one) return;
  const ClubInfo& info = _clubs.getClubInfoOj();
  const bool self = one->rid == world().get<Player>().getRid();
  get<IconFactory>().showPlayer(child("wall.chosen.head"), one->headImg, one->headFrame);
  setText("wall.chosen.name", one->nickname);
  const std::int64_t away = world().get<TimeUtil>().now() - one->lastOnlineTime;
  // Three cases: online now, away for a known time, or a last online time of 0, which gets the
  // general text for being away.
  const std::string seen = one->online           ? text("Common_Online")
                           : one->lastOnlineTime ? _clubs.getTimeStr(away)
                                                 : text("Friend_Away");
  setText("wall.chosen.position", _clubs.getPositionName(one->position) + " · " + seen);
  setText("wall.chosen.combat", GameStyle::amountText(static_cast<std::int64_t>(one->combat)));
  setText("wall.chosen.gifts", text("Club_Gifts", Value::map({{"num", one->gifts}})));
  showCheers(one->rid);
  child("wall.chosen.btn_write").setVisible(!self && !one->isNeighbour);
  child("wall.chosen.btn_cheer").setVisible(!self && !one->cheered);
  // The leader and elite members may remove members of a lower position. Only the leader changes positions.
  const bool above = info.mayAnswerApplicants() && info.position < one->position;
  // A smaller position value ranks higher. The comparison is strict, so an elite member doesn't
  // get these buttons for another elite member or for himself.
  child("wall.chosen.lead").setVisible(above);
  child("wall.chosen.lead.btn_position").setVisible(info.isProprieter());
  setText("wall.chosen.lead.btn_position",
          text(one->position == ClubPosition::kElite ? "Club_MakeMember" : "Club_MakeHelper"));
  // In a club that a neighbour leads, the player may ask to become the leader.
  const bool asks = self && one->position != ClubPosition::kProprieter && info.proprieterRid.starts_with('n');
  child("wall.chosen.btn_key").setVisible((info.isProprieter() && !self && !one->isNeighbour) || asks);
  // The waiting time counts from the day the member joined and matters only when the player asks
  // for himself. changePosition tests it again before sending.
  const std::int64_t from = mayLeadClubFrom(world(), one->joined);
  const bool tooEarly = asks && from > world().get<TimeUtil>().now();
  view().child<Button>("wall.chosen.btn_key").setGray(tooEarly);
  setText("wall.chosen.btn_key",
          tooEarly ? text("Club_LeadFrom", Value::map({{"date", TimeUtil::localDate(dates::kDay, from)}}))
                   : text(asks ? "Club_AskLead" : "Club_HandOver"));
}

// Asks who has cheered this member. When the member changes, the old names are hidden at once; for
// the same member they stay until the new answer comes.
void ClubMembersMediator::showCheers(const std::string& rid) {
  if (std::exchange(_cheersOf, rid) != rid) child("wall.chosen.cheers").setVisible(false);
  _clubs.askQuietly(
      kTrainBoostInfo, {.rid = rid}, bind([this, rid](const CheeredBy& by) {
        // Answers can come late: if the player chose A and then B, the answer for A no longer
        // matches _chosen and is dropped.
        if (rid != _chosen) return;
        child("wall.chosen.cheers").setVisible(!by.cheered.empty());
        setText("wall.chosen.cheers", text("Club_CheeredBy", Value::map({{"names", _clubs.getNamesStr(by.cheered)}})));
      }));
}

// Takes one of three ways: asking to lead the club oneself, handing it over after a question, or
// changing another member's position without one.
void ClubMembersMediator::changePosition(ClubPosition position) {
  const ClubMemberRecord* one = chosen();
  if (!one) return;
  // Holds a copy of the id, so the request doesn't depend on the record once the question is open.
  const NewPosition params{one->rid, static_cast<int>(position)};
  const Value names = Value::map({{"name", one->nickname}, {"club", _clubs.getName()}});
  if (one->rid == world().get<Player>().getRid()) {
    if (mayLeadClubFrom(world(), one->joined) > world().get<TimeUtil>().now()) return showTip(text("20214"));
    // The last argument runs after the reply. If the player is the leader by then, no tip about
    // waiting is needed.
    return askThenSend(text("Club_AskLeadHint"), "Club_AskLead", kChangePosition, params, [this] {
      // The player may have to wait, because others can ask, too.
      if (!_clubs.getClubInfoOj().isProprieter()) showTip(text("Club_AskedLead"));
    });
  }
  if (position == ClubPosition::kProprieter)
    return askThenSend(text("Club_HandOverAsk", names), "Club_HandOver", kChangePosition, params);
  _clubs.ask(kChangePosition, params, bind([this](const ClubNow&) { _list->restart(); }));
}

void ClubMembersMediator::leave() {
  // When the last member leaves, the question and the button speak of closing the club, but the
  // request is the same. After the reply askThenSend restarts the list only if the player is still
  // in a club.
  const bool last = _clubs.getClubInfoOj().playerCount == 1;
  askThenSend(last ? text("Club_CloseAsk") : text("Club_LeaveAsk", Value::map({{"club", _clubs.getName()}})),
              last ? "Club_Close" : "Club_Leave", kQuitClub, {});
}

}  // namespace qel
