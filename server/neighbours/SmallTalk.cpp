/*
 * Picks chat lines for neighbours by weighted lot. It gathers facts about the time, a speaker,
 * open activities or a piece of news, looks for an occasion whose conditions they meet, and then
 * draws a line of "ChatLine" that suits occasion, speaker and facts. The paths through begin,
 * thank and reply end in say, which lets choose draw the line and then records the occasion's time
 * and the speaker's turn; wording stops at choose. When occasions and lines were last used is kept
 * in the server's secrets, while the speakers' turns live in this object. News is taken out of the
 * list of Neighbours before it is told.
 */
#include "server/neighbours/SmallTalk.h"

#include <algorithm>
#include <cstdlib>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/arena/model/GroupRow.h"
#include "qel/gameplay/chat/model/ChatOccasionRow.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "server/core/Server.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

namespace {

// Milliseconds.
constexpr std::int64_t kMinute = 60'000;
// {occasion: server ms when it was last talked of}. Stored, because a player's own server starts with each visit.
constexpr const char* kTalkedOf = "chat.talkedOf";
// {key of a line: game day on which it was last said}
constexpr const char* kSaid = "chat.said";
// Whoever spoke waits until so many others have had their turn.
constexpr std::size_t kLastSpeakers = 12;
// Lines of one neighbour in a day.
constexpr int kLinesADay = 3;
// How many neighbours are asked for something to tell. One of them speaks.
constexpr std::size_t kAsked = 10;
// News of an occasion with at least the weight kAlwaysTold is always told, other news with the chance kToldElse.
constexpr double kAlwaysTold = 30, kToldElse = 0.45;
// How much likelier a line becomes by each condition that makes it fit few neighbours or moments.
constexpr double kOwn = 3;

/// `wanted` holds the lowest and the highest number that fit, or all words that do.
bool fits(const Value& wanted, const Value& fact) {
  // A missing fact fits nothing, so each condition also demands that its fact is known.
  if (fact.isNull()) return false;
  // Both ends belong to the range: [20, 23] fits the hours 20 and 23. A range can't run over
  // midnight, as no hour is at least 22 and at most 3. The first item decides how the whole list
  // is read.
  if (wanted.at(0).isNumber()) return fact.number() >= wanted.at(0).number() && fact.number() <= wanted.at(1).number();
  return std::ranges::any_of(wanted.items(), [&](const Value& one) { return one.view() == fact.text(); });
}

// Empty conditions hold for any facts.
bool allFit(const Value& conditions, const Value& facts) {
  for (const auto& [name, wanted] : conditions.members())
    if (!fits(wanted, facts[name])) return false;
  return true;
}

// The bounds are strict, so somebody with exactly 0.3 isn't careful. A word that isn't listed here
// suits nobody, which keeps its lines from being said.
bool isLike(const Neighbour& one, std::string_view character) {
  if (character.empty()) return true;
  if (character == "careful") return one.brave() < 0.3;
  if (character == "brave") return one.brave() > 0.7;
  if (character == "chatty") return one.chatty() > 0.7;
  if (character == "quiet") return one.chatty() < 0.3;
  return character == "rich" && one.rich();
}

/// All facts of both. A fact that both have is taken from `more`, which is what the chat line is about.
Value joined(Value facts, const Value& more) {
  for (const auto& [name, value] : more.members()) facts.set(name, value);
  return facts;
}

// Any word but "club" and "camp", also an empty one, leads to the world's room.
int roomType(const ChatOccasionRow& occasion) {
  const std::string_view room = occasion.room;
  return room == "club"   ? protocol::chat::ChatRoomType::kUnion
         : room == "camp" ? protocol::chat::ChatRoomType::kCamp
                          : protocol::chat::ChatRoomType::kWorld;
}

/// The place of one of these weights, drawn by them; nothing when all are 0.
std::optional<std::size_t> draw(GeneralRandom& random, const std::vector<double>& weights) {
  // With the weights 2, 0 and 3 the sum is 5. A random number of 0.5 makes the lot 2.5, which
  // falls to 0.5, stays there at the weight 0, and drops below 0 at the third, so the place is 2.
  // The comparison is strict so that a weight of 0 can't be drawn.
  double sum = 0;
  for (const double weight : weights) sum += weight;
  double lot = sum > 0 ? random.rand() * sum : 0;
  for (std::size_t i = 0; i < weights.size(); ++i)
    if ((lot -= weights[i]) < 0) return i;
  return std::nullopt;
}

}  // namespace

SmallTalk::SmallTalk(Server& server) : _server(server), _town(server.get<Neighbours>()) {
  // Both records may be empty: isPauseOver takes an occasion without a time as ready, and choose
  // gives a line without a day its full weight.
  server.canBeginAnew([](std::string_view secret) { return secret == kTalkedOf || secret == kSaid; });
}

// Whole days of the town's age, not a date of the calendar. Days in kSaid and `_day` are counted
// this way, so they can be compared.
std::int64_t SmallTalk::day() const { return static_cast<std::int64_t>(floorFixed(_town.age())); }

// 12 lines an hour make a pause of 5 minutes. The check for 0 keeps silent hours out of the
// division.
double SmallTalk::pause() const {
  const Value& lines = _server.world().config().row<"ChatHour">(timeFacts()["hour"].text())["Lines"];
  return lines.number() > 0 ? 60 / lines.number() : 0;
}

Value SmallTalk::timeFacts() const {
  const TimeUtil& time = _server.world().get<TimeUtil>();
  const DateTime now = time.remoteDate(time.now());
  return Value::map({{"hour", now.hour}, {"weekday", now.weekday}, {"day", now.day}, {"month", now.month}});
}

Value SmallTalk::factsOf(const Neighbour& one) const {
  Value facts = timeFacts();
  const Resident card = _town.resident(_town.roleId(one.number()));
  facts.set("level", card.level);
  // Without a club the fact is left out, not set to an empty text, so that lines and occasions
  // which need "club" drop out.
  if (!card.club.empty()) facts.set("club", card.club);
  facts.set("campId", card.camp);
  facts.set("camp", _server.world().strings().get(_server.world().config().row<GroupRow>(card.camp).name));
  return facts;
}

Value SmallTalk::factsOfToday(const Neighbour& one) const {
  Value facts = factsOf(one);
  const double day = floorFixed(_town.age());
  // Levels are compared as whole numbers. From 39.8 to 40.1 both "rose" and "round" are 1; from
  // 40.1 to 40.9 "rose" is 0 while "round" stays 1, so "round" alone doesn't mean that the level
  // is new. On day 0 both levels are the same, and nobody has risen.
  const int level = static_cast<int>(one.level(day)), before = static_cast<int>(one.level(std::max(day - 1, 0.0)));
  facts.set("rose", level > before ? 1 : 0);
  facts.set("round", level % 10 == 0 ? 1 : 0);
  if (const std::string hero = _town.joinedToday(one); !hero.empty()) {
    facts.set("heroId", hero);
    facts.set("hero", _server.world().strings().get(_server.world().config().row<HeroBaseRow>(hero).name));
  }
  // The features come last, so they find the facts set above and can replace them.
  for (const auto& tell : _factSources) tell(one, facts);
  return facts;
}

std::vector<Value> SmallTalk::activityFacts() const {
  // Much the same activities are open for everybody, so it is enough to ask a few players.
  constexpr std::size_t kListeners = 50;
  std::vector<PlayerData*> listeners = _server.online();
  listeners.resize(std::min(listeners.size(), kListeners));
  // Keyed by id, so an activity that is open for several listeners is told of once; the first one
  // found stays. The pointers lead into the listeners' worlds and are used only during this call.
  std::map<std::string, const BaseActivity*, std::less<>> open;
  for (PlayerData* listener : listeners)
    for (const BaseActivity* activity : listener->world().get<ActivityList>().getAll())
      if (activity->isOpen()) open.emplace(activity->getId(), activity);
  const TimeUtil& time = _server.world().get<TimeUtil>();
  std::vector<Value> facts;
  for (const auto& [id, activity] : open) {
    const std::int64_t now = time.now();
    // Both numbers include today: "dayOf" is 1 on the day of the start, "left" is 1 on the last
    // day. The end is moved back a little, so that an activity ending exactly at midnight doesn't
    // count the day that begins then.
    Value run = Value::map({{"dayOf", time.daysBetween(activity->getStartTime() / 1000, now) + 1},
                            {"left", time.daysBetween(now, activity->getEndTime() / 1000 - 1) + 1}});
    // A run has either "gameId" and "game" or "activity". An occasion that lists one of them among
    // its facts thereby chooses which kind it is about.
    if (const Value& game = activity->getActivityConfig()["MiniGameConfig"]["type"]; game.present()) {
      run.set("gameId", game);
      run.set("game", activity->getTitle());
    } else {
      run.set("activity", id);
    }
    facts.push_back(std::move(run));
  }
  return facts;
}

bool SmallTalk::isPauseOver(const ChatOccasionRow& occasion) const {
  const Value& last = std::as_const(_server).secret(kTalkedOf)[occasion.id];
  // Only the distance counts. If the clock was set back and the stored time lies two hours ahead,
  // a pause of 30 minutes is over at once, instead of lasting until the clock has caught up.
  return last.isNull() || std::abs(_server.world().serverMillis() - last.integer()) >= occasion.pause * kMinute;
}

// Facts that the occasion lists must be there even if no condition names them, because its texts
// may need them.
bool SmallTalk::canBeTold(const ChatOccasionRow& occasion, const Value& facts) const {
  if (!isPauseOver(occasion)) return false;
  for (const std::string& fact : occasion.facts)
    if (facts[fact].isNull()) return false;
  return allFit(occasion.fits, facts);
}

// --- words

std::string SmallTalk::choose(const ChatOccasionRow& occasion, const std::vector<std::string_view>& to,
                              const Neighbour& one, const Value& facts) {
  ConfigReader& config = _server.world().config();
  const Value& said = std::as_const(_server).secret(kSaid);
  // At least one day of rest keeps a line from coming twice on the same game day, and keeps the
  // division below from dividing by 0.
  const std::int64_t today = day(), rest = std::max<std::int64_t>(occasion.rest, 1);
  std::vector<std::string> keys;
  std::vector<double> weights;
  for (const std::string& key : config.getKeysOfTable("ChatLine")) {
    const auto line = config.row<"ChatLine">(key);
    if (line["Occasion"].view() != occasion.id || !isLike(one, line["Who"].view())) continue;
    // `to` says what the line may answer: "" stands for lines that begin a talk, a key or an
    // occasion for lines that reply to it.
    if (std::ranges::find(to, line["To"].view()) == to.end() || !allFit(line["If"], facts)) continue;
    // Here a fact only has to exist, whatever its value; "If" is what compares values.
    const Value& needs = line["Needs"];
    if (std::ranges::any_of(needs.items(), [&](const Value& fact) { return !facts.has(fact.view()); })) continue;
    constexpr double kLongUnheard = 4;
    double weight = kLongUnheard;
    if (const Value& heard = said[key]; !heard.isNull()) {
      // On a wrong date a line may have been said later than today.
      const std::int64_t silent = std::abs(today - heard.integer());
      if (silent < rest) continue;
      // With a rest of 3 days a line weighs 1 after 3 days, 2 after 6, and 4 from the 12th day on,
      // as much as one never heard.
      weight = std::min(kLongUnheard, static_cast<double>(silent) / static_cast<double>(rest));
    }
    // A line with both "Who" and "If" that was never heard weighs 4 * 3 * 3 = 36, against 4 for
    // one that suits everybody. Where both fit, the special one mostly wins.
    if (!line["Who"].view().empty()) weight *= kOwn;
    if (line["If"].size() > 0) weight *= kOwn;
    keys.push_back(key);
    weights.push_back(weight);
  }
  const auto drawn = draw(_server.world().random(), weights);
  if (!drawn) return {};
  // The day is stored by line, not by speaker, so the line rests for the whole town. This also
  // happens when wording asks for it.
  _server.secret(kSaid).set(keys[*drawn], today);
  return keys[*drawn];
}

// Checks neither the occasion's pause and conditions nor how much the neighbour has spoken, and
// doesn't count as his turn in the chat. A role id that is no neighbour's gives "".
std::string SmallTalk::wording(std::string_view occasion, std::string_view roleId, const Value& facts) {
  const Neighbour* one = _town.neighbour(roleId);
  if (!one) return {};
  return choose(_server.world().config().row<ChatOccasionRow>(occasion), {""}, *one, joined(factsOf(*one), facts));
}

std::optional<SmallTalk::Line> SmallTalk::say(const ChatOccasionRow& occasion, const std::vector<std::string_view>& to,
                                              const Neighbour& one, Value facts) {
  const std::string key = choose(occasion, to, one, facts), id = _town.roleId(one.number());
  // Nothing is recorded before a line is found, so an occasion without a fitting line doesn't
  // begin its pause and the neighbour keeps his turn.
  if (key.empty()) return std::nullopt;
  _server.secret(kTalkedOf).set(occasion.id, _server.world().serverMillis());
  // The counts hold for one game day and are dropped with the first line of another. The last
  // speakers stay, so nobody speaks twice in a row over the change of day.
  if (_day != day()) _spoken.clear();
  _day = day();
  ++_spoken[id];
  _lastSpeakers.push_back(id);
  if (_lastSpeakers.size() > kLastSpeakers) _lastSpeakers.pop_front();
  _town.noteSpeaking(id);
  return Line{id, key, occasion.id, std::move(facts), roomType(occasion), {}};
}

// --- who speaks

bool SmallTalk::spokeEnough(const std::string& roleId) const {
  const auto spoken = _spoken.find(roleId);
  // say clears the counts only when somebody speaks, so until the first line of a new day they are
  // still those of an earlier one and must be ignored.
  return (_day == day() && spoken != _spoken.end() && spoken->second >= kLinesADay) ||
         std::ranges::find(_lastSpeakers, roleId) != _lastSpeakers.end();
}

/// Neighbours who could speak now. Drawn more often: those who are online, and this hour's characters in "ChatHour".
std::vector<const Neighbour*> SmallTalk::speakers(std::size_t count) const {
  constexpr double kOnline = 5;
  GeneralRandom& random = _server.world().random();
  const Value& hour = _server.world().config().row<"ChatHour">(timeFacts()["hour"].text())["Who"];
  double most = kOnline;
  // `most` is the highest weight that anybody can reach, and a neighbour is taken with the chance
  // weight / most. With {"chatty": 3, "rich": 0.5} it is 5 * 3 * 1 = 15: a chatty one online who
  // isn't rich passes each time, a quiet one offline once in 15. Factors below 1 count as 1, since
  // not everybody has that character.
  for (const auto& [character, weight] : hour.members()) most *= std::max(weight.number(), 1.0);
  std::vector<const Neighbour*> found;
  // The tries are limited because few may be free to speak. Callers must expect fewer than
  // `count`, or nobody.
  for (int tries = 0; tries < 400 && found.size() < count; ++tries) {
    const std::string id = _town.roleId(random.random(Neighbours::kPerTown));
    const Neighbour* one = _town.neighbour(id);
    double weight = _town.online(id) ? kOnline : 1;
    for (const auto& [character, more] : hour.members())
      if (isLike(*one, character)) weight *= more.number();
    if (random.rand() * most >= weight || spokeEnough(id) || !_town.canUse(id, "Chat_System")) continue;
    // The same neighbour can be drawn again, but must stand in the list only once.
    if (std::ranges::find(found, one) == found.end()) found.push_back(one);
  }
  return found;
}

// --- what about

std::optional<SmallTalk::Line> SmallTalk::tell(const Neighbours::News& news) {
  const Neighbour* one = _town.neighbour(news.roleId);
  // News without a role id is told by any neighbour who is there.
  if (!one) {
    const auto others = speakers(1);
    if (others.empty()) return std::nullopt;
    one = others.front();
  }
  const ChatOccasionRow& occasion = _server.world().config().row<ChatOccasionRow>(news.occasion);
  const Value facts = joined(factsOf(*one), news.facts);
  // tellNews knew only the time and the news, and thank checks no conditions at all. Now that the
  // speaker's facts are joined in, everything is checked. News that fails here is lost, as both
  // have already removed it.
  if (!canBeTold(occasion, facts)) return std::nullopt;
  auto line = say(occasion, {""}, *one, facts);
  if (line) line->room = news.room;
  return line;
}

std::optional<SmallTalk::Line> SmallTalk::tellNews() {
  ConfigReader& config = _server.world().config();
  const std::int64_t now = _server.world().serverMillis();
  std::vector<Neighbours::News>& news = _town.news();
  // This also drops outdated news that waits for thank. News whose time is still to come has a
  // negative age and stays.
  std::erase_if(news, [&](const Neighbours::News& one) {
    const ChatOccasionRow& occasion = config.row<ChatOccasionRow>(one.occasion);
    return now - one.time > occasion.fresh * kMinute || (one.isStillTrue && !one.isStillTrue());
  });
  const Value time = timeFacts();
  std::vector<double> weights;
  for (const Neighbours::News& one : news) {
    const ChatOccasionRow& occasion = config.row<ChatOccasionRow>(one.occasion);
    // A condition on something that neither the time nor the news tells, such as the speaker's
    // level, already fails here, since a missing fact never fits.
    const bool fits = occasion.from == "news" && isPauseOver(occasion) && !spokeEnough(one.roleId) &&
                      allFit(occasion.fits, joined(time, one.facts));
    // News that doesn't fit gets 0 instead of being skipped, so that places in `weights` and
    // `news` stay the same.
    weights.push_back(fits ? occasion.weight : 0);
  }
  const auto drawn = draw(_server.world().random(), weights);
  // When this lot fails, the news stays in the list for a later call, and begin looks for
  // something else to tell.
  if (!drawn || (weights[*drawn] < kAlwaysTold && _server.world().random().rand() >= kToldElse)) return std::nullopt;
  // A copy, because erasing would leave a reference pointing at another element or none.
  const Neighbours::News told = news[*drawn];
  news.erase(news.begin() + static_cast<std::ptrdiff_t>(*drawn));
  return tell(told);
}

std::optional<SmallTalk::Line> SmallTalk::begin() {
  if (auto line = tellNews()) return line;
  struct Story {
    const Neighbour* one;
    const ChatOccasionRow* occasion;
    Value facts;
  };
  ConfigReader& config = _server.world().config();
  std::vector<Story> stories;
  std::vector<double> weights;
  const std::vector<Value> activities = this->activityFacts();
  for (const Neighbour* one : speakers(kAsked)) {
    const Value own = factsOfToday(*one);
    for (const ChatOccasionRow& occasion : config.rows<ChatOccasionRow>()) {
      const std::string_view from = occasion.from;
      if (from != "day" && from != "town" && from != "talk") continue;
      const auto consider = [&](const Value& facts) {
        if (!canBeTold(occasion, facts)) return;
        // Grows together with `weights`, so the place that is drawn there finds its story here.
        stories.push_back({one, &occasion, facts});
        // What doesn't depend on a neighbour's own day is in the list once for each of the kAsked neighbours, who share
        // its weight.
        weights.push_back(occasion.weight / (from == "day" ? 1 : static_cast<double>(kAsked)));
      };
      // Occasions that list "left" are about activities. They are considered once for each open
      // one, with its days and name, and not at all when none is open.
      const bool ofCalendar = std::ranges::find(occasion.facts, "left") != occasion.facts.end();
      if (!ofCalendar) {
        consider(own);
        continue;
      }
      for (const Value& run : activities) consider(joined(own, run));
    }
  }
  const auto drawn = draw(_server.world().random(), weights);
  if (!drawn) return std::nullopt;
  const Story& story = stories[*drawn];
  // This can still give nothing, when the story drawn has no line that fits and is rested. No
  // other story is tried then.
  return say(*story.occasion, {""}, *story.one, story.facts);
}

std::optional<SmallTalk::Line> SmallTalk::thank() {
  ConfigReader& config = _server.world().config();
  std::vector<Neighbours::News>& news = _town.news();
  const std::int64_t now = _server.world().serverMillis();
  // News for a person may be dated ahead, which delays the answer. The first due one in the list
  // is taken, without a lot, and only one in each call.
  const auto due = std::ranges::find_if(news, [&](const Neighbours::News& one) {
    return one.time <= now && config.row<ChatOccasionRow>(one.occasion).from == "person";
  });
  if (due == news.end()) return std::nullopt;
  const Neighbours::News told = *due;
  news.erase(due);
  return tell(told);
}

std::optional<SmallTalk::Line> SmallTalk::reply(const Line& to) {
  const ChatOccasionRow& occasion = _server.world().config().row<ChatOccasionRow>(to.occasion);
  // `answer` is a chance in percent: with 40, about 4 of 10 lines get a reply.
  if (_server.world().random().rand() * 100 >= occasion.answer) return std::nullopt;
  // The facts stay those of the line that began the talk, also for whoever answers an answer.
  const bool began = _server.world().config().row<"ChatLine">(to.key)["To"].view().empty();
  // The first who has a fitting line answers. Whoever said the line before is among the last
  // speakers, so he isn't drawn to answer himself.
  for (const Neighbour* one : speakers(kAsked)) {
    Value facts = joined(factsOf(*one), to.facts);
    // Only the first answer sets the name. If B answers A and C answers B, "name" is still A.
    if (began) facts.set("name", _town.resident(to.roleId).name);
    // A line can reply to one certain line or to any line of the occasion. The occasion's pause
    // isn't checked, but say starts it anew.
    if (auto line = say(occasion, {to.key, to.occasion}, *one, facts)) return line;
  }
  return std::nullopt;
}

}  // namespace qel
