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
  // a ChatTabType; 0 for the world's.
  int tabType = 0;
  // Opens on a tab where this message stands.
  std::int64_t message = 0;
  // No duels from here.
  bool bCloseBattle = false;
  // The writing line has the keyboard at once.
  bool writes = false;
  FIELDS(tabType, message, bCloseBattle)
};
inline constexpr Popup<ShowChat> kChatMainView{"chatMainView"};

/// A conversation with one person.
struct ShowTalk {
  std::string rid, nickname;
  // In the empty field.
  std::string hint;
  FIELDS(rid, nickname, hint)
};
inline constexpr Popup<ShowTalk> kChatTalkView{"chatTalkView"};

/// The sources of a strip that listens to several: id of the channel to on or off.
struct ChatSources {
  ChatChannel::Rules rules;
  // Of the strip
  std::string channelId;
};
inline constexpr Popup<ChatSources> kChooseChannelView{"chooseChannelView"};

inline constexpr Event<> EVT_CHAT_NEW_MESSAGE{"EVT_CHAT_NEW_MESSAGE"};
/// Channels hold other messages than before: whoever shows one builds it anew.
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

/// Between the chat's screens and the server: it keeps Chat in step and says when there is news.
class ChatSystem : public Actor {
 public:
  explicit ChatSystem(Client& client);

  Chat& getChat() const { return _chat; }
  void requestChatHistory();
  /// What was said or changed while the connection was lost, the player's private words and all others.
  void updatePrivateMsg();
  /// As long as somebody looks, nothing that is said is left out.
  [[nodiscard]] Connection look();
  /// The player's own head has changed.
  void updateActiveMember();

  std::vector<const Message*> getShowMessage(std::string_view channelId) const;
  /// The last of them that came since the channel's count was last set to 0.
  std::vector<const Message*> getShowNewMessage(std::string_view channelId) const;
  bool isMySend(const Message& message) const;
  /// Who looks for partners hears people alone, without the house's news.
  bool isOnlyShowSelf() const;
  void setIsOnlyShowSelf(bool only);
  /// A fresh channel that gathers from the sources that the player has chosen on this device.
  ChatChannel& listen(const std::string& channelId);

  /// A line into a channel's room. What is refused stays with the writer.
  void requestSay(std::string_view channelId, const std::string& line, std::function<void(bool sent)> answered);
  void markRead(std::string_view channelId);
  /// Somebody else has said something there since the player looked.
  bool hasUnread(std::string_view channelId) const;
  /// Private words that the player has not seen, of one person or of all.
  int unreadFrom(const std::string& roleId) const;
  int unread() const;

  /// Clubs, teams and camps talk among themselves. Their features say in which one the player is, "" for none:
  ///
  ///   get<ChatSystem>().setRoom(ChatTabType::kTeam, [this] { return getTeamId(); });
  void setRoom(ChatTabType tab, std::function<std::string()> room) { _rooms[tab].current = std::move(room); }
  bool mayTalkIn(ChatTabType tab) const;

  /// The invitations' tab has something the player has never looked at.
  bool isHasDateBattleRed() const;
  void lookAtDateBattles();
  void requestSendDate(int roomType, const std::string& roomId, const Value& message);
  void requestCancelDate(std::int64_t message);
  /// The player is busy with something that must not be disturbed.
  void requestLeaveRoom(std::int64_t message) { requestCancelDate(message); }
  void requestTakeDate(std::int64_t message);
  void requestDateBattleReport(std::int64_t message);

  /// The message of one that the player may still reach into; 0 for none.
  std::int64_t findUnReceivedRedPocket() const;
  bool hasUnReceivedRedPocket() const { return findUnReceivedRedPocket() != 0; }
  bool IsBestLuckMySelf(const Message& message) const;
  void requestOpenRedPacket(std::int64_t message);
  void requestSendRedPocket(const std::string& itemId);

 private:
  void take(const protocol::chat::Said& news);
  /// Said just now, or changed. Whoever calls tells of new messages.
  void hear(const Value& record, int roomType);
  void takeHistory(const protocol::chat::History& history);
  void takeMissed(const protocol::chat::History& history);
  /// The player may have come into other rooms.
  void follow();
  std::string placeOf(const std::string& channelId, const std::string& source) const;
  /// Whoever wrote to the player alone is among those met lately.
  void remember(const std::string& roleId);
  void followDateBattle(const Message& message);
  /// What duels of today have paid that the player has not been told of. From now on it counts as told.
  Rewards takeDuelsPay();
  void showDuelsPay();
  void watchDuel(std::int64_t message, const Value& records);
  void setWaiting(bool waits);
  std::string ownId() const;

  Chat& _chat;
  struct Room {
    std::function<std::string()> current;
    // Whose words the channel holds.
    std::string known;
  };
  bool _asked = false, _known = false;
  // The newest message or change known.
  std::int64_t _last = 0;
  // How many screens show what is said.
  int _looking = 0;
  // Reconnections since the last question for what was missed.
  int _missed = 0;
  // Something was said that is only in the history.
  bool _skipped = false;
  std::map<ChatTabType, Room> _rooms;
  // Until a fight is shown.
  Connection _soon;
};

/// Shows heroes, teams and fights to others in the chat.
class ChatShareSystem : public Actor {
 public:
  using Actor::Actor;
  /// `object` names what to show: {soulId}, {heroId}, {reportId, gameEnv}, or nothing for the main team.
  void chatShare(const Value& object, ChatTabType tab, MessageType type);
  /// Watches the fight of a report that somebody showed.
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

/// The latest lines of a channel, with the way into the chat.
struct ChatStrip {
  std::string channelId;
  // That the chat opens on.
  ChatTabType tabType = ChatTabType::kWorld;
  // No duels from here.
  bool bCloseBattle = false;
  // Unfolded and folded
  float panelHeight1 = 200, panelHeight2 = 93;
  // Beside the title, where a screen is full below.
  bool onTop = false;
};
/// Puts them on a full screen, at its lower left corner unless the node is moved.
Node& showChatStrip(ScreenPart& screen, const ChatStrip& strip);

/// The node on a full screen where lines pass by. Who has a surprise there hides it, and what was said is not told
/// later.
inline constexpr const char* kChatFlow = "chatFlow";

/// The id of the channel that a tab shows.
const char* tabTypeToChannelId(ChatTabType tab);

}  // namespace qel
