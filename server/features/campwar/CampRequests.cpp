// Requests about the player's camp: its technologies, notice, letters and rankings.
#include <algorithm>

#include "common/Number.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/campwar/model/CampWarConfig.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "server/core/Goods.h"
#include "server/core/Words.h"
#include "server/features/campwar/SeatRequests.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::campwar;
namespace codes = protocol::develop;

/// The player's title: 0 for the highest one, -1 for none.
int titleOf(const SeatVisit& visit) {
  const std::vector<std::string>& titles = visit.camp().titles;
  // CampWarHost::giveTitles() stores at most three players in the order of their rank, so the
  // index is the title, from 0 to 2.
  const auto own = std::ranges::find(titles, visit.player.roleId());
  return own == titles.end() ? -1 : static_cast<int>(own - titles.begin());
}

// --- technologies

AnswerTo<OwnMember> raiseBase(SeatVisit& visit, const TechId& asked) {
  const auto next = visit.techs().getBase(visit.member().base + 1);
  // The request must name the level that comes next. If it arrives twice, the second one finds
  // another level there and is refused instead of buying that as well. After the highest level
  // `next` is null.
  if (next.isNull() || next["Id"].view() != asked.id) return codes::kBadRequest;
  if (const int code = spend(visit.player, {visit.techs().getBasePrice()})) return code;
  // Stores what seats and base have earned until now by the old level.
  visit.armies();
  CampWarMember& member = visit.changeMember();
  // payBase() reads the level from `member.base`, so it must run before the increase. It also sets
  // `basePaid` to now, even where the old level earns nothing, so the new level is paid only for
  // the hours from here on.
  visit.war.payBase(member);
  ++member.base;
  return OwnMember{visit.own()};
}

AnswerTo<OwnMember> raiseTech(SeatVisit& visit, const TechId& asked) {
  const CampWarTechnology techs = visit.techs();
  // Techs that the camp shares are refused here, because they grow by gifts through supportTech().
  if (techs.isShared(asked.id) || !techs.isTechPointCanUnlock(asked.id)) return codes::kBadRequest;
  if (const int code = spend(visit.player, {{techs.getCurrency(asked.id), techs.getPrice(asked.id)}})) return code;
  // Stores what the seats have earned until now by the old level.
  visit.armies();
  // Read before the level goes up, to find out how many places the new level adds. If an army's
  // room grows from 4 to 5, addHeroes() gets 1.
  const int room = visit.layout().room();
  ++visit.changeMember().techs[asked.id];
  if (const int more = visit.layout().room() - room; more > 0) visit.addHeroes(more);
  // Asks for the techs again, because the number of armies may have grown with the level just
  // stored.
  for (int number = 1; number <= visit.techs().getTeamCount(); ++number)
    // The new level may allow another army, which begins without heroes.
    if (!visit.army(number)) visit.fillArmy(number, {});
  visit.renewAll();
  return OwnMember{visit.own()};
}

AnswerTo<SharedTech> supportTech(SeatVisit& visit, const TechSupport& asked) {
  const CampWarTechnology techs = visit.techs();
  if (!techs.isShared(asked.id) || !techs.isTechPointCanUnlock(asked.id)) return codes::kBadRequest;
  // Takes no more than the level still lacks: at a price of 100 with 80 already given, an offer of
  // 50 becomes 20. giveToTech() sets the progress back to 0 at a new level, so anything above the
  // price would be lost.
  const std::int64_t amount = std::min<std::int64_t>(asked.amount, techs.getPrice(asked.id) - techs.getExp(asked.id));
  if (amount <= 0) return codes::kBadRequest;
  const std::string item = visit.player.world().config().constant("GB_GroupTechEach")["itemId"].text();
  if (const int code = spend(visit.player, {{item, amount}})) return code;
  SharedTech now = visit.war.giveToTech(visit.member().camp, asked.id, amount);
  // `techs` was read before the gift, so a higher level now means that this gift has completed it.
  if (now.level > techs.getLevel(asked.id)) visit.renewAll();
  // The camp has already been told of the gift by giveToTech(), without this field. The player's
  // own state goes only into the answer to him.
  now.gbPlayer = visit.own();
  return now;
}

SharedTechs sharedTechs(const SeatVisit& visit) { return {writeFields(visit.camp().techs), visit.camp().recommended}; }

AnswerTo<SharedTechs> recommend(SeatVisit& visit, const TechId& asked) {
  const CampWarTechnology techs = visit.techs();
  if (titleOf(visit) != 0 || !techs.isShared(asked.id) || !techs.isTechPointCanUnlock(asked.id))
    return codes::kBadRequest;
  // Stays until another tech is recommended or enterSeason() clears it.
  visit.war.changeCamp(visit.member().camp).recommended = asked.id;
  return sharedTechs(visit);
}

// --- notice and letters

/// The text as the camp may read it; "" when it isn't allowed.
std::string wordsForCamp(const SeatVisit& visit, const std::string& sent) {
  return wordsForOthers(visit.server, sent, visit.rules()["NoticeLetters"].integer()).value_or("");
}

AnswerTo<Notice> writeNotice(SeatVisit& visit, const NewNotice& asked) {
  SeatCamp::Notice& notice = visit.war.changeCamp(visit.member().camp).notice;
  const std::string words = wordsForCamp(visit, asked.notice);
  // An empty text removes the notice.
  const bool takesDown = cleanText(asked.notice).empty();
  // `words` is empty for a text that isn't allowed as well as for an empty one. `takesDown` tells
  // them apart, so only the former is refused. Any of the titles is enough to write.
  if ((words.empty() && !takesDown) || titleOf(visit) < 0) return codes::kBadRequest;
  // The request carries the time of the notice it is meant to replace, so a notice that somebody
  // else has written meanwhile isn't overwritten. 0 skips this check, and a negative time counts
  // as 0.
  if (asked.createTime && std::max<std::int64_t>(0, asked.createTime) != notice.createTime) return kNoticeChanged;
  // Removing a notice stores a new time too, so it counts as a change for the check above.
  notice = {takesDown ? std::string() : visit.player.at("player.nickname").text(), words, visit.war.time()};
  return Notice{visit.notice()};
}

/// A foreign seat in a letter becomes the camp's goal, an own one is to be held.
void markSeat(SeatVisit& visit, int place) {
  const int camp = visit.member().camp;
  SeatCamp& own = visit.war.changeCamp(camp);
  if (visit.week().owner(place) != camp) {
    // Must be stored before the message is made, because camps() reads the goal from the camp.
    own.goal = place;
    own.isGoalChosen = true;
    return visit.war.audience().tell(kGroupTargetPlot, {visit.hall().seat(place).key, visit.war.camps()}, camp);
  }
  // A seat is listed once, however many letters name it. The message carries the whole list, not
  // just the new seat, and resetHall() empties the list with the next week.
  if (std::ranges::find(own.hold, place) == own.hold.end()) own.hold.push_back(place);
  SeatsToHold told;
  for (const int one : own.hold) told.campTitleCells.push_back(visit.hall().seat(one).key);
  visit.war.audience().tell(kDefendChange, told, camp);
}

/// Writes a letter to everybody of the camp.
AnswerTo<LettersLeft> sendLetter(SeatVisit& visit, const CampLetter& asked) {
  const int title = titleOf(visit);
  // The title picks the entry of "Mails". Without a title the limit is 0, so even the first letter
  // is refused below.
  const std::int64_t most = title < 0 ? 0 : visit.rules()["Mails"].at(static_cast<std::size_t>(title)).integer();
  const auto& time = visit.player.world().get<TimeUtil>();
  CampWarMember& member = visit.changeMember();
  // The count belongs to the day in `lettersDay`: whoever wrote 2 letters yesterday begins at 0
  // today.
  if (!time.isSameDay(member.lettersDay, time.now())) member.letters = 0;
  member.lettersDay = time.now();
  if (member.letters >= most) return kNoLetters;
  const std::string words = wordsForCamp(visit, asked.text);
  // A missing or negative `xy` means a letter without a seat. Any other must name a seat of the
  // hall, or the letter is refused.
  const int xy = asked.xy.value_or(-1), place = xy < 0 ? -1 : visit.hall().placeOf(xy);
  if (words.empty() || (xy >= 0 && place < 0)) return codes::kBadRequest;
  // Counted after the last check, so a refused letter uses up none of the day's.
  ++member.letters;
  // Homes can neither be taken nor lost.
  if (place >= 0 && !visit.hall().seat(place).home) markSeat(visit, place);
  visit.war.letters().write(member.camp, visit.player.at("player.nickname").text(), words, visit.war.time());
  return LettersLeft{most - visit.member().letters, visit.own()};
}

// --- rankings

CampRanking campRanking(const SeatVisit& visit) {
  CampRanking ranking;
  // The order is the ranking, since no rank is sent. Of camps with equal points, byPoints() puts
  // the one with the lower number first.
  for (const int camp : visit.war.byPoints())
    ranking.camps.push_back({SeatHall::groupOf(camp), static_cast<std::int64_t>(floorFixed(visit.war.points(camp)))});
  return ranking;
}

HonourRanking honourRanking(SeatVisit& visit, const RankRange& asked) {
  constexpr int kPage = 50, kMost = 1'000'000;
  const auto all = visit.war.byHonour();
  const int start = std::clamp(asked.start.value_or(1), 1, kMost);
  // At most 50 rows are sent: a request for 51 to 200 gets 51 to 100. The upper limit of `start`
  // also keeps this sum from overflowing.
  const int end = std::min(asked.end.value_or(kPage), start + kPage - 1);
  const auto& town = visit.server.get<Neighbours>();
  HonourRanking ranking;
  int rank = 0;
  for (const auto& [rid, honour] : all) {
    ++rank;
    if (rid == visit.player.roleId()) ranking.own = rank;
    // The loop goes on after `end`, because the player's own rank may come further down.
    if (rank < start || rank > end) continue;
    const Resident one = town.resident(rid);
    ranking.ranks.push_back({rank, rid, one.name, one.head, one.camp, static_cast<std::int64_t>(floorFixed(honour))});
  }
  return ranking;
}

AnswerTo<RankedPlayer> personCard(SeatVisit& visit, const PlayerId& asked) {
  const Resident one = visit.server.get<Neighbours>().resident(asked.rid);
  if (one.name.empty()) return codes::kBadRequest;
  RankedPlayer person{one.name, one.level, one.combat, one.head, one.camp};
  // byHonour() leaves out whoever has no honour, and then the card keeps its initial value.
  for (const auto& [rid, honour] : visit.war.byHonour())
    if (rid == asked.rid) person.honour = static_cast<std::int64_t>(floorFixed(honour));
  return person;
}

}  // namespace

void seatCamps(Server& server) {
  handleVisit(server, kBaseTechUnlock, raiseBase);
  handleVisit(server, kPlayerTechLevelUp, raiseTech);
  handleVisit(server, kCampTechLevelUp, supportTech);
  handleVisit(server, kCampTechInfo, sharedTechs);
  handleVisit(server, kRecommendTech, recommend);
  handleVisit(server, kGetGroupNotice, [](SeatVisit& visit) { return Notice{visit.notice()}; });
  handleVisit(server, kUpdateGroupNotice, writeNotice);
  handleVisit(server, kSendGroupBattleMail, sendLetter);
  handleVisit(server, kRequestRank, campRanking);
  handleVisit(server, kGetGroupBattleRank, honourRanking);
  handleVisit(server, kGetGBRankPlayerInfo, personCard);
  handleVisit(server, kGetGBOverview, [](SeatVisit& visit) { return Overview{visit.war.camps()}; });
}

}  // namespace qel
