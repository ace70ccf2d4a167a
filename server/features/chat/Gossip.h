#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/core/Beat.h"
#include "server/features/chat/ChatHall.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {

class Neighbour;

/// Puts what the neighbours have to say into the chat: SmallTalk's lines, and an answer to who greets or asks. They are
/// silent while nobody is there to hear them, and leave the word to people.
class Gossip {
 public:
  explicit Gossip(Server& server);
  void poll();

 private:
  void hear(PlayerData& person, const ChatHall::Room& room, const std::string& line);
  /// The key of an answer's wordings, "Neighbour_Answer_Hello"; empty when nobody has one.
  std::string answerTo(std::string_view line, bool question) const;
  void say(const ChatHall::Room& room, std::string_view neighbour, const std::string& line);
  void say(const SmallTalk::Line& line);
  /// One of "key_1", "key_2" ..., not the one that was said last; empty when there is none.
  std::string wording(const std::string& key, const Value& params);
  /// Somebody of the town who likes to talk, those who are up first.
  const Neighbour* talker() const;

  Server& _server;
  SmallTalk& _talk;
  Beat _beat{500};
  // ms
  std::int64_t _nextLine = 0;
  // Somebody may still answer it,
  std::optional<SmallTalk::Line> _said;
  // At this time
  std::int64_t _reply = 0;
  struct Answer {
    std::int64_t due = 0;
    ChatHall::Room room;
    std::string asked, key;
  };
  std::optional<Answer> _answer;
  // The text key of what was said last, so that it is not said twice in a row.
  std::string _lastWording;
  // Of those who are here: their greetings since their last question.
  std::map<std::string, int, std::less<>> _answered;
};

}  // namespace qel
