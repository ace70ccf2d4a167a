/*
 * Shows the duel room that FriendPvpSystem holds and turns taps into requests to it. The room
 * isn't copied here: a request goes out, an event comes back, and refresh() or showList() reads
 * _system.room() again. A periodic heartbeat also renews the list of players while it is visible.
 * An empty room id on entering or resuming closes the view.
 */
#include "qel/gameplay/ladder/view/FriendPvpMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/AlertView.h"
#include "qel/base/Breadcrumbs.h"
#include "qel/base/Events.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/friends/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

void FriendPvpMediator::enterWithData(const ShowFriendPvp& data) {
  showTopInfo(*this, !data.title.empty()           ? data.title
                     : _system.room().isFromChat() ? text("DateBattle_UI1")
                                                   : text("FriendPvp_Title"));
  // Has to exist before refresh(), which may call showList(), and that reads _tabs->selected().
  // The number of a tab is cast to InviteType, so the tabs have to follow that enum.
  _tabs = &autoManageObject(std::make_unique<TabController>(
      client(), std::vector<Node*>{&child("main.invite.tab_friend"), &child("main.invite.tab_club")}, [this](int tab) {
        _system.requestInvitingList(static_cast<InviteType>(tab));
        return true;
      }));
  onTap("main.invite.card.nobody.btn_find", [this] { get<FriendSystem>().tryEnter({.tabType = kFind}); });
  onTap("main.btn_kick", [this] { _system.requestKickOut(); });
  // One button for both sides: the host starts the fight, while a guest switches his readiness, so
  // a tap when ready takes it back.
  onTap("main.btn_fight", [this] {
    if (_system.isHost()) return _system.requestBattleStart();
    _system.requestBattleReady(!_system.room().getGuestInfo().ready);
  });
  mapEvent(EVT_FRIENDPVP_DATAUODATA, [this](const auto&) { refresh(); });
  mapEvent(EVT_FRIENDPVP_INVITELIST_SUCC, [this](const auto&) { showList(); });
  mapEvent(EVT_FRIENDPVP_KICKOUT, [this](const auto&) { dismiss(); });
  // Events may have been missed while the connection was down, so the room is asked for anew.
  mapEvent(EVT_RECONNECTION_SUCC, [this](const auto&) { _system.requestRefreshRoom(); });
  askEvery(FriendPvpSystem::kHeartbeat, [this] {
    _system.requestHeartBeat();
    // Players in the list may have come online meanwhile, or may be invited again.
    if (child("main.invite").visible())
      _system.requestInvitingList(static_cast<InviteType>(_tabs->selected()), Service::Waiting::Hidden);
  });
  refresh();
  if (_system.isHost()) _tabs->selectTabByTag(static_cast<int>(InviteType::kFriend));
  // The room may have closed while the curtains did, before anybody listened.
  if (_system.room().getRoomId().empty()) after(0, [this] { dismiss(); });
}

// Tells the server before closing. The bare calls of dismiss() elsewhere are for a room that the
// player is out of already.
void FriendPvpMediator::onBack() {
  _system.requestLeaveRoom();
  dismiss();
}

/// The player may have left this room by accepting an invitation to another one.
void FriendPvpMediator::resumeWithData(const Payload&) {
  if (_system.room().getRoomId().empty()) dismiss();
}

// Derives what is visible from who is in the room. A host alone sees the empty chair and the list;
// with a guest he gets the kick button, and the fight button once the guest is ready. A guest has
// the fight button at once, to switch his readiness.
void FriendPvpMediator::refresh() {
  const FriendPvp& room = _system.room();
  const FriendPvp::Person& guest = room.getGuestInfo();
  const bool host = _system.isHost(), full = !guest.id.empty();
  showPerson("host", room.getHostInfo(), false);
  showPerson("guest", guest, true);
  child("scene.chair").setVisible(!full);
  // Whoever has just left the room can be invited again.
  if (host && !full && !child("main.invite").visible()) showList();
  // Comes after the check above, which needs the old visibility to see that the list is about to
  // appear.
  child("main.invite").setVisible(host && !full);
  child("main.ready").setVisible(guest.ready);
  child("main.btn_kick").setVisible(host && full);
  child("main.btn_fight").setVisible(full && (!host || guest.ready));
  // The constant holds the id of a row in RTPKRule, and that row's Desc is the key of the text.
  const char* rule = room.isFromChat() ? "DateBattle_RTPKRule" : "RTPK_FriendFightRule";
  setText("main.how.text",
          text(world().config().row<"RTPKRule">(world().config().constant(rule).view())["Desc"].view()));
  setText("main.btn_fight.name", text(host          ? "FriendPvp_Start"
                                      : guest.ready ? "FriendPvp_NotReady"
                                                    : "FriendPvp_UI11"));
}

// An empty id means a free place: the figure is hidden and the name says so. The place "guest"
// stands for the nodes scene.guest and main.guest_name.
void FriendPvpMediator::showPerson(const char* place, const FriendPvp::Person& person, bool mirrored) {
  Node& node = child(std::string("scene.") + place);
  node.setVisible(!person.id.empty());
  if (!person.id.empty()) standOn(world(), node, person.headImg, 1, mirrored);
  setText(std::string("main.") + place + "_name.name",
          person.id.empty() ? text("FriendPvp_EmptyChair") : person.nickname);
}

void FriendPvpMediator::showList() {
  Node& list = view().child<ScrollView>("main.invite.card.tableview").content();
  list.removeChildren();
  const auto& people = _system.room().getInviteListByType(static_cast<InviteType>(_tabs->selected()));
  const bool club = _tabs->selected() == static_cast<int>(InviteType::kClub);
  child("main.invite.card.nobody").setVisible(people.empty());
  setText("main.invite.card.nobody.text", text(club ? "FriendPvp_NoClub" : "FriendPvp_NoFriends"));
  child("main.invite.card.nobody.btn_find").setVisible(!club);
  for (const FriendPvpRecord& one : people) {
    Node& cell = list.add(child("cell").clone());
    get<IconFactory>().showPlayer(cell.child("head"), one.headId, one.headFrameId);
    cell.child<Label>("name").setText(one.nickName);
    const FPVPPlayerStatus status = one.getStatus();
    // A free player has the ask button until he is invited, then only the text. One who isn't free
    // is grey and has the team button.
    const bool free = status == FPVPPlayerStatus::kOnline;
    const bool asked = _system.isInvited(one.rid);
    cell.child("btn_ask").setVisible(free && !asked);
    cell.child("btn_team").setVisible(!free);
    cell.child<Label>("state").setText(text(free && asked                       ? "FriendPvp_Asked"
                                            : free                              ? "Friend_Here"
                                            : status == FPVPPlayerStatus::kBusy ? "FriendPvp_Busy"
                                                                                : "FriendPvp_Away"));
    cell.child("head").setGray(!free).setOpacity(free ? 255 : 130);
    // Keeps a copy of the record, because the list that `one` refers to may be replaced before the
    // tap.
    onTap(cell.child("btn_team"), [this, one] { offerTeam(one); });
    onTap(cell.child("btn_ask"), [this, rid = one.rid] {
      _system.requestInviteFriend(rid);
      // Rebuilding the list removes the tapped cell, so it waits until this handler has returned.
      after(0, [this] { showList(); });
    });
  }
}

/// Offers a fight against the team of a player who can't come. The computer plays that team.
void FriendPvpMediator::offerTeam(const FriendPvpRecord& away) {
  popup(kAlertView,
        {.title = text("FriendPvp_Title"),
         .content = text("FriendPvp_TeamPlays", Value::map({{"name", away.nickName}})),
         .okText = text("FriendPvp_FightTeam"),
         .sureBtn = true,
         .cancelBtn = true},
        [this, rid = away.rid](const AlertAnswer& answer) {
          if (answer.response != AlertResponse::kOK) return;
          // The player leaves the room, so the fight leads back to the screen below it.
          const QelSceneMediator& scene = client().scene();
          // Looked up before onBack() closes this view. If there is none, the fight leads back to
          // kHomeView.
          const QelAreaViewMediator* below = scene.getViewAtIndex(scene.getViewStackSize() - 1);
          onBack();
          get<FriendSystem>().requestFriendPk(rid, below ? routeTo(*below) : Route::to(kHomeView));
        });
}

}  // namespace qel
