/*
 * Makes neighbours talk: they answer real players in the world room and keep up small talk of
 * their own. hear() runs when ChatHall reports a line, but it only plans an answer. poll() speaks
 * it when it is due, and then lets SmallTalk reply to its last line, give thanks or begin
 * something new. At most one answer and one line to reply to are remembered between polls, and a
 * newer one takes the place of the older.
 */
#include "server/features/chat/Gossip.h"

#include <algorithm>
#include <utility>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "protocol/chat.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "server/core/Server.h"
#include "server/neighbours/Meetings.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::chat;

namespace {

// In milliseconds.
constexpr std::int64_t kMinute = 60'000;
// How many greetings in a row neighbours answer until the player asks something.
constexpr int kAnswersInARow = 3;
// The occasion of the lines for a player who is back after a long time.
constexpr const char* kAnswerBack = "AnswerBack";
const ChatHall::Room kWorld{ChatRoomType::kWorld, "all"};

/// Whether a line has these words as whole words: "this" does not contain "hi".
bool containsWords(std::string_view line, std::string_view words) {
  // Bytes from 0x80 up belong to UTF-8 characters outside ASCII and count as letters. Capitals
  // don't, so the line must be in small letters already.
  const auto isLetter = [&](std::size_t at) {
    return at < line.size() && ((line[at] >= 'a' && line[at] <= 'z') || static_cast<unsigned char>(line[at]) >= 0x80);
  };
  // A hit inside a longer word doesn't end the search: in "this hi", the "hi" at 1 is rejected and
  // the one at 5 found.
  for (std::size_t at = line.find(words); at != std::string_view::npos; at = line.find(words, at + 1))
    if ((at == 0 || !isLetter(at - 1)) && !isLetter(at + words.size())) return true;
  return false;
}

}  // namespace

Gossip::Gossip(Server& server) : _server(server), _talk(server.get<SmallTalk>()) {
  server.get<ChatHall>().onSaid(
      [this](PlayerData& person, const ChatHall::Room& room, const std::string& line) { hear(person, room, line); });
}

std::string Gossip::chooseWording(const std::string& key, const Value& params) {
  const Strings& strings = _server.world().strings();
  std::vector<std::string> wordings;
  // Wordings are numbered from 1 without gaps; the first missing number ends the list.
  for (int number = 1; strings.find(key + "_" + std::to_string(number)); ++number)
    wordings.push_back(key + "_" + std::to_string(number));
  // Avoids saying the same thing twice in a row: after _2 of three wordings, only _1 and _3 are
  // left. A single wording has to stay, or its key could be used just once.
  if (wordings.size() > 1) std::erase(wordings, _lastWording);
  if (wordings.empty()) return {};
  const int chosen = _server.world().random().random(static_cast<int>(wordings.size()));
  _lastWording = wordings[static_cast<std::size_t>(chosen - 1)];
  return strings.get(_lastWording, params);
}

// Draws at random up to 60 times and takes the first talkative neighbour who is online. If there
// is none, the first suitable one who is offline speaks; null if no draw was suitable.
const Neighbour* Gossip::findTalker() const {
  const auto& town = _server.get<Neighbours>();
  const Neighbour* best = nullptr;
  for (int tries = 0; tries < 60; ++tries) {
    const std::string id = town.roleId(_server.world().random().random(Neighbours::kPerTown));
    const Neighbour* one = town.neighbour(id);
    if (one->chatty() < 0.7 || !town.canUse(id, "Chat_System")) continue;
    if (town.online(id)) return one;
    if (!best) best = one;
  }
  return best;
}

// Returns a key for chooseWording(), not a text. The first row that matches wins, so the order of
// "ChatAnswer" matters. Names of heroes count only in questions, and only after the whole table
// had no match.
std::string Gossip::answerTo(std::string_view line, bool question) const {
  ConfigReader& config = _server.world().config();
  for (const std::string& id : config.getKeysOfTable("ChatAnswer")) {
    const auto row = config.row<"ChatAnswer">(id);
    if (row["Question"].integer() && !question) continue;
    for (const Value& words : row["Words"].items())
      if (containsWords(line, words.view())) return row["Answer"].text();
  }
  if (!question) return {};
  for (const std::string& id : config.getKeysOfTable("HeroBase")) {
    const std::string tip = "Neighbour_Tip_" + id;
    // Heroes without a first wording are passed over, so a tip returned here has something to say.
    if (!_server.world().strings().find(tip + "_1")) continue;
    const std::string name = _server.world().strings().get(config.row<HeroBaseRow>(id).name);
    if (containsWords(line, inSmallLetters(name))) return tip;
  }
  // With several players online, a question may well have been for one of them.
  return _server.online().size() > 1 ? "" : "Neighbour_Answer_Lost";
}

void Gossip::hear(PlayerData& person, const ChatHall::Room& room, const std::string& line) {
  if (room.type != ChatRoomType::kWorld) return;
  // Another player was faster than the neighbour.
  if (_answer && _answer->asked != person.roleId()) _answer.reset();
  const bool question = line.find('?') != std::string::npos;
  std::string key = answerTo(inSmallLetters(line), question);
  if (key == "Neighbour_Answer_Hello" && _server.get<Neighbours>().isBack(person)) key = kAnswerBack;
  int& answered = _answered[person.roleId()];
  // A question starts the count anew and then takes one answer itself. After three answered
  // greetings a fourth gets silence; after a question, two more greetings are answered.
  if (question) answered = 0;
  if (key.empty() || answered >= kAnswersInARow) return;
  ++answered;
  const std::int64_t wait = 4000 + _server.world().random().random(8000);
  // Replaces an answer still waiting for the same player, so quick lines in a row get one answer,
  // to the latest that has one.
  _answer = Answer{_server.world().serverMillis() + wait, room, person.roleId(), key};
}

void Gossip::say(const ChatHall::Room& room, std::string_view neighbour, const std::string& line) {
  // chooseWording() returns an empty line when a key has no wording; nothing is posted then.
  if (!line.empty())
    _server.get<ChatHall>().post(
        room, Value::map({{"type", static_cast<int>(MessageType::kPlayer)}, {"sender", neighbour}, {"content", line}}));
}

void Gossip::say(const SmallTalk::Line& line) {
  const std::string room = line.room.empty() ? kWorld.id : line.room;
  say({line.roomType, room}, line.roleId, _server.world().strings().get(line.key, line.facts));
  // Replies come through here too, so a reply can get a reply in turn. The talk ends when
  // SmallTalk has none.
  _lastLine = line;
  _replyTime = _server.world().serverMillis() + _server.world().random().random(5'000, 35'000);
}

void Gossip::poll() {
  const std::int64_t now = _server.world().serverMillis();
  if (!_interval.due(now)) return;
  // Who leaves is forgotten, and is answered afresh after coming back.
  std::erase_if(_answered, [this](const auto& one) { return !_server.isHere(one.first); });
  if (_server.online().empty()) return;
  if (_answer && now >= _answer->due) {
    const Answer answer = *_answer;
    // Cleared before a talker is sought: if nobody is found, the answer is dropped and not tried
    // again.
    _answer.reset();
    if (const Neighbour* one = findTalker()) {
      const std::string id = _server.get<Neighbours>().roleId(one->number());
      const Value name = Value::map({{"name", _server.read(answer.asked, "player.nickname")}});
      say(answer.room, id,
          answer.key == kAnswerBack ? _server.world().strings().get(_talk.wording(kAnswerBack, id, name), name)
                                    : chooseWording(answer.key, name));
      if (PlayerData* person = _server.player(answer.asked)) _server.get<Meetings>().met(*person, id, "AskTalk");
    }
  }
  if (_lastLine && now >= _replyTime) {
    // Taken out before replying, because say() stores the reply as the new last line.
    const SmallTalk::Line said = *std::exchange(_lastLine, std::nullopt);
    if (const auto line = _talk.reply(said)) say(*line);
  }
  // Thanks and replies come before the checks of time below, so they are given even while no new
  // talk begins.
  if (const auto thanks = _talk.thank()) say(*thanks);
  // A time more than a day ahead was set before the clock was turned back, so it doesn't count.
  if (now < _nextLine && _nextLine < now + 24 * 60 * kMinute) return;
  const double pause = _talk.pause() * static_cast<double>(kMinute);
  // The neighbours sleep at this hour.
  if (pause == 0) return;
  // After a long silence the next line comes soon, so that the first player finds somebody talking.
  const bool first = _nextLine == 0 || now - _nextLine > 30 * kMinute;
  // Set before begin() is asked, so the pause holds even when it has no line. With a pause of 10
  // minutes, the factor of 0.6 to 1.4 gives 6 to 14 minutes.
  _nextLine =
      now + (first ? kMinute : static_cast<std::int64_t>(pause * (0.6 + 0.8 * _server.world().random().rand())));
  if (const auto line = _talk.begin()) say(*line);
}

}  // namespace qel
