#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/core/Interval.h"
#include "server/features/chat/ChatHall.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {

class Neighbour;

/// Lets neighbours write in the chat: SmallTalk's lines, and answers to players who greet or ask. Neighbours write only
/// while players are online, and let real players answer first.
class Gossip {
 public:
  explicit Gossip(Server& server);
  void poll();

 private:
  /// Chooses an answer to what a player has written, if a neighbour has one.
  void hear(PlayerData& person, const ChatHall::Room& room, const std::string& line);
  /// The key of an answer's wordings, "Neighbour_Answer_Hello"; empty when nobody has one.
  std::string answerTo(std::string_view line, bool question) const;
  void say(const ChatHall::Room& room, std::string_view neighbour, const std::string& line);
  void say(const SmallTalk::Line& line);
  /// Chooses one of the texts "key_1", "key_2" ..., but not the one that was chosen last; empty when there is none.
  std::string chooseWording(const std::string& key, const Value& params);
  /// A neighbour who likes to talk, if possible one who is online.
  const Neighbour* findTalker() const;

  Server& _server;
  SmallTalk& _talk;
  Interval _interval{500};
  // When a neighbour begins to talk again, ms.
  std::int64_t _nextLine = 0;
  // The neighbours' last line, as long as another neighbour may still answer it.
  std::optional<SmallTalk::Line> _lastLine;
  // When another neighbour may answer `_lastLine`, ms.
  std::int64_t _replyTime = 0;
  struct Answer {
    // When a neighbour gives the answer, ms.
    std::int64_t due = 0;
    ChatHall::Room room;
    // The player who gets the answer, and the key of its wordings.
    std::string asked, key;
  };
  // The answer to the last player who has greeted or asked, until it is given.
  std::optional<Answer> _answer;
  // The text key that chooseWording() has chosen last, so that it is not chosen twice in a row.
  std::string _lastWording;
  // How many greetings of a player were answered since the player's last question, by role id.
  std::map<std::string, int, std::less<>> _answered;
};

}  // namespace qel
