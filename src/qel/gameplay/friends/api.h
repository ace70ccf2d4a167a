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
  int selectFriendIndex = -1;
  int subTabType = 0;
  // In an empty message.
  std::string placeholderText;
  FIELDS(tabType, selectFriendIndex, subTabType, placeholderText)
};
inline constexpr Popup<ShowFriends> kFriendView{"friendView"};
/// Asks somebody to be friends, with some words.
inline constexpr Popup<Friend> kFriendAddPopView{"FriendAddPopView"};
/// Gives a friend a name that only the player sees.
inline constexpr Popup<Friend> kFriendRemarkView{"FriendRemarkView"};

/// Both teams before a duel, with the way to change the own one.
struct FriendPk {
  // The rival's card, as protocol/playerinfo.h describes it.
  Value record;
  FIELDS(record)
};
inline constexpr Popup<FriendPk> kFriendPkTeamView{"FriendPkTeamView"};

inline constexpr Event<> EVT_FRIENDAPPLY_REFRESH{"EVT_FRIENDAPPLY_REFRESH"};
inline constexpr Event<> EVT_FRIEND_ADD_SUCC{"EVT_FRIEND_ADD_SUCC"};
/// Whom the player wants to hear no more: the role id.
inline constexpr Event<std::string> EVT_FRIEND_IGNORED{"EVT_FRIEND_IGNORED"};
/// Whom he listens to again.
inline constexpr Event<std::string> EVT_FRIEND_FORGIVEN{"EVT_FRIEND_FORGIVEN"};

/// Friends, people met lately, applications, and those who are not spoken to.
class FriendSystem : public Actor {
 public:
  explicit FriendSystem(Client& client);
  using Done = std::function<void()>;

  const std::vector<Friend>& list(int tabType) const { return _lists[tabType]; }
  int getFriendApplyCount() const;
  /// So many have not answered yet whom the player has asked.
  int getAskedCount() const { return _asked; }
  /// Of those who ask, some are new since the player last looked.
  bool getHasNewApplyFriends() const { return _newApplies; }
  void setHasNewApplyFriends(bool has) { _newApplies = has; }
  /// Somebody asks, or has written.
  bool hasRedPoint() const;
  bool hasUnread() const;
  std::string getRecommendMessage(const std::string& type, const std::string& factor) const;

  void requestFriends(Done done = {}, Service::Waiting waiting = Service::Waiting::Shown);
  void requestFind(const std::string& name, Done done);
  /// The first page begins the list anew, others follow on what is there.
  void requestFriendBlackList(int start, int count, Done done);
  bool hasMoreBlocked() const { return _lists[kBlackList].size() < _blocked; }
  void requestAddFriend(const std::string& rid, const std::string& message);
  void requestAnswer(const std::string& rid, bool yes);
  void requestRemoveFriend(const std::string& rid);
  /// An empty one takes the name away again.
  void requestRemark(const std::string& rid, const std::string& remark, Done done = {});
  void requestAddToBlacklist(const std::string& rid, const std::string& nickname, Done done = {});
  void requestRemoveFromBlacklist(const std::string& rid, const std::string& nickname, Done done = {});
  /// Asks the player first, then does what he has not done yet: ignores somebody, or forgives.
  void askAboutBlacklist(const std::string& rid, const std::string& nickname, bool isBlack, Done done);
  void requestSimpleFriendInfo(const std::string& rid, std::function<void(const protocol::friends::Bond&)> done);
  void requestGifts(const std::vector<std::string>& rids, bool give);
  /// A duel of both main teams, shown from its records. It costs nothing and changes nothing.
  void requestFriendPk(const std::string& rid, Route back = {});

  /// The first of those met lately from now on.
  void addRecentFriend(const Value& playerData);
  void addRecentFriend(Friend met);
  /// How many private words of somebody the player has not read.
  void setUnread(const std::string& rid, int count);
  void tryEnter(const ShowFriends& data = {});

 private:
  void take(int tabType, const Value& cards, bool more = false);
  /// Friends keep the names that the player gave them, wherever they are listed.
  void nickname(Friend& met) const;
  // By tab
  std::vector<Friend> _lists[6];
  // On the server
  std::size_t _blocked = 0;
  bool _newApplies = false;
  int _applies = 0, _asked = 0;
};

}  // namespace qel
