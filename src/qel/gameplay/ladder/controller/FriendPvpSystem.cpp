#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "protocol/live.h"
#include "qel/base/AlertView.h"
#include "qel/base/Breadcrumbs.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ToastManager.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"

namespace qel {

using namespace protocol::duel;

FriendPvpSystem::FriendPvpSystem(Client& client) : Actor(client) {
  _service.listen(kRoomBroadcast, [this](const Value& told) { onRoomChange(told); });
  _service.listen(kReceiveInvitation, [this](const Value& told) { onInvited(told); });
  _service.listen(kReceiveRefuse, [this](const Value& told) {
    _invited.erase(told["id"].text());
    showTip(text("FriendPvp_TIPS04"));
    dispatch(EVT_FRIENDPVP_INVITELIST_SUCC);
  });
  _service.listen(kKickedOut, [this](const Value&) {
    _room.clearData();
    showTip(text("FriendPvp_TIPS05"));
    dispatch(EVT_FRIENDPVP_KICKOUT);
  });
  mapEvent(EVT_RTPVP_BATTLE_MATCH, [this](const RTPVPMatch& match) {
    if (match.battleType != protocol::live::kLadderPvp && match.ticket == _room.getRoomId())
      get<RTPVPController>().show(match, [this](const BattleEnd&) { requestFinishBattle(); });
  });
}

void FriendPvpSystem::onRoomChange(const Value& told) {
  const auto op = static_cast<FriendPvpState>(told["op"].integer());
  const bool wasOutside = _room.getRoomId().empty(), host = isHost();
  if (op == FriendPvpState::kHostLeave || op == FriendPvpState::kHostKickOut || op == FriendPvpState::kGuestLeave)
    _room.clearData();
  if (op == FriendPvpState::kHostLeave) {
    showTip(text(host ? "FriendPvp_RoomGone" : "FriendPvp_TIPS08"));
    return dispatch(EVT_FRIENDPVP_KICKOUT);
  }
  _room.synchronize(told);
  // When this guest leaves again, he can be invited again, and so can others who came too late.
  if (op == FriendPvpState::kGuestEnter) _invited.clear();
  dispatch(EVT_FRIENDPVP_DATAUODATA);
  const bool seesRoom = client().scene().getTopViewName() == kFriendPvpView.name;
  // The guest may have begun something else since he was ready.
  if (op == FriendPvpState::kBattle) seesRoom || !isOccupied(client()) ? ask(kAckEnterBattle) : requestLeaveRoom();
  if (op == FriendPvpState::kPVPFaild) showTip(text("12304"));
  if (op != FriendPvpState::kGuestEnter || !wasOutside) return;
  if (told["type"].view() == protocol::live::kDateBattle) return enterChatDuel();
  // A player who waited in a room of his own sees the new one on the same screen.
  if (!isHost() && !seesRoom) push(kFriendPvpView);
}

/// An invitation from the chat was accepted: leads the player to the room of both, or leaves it when he is occupied. A
/// story goes on above the room.
void FriendPvpSystem::enterChatDuel() {
  if (isOccupied(client())) return requestLeaveRoom();
  get<ToastManager>().removeToast();
  showTip(text(isHost() ? "DateBattle_Tip3" : "DateBattle_Tip4"));
  _entering = client().stage().scheduler().every(1, [this](float) {
    // The next screen may be a fight that the player has just begun.
    if (isScreenChanging(client())) return;
    _entering.disconnect();
    if (_room.getRoomId().empty()) return;
    isOccupied(client()) ? requestLeaveRoom() : push(kFriendPvpView, {text("DateBattle_UI1")});
  });
}

void FriendPvpSystem::onInvited(const Value& told) {
  auto invitation = readFields<FriendPvpInvitation>(told);
  // It may have waited for a lost connection.
  invitation.until = told["at"].integer(world().serverMillis()) + inviteMillis();
  // What the player is doing may take longer than the invitation lasts.
  if (!mayInterrupt(client())) showTip(text("FriendPvp_InviteTitle", Value::map({{"name", invitation.nickname}})));
  checkInvitePop(invitation);
}

/// Shows one invitation of each host at a time. While the player is busy or has company in a room, invitations wait, as
/// long as there is time to answer. If the popup goes with its screen, without an answer, the player is asked again.
void FriendPvpSystem::checkInvitePop(const FriendPvpInvitation& invitation) {
  constexpr std::int64_t kTimeToAnswer = 5000;
  const std::string& host = invitation.id;
  if (world().serverMillis() + kTimeToAnswer > invitation.until) return;
  _waiting[host] = client().stage().scheduler().after(1, bind([this, invitation] { checkInvitePop(invitation); }));
  // Elsewhere the room may be one that the server has closed meanwhile.
  const bool hasCompany = client().scene().getTopViewName() == kFriendPvpView.name && !_room.getGuestInfo().id.empty();
  if (!mayInterrupt(client()) || hasCompany || !_questions[host].expired()) return;
  const auto question = std::make_shared<std::string>(host);
  _questions[host] = question;
  popup(kFriendPvpInvitePopView, invitation, [this, question](const None&) { _waiting.erase(*question); });
}

void FriendPvpSystem::tryEnter() {
  _service.ask(kCreateRoom, {}, [this](const Written<FriendPvp>& room) {
    _room.clearData();
    _room.synchronize(room);
    push(kFriendPvpView);
  });
}

std::int64_t FriendPvpSystem::inviteMillis() const {
  return world().config().constant("FriendPvp_InviteTime").integer() * 1000;
}

bool FriendPvpSystem::isInvited(const std::string& guest) const {
  const auto asked = _invited.find(guest);
  return asked != _invited.end() && world().serverMillis() - asked->second < inviteMillis();
}

void FriendPvpSystem::requestInviteFriend(const std::string& guest) {
  _invited[guest] = world().serverMillis();
  _service.ask(
      kInviteFriend, {guest}, [this](const Nothing&) { showTip(text("FriendPvp_TIPS03")); },
      [this, guest] {
        _invited.erase(guest);
        dispatch(EVT_FRIENDPVP_INVITELIST_SUCC);
      });
}

void FriendPvpSystem::requestInvitingList(InviteType type, Service::Waiting waiting) {
  // More than anybody has friends, or a club has members.
  constexpr int kEverybody = 100;
  const bool club = type == InviteType::kClub;
  _service.ask(
      kInvitingList, {club ? "club" : "friend", 1, kEverybody},
      [this, type, club](const Guests& told) {
        _room.clearInviteList();
        if (const auto& guests = club ? told.club : told.friends) _room.syncInviteList(guests->read(), type);
        dispatch(EVT_FRIENDPVP_INVITELIST_SUCC);
      },
      {}, waiting);
}

void FriendPvpSystem::requestAcceptInvitation(const std::string& host) {
  _room.clearData();
  // If the invitation is over, the player may still be in a room of his own.
  _service.ask(kAcceptInvitation, {host}, {}, [this] { requestRefreshRoom(); });
}

void FriendPvpSystem::requestRefuseInvitation(const std::string& host, bool today) {
  _service.ask(kRefuseInvitation, {host, today ? 1 : 0}, {}, {}, Service::Waiting::Hidden);
}

void FriendPvpSystem::requestBattleReady(bool ready) { ask(ready ? kBattleReady : kCancelReady); }
void FriendPvpSystem::requestKickOut() { ask(kKickOut); }
void FriendPvpSystem::requestBattleStart() { ask(kBattleStart); }

void FriendPvpSystem::requestHeartBeat() {
  _service.ask(
      kHeartBeat, {},
      // The server may have closed the player's place in the room, because he was silent for too long.
      [this](const Inside& told) {
        if (!told.inside && !_room.getRoomId().empty()) requestRefreshRoom();
      },
      {}, Service::Waiting::Hidden);
}

void FriendPvpSystem::requestLeaveRoom() {
  _room.clearData();
  // News that was still on its way may have brought the room back.
  _service.ask(kLeaveRoom, {}, [this](const Nothing&) { _room.clearData(); });
}

void FriendPvpSystem::requestRefreshRoom() {
  _service.ask(
      kRefreshRoom, {},
      [this](const Written<FriendPvp>& told) {
        const Value& room = told;
        const bool wasInside = !_room.getRoomId().empty();
        _room.clearData();
        if (room["op"].integer() == -1) {
          if (wasInside) showTip(text("FriendPvp_RoomGone"));
          return dispatch(EVT_FRIENDPVP_KICKOUT);
        }
        _room.synchronize(room);
        dispatch(EVT_FRIENDPVP_DATAUODATA);
      },
      {}, Service::Waiting::Hidden);
}

void FriendPvpSystem::comeBack() {
  _service.ask(
      kRefreshRoom, {},
      [this](const Written<FriendPvp>& told) {
        const Value& room = told;
        if (room["op"].integer() == -1 || !_room.getRoomId().empty()) return;
        _room.synchronize(room);
        room["fighting"].boolean() ? get<RTPVPController>().comeBack({}) : push(kFriendPvpView);
      },
      {}, Service::Waiting::Hidden);
}

void FriendPvpSystem::gotoFriendPvpView() {
  if (!_room.getRoomId().empty()) return leaveBattle(client(), Route::to(kFriendPvpView));
  // The room is gone, so going back must not lead to its screen.
  get<Breadcrumbs>().forgetFrom(kFriendPvpView.name);
  leaveBattle(client(), SystemKeeper(world()).isUnlock("RTPK_System") ? Route::to(kRTPvpEntranceView) : Route());
}

void FriendPvpSystem::stop() {
  requestLeaveRoom();
  gotoFriendPvpView();
}

// --- after the fight

void FriendPvpSystem::requestFinishBattle() {
  _service.ask(
      kFinishBattle, {},
      [this](const Written<FriendPvp>& told) {
        const Value& room = told;
        // The room may be empty by now, so the players are taken from the result.
        _room.synchronize(room["result"]);
        showResultView(readFields<RTPVPResult>(room["result"]), room["result"]["name"].text());
        _room.clearData();
        if (room["op"].integer() != -1) _room.synchronize(room);
      },
      bind([this] { gotoFriendPvpView(); }));
}

/// Shows who has won. A winner whose rival has given up or lost the connection is told so first.
void FriendPvpSystem::showResultView(const RTPVPResult& result, const std::string& winner) {
  const bool won = result.winner == client().roleId();
  const auto headOf = [this, &result](bool winners) {
    const FriendPvp::Person &host = _room.getHostInfo(), &guest = _room.getGuestInfo();
    return ((host.id == result.winner) == winners ? host : guest).headImg;
  };
  const FriendPvpEnd end{won, winner, headOf(true), headOf(false), _room.isFromChat()};
  if (!won) return popup(kFriendPvpLoseView, end);
  if (result.reason == "WIPE_OUT") return popup(kFriendPvpWinView, end);
  const std::string detail = result.detail.text();
  const char* why = detail == "disconnect" ? "RTPK_UI_69" : detail == "surrender" ? "RTPK_UI_70" : "RTPK_UI_73";
  popup(kAlertView, {.title = text("Tower_Text48"), .content = text(why), .sureBtn = true, .closeTime = 5},
        [this, end](const AlertAnswer&) { popup(kFriendPvpWinView, end); });
}

}  // namespace qel
