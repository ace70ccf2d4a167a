#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/friends.h"
#include "qel/base/Actor.h"
#include "qel/base/Service.h"
#include "qel/gameplay/friends/model/Friend.h"

namespace qel {

/// The tabs of the friends' screen.
enum kFriendType { kGame = 1, kRecent = 2, kFind = 3, kApply = 4, kBlackList = 5 };

struct ShowFriends {
  int tabType = kGame;
  // A row of the tab's list, from 1; -1 for none.
  int selectFriendIndex = -1;
  // 2 opens the conversation with the selected player, 0 just the list.
  int subTabType = 0;
  // What the player could say in the first conversation, written in its input line.
  std::string placeholderText;
  // The role id of the friend whose doll is chosen; "" for the one at `selectFriendIndex`.
  std::string chosen;
  FIELDS(tabType, selectFriendIndex, subTabType, placeholderText, chosen)
};
inline constexpr Popup<ShowFriends> kFriendView{"friendView"};
/// Sends a friend request with a message.
inline constexpr Popup<Friend> kFriendAddPopView{"FriendAddPopView"};
/// Gives a friend a name that only the player sees.
inline constexpr Popup<Friend> kFriendRemarkView{"FriendRemarkView"};

/// Shows both teams before a duel, and lets the player change his own.
struct FriendPk {
  // The rival's card, as protocol/playerinfo.h describes it.
  Value record;
  FIELDS(record)
};
inline constexpr Popup<FriendPk> kFriendPkTeamView{"FriendPkTeamView"};

/// The player's friends, friend requests or gifts have changed, so lists of them should be asked for again.
inline constexpr Event<> EVT_FRIENDAPPLY_REFRESH{"EVT_FRIENDAPPLY_REFRESH"};
/// The player has sent a friend request.
inline constexpr Event<> EVT_FRIEND_ADD_SUCC{"EVT_FRIEND_ADD_SUCC"};
/// The player has blocked somebody. The value is the role id.
inline constexpr Event<std::string> EVT_FRIEND_IGNORED{"EVT_FRIEND_IGNORED"};
/// The player has unblocked somebody. The value is the role id.
inline constexpr Event<std::string> EVT_FRIEND_FORGIVEN{"EVT_FRIEND_FORGIVEN"};

/// The player's friends, the players met lately, the friend requests and the blocked players.
class FriendSystem : public Actor {
 public:
  explicit FriendSystem(Client& client);
  using Done = std::function<void()>;

  const std::vector<Friend>& list(int tabType) const { return _lists[tabType]; }
  int getFriendApplyCount() const;
  /// Friend requests by the player that have no answer yet.
  int getAskedCount() const { return _asked; }
  /// Whether friend requests have come since the player last looked at them.
  bool getHasNewApplyFriends() const { return _newApplies; }
  void setHasNewApplyFriends(bool has) { _newApplies = has; }
  /// Whether there are friend requests or unread messages.
  bool hasRedPoint() const;
  bool hasUnread() const;
  std::string getRecommendMessage(const std::string& type, const std::string& factor) const;

  void requestFriends(Done done = {}, Service::Waiting waiting = Service::Waiting::Shown);
  void requestFind(const std::string& name, Done done);
  /// Loads some blocked players, beginning with number `start`, from 1. With 1 they replace the list, otherwise they
  /// are appended.
  void requestFriendBlackList(int start, int count, Done done);
  bool hasMoreBlocked() const { return _lists[kBlackList].size() < _blocked; }
  void requestAddFriend(const std::string& rid, const std::string& message);
  void requestAnswer(const std::string& rid, bool yes);
  void requestRemoveFriend(const std::string& rid);
  /// Gives a friend a name that only the player sees. An empty `remark` removes the name.
  void requestRemark(const std::string& rid, const std::string& remark, Done done = {});
  void requestAddToBlacklist(const std::string& rid, const std::string& nickname, Done done = {});
  void requestRemoveFromBlacklist(const std::string& rid, const std::string& nickname, Done done = {});
  /// Asks the player for confirmation, then blocks somebody, or unblocks him if `isBlack`.
  void askAboutBlacklist(const std::string& rid, const std::string& nickname, bool isBlack, Done done);
  void requestSimpleFriendInfo(const std::string& rid, std::function<void(const protocol::friends::Friendship&)> done);
  /// Sends gifts to these friends, or takes theirs when `give` is false.
  void requestGifts(const std::vector<std::string>& rids, bool give);
  /// Lets the main teams of both players fight a duel, and shows it as a replay that leads to `back`. A duel costs
  /// nothing.
  void requestFriendPk(const std::string& rid, Route back = {});

  /// Puts somebody at the top of the players met lately.
  void addRecentFriend(const Value& playerData);
  void addRecentFriend(Friend met);
  /// Sets how many private messages of somebody the player has not read.
  void setUnread(const std::string& rid, int count);
  /// Opens the friends' screen, or tells why it is still locked.
  void tryEnter(const ShowFriends& data = {});

 private:
  /// Replaces the list of a tab by these cards, or appends them to it.
  void storeCards(int tabType, const Value& cards, bool append = false);
  /// Sets the name that the player gave `met` as a friend, so that every list shows it.
  void copyRemark(Friend& met) const;
  // One list for each tab, by kFriendType.
  std::vector<Friend> _lists[6];
  // The number of blocked players on the server, of which the list may have only some.
  std::size_t _blocked = 0;
  bool _newApplies = false;
  // The number of friend requests to the player, and of those by him that have no answer yet.
  int _applies = 0, _asked = 0;
};

}  // namespace qel
