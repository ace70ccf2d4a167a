/*
 * Keeps the Chat model in step with the server and tells the screens by events. followRooms() asks
 * for the first history once the chat is unlocked; afterwards takeMessages() brings live messages,
 * and updatePrivateMsg() fetches what a lost connection has swallowed. Live and missed messages
 * both pass through takeMessage(), which raises _last, the number from which the next gap is
 * measured, and hands changed duels to followDateBattle(). Duel rewards are counted in one place,
 * takeDuelRewards(), so each goes either into a replay's remark or into a popup.
 */
#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Stage.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "qel/base/Breadcrumbs.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/ToastManager.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/chat/model/RedPocket.h"
#include "qel/gameplay/chat/service/ChatService.h"
#include "qel/gameplay/chat/view/DateBattleToastWidget.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/RewardWords.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/friends/api.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/setting/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

using namespace protocol::chat;

namespace {

// Ids before the last known one that are asked for again, because a message may overtake earlier ones of other rooms.
constexpr std::int64_t kOvertaken = 500;
// Keys of notes about the player: whether he has looked at the tab with duels, and for how many of today's duels he was
// shown the reward.
constexpr const char *kSeenDates = "DateBattleEnter", *kToldDuels = "DateBattleTold";

}  // namespace

ChatSystem::ChatSystem(Client& client) : Actor(client), _chat(world().get<Chat>()) {
  get<ChatService>().listenMessages([this](const NewMessages& news) { takeMessages(news); });
  mapEvent(EVT_RECONNECTION_SUCC, [this](const None&) {
    // followMessages() tells the server only when the first follower comes, so followers that
    // outlive a broken connection have to be announced again.
    if (_followers > 0) get<ChatService>().tellIfOpen(true);
    updatePrivateMsg();
  });
  for (const Event<>& event : {EVT_CHANGEHEADIMG_SUCC, EVT_CHANGENAME_SUCC})
    mapEvent(event, [this](const None&) { updateActiveMember(); });
  mapEvent(EVT_FRIEND_IGNORED, [this](const std::string& roleId) {
    _chat.removeMessagesOf(roleId);
    _chat.deletePrivateChannelById(std::string(ChannelType::kPrivate) + "-" + roleId);
    dispatch(EVT_CHAT_HISTORY);
  });
  mapEvent(EVT_FRIEND_FORGIVEN, [this](const std::string&) {
    // His messages were removed when he was ignored, so the whole history is fetched again. Before
    // the first history has come there is nothing to repair.
    if (_historyCame) requestChatHistory();
  });
  setRoom(ChatTabType::kUnion, [this] { return world().get<PlayerSync>().part("clubId").text(); });
  // A team has no room until its feature calls setRoom() with a function of its own. Until then
  // mayTalkIn() refuses this tab.
  setRoom(ChatTabType::kTeam, [] { return std::string(); });
  setRoom(ChatTabType::kCamp, [this] { return world().get<Player>().getGroupId(); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &ChatSystem::followRooms);
  mapEvent(EVT_CHAT_CHOOSE_CHAT_CHANNEL, [this](const ChatSources& chosen) {
    ChatChannel* channel = _chat.getChannel(chosen.channelId);
    for (const auto& [source, on] : chosen.rules) {
      // The choice is noted even when the channel doesn't exist yet; listen() reads the note when
      // it creates the channel.
      notesOf(this->client()).set(storageKey(chosen.channelId, source), on);
      if (channel) channel->modifyFilterRule(source, on);
    }
  });
  // While the player's invitation to a duel waits, other fights are forbidden.
  keep(world().get<PlayerSync>().onChange(
      "dateBattle", [this](const Value&) { forbidFights(_chat.getDateBattle().getMessageId() != 0); }));
  mapEvent(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
    if (shown.view == kHomeView.name) showDuelRewards();
  });
  // On a new day the rewards of duels begin again, so none has been shown yet.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { showDuelRewards(); });
}

std::string ChatSystem::ownId() const { return world().get<Player>().getRid(); }

// --- messages

void ChatSystem::followRooms() {
  // The unlock is checked only until the history has been asked for once. After that each
  // synchronization of the player goes on to compare the rooms.
  if (!_historyAsked && !SystemKeeper(world()).isUnlock("Chat_System")) return;
  bool ask = !_historyAsked, left = false;
  // The filter channels are created on the first pass alone, and before the request for the
  // history goes out.
  if (!std::exchange(_historyAsked, true))
    for (const auto& [id, rules] : filterRulesMap()) listen(id);
  for (auto& [tab, room] : _rooms) {
    std::string now = room.current();
    if (now == room.known) continue;
    // Joining a room needs its history, while leaving one only empties the channel. A move from
    // club "a" to club "b" is both: the screens rebuild at once without the old lines, and the new
    // ones follow with the history.
    ask = ask || !now.empty();
    left = left || !room.known.empty();
    room.known = std::move(now);
    _chat.emptyChannel(tabTypeToChannelId(tab));
  }
  if (left) dispatch(EVT_CHAT_HISTORY);
  if (ask) requestChatHistory();
}

void ChatSystem::takeHistory(const History& history) {
  _chat.syncHistory(writeFields(history));
  // A changed message may carry a number above the ids: a record with id 40 and change number 52
  // raises _last to 52, so that the change isn't taken for a missed one later.
  for (const auto& [type, rooms] : history.rooms.members())
    for (const auto& [id, room] : rooms.members())
      for (const Value& record : room["messages"].items())
        _last = std::max({_last, record["id"].integer(), record["changed"].integer()});
  // From here on updatePrivateMsg() may ask for gaps, since _last now has a base.
  _historyCame = true;
  std::vector<ChatChannel*> talks = Chat::getSortChannel(_chat.getPrivateChannelMap());
  // addToRecent() puts a player first, so the latest conversation has to come last.
  std::ranges::reverse(talks);
  for (const ChatChannel* talk : talks) addToRecent(talk->getRoomTypeAndId().second);
  dispatch(EVT_CHAT_HISTORY);
  dispatch(EVT_CHAT_NEW_MESSAGE);
  dispatch(EVT_REDPOINT_REFRESH);
}

void ChatSystem::takeMissed(const History& history) {
  // The senders' cards come before the messages, because addToRecent() skips a partner whose card
  // is unknown.
  _chat.syncActiveMembers(history.members);
  std::vector<std::pair<const Value*, int>> missed;
  for (const auto& [type, rooms] : history.rooms.members())
    for (const auto& [id, room] : rooms.members())
      for (const Value& record : room["messages"].items()) missed.emplace_back(&record, Value(type).asInt());
  // The history is grouped by rooms. Sorting by id brings the messages of all rooms into one order
  // before they are taken one by one. The pointers lead into `history`, which stays alive during
  // this call.
  std::ranges::sort(
      missed, [](const auto& a, const auto& b) { return (*a.first)["id"].integer() < (*b.first)["id"].integer(); });
  for (const auto& [record, type] : missed) takeMessage(*record, type);
  dispatch(EVT_CHAT_NEW_MESSAGE);
  dispatch(EVT_REDPOINT_REFRESH);
}

void ChatSystem::requestChatHistory() {
  get<ChatService>().ask(
      kHistory, {.since = 0}, [this](const History& history) { takeHistory(history); }, {}, Service::Waiting::Hidden);
}

void ChatSystem::updatePrivateMsg() {
  // One request runs at a time. If the connection breaks again meanwhile, another one follows after the answer.
  if (!_historyCame || _missedRequests++ > 0) return;
  // Runs after success and failure alike, so the count returns to 0 either way. A count of 2 or
  // more means that another call came meanwhile, and one new request covers all of those.
  const auto answered = [this] {
    if (std::exchange(_missedRequests, 0) > 1) updatePrivateMsg();
  };
  get<ChatService>().ask(
      kHistory, {.since = std::max<std::int64_t>(_last - kOvertaken, 0)},
      [this, answered](const History& history) {
        takeMissed(history);
        answered();
      },
      answered, Service::Waiting::Hidden);
}

void ChatSystem::takeMessage(const Value& record, int roomType) {
  const std::int64_t id = record["id"].integer();
  // The old state has to be read before syncMessage() takes in the record. -1 stands for a message
  // that wasn't known.
  const Message* known = _chat.getMessageById(id);
  const int statusBefore = known ? known->getBattleStatus() : -1;
  const Message* message = _chat.syncMessage(record, false, roomType);
  // A record that the model doesn't take leaves _last as it is and causes no events.
  if (!message) return;
  _last = std::max({_last, id, record["changed"].integer()});
  // Only a new status counts. The same record may come twice, since updatePrivateMsg() asks for an
  // overlap, and must not start a replay again.
  if (message->getType() == MessageType::kDateBattle && message->getBattleStatus() != statusBefore)
    followDateBattle(*message);
  if (roomType == ChatRoomType::kPrivate)
    for (const std::string& channel : message->getChannelIds()) addToRecent(roomOf(channel).second);
  if (message->getType() == MessageType::kRedPocket) dispatch(EVT_CHAT_UPDATE_HOME_REDPOCKET);
  // `known` serves here just as a sign that the message was there before, so a line on the screen
  // needs drawing again.
  if (known) dispatch(EVT_CHAT_REFRESH_OLDMSG, {id});
}

Connection ChatSystem::followMessages() {
  // With two followers the server is told once at the start, and once more when the second of them
  // has gone.
  if (_followers++ == 0) {
    get<ChatService>().tellIfOpen(true);
    // Skipped messages exist only in the history, so the first new follower fetches it. The server
    // is told first, so that lines sent in the meantime arrive as well.
    if (std::exchange(_skipped, false)) requestChatHistory();
  }
  return makeConnection([this] {
    if (--_followers == 0) get<ChatService>().tellIfOpen(false);
  });
}

void ChatSystem::takeMessages(const NewMessages& news) {
  for (const Value& line : news.lines.items()) {
    const Value& sender = line["sender"];
    // The sender's card is stored first, since takeMessage() may look it up through addToRecent().
    if (sender.isMap()) _chat.syncActiveMembers(Value::map({{sender["id"].text(), sender}}));
    takeMessage(line["message"], line["roomType"].asInt());
  }
  // Once set, the flag stays through later batches until followMessages() clears it.
  _skipped = _skipped || news.skipped.value_or(false);
  dispatch(EVT_CHAT_NEW_MESSAGE);
  dispatch(EVT_REDPOINT_REFRESH);
}

void ChatSystem::addToRecent(const std::string& roleId) {
  Value met = _chat.getSender(roleId);
  // Without a card there is no name or portrait to list, so the partner is left out.
  if (!met.isMap()) return;
  met.set("unReadMsgCount", unreadFrom(roleId));
  get<FriendSystem>().addRecentFriend(met);
}

void ChatSystem::updateActiveMember() {
  const auto& player = world().get<Player>();
  // The card known so far is the base, so that fields not set below keep their values.
  Value own = _chat.getSender(ownId());
  own.set("id", ownId());
  own.set("nickname", player.getNickName());
  own.set("headImg", player.getHeadId());
  own.set("headFrame", player.getHeadFrame());
  own.set("level", player.getLevel());
  _chat.syncActiveMembers(Value::map({{ownId(), own}}));
}

std::vector<const Message*> ChatSystem::getShowMessage(std::string_view channelId) const {
  const ChatChannel* channel = _chat.getChannel(channelId);
  // An unknown channel gives an empty list, so the methods built on this one need no check of
  // their own.
  return channel ? channel->getMessages() : std::vector<const Message*>();
}

std::vector<const Message*> ChatSystem::getShowNewMessage(std::string_view channelId) const {
  std::vector<const Message*> messages = getShowMessage(channelId);
  const ChatChannel* channel = _chat.getChannel(channelId);
  const auto count = static_cast<std::ptrdiff_t>(channel ? channel->getNewMessageCnt() : 0);
  // Takes the end of the list: of 5 messages with a count of 2 the last two, with a count of 8 all
  // 5. The limit keeps the iterator from running in front of the list.
  return {messages.end() - std::min(count, static_cast<std::ptrdiff_t>(messages.size())), messages.end()};
}

bool ChatSystem::isMySend(const Message& message) const { return message.getSenderId() == ownId(); }

bool ChatSystem::mayTalkIn(ChatTabType tab) const {
  const auto room = _rooms.find(tab);
  // A tab without an entry in _rooms, such as kWorld, belongs to no club, team or camp and is open
  // to everybody.
  return room == _rooms.end() || !room->second.current().empty();
}

bool ChatSystem::isOnlyShowSelf() const {
  const ChatChannel* channel = _chat.getChannel(ChannelId::kTeamBattleFilter);
  // The rule tells whether system messages are shown, so the answer is its opposite. Without the
  // channel it is false.
  return channel && !channel->getFilterRules().at(ChannelId::kSystem);
}

void ChatSystem::setIsOnlyShowSelf(bool only) {
  // This goes through the event, so that the constructor's handler both notes the rule on the
  // device and applies it, just as for a choice made in the popup.
  dispatch(EVT_CHAT_CHOOSE_CHAT_CHANNEL, {{{ChannelId::kSystem, !only}}, ChannelId::kTeamBattleFilter});
}

std::string ChatSystem::storageKey(const std::string& channelId, const std::string& source) const {
  // Notes already on devices are found by this exact form. Another form would make the choices of
  // players fall back to the defaults.
  return "_ChatSource_" + channelId + "_" + source;
}

ChatChannel& ChatSystem::listen(const std::string& channelId) {
  ChatChannel& channel = *_chat.createChannel(channelId);
  // The loop walks over a copy, because modifyFilterRule() changes the channel's own rules. A
  // source without a note keeps its default `on`.
  for (const auto& [source, on] : ChatChannel::Rules(channel.getFilterRules()))
    channel.modifyFilterRule(source, notesOf(client()).boolean(storageKey(channelId, source), on));
  return channel;
}

void ChatSystem::requestSay(std::string_view channelId, const std::string& line, std::function<void(bool)> answered) {
  const auto [type, room] = roomOf(channelId);
  get<ChatService>().ask(
      kSay, {.roomType = type, .roomId = room, .content = line},
      [this, answered](const Nothing&) {
        // The caller hears of the success before the event goes out. `answered` is called without
        // a test, so it must hold a function.
        answered(true);
        dispatch(EVT_CHAT_SEND_MESSAGE_SUCC);
      },
      [answered] { answered(false); }, Service::Waiting::Late);
}

void ChatSystem::markRead(std::string_view channelId) {
  const std::vector<const Message*> messages = getShowMessage(channelId);
  const auto [type, room] = roomOf(channelId);
  // The mark only moves forward. If 30 was read and the last message is 30, nothing is sent. This
  // relies on the last message in the list having the highest id.
  if (messages.empty() || _chat.getReadMessageId(type, room) >= messages.back()->getId()) return;
  const std::int64_t id = messages.back()->getId();
  // The mark is set here without waiting for the server, so unread counts drop at once. The
  // request has no callbacks, and a failure leaves the local mark in place.
  _chat.syncReadMessageId(type, room, id);
  get<ChatService>().ask(kRead, {.roomType = type, .roomId = room, .id = id}, {}, {}, Service::Waiting::Hidden);
  if (type == ChatRoomType::kPrivate) get<FriendSystem>().setUnread(room, 0);
  dispatch(EVT_REDPOINT_REFRESH);
}

bool ChatSystem::hasUnread(std::string_view channelId) const {
  const std::vector<const Message*> messages = getShowMessage(channelId);
  const auto [type, room] = roomOf(channelId);
  const std::int64_t read = _chat.getReadMessageId(type, room);
  // The player's own lines don't count as unread, even when their ids lie above the mark.
  return std::ranges::any_of(
      messages, [&, this](const Message* message) { return message->getId() > read && !isMySend(*message); });
}

int ChatSystem::unreadFrom(const std::string& roleId) const {
  const std::int64_t read = _chat.getReadMessageId(ChatRoomType::kPrivate, roleId);
  int count = 0;
  // The id of a private channel is put together from the channel type and the partner's id. The
  // constructor builds the same form to delete the channel of an ignored player.
  for (const Message* message : getShowMessage(std::string(ChannelType::kPrivate) + "-" + roleId))
    count += message->getId() > read && !isMySend(*message);
  return count;
}

int ChatSystem::unread() const {
  int count = 0;
  for (const auto& [id, channel] : _chat.getPrivateChannelMap())
    count += unreadFrom(channel->getRoomTypeAndId().second);
  return count;
}

// --- duels by invitation

bool ChatSystem::isHasDateBattleRed() const {
  return SystemKeeper(world()).isUnlock("DateBattle") && !notesOf(client()).boolean(kSeenDates);
}

void ChatSystem::markDateBattlesSeen() {
  notesOf(client()).set(kSeenDates, true);
  dispatch(EVT_REDPOINT_REFRESH);
}

// Fights and mini games have separate switches and tips, so both pairs have to change together.
void ChatSystem::forbidFights(bool forbidden) {
  auto& configs = world().get<GameConfigs>();
  const bool before = configs.has("forbiddenBattle");
  configs.set("forbiddenBattle", forbidden);
  configs.set("forbiddenMiniGame", forbidden);
  configs.set("forbiddenBattleTips", text("DateBattle_Busy"));
  configs.set("forbiddenMiniGameTips", text("DateBattle_Busy"));
  if (forbidden && !before) DateBattleToastWidget::show(client());
}

void ChatSystem::followDateBattle(const Message& message) {
  // A waiting invitation only needs to be shown. One from somebody else is flagged in the model as
  // well.
  if (message.getBattleStatus() == DateBattleStatus::kWaits) {
    if (!isMySend(message)) _chat.flagDateBattle(message.getId());
    return dispatch(EVT_CHAT_UPDATE_HOME_DATEBATTLE);
  }
  dispatch(EVT_CHAT_UPDATE_HOME_DATEBATTLE);
  // Goes on only for the player's own invitation that has just been fought and isn't live. Whoever
  // accepted it sees the fight through requestTakeDate().
  if (!isMySend(message) || message.getBattleStatus() != DateBattleStatus::kFought ||
      message.getParams()["live"].present())
    return;
  // Somebody has accepted, so the player sees the fight, too, unless that would cost him what he is doing.
  if (!mayLeaveForDuel()) return showTip(text("DateBattle_Missed"));
  get<ToastManager>().removeToast();
  showTip(text("DateBattle_Tip3"));
  // He may have begun something else in that moment.
  const auto begin = [this, id = message.getId()] {
    mayLeaveForDuel() ? requestDateBattleReport(id) : showTip(text("DateBattle_Missed"));
  };
  // The connection lies in a member so that it outlives this call.
  _replayDelay = client().stage().scheduler().after(1, bind(begin));
}

bool ChatSystem::mayLeaveForDuel() const {
  if (!mayInterrupt(client())) return false;
  // Half-written words would be lost with the chat.
  if (auto* popup = client().scene().popups().top())
    return popup->getViewName() == kChatMainView.name &&
           popup->view().child("panel.main.operator.text").shownText().empty();
  const QelAreaViewMediator* screen = client().scene().topView();
  // The home screen qualifies by its name; other screens must be able to open again as they were.
  return screen && (screen->getViewName() == kHomeView.name || screen->canComeBack());
}

// Calling this has an effect: what it returns is noted as shown, so the caller must really show
// it.
Rewards ChatSystem::takeDuelRewards() {
  const DateBattle& duels = _chat.getDateBattle();
  auto& notes = get<CustomDataSystem>();
  const int told = notes.getValue(PrefixType::kGlobal, kToldDuels, 0).asInt();
  int paid = 0;
  std::vector<Rewards> rewards;
  // Duels are counted from 1, and a result of 0 ends the loop. With 1 told and 3 fought, `paid`
  // runs to 3 and the rewards of the second and third are collected.
  while (const int how = duels.getRewardRecords(paid + 1)) {
    const Value& rows = world().config().constant(how == 1 ? "DateBattle_Reward" : "DateBattle_Reward_Lose");
    // `paid` has been raised by now, so the day's second duel reads row 1. The reward depends on
    // the duel's number within the day as well as on its end.
    if (++paid > told) rewards.push_back(RewardSystem(world()).getContent(rows.at(paid - 1u).view()));
  }
  // On a new day `told` still counts the rewards of the day before.
  if (paid != told) notes.setValue(PrefixType::kGlobal, kToldDuels, paid);
  return RewardSystem::mergeRewards(rewards);
}

void ChatSystem::showDuelRewards() {
  const Rewards rewards = takeDuelRewards();
  if (!rewards.empty()) popup(kGetRewardView, {.rewards = rewards, .title = text("DateBattle_Paid")});
}

void ChatSystem::watchDuel(std::int64_t message, const Value& records) {
  BattlePlay play;
  play.tellsWinner = true;
  // This is a function and not a finished text, so the rewards are taken when the remark is asked
  // for. showDuelRewards() then finds nothing left to show for them.
  play.remark = [this] {
    const Rewards rewards = takeDuelRewards();
    return rewards.empty() ? std::string()
                           : text("DateBattle_Pays", Value::map({{"goods", inWords(world(), rewards)}}));
  };
  // After the replay the player comes back to the chat, or to the screen where he has been meanwhile.
  const QelAreaViewMediator* screen = client().scene().topView();
  // Somebody following the messages has priority over the screen. If neither case applies, `back`
  // keeps its default.
  if (_followers > 0)
    play.back = Route::to(kChatMainView, {.message = message});
  else if (screen && screen->canComeBack())
    play.back = routeTo(*screen);
  watchBattle(client(), records, std::move(play));
}

void ChatSystem::requestSendDate(int roomType, const std::string& roomId, const Value& message) {
  get<ChatService>().ask(kSendDate, {.roomType = roomType, .roomId = roomId, .message = message},
                         [this](const Nothing&) { dispatch(EVT_SENDDATEBATTLE_SUCC); });
}

void ChatSystem::requestCancelDate(std::int64_t message) {
  get<ChatService>().ask(kCancelDate, {.id = message}, [this](const Nothing&) { dispatch(EVT_CANCELDATEBATTLE_SUCC); });
}

void ChatSystem::requestTakeDate(std::int64_t message) {
  // Whether the player may fight is checked before the request, so a refusal here leaves the
  // invitation open to others.
  if (!mayFight(client())) return;
  get<ChatService>().ask(kAcceptDate, {.id = message}, [this, message](const AcceptedDate& taken) {
    // A live duel opens a room for both players.
    if (taken.live.value_or(false)) return;
    showTip(text("DateBattle_Tip4"));
    watchDuel(message, taken.records.value_or(Value()));
  });
}

void ChatSystem::requestDateBattleReport(std::int64_t message) {
  get<ChatService>().ask(kDateReport, {.id = message},
                         [this, message](const Records& fight) { watchDuel(message, fight.records); });
}

// --- red pockets

std::int64_t ChatSystem::findUnReceivedRedPocket() const {
  // The world's red pockets come before the club's, and within a channel the first in the list
  // wins.
  for (const char* channel : {ChannelId::kWorld, ChannelId::kUnion})
    for (const Message* message : getShowMessage(channel))
      if (const RedPocket pocket(*message); message->getType() == MessageType::kRedPocket &&
                                            pocket.getLeftOpenTimes() > 0 && pocket.getSelfReward(ownId()).isNull())
        return message->getId();
  return 0;
}

bool ChatSystem::IsBestLuckMySelf(const Message& message) const {
  const RedPocket pocket(message);
  // The best index counts from 1, and 0 means none: index 3 is the receiver at position 2. While
  // shares are left the answer is false.
  return pocket.getLeftOpenTimes() == 0 && pocket.getBestIndex() > 0 &&
         pocket.getReceivers().at(static_cast<std::size_t>(pocket.getBestIndex() - 1))["rid"].view() == ownId();
}

void ChatSystem::requestOpenRedPacket(std::int64_t message) {
  // The callback gets the raw answer and tests it itself, because a refusal also has to change the
  // message.
  get<ChatService>().send(kOpenRedPocket, {.id = message}, [this, message](const Value& answer) {
    const Message* known = _chat.getMessageById(message);
    // The message may have been removed while the request ran, for instance because its sender is
    // ignored now.
    if (!known) return;
    Value changed = answer["data"]["message"];
    // The server doesn't know the red pocket any more, so nothing is left in it.
    if (!Service::succeeded(answer)) {
      // The parameters are copied and only "closed" is added, so the shares already known stay in
      // the message.
      Value params = known->getParams();
      params.set("closed", true);
      changed = Value::map({{"id", message}, {"params", params}});
    }
    _chat.syncMessage(changed, true, known->getRoomType());
    // This is read after syncMessage(), so that the player's new share is included. The share
    // decides which event goes out, not the server's success alone.
    if (RedPocket(*known).getSelfReward(ownId()).isNull())
      dispatch(EVT_REDPOCKET_OPEN_FAIL, {message});
    else
      dispatch(EVT_REDPOCKET_OPEN_SUCC, {message});
    dispatch(EVT_CHAT_UPDATE_HOME_REDPOCKET);
  });
}

void ChatSystem::requestSendRedPocket(const std::string& itemId) {
  get<ChatService>().ask(kSendRedPocket, {.itemId = itemId},
                         [this, itemId](const Nothing&) { dispatch(EVT_REDPOCKET_SEND_SUCC, {itemId}); });
}

const char* tabTypeToChannelId(ChatTabType tab) {
  switch (tab) {
    case ChatTabType::kWorld:
      return ChannelId::kWorld;
    case ChatTabType::kUnion:
      return ChannelId::kUnion;
    case ChatTabType::kTeam:
      return ChannelId::kTeam;
    case ChatTabType::kTeamBattle:
      // This tab shows a filter channel, which is the one that isOnlyShowSelf() and
      // setIsOnlyShowSelf() work on.
      return ChannelId::kTeamBattleFilter;
    case ChatTabType::kDateBattle:
      return ChannelId::kDateBattle;
    case ChatTabType::kCamp:
      return ChannelId::kCamp;
    case ChatTabType::kSystem:
      return ChannelId::kSystem;
  }
  // Reached only by a number outside 1 to 7 that was cast to ChatTabType, such as 0.
  return "";
}

}  // namespace qel
