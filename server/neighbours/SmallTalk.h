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

/// What the neighbours say of themselves: true things, in character, nothing twice. "ChatOccasion" tells when there is
/// something to say, "ChatLine" the words, "ChatHour" how lively the town is. Whoever lets them speak decides where.
class SmallTalk {
 public:
  struct Line {
    std::string roleId, key, occasion;
    // For the text's placeholders.
    Value facts;
    // a ChatRoomType
    int roomType = 0;
    // Its id, where there are several.
    std::string room;
  };

  explicit SmallTalk(Server& server);

  /// Minutes between two lines at this hour, in the middle; 0 while the town sleeps.
  double pause() const;
  /// What somebody says now. Nothing is better than a repetition.
  std::optional<Line> begin();
  /// What was meant for a person who has just done something, as soon as it is due.
  std::optional<Line> thank();
  /// Somebody else's answer, for lines that want one.
  std::optional<Line> reply(const Line& to);
  /// One neighbour's words for an occasion: the key of a text, or "".
  std::string wording(std::string_view occasion, std::string_view roleId, const Value& facts);

  /// Features tell here what is true of a neighbour today: {"floor": 12} when he got that far since yesterday.
  void learn(std::function<void(const Neighbour& one, Value& facts)> facts) { _today.push_back(std::move(facts)); }

 private:
  Value clock() const;
  Value factsOf(const Neighbour& one) const;
  Value today(const Neighbour& one) const;
  /// One for each activity that somebody who listens has open, and for each visiting game.
  std::vector<Value> calendar() const;
  /// Its rest since it was last talked of is over.
  bool isRested(const ChatOccasionRow& occasion) const;
  bool mayCome(const ChatOccasionRow& occasion, const Value& facts) const;
  std::string choose(const ChatOccasionRow& occasion, const std::vector<std::string_view>& to, const Neighbour& one,
                     const Value& facts);
  std::optional<Line> say(const ChatOccasionRow& occasion, const std::vector<std::string_view>& to,
                          const Neighbour& one, Value facts);
  std::optional<Line> tellNews();
  /// In the words of whom it happened to; nothing when it no longer fits him.
  std::optional<Line> tell(const Neighbours::News& news);
  std::vector<const Neighbour*> speakers(std::size_t count) const;
  bool spokeEnough(const std::string& roleId) const;
  std::int64_t day() const;

  Server& _server;
  Neighbours& _town;
  std::vector<std::function<void(const Neighbour&, Value&)>> _today;
  std::deque<std::string> _lastSpeakers;
  // How many lines each neighbour has said on `_day`.
  std::map<std::string, int, std::less<>> _spoken;
  std::int64_t _day = 0;
};

}  // namespace qel
