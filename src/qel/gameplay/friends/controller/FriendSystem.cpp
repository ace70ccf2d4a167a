/*
 * Keeps the lists of the friends' screen and carries the player's actions to the server through
 * FriendService. Answers with cards go through storeCards() into the list of their tab. Actions
 * that change a friendship mostly leave the lists alone and dispatch an event, after which the
 * views ask for the lists again. The players met lately are different: addRecentFriend() builds
 * that list here, and requestFriends() only updates its cards. Names that the player gave come
 * from the list of friends and are copied to the players met lately.
 */
#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/friends/api.h"
#include "qel/gameplay/friends/service/FriendService.h"

namespace qel {

using namespace protocol::friends;

FriendSystem::FriendSystem(Client& client) : Actor(client) {
  keep(world().get<PlayerSync>().onChange("friendInfo", [this](const Value& info) {
    // A change without a count leaves both the number and the mark for new requests as they are.
    if (!info.contains("applyCount")) return;
    const int count = info["applyCount"].asInt();
    // A rise from 2 to 3 sets the mark. A fall from 3 to 2 keeps it as it was, and 0 clears it,
    // since nothing is left to look at.
    _newApplies = count > 0 && (_newApplies || count > _applies);
    _applies = count;
  }));
  get<FriendService>().listenFriends([this](const Value&) {
    dispatch(EVT_FRIENDAPPLY_REFRESH);
    dispatch(EVT_REDPOINT_REFRESH);
  });
}

int FriendSystem::getFriendApplyCount() const { return _applies; }

// Open requests are enough for the red point, so it stays after the player has looked at them,
// until they are gone.
bool FriendSystem::hasRedPoint() const { return _newApplies || _applies > 0 || hasUnread(); }

bool FriendSystem::hasUnread() const {
  return std::ranges::any_of(_lists[kRecent], [](const Friend& one) { return one.unReadMsgCount > 0; });
}

// A player who is not in the list is left out, so he has to be added with addRecentFriend() before
// his count can be set. The red point is refreshed in either case.
void FriendSystem::setUnread(const std::string& rid, int count) {
  for (Friend& one : _lists[kRecent])
    if (one.rid == rid) one.unReadMsgCount = count;
  dispatch(EVT_REDPOINT_REFRESH);
}

std::string FriendSystem::getRecommendMessage(const std::string& type, const std::string&) const {
  return text(type == "Level" ? "Friend_Message_Level" : "Friend_Message");
}

// Friends get two more steps: those online move to the top, with the server's order kept within
// both groups, and the players met lately take over the names from the new list.
void FriendSystem::storeCards(int tabType, const Value& cards, bool append) {
  if (!append) _lists[tabType].clear();
  for (const Value& card : cards.items()) _lists[tabType].emplace_back().synchronize(world(), card);
  if (tabType != kGame) return;
  std::ranges::stable_sort(_lists[kGame], [](const Friend& a, const Friend& b) { return a.online > b.online; });
  for (Friend& met : _lists[kRecent]) copyRemark(met);
}

// Somebody who is no friend gets an empty name, which also removes the name of a former friend.
void FriendSystem::copyRemark(Friend& met) const {
  const auto known = std::ranges::find_if(_lists[kGame], [&](const Friend& one) { return one.rid == met.rid; });
  met.remark = known == _lists[kGame].end() ? std::string() : known->remark;
}

// Sends the role ids of the players met lately, so that the answer can bring fresh cards for them.
// Their order in the list doesn't change.
void FriendSystem::requestFriends(Done done, Service::Waiting waiting) {
  std::vector<std::string> met;
  for (const Friend& one : _lists[kRecent]) met.push_back(one.rid);
  const auto came = [this, done = std::move(done)](const FriendLists& lists) {
    for (const Value& card : lists.met.items())
      for (Friend& one : _lists[kRecent])
        if (one.rid == card["rid"].view()) one.synchronize(world(), card);
    // Comes after the cards of the players met lately, because storing the friends also copies the
    // given names onto those cards.
    storeCards(kGame, lists.friends);
    storeCards(kApply, lists.applies);
    _asked = lists.asked;
    if (done) done();
  };
  get<FriendService>().ask(kFriendList, {.met = met}, came, {}, waiting);
}

void FriendSystem::requestFind(const std::string& name, Done done) {
  get<FriendService>().ask(kFindFriends, {.name = name}, [this, done = std::move(done)](const FoundPlayers& found) {
    storeCards(kFind, found.players);
    done();
  });
}

void FriendSystem::requestFriendBlackList(int start, int count, Done done) {
  get<FriendService>().ask(kBlackListPage, {.start = start, .count = count},
                           [this, start, done = std::move(done)](const BlockedPlayers& page) {
                             // A later page is accepted only if it continues the list exactly:
                             // with 20 entries stored, it has to start at 21. Otherwise, for
                             // example when the same page was asked for twice, it is dropped and
                             // `done` is not called.
                             if (start > 1 && start != static_cast<int>(_lists[kBlackList].size()) + 1) return;
                             storeCards(kBlackList, page.players, start > 1);
                             _blocked = static_cast<std::size_t>(page.total);
                             done();
                           });
}

void FriendSystem::requestAddFriend(const std::string& rid, const std::string& message) {
  // The answer tells whether the two are friends at once or the request still waits for the other
  // player.
  get<FriendService>().ask(kApplyFriend, {.rid = rid, .message = message}, [this](const Applied& asked) {
    showTip(text(asked.joined ? "Friend_Joined" : "Friend_Asked"));
    dispatch(EVT_FRIEND_ADD_SUCC);
  });
}

// The lists are not changed here. The event tells the views to ask for them again.
void FriendSystem::requestAnswer(const std::string& rid, bool yes) {
  get<FriendService>().ask(kAnswerApply, {.rid = rid, .yes = yes},
                           [this](const Nothing&) { dispatch(EVT_FRIENDAPPLY_REFRESH); });
}

void FriendSystem::requestRemoveFriend(const std::string& rid) {
  get<FriendService>().ask(kRemoveFriend, {.rid = rid}, [this](const Nothing&) { dispatch(EVT_FRIENDAPPLY_REFRESH); });
}

void FriendSystem::requestRemark(const std::string& rid, const std::string& remark, Done done) {
  get<FriendService>().ask(kFriendRemark, {.rid = rid, .remark = remark},
                           [this, done = std::move(done)](const Nothing&) {
                             dispatch(EVT_FRIENDAPPLY_REFRESH);
                             if (done) done();
                           });
}

// The entry is removed before the events go out, so that whoever checks hasRedPoint() in response
// no longer counts his messages.
void FriendSystem::requestAddToBlacklist(const std::string& rid, const std::string&, Done done) {
  get<FriendService>().ask(kAddToBlackList, {.rid = rid}, [this, rid, done](const Nothing&) {
    // His unread messages go as well, because the player can't read them any more.
    std::erase_if(_lists[kRecent], [&](const Friend& one) { return one.rid == rid; });
    dispatch(EVT_FRIEND_IGNORED, rid);
    dispatch(EVT_REDPOINT_REFRESH);
    if (done) done();
  });
}

void FriendSystem::requestRemoveFromBlacklist(const std::string& rid, const std::string&, Done done) {
  get<FriendService>().ask(kLeaveBlackList, {.rid = rid}, [this, rid, done](const Nothing&) {
    dispatch(EVT_FRIEND_FORGIVEN, rid);
    if (done) done();
  });
}

// `isBlack` is the present state, so it leads to unblocking. Any answer but OK ends here without
// calling `done`.
void FriendSystem::askAboutBlacklist(const std::string& rid, const std::string& nickname, bool isBlack, Done done) {
  popup(kAlertView,
        {.title = text(isBlack ? "BlackList_4" : "BlackList_6"),
         .content = text(isBlack ? "BlackList_8" : "BlackList_7", Value::map({{"name", nickname}})),
         .sureBtn = true,
         .cancelBtn = true},
        [this, rid, nickname, isBlack, done = std::move(done)](const AlertAnswer& answer) {
          if (answer.response != AlertResponse::kOK) return;
          if (isBlack)
            requestRemoveFromBlacklist(rid, nickname, done);
          else
            requestAddToBlacklist(rid, nickname, done);
        });
}

void FriendSystem::requestSimpleFriendInfo(const std::string& rid, std::function<void(const Friendship&)> done) {
  get<FriendService>().ask(kSimpleFriendInfo, {.rid = rid}, std::move(done));
}

void FriendSystem::requestGifts(const std::vector<std::string>& rids, bool give) {
  if (give)
    return get<FriendService>().ask(kGiveGifts, {.rids = rids}, [this](const Nothing&) {
      showTip(text("Friend_GiftSent"));
      dispatch(EVT_FRIENDAPPLY_REFRESH);
    });
  get<FriendService>().ask(kTakeGifts, {.rids = rids}, [this](const Gifts& taken) {
    popup(kGetRewardView, {.rewards = taken.rewards.read()});
    dispatch(EVT_FRIENDAPPLY_REFRESH);
  });
}

void FriendSystem::requestFriendPk(const std::string& rid, Route back) {
  // Checks on the client first, so a player who may not fight sends no request.
  if (!mayFight(client())) return;
  get<FriendService>().ask(kFriendPk, {.rid = rid}, [this, back = std::move(back)](const FoughtDuel& duel) {
    watchBattle(client(), duel.records, {.back = back, .tellsWinner = true});
  });
}

void FriendSystem::addRecentFriend(const Value& playerData) {
  Friend met;
  met.synchronize(world(), playerData);
  addRecentFriend(std::move(met));
}

// Ignores a card without a role id. An earlier entry for the same player is removed, so each one
// appears once, at the top when met again. A call adds at most one entry, so removing the last one
// is enough to keep the list within kMostMet.
void FriendSystem::addRecentFriend(Friend met) {
  if (met.rid.empty()) return;
  copyRemark(met);
  std::vector<Friend>& recent = _lists[kRecent];
  std::erase_if(recent, [&](const Friend& one) { return one.rid == met.rid; });
  recent.insert(recent.begin(), std::move(met));
  if (recent.size() > kMostMet) recent.pop_back();
}

void FriendSystem::tryEnter(const ShowFriends& data) {
  // While the entrance is locked, the player sees the reason as a tip instead of the screen.
  if (const auto unlock = SystemKeeper(world()).isUnlock("Friend_Entrance"); !unlock) return showTip(unlock.tip);
  popup(kFriendView, data);
}

}  // namespace qel
