#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "qel/gameplay/ladder/api.h"
#include "qel/gameplay/ladder/model/FriendPvp.h"
#include "qel/gameplay/ladder/service/FriendPvpService.h"

namespace qel {

/// The room has changed.
inline constexpr Event<> EVT_FRIENDPVP_DATAUODATA{"EVT_FRIENDPVP_DATAUODATA"};
/// The room is gone, or the host has removed the player from it.
inline constexpr Event<> EVT_FRIENDPVP_KICKOUT{"EVT_FRIENDPVP_KICKOUT"};
inline constexpr Event<> EVT_FRIENDPVP_INVITELIST_SUCC{"EVT_FRIENDPVP_INVITELIST_SUCC"};

/// The player who has sent an invitation to a duel.
struct FriendPvpInvitation {
  std::string id, nickname, headImg, headFrame;
  int level = 1;
  double combat = 0;
  // Until when it can be accepted, in server milliseconds.
  std::int64_t until = INT64_MAX;
  FIELDS(id, nickname, headImg, headFrame, level, combat, until)
};
struct FriendPvpEnd {
  bool won = false;
  // The winner's name.
  std::string winner;
  // Rows of "PlayerHead"
  std::string winnerHead, loserHead;
  // The duel came from an invitation in the chat, and has brought rewards.
  bool isFromChat = false;
  template <class F>
  void fields(F& f) {
    f("won", won), f("winner", winner), f("winnerHead", winnerHead), f("loserHead", loserHead);
    f("called", isFromChat);
  }
};
struct ShowFriendPvp {
  // The title of the screen; "" for the usual one.
  std::string title;
  FIELDS(title)
};
inline constexpr View<ShowFriendPvp> kFriendPvpView{"FriendPvpView"};
inline constexpr Popup<FriendPvpInvitation> kFriendPvpInvitePopView{"FriendPvpInvitePopView"};
inline constexpr Popup<FriendPvpEnd> kFriendPvpWinView{"FriendPvpWinView"};
inline constexpr Popup<FriendPvpEnd> kFriendPvpLoseView{"FriendPvpLoseView"};

/// Duels by invitation: the room, who can be asked, and the way into the fight and back.
class FriendPvpSystem : public Actor {
 public:
  explicit FriendPvpSystem(Client& client);

  FriendPvp& room() { return _room; }
  bool isHost() const { return _room.getHostInfo().id == client().roleId(); }

  /// Opens a room of the player's own, and shows it.
  void tryEnter();
  void requestInviteFriend(const std::string& guest);
  /// Whether the player has invited this guest, who may still answer.
  bool isInvited(const std::string& guest) const;
  void requestInvitingList(InviteType type, Service::Waiting waiting = Service::Waiting::Shown);
  void requestAcceptInvitation(const std::string& host);
  void requestRefuseInvitation(const std::string& host, bool today);
  void requestBattleReady(bool ready);
  void requestKickOut();
  void requestLeaveRoom();
  void requestBattleStart();
  /// Seconds between two heartbeats, which keep the player's place in the room.
  static constexpr float kHeartbeat = 10;
  void requestHeartBeat();
  /// Asks for the state of the room, after a lost connection.
  void requestRefreshRoom();
  /// Leads back into the room or the fight, after a restart of the client.
  void comeBack();
  /// Goes back to the room, or to the Ladder when the room is gone.
  void gotoFriendPvpView();
  /// Leaves the room, and goes to the Ladder.
  void stop();

 private:
  void onRoomChange(const Value& told);
  void enterChatDuel();
  /// How long an invitation stays open, in milliseconds.
  std::int64_t inviteMillis() const;
  void onInvited(const Value& told);
  void checkInvitePop(const FriendPvpInvitation& invitation);
  void requestFinishBattle();
  void showResultView(const RTPVPResult& result, const std::string& winner);
  void ask(const Ask<>& ask) { _service.ask(ask); }

  FriendPvpService& _service = get<FriendPvpService>();
  FriendPvp _room;
  // When the player has invited each guest, in server milliseconds.
  std::map<std::string, std::int64_t> _invited;
  // Look again after the invitations that the player hasn't answered yet, by host.
  std::map<std::string, Connection> _waiting;
  // The popups with invitations, by host. Each expires with its popup.
  std::map<std::string, std::weak_ptr<std::string>> _questions;
  // Leads the player into the room of a duel from the chat, a moment after he was told of it.
  Connection _entering;
};

}  // namespace qel
