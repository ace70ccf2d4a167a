#include "server/features/chat/Gossip.h"

#include <algorithm>

#include "common/Number.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "server/core/Server.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::chat;

namespace {

constexpr std::int64_t kMinute = 60'000;  // ms
constexpr int kAnswersInARow = 3;
const ChatHall::Room kWorld{ChatRoomType::kWorld, "all"};

/// The words stand in the line by themselves: "hi" is not in "this".
bool holds(std::string_view line, std::string_view words) {
  const auto isLetter = [&](std::size_t at) {
    return at < line.size() && ((line[at] >= 'a' && line[at] <= 'z') || static_cast<unsigned char>(line[at]) >= 0x80);
  };
  for (std::size_t at = line.find(words); at != std::string_view::npos; at = line.find(words, at + 1))
    if ((at == 0 || !isLetter(at - 1)) && !isLetter(at + words.size())) return true;
  return false;
}

}  // namespace

Gossip::Gossip(Server& server) : _server(server) {
  server.get<ChatHall>().onSaid(
      [this](PlayerData& person, const ChatHall::Room& room, const std::string& line) { hear(person, room, line); });
}

std::string Gossip::wording(const std::string& key, const Value& params) {
  const Strings& strings = _server.world().strings();
  std::vector<std::string> wordings;
  for (int number = 1; strings.find(key + "_" + std::to_string(number)); ++number)
    wordings.push_back(key + "_" + std::to_string(number));
  if (wordings.size() > 1) std::erase(wordings, _lastWording);
  if (wordings.empty()) return {};
  const int chosen = _server.world().random().random(static_cast<int>(wordings.size()));
  _lastWording = wordings[static_cast<std::size_t>(chosen - 1)];
  return strings.get(_lastWording, params);
}

const Neighbour* Gossip::talker() const {
  const auto& town = _server.get<Neighbours>();
  const Neighbour* best = nullptr;
  for (int tries = 0; tries < 60; ++tries) {
    const std::string id = town.roleId(_server.world().random().random(Neighbours::kTown));
    const Neighbour* one = town.neighbour(id);
    if (one->chatty() < 0.7 || !town.canUse(id, "Chat_System")) continue;
    if (town.online(id)) return one;
    if (!best) best = one;
  }
  return best;
}

std::string Gossip::answerTo(std::string_view line, bool question) const {
  ConfigReader& config = _server.world().config();
  for (const std::string& id : config.getKeysOfTable("ChatAnswer")) {
    const Value& row = config.getRecordById("ChatAnswer", id);
    if (row["Question"].integer() && !question) continue;
    for (const Value& words : row["Words"].items())
      if (holds(line, words.view())) return row["Answer"].text();
  }
  if (!question) return {};
  for (const std::string& id : config.getKeysOfTable("HeroBase")) {
    const std::string tip = "Neighbour_Tip_" + id;
    if (!_server.world().strings().find(tip + "_1")) continue;
    const std::string name = _server.world().strings().get(config.getDataByNameIdAndKey("HeroBase", id, "Name").text());
    if (holds(line, inSmallLetters(name))) return tip;
  }
  // Among people, a question may well have been for one of them.
  return _server.online().size() > 1 ? "" : "Neighbour_Answer_Lost";
}

void Gossip::hear(PlayerData& person, const ChatHall::Room& room, const std::string& line) {
  if (room.type != ChatRoomType::kWorld) return;
  if (_answer && _answer->asked != person.roleId()) _answer.reset();  // people were faster
  const bool question = line.find('?') != std::string::npos;
  const std::string key = answerTo(inSmallLetters(line), question);
  int& answered = _answered[person.roleId()];
  if (question) answered = 0;
  if (key.empty() || answered >= kAnswersInARow) return;
  ++answered;
  const std::int64_t wait = 4000 + _server.world().random().random(8000);
  _answer = Answer{_server.world().serverMillis() + wait, room, person.roleId(), key};
}

void Gossip::say(const ChatHall::Room& room, std::string_view neighbour, const std::string& key, const Value& params) {
  const std::string line = wording(key, params);
  if (!line.empty())
    _server.get<ChatHall>().post(
        room, Value::map({{"type", static_cast<int>(MessageType::kPlayer)}, {"sender", neighbour}, {"content", line}}));
}

void Gossip::tellNews() {
  auto& town = _server.get<Neighbours>();
  if (const auto news = town.takeNews()) return say(kWorld, news->roleId, news->key, news->params);
  constexpr int kAsked = 8;  // one of them has a story
  const Neighbour* one = nullptr;
  for (int i = 0; i < kAsked; ++i) {
    one = talker();
    if (!one || tellOfToday(*one)) return;
  }
  // Nothing happened: one greets, and the others needn't.
  const std::int64_t now = _server.world().serverMillis();
  if (_greeted != 0 && now - _greeted < 60 * kMinute) return;
  _greeted = now;
  const TimeUtil& time = _server.world().get<TimeUtil>();
  const int hour = time.remoteDate(time.now()).hour;
  say(kWorld, town.roleId(one->number()),
      hour >= 5 && hour < 11   ? "Neighbour_Chat_Morning"
      : hour >= 18 || hour < 5 ? "Neighbour_Chat_Evening"
                               : "Neighbour_Chat_Hello",
      {});
}

bool Gossip::tellOfToday(const Neighbour& one) {
  const auto& town = _server.get<Neighbours>();
  const std::string id = town.roleId(one.number()), hero = town.joinedToday(one);
  if (!hero.empty()) {
    const Strings& strings = _server.world().strings();
    const bool known = strings.find("Neighbour_Chat_Cast_" + hero + "_1").has_value();
    const std::string name =
        strings.get(_server.world().config().getDataByNameIdAndKey("HeroBase", hero, "Name").text());
    say(kWorld, id, known ? "Neighbour_Chat_Cast_" + hero : "Neighbour_Chat_Cast", Value::map({{"hero", name}}));
    return true;
  }
  const double day = floorFixed(town.age());
  const int level = static_cast<int>(one.level(day)), before = static_cast<int>(one.level(std::max(day - 1, 0.0)));
  if (level > before) say(kWorld, id, "Neighbour_Chat_Level", Value::map({{"level", level}}));
  return level > before;
}

void Gossip::poll() {
  const std::int64_t now = _server.world().serverMillis();
  if (now < _next) return;
  _next = now + 500;
  if (_server.online().empty()) return;
  if (_answer && now >= _answer->due) {
    const Answer answer = *_answer;
    _answer.reset();
    if (const Neighbour* one = talker())
      say(answer.room, _server.get<Neighbours>().roleId(one->number()), answer.key,
          Value::map({{"name", _server.read(answer.asked, "player.nickname")}}));
  }
  if (now < _nextNews) return;
  // Whoever comes first finds somebody talking, and then a line every 5 to 15 minutes.
  const bool first = _nextNews == 0 || now - _nextNews > 30 * kMinute;
  _nextNews = now + (first ? kMinute : 5 * kMinute + _server.world().random().random(10 * static_cast<int>(kMinute)));
  tellNews();
}

}  // namespace qel
