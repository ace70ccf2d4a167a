#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/chat/model/Chat.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class Node;
class ScreenPart;

/// The tabs of the chat window, from the top.
enum class ChatTabType { kWorld = 1, kUnion, kTeam, kTeamBattle, kDateBattle, kCamp, kSystem, kEnd = kSystem };

struct ShowChat {
  // A ChatTabType; 0 for kWorld.
  int tabType = 0;
  // The id of a message to show; the chat opens on its tab. 0 for none.
  std::int64_t message = 0;
  // Duels can't be started or watched from here.
  bool bCloseBattle = false;
  // The input line has the focus at once.
  bool writes = false;
  FIELDS(tabType, message, bCloseBattle)
};
inline constexpr Popup<ShowChat> kChatMainView{"chatMainView"};

/// Opens a conversation with one player.
struct ShowTalk {
  std::string rid, nickname;
  // What the player could say, written in the input line; "" for nothing.
  std::string hint;
  FIELDS(rid, nickname, hint)
};
inline constexpr Popup<ShowTalk> kChatTalkView{"chatTalkView"};

/// Which channels a chat strip shows.
struct ChatSources {
  // The ids of the channels, and whether each is shown.
  ChatChannel::Rules rules;
  // The channel of the strip itself.
  std::string channelId;
};
inline constexpr Popup<ChatSources> kChooseChannelView{"chooseChannelView"};

inline constexpr Event<> EVT_CHAT_NEW_MESSAGE{"EVT_CHAT_NEW_MESSAGE"};
/// Channels hold other messages than before, so screens build their lists anew.
inline constexpr Event<> EVT_CHAT_HISTORY{"EVT_CHAT_HISTORY"};
inline constexpr Event<> EVT_CHAT_SEND_MESSAGE_SUCC{"EVT_CHAT_SEND_MESSAGE_SUCC"};
inline constexpr Event<> EVT_CHAT_UPDATE_HOME_DATEBATTLE{"EVT_CHAT_UPDATE_HOME_DATEBATTLE"};
inline constexpr Event<> EVT_CHAT_UPDATE_HOME_REDPOCKET{"EVT_CHAT_UPDATE_HOME_REDPOCKET"};
inline constexpr Event<ChatSources> EVT_CHAT_CHOOSE_CHAT_CHANNEL{"EVT_CHAT_CHOOSE_CHAT_CHANNEL"};
inline constexpr Event<> EVT_CHAT_VIEW_CLOSE{"EVT_CHAT_VIEW_CLOSE"};
struct ChatMessageChanged {
  std::int64_t message = 0;
};
inline constexpr Event<ChatMessageChanged> EVT_CHAT_REFRESH_OLDMSG{"EVT_CHAT_REFRESH_OLDMSG"};
inline constexpr Event<> EVT_SENDDATEBATTLE_SUCC{"EVT_SENDDATEBATTLE_SUCC"};
inline constexpr Event<> EVT_CANCELDATEBATTLE_SUCC{"EVT_CANCELDATEBATTLE_SUCC"};
inline constexpr Event<ChatMessageChanged> EVT_REDPOCKET_OPEN_SUCC{"EVT_REDPOCKET_OPEN_SUCC"};
inline constexpr Event<ChatMessageChanged> EVT_REDPOCKET_OPEN_FAIL{"EVT_REDPOCKET_OPEN_FAIL"};
struct RedPocketSent {
  std::string itemId;
};
inline constexpr Event<RedPocketSent> EVT_REDPOCKET_SEND_SUCC{"EVT_REDPOCKET_SEND_SUCC"};

/// The requests of the chat. Keeps Chat up to date, and tells the screens what has changed.
class ChatSystem : public Actor {
 public:
  explicit ChatSystem(Client& client);

  Chat& getChat() const { return _chat; }
  void requestChatHistory();
  /// Asks for all messages that were sent or changed while the connection was lost, in every channel.
  void updatePrivateMsg();
  /// While the returned connection lives, the server sends every message. Otherwise it may skip some.
  [[nodiscard]] Connection followMessages();
  /// Call this when the player's own name or portrait has changed.
  void updateActiveMember();

  std::vector<const Message*> getShowMessage(std::string_view channelId) const;
  /// The messages that have come since the channel's count of new ones was last set to 0.
  std::vector<const Message*> getShowNewMessage(std::string_view channelId) const;
  bool isMySend(const Message& message) const;
  /// Whether the tab kTeamBattle leaves out system messages.
  bool isOnlyShowSelf() const;
  void setIsOnlyShowSelf(bool only);
  /// Creates a filter channel with the sources that the player has chosen on this device.
  ChatChannel& listen(const std::string& channelId);

  /// Sends a line to a channel. `sent` is false when the server has refused it.
  void requestSay(std::string_view channelId, const std::string& line, std::function<void(bool sent)> answered);
  void markRead(std::string_view channelId);
  /// Whether somebody else has written in the channel since the player last read it.
  bool hasUnread(std::string_view channelId) const;
  /// How many private messages of somebody the player has not read.
  int unreadFrom(const std::string& roleId) const;
  /// How many private messages the player has not read in all.
  int unread() const;

  /// Clubs, teams and camps have chats of their own. Their features tell in which one the player is, "" for none:
  ///
  ///   get<ChatSystem>().setRoom(ChatTabType::kTeam, [this] { return getTeamId(); });
  void setRoom(ChatTabType tab, std::function<std::string()> room) { _rooms[tab].current = std::move(room); }
  bool mayTalkIn(ChatTabType tab) const;

  /// Whether the player has never opened the popup for duels.
  bool isHasDateBattleRed() const;
  /// Notes that the player has opened the popup for duels.
  void markDateBattlesSeen();
  /// Posts an invitation to a duel. `message` is {content}.
  void requestSendDate(int roomType, const std::string& roomId, const Value& message);
  void requestCancelDate(std::int64_t message);
  /// Cancels the invitation to a duel, because the player is busy with something that must not be disturbed.
  void requestLeaveRoom(std::int64_t message) { requestCancelDate(message); }
  /// Accepts an invitation to a duel.
  void requestTakeDate(std::int64_t message);
  void requestDateBattleReport(std::int64_t message);

  /// The message of a red pocket that the player can still open; 0 for none.
  std::int64_t findUnReceivedRedPocket() const;
  bool hasUnReceivedRedPocket() const { return findUnReceivedRedPocket() != 0; }
  /// Whether the player got most from a red pocket that is empty by now.
  bool IsBestLuckMySelf(const Message& message) const;
  void requestOpenRedPacket(std::int64_t message);
  void requestSendRedPocket(const std::string& itemId);

 private:
  void takeMessages(const protocol::chat::NewMessages& news);
  /// Takes a new or changed message. The caller has to send EVT_CHAT_NEW_MESSAGE.
  void takeMessage(const Value& record, int roomType);
  /// Takes all messages of the history as old ones.
  void takeHistory(const protocol::chat::History& history);
  /// Takes the messages that were sent while the connection was lost as new ones.
  void takeMissed(const protocol::chat::History& history);
  /// Checks whether the player is in another club, team or camp than before.
  void followRooms();
  /// The name under which this device keeps whether a filter channel shows a source.
  std::string storageKey(const std::string& channelId, const std::string& source) const;
  /// Adds a partner of a private conversation to the players met lately.
  void addToRecent(const std::string& roleId);
  void followDateBattle(const Message& message);
  /// Whether a replay may begin by itself, since it leads back to where the player is: he is in the chat or on a screen
  /// that opens again as it was, no popup tells him something, and he isn't writing.
  bool mayLeaveForDuel() const;
  /// The rewards from today's duels that no screen has shown yet. They count as shown afterwards.
  Rewards takeDuelRewards();
  /// Shows the rewards of duels whose end the player has not watched.
  void showDuelRewards();
  void watchDuel(std::int64_t message, const Value& records);
  /// Forbids all other fights and games while the player's invitation to a duel waits.
  void forbidFights(bool forbidden);
  std::string ownId() const;

  Chat& _chat;
  struct Room {
    // Returns the id of the player's club, team or camp; "" when he has none.
    std::function<std::string()> current;
    // The club, team or camp whose messages the channel holds.
    std::string known;
  };
  // Whether the history was asked for, and whether it has come.
  bool _historyAsked = false, _historyCame = false;
  // The highest id or change number of a message that the client knows.
  std::int64_t _last = 0;
  // How many connections from followMessages() are alive.
  int _followers = 0;
  // How often missed messages were asked for since the running request began, with that one; 0 while none runs.
  int _missedRequests = 0;
  // Whether the server has skipped messages, which are only in the history.
  bool _skipped = false;
  std::map<ChatTabType, Room> _rooms;
  // The delay before a duel is shown.
  Connection _replayDelay;
};

/// Shows heroes, teams and fights to others in the chat.
class ChatShareSystem : public Actor {
 public:
  using Actor::Actor;
  /// `object` names what to show: {soulId}, {heroId}, {reportId, gameEnv}, or nothing for the main team.
  void chatShare(const Value& object, ChatTabType tab, MessageType type);
  /// Replays the fight of a report that somebody has shared.
  void requestReport(std::int64_t message);
};

/// Shows somebody's hero as it stands: `hero` as protocol/chat.h describes one, `owner` the card of a player.
void showHeroOf(Actor& screen, Value hero, const Value& owner);

/// Offers, for a share button, to show something of the player's to everybody or to the club:
///
///   onTap("btn_share", [this] {
///     showChatShare(*this, MessageType::kHero, Value::map({{"heroId", id}}));
///   });
void showChatShare(ScreenPart& screen, MessageType type, const Value& object = Value::map());

/// A strip on a full screen with the latest lines of a channel. A tap on it opens the chat.
struct ChatStrip {
  std::string channelId;
  // The tab on which the chat opens.
  ChatTabType tabType = ChatTabType::kWorld;
  // Duels can't be started or watched from here.
  bool bCloseBattle = false;
  // The strip's height, unfolded and folded.
  float panelHeight1 = 200, panelHeight2 = 93;
  // The strip stands beside the title, for screens without room further down.
  bool onTop = false;
};
/// Adds a strip to a full screen, at its lower left corner. The caller may move the returned node.
Node& showChatStrip(ScreenPart& screen, const ChatStrip& strip);

/// The node on a full screen where single chat lines pass by. A screen may hide it to show something else there; lines
/// that come meanwhile are not shown later.
inline constexpr const char* kChatFlow = "chatFlow";

/// The id of the channel that a tab shows.
const char* tabTypeToChannelId(ChatTabType tab);

}  // namespace qel
