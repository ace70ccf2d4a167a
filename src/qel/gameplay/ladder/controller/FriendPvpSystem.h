#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "qel/gameplay/ladder/api.h"
#include "qel/gameplay/ladder/model/FriendPvp.h"
#include "qel/gameplay/ladder/service/FriendPvpService.h"

namespace qel {

/// The room has changed.
inline constexpr Event<> EVT_FRIENDPVP_DATAUODATA{"EVT_FRIENDPVP_DATAUODATA"};
/// The room is gone, or the player was shown out.
inline constexpr Event<> EVT_FRIENDPVP_KICKOUT{"EVT_FRIENDPVP_KICKOUT"};
inline constexpr Event<> EVT_FRIENDPVP_INVITELIST_SUCC{"EVT_FRIENDPVP_INVITELIST_SUCC"};

/// Who wants a duel.
struct FriendPvpInvitation {
  std::string id, nickname, headImg, headFrame;
  int level = 1;
  double combat = 0;
  FIELDS(id, nickname, headImg, headFrame, level, combat)
};
struct FriendPvpEnd {
  bool won = false;
  // His name
  std::string winner;
  // Rows of "PlayerHead"
  std::string winnerHead, loserHead;
  // In the chat: it has paid.
  bool called = false;
  FIELDS(won, winner, winnerHead, loserHead, called)
};
struct ShowFriendPvp {
  // "" for that of the room's duels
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
  /// The friend was invited, and may still answer.
  bool isAsked(const std::string& guest) const;
  void requestInvitingList(InviteType type, Service::Waiting waiting = Service::Waiting::Shown);
  void requestAcceptInvitation(const std::string& host);
  void requestRefuseInvitation(const std::string& host, bool today);
  void requestBattleReady(bool ready);
  void requestKickOut();
  void requestLeaveRoom();
  void requestBattleStart();
  /// Whoever waits in the room, or will come back to it, says so every few seconds.
  static constexpr float kHeartbeat = 10;
  void requestHeartBeat();
  /// After a lost line: what has become of the room.
  void requestRefreshRoom();
  /// Back into the room, or the fight, that a restart has torn the player out of.
  void comeBack();
  /// Back to the room, or to wherever duels begin when there is none any more.
  void gotoFriendPvpView();
  /// Out of the room, too.
  void stop();

 private:
  void takeBroadcast(const Value& told);
  bool isOccupied() const;
  void meet();
  /// How long a question hangs there.
  std::int64_t inviteMillis() const;
  void checkInvitePop(const FriendPvpInvitation& invitation);
  void requestFinishBattle();
  void showResultView(const RTPVPResult& result, const std::string& winner);
  void ask(const Ask<>& ask) { _service.ask(ask); }

  FriendPvpService& _service = get<FriendPvpService>();
  FriendPvp _room;
  // When, server ms
  std::map<std::string, std::int64_t> _asked;
  // Inviters whose question hangs on the screen, and until when at most: server ms
  std::map<std::string, std::int64_t> _shown;
  Connection _soon;
};

}  // namespace qel
