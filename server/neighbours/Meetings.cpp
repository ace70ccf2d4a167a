/*
 * Remembers in a person's secret which neighbours he met, and picks from them the one who asks to
 * be friends. met() appends to a short list; whoAsks() weighs that list first and then neighbours
 * of similar strength, with the facts that sharedBy() collects. Both kinds of reason pass the same
 * test, and the one with the highest weight wins. The words are looked up last, with the winner's
 * facts.
 */
#include "server/neighbours/Meetings.h"

#include <algorithm>
#include <utility>

#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/chat/model/ChatOccasionRow.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "server/core/Server.h"
#include "server/neighbours/Neighbours.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {

namespace {

// [{rid, occasion, facts, time: server ms}], the oldest first.
constexpr const char* kMet = "neighbours.met";
constexpr std::size_t kMostMeetings = 10;
constexpr std::int64_t kHour = 3'600'000, kForgotten = 48 * kHour;

/// Whether `facts` has all that the occasion speaks of, as the occasion wants it.
bool isReason(const ChatOccasionRow& occasion, const Value& facts) {
  for (const std::string& fact : occasion.facts)
    if (facts[fact].isNull()) return false;
  // Both ends of a range belong to it: with [1, 3] a fact of 3 passes and one of 4 doesn't.
  for (const auto& [name, wanted] : occasion.fits.members())
    if (facts[name].number() < wanted.at(0).number() || facts[name].number() > wanted.at(1).number()) return false;
  return true;
}

}  // namespace

void Meetings::met(PlayerData& person, std::string_view neighbour, std::string_view occasion, Value facts) {
  if (!Neighbours::isNeighbour(neighbour)) return;
  Value& met = person.secret(kMet);
  if (!met.isList()) met = Value::list();
  met.push(Value::map({{"rid", neighbour},
                       {"occasion", occasion},
                       {"facts", std::move(facts)},
                       {"time", _server.world().serverMillis()}}));
  tree::keepLast(met, kMostMeetings);
}

Value Meetings::sharedBy(PlayerData& person, const std::string& neighbour) const {
  const auto& town = _server.get<Neighbours>();
  const Resident one = town.resident(neighbour), own = town.resident(person.roleId());
  Value facts = Value::map();
  if (one.level == own.level) facts.set("level", one.level);
  // Two people without a club have nothing in common, so an empty name is ruled out first.
  if (!one.club.empty() && one.club == own.club) facts.set("club", one.club);
  if (one.model == own.model)
    facts.set("hero", _server.world().strings().get(_server.world().config().row<HeroBaseRow>(one.model).name));
  for (const auto& tell : _factSources) tell(person, neighbour, facts);
  return facts;
}

std::optional<Meetings::Request> Meetings::whoAsks(PlayerData& person,
                                                   const std::function<bool(std::string_view)>& mayAsk) {
  constexpr int kCandidates = 8;
  ConfigReader& config = _server.world().config();
  const std::int64_t now = _server.world().serverMillis();
  std::string asker, reason;
  Value known;
  double best = 0;
  const auto consider = [&](const std::string& neighbour, const std::string& occasion, const Value& facts) {
    const ChatOccasionRow& row = config.row<ChatOccasionRow>(occasion);
    // Only a higher weight replaces the best so far. At equal weight the older meeting stays, and
    // a meeting beats something in common. mayAsk() comes last, so it is asked only about
    // neighbours who would win.
    if (row.weight <= best || !isReason(row, facts) || !mayAsk(neighbour)) return;
    best = row.weight;
    asker = neighbour;
    reason = occasion;
    known = facts;
  };
  for (const Value& meeting : std::as_const(person).secret(kMet).items()) {
    const std::int64_t ago = now - meeting["time"].integer();
    Value facts = meeting["facts"];
    // A fraction, 1.5 after ninety minutes. It has to be set before consider(), because rows may
    // limit the hours in `fits`.
    facts.set("hours", static_cast<double>(ago) / kHour);
    // Older meetings are passed over here, but stay in the list until newer ones push them out.
    if (ago < kForgotten) consider(meeting["rid"].text(), meeting["occasion"].text(), facts);
  }
  for (const std::string& id :
       _server.get<Neighbours>().findOthers(person, "Friend_Entrance", kCandidates, Neighbours::Among::Neighbours)) {
    const Value facts = sharedBy(person, id);
    for (const ChatOccasionRow& occasion : config.rows<ChatOccasionRow>())
      if (occasion.from == "ask") consider(id, occasion.id, facts);
  }
  if (asker.empty()) return std::nullopt;
  const std::string words = _server.get<SmallTalk>().wording(reason, asker, known);
  if (words.empty()) return std::nullopt;
  return Request{asker, _server.world().strings().get(words, known)};
}

}  // namespace qel
