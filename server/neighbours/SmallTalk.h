#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/chat/model/ChatOccasionRow.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

class Neighbour;
class Server;

/// Finds what neighbours say in the chat: true things, in character, nothing twice. The table "ChatOccasion" tells when
/// there is something to say, "ChatLine" has the words, "ChatHour" says how lively the town is. The caller puts the
/// lines into the chat.
class SmallTalk {
 public:
  struct Line {
    std::string roleId, key, occasion;
    // What the text's placeholders stand for.
    Value facts;
    // A ChatRoomType.
    int roomType = 0;
    // The id of the room, where there are several of its type.
    std::string room;
  };

  explicit SmallTalk(Server& server);

  /// Minutes between two lines at this hour, on average; 0 at hours when nobody speaks.
  double pause() const;
  /// A line that some neighbour says now; nothing when it would only be a repetition.
  std::optional<Line> begin();
  /// A neighbour's line to a person who has just done something, once it is due.
  std::optional<Line> thank();
  /// Another neighbour's answer to a line, if the line wants one.
  std::optional<Line> reply(const Line& to);
  /// One neighbour's words for an occasion: the key of a text, or "".
  std::string wording(std::string_view occasion, std::string_view roleId, const Value& facts);

  /// Registers a function that adds what a feature knows of a neighbour today: {"floor": 12} when he has got that far
  /// since yesterday.
  void addFacts(std::function<void(const Neighbour& one, Value& facts)> facts) {
    _factSources.push_back(std::move(facts));
  }

 private:
  Value timeFacts() const;
  Value factsOf(const Neighbour& one) const;
  Value factsOfToday(const Neighbour& one) const;
  /// The facts of each activity that is open for somebody who is online. One with a mini game tells of the game.
  std::vector<Value> activityFacts() const;
  /// Whether the occasion's pause is over since it was last talked of.
  bool isPauseOver(const ChatOccasionRow& occasion) const;
  bool canBeTold(const ChatOccasionRow& occasion, const Value& facts) const;
  std::string choose(const ChatOccasionRow& occasion, const std::vector<std::string_view>& to, const Neighbour& one,
                     const Value& facts);
  std::optional<Line> say(const ChatOccasionRow& occasion, const std::vector<std::string_view>& to,
                          const Neighbour& one, Value facts);
  std::optional<Line> tellNews();
  /// A line in which the neighbour tells the news to whom it happened; nothing when its conditions don't hold any more.
  std::optional<Line> tell(const Neighbours::News& news);
  std::vector<const Neighbour*> speakers(std::size_t count) const;
  bool spokeEnough(const std::string& roleId) const;
  std::int64_t day() const;

  Server& _server;
  Neighbours& _town;
  std::vector<std::function<void(const Neighbour&, Value&)>> _factSources;
  std::deque<std::string> _lastSpeakers;
  // How many lines each neighbour has said on `_day`.
  std::map<std::string, int, std::less<>> _spoken;
  std::int64_t _day = 0;
};

}  // namespace qel
