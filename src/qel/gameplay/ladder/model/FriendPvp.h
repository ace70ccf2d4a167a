#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "protocol/duel.h"
#include "protocol/live.h"

namespace qel {

using protocol::duel::FriendPvpState;

enum class InviteType : int { kFriend = 1, kClub = 2 };
enum class FPVPPlayerStatus : int { kOffline, kOnline, kBusy };

/// Somebody who may be asked to a duel.
struct FriendPvpRecord {
  std::string rid, nickName, headId, headFrameId;
  int level = 0, online = 1, playerState = 1;
  template <class F>
  void fields(F& f) {
    f("rid", rid), f("nickname", nickName), f("headImg", headId), f("headFrame", headFrameId), f("level", level);
    f("online", online), f("playerState", playerState);
  }
  FPVPPlayerStatus getStatus() const {
    if (online == 0) return FPVPPlayerStatus::kOffline;
    return playerState == 0 ? FPVPPlayerStatus::kBusy : FPVPPlayerStatus::kOnline;
  }
};

/// The room of a duel: the host, and the guest once somebody has come.
class FriendPvp {
 public:
  struct Person {
    std::string id, nickname, headImg, headFrame;
    bool host = false, ready = false;
    int level = 1;
    double combat = 0;
    FIELDS(id, nickname, headImg, headFrame, host, ready, level, combat)
  };

  /// Updates what `data` contains, and removes nobody.
  void synchronize(const Value& data) {
    if (data.contains("roomId")) _roomId = data["roomId"].text();
    if (data.contains("type")) _isFromChat = data["type"].view() == protocol::live::kDateBattle;
    if (data.contains("op")) _state = static_cast<FriendPvpState>(data["op"].integer());
    for (const Value& one : data["playerInfo"].items()) {
      const auto person = readFields<Person>(one);
      (person.host ? _host : _guest) = person;
    }
  }
  void clearData() { _roomId.clear(), _host = {}, _guest = {}; }

  const std::string& getRoomId() const { return _roomId; }
  const Person& getHostInfo() const { return _host; }
  const Person& getGuestInfo() const { return _guest; }
  FriendPvpState getState() const { return _state; }
  /// The next duel comes from an invitation in the chat, and brings rewards. Other duels bring none.
  bool isFromChat() const { return _isFromChat; }

  /// Adds players who can be invited, and updates known ones.
  void syncInviteList(const std::vector<FriendPvpRecord>& list, InviteType type) {
    for (const FriendPvpRecord& record : list) {
      auto& known = _invites[type];
      const auto same = std::ranges::find_if(known, [&](const auto& each) { return each.rid == record.rid; });
      if (same == known.end())
        known.push_back(record);
      else
        *same = record;
    }
  }
  void clearInviteList() { _invites.clear(); }
  const std::vector<FriendPvpRecord>& getInviteListByType(InviteType type) { return _invites[type]; }

 private:
  std::string _roomId;
  Person _host, _guest;
  FriendPvpState _state = FriendPvpState::kEnter;
  bool _isFromChat = false;
  std::map<InviteType, std::vector<FriendPvpRecord>> _invites;
};

}  // namespace qel
