/*
 * Connects the camp war screens with the server: it sends the player's requests, takes in pushes
 * and keeps the current CampWarGame up to date. Full or partial hall data goes through sync(),
 * which also reports finished marches and a change of phase, while changes to single seats go
 * straight to syncChanges(). Screens learn of news through events, which are dispatched after the
 * game has been updated. The player enters through tryEnter(), which loads the hall first; until
 * then pushes are dropped.
 */
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/Then.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/campwar/api.h"
#include "qel/gameplay/campwar/service/CampWarService.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

using namespace protocol::campwar;

bool isCampWarRestDay(World& world) {
  const auto& time = world.get<TimeUtil>();
  return time.getWeek(time.now()) == 1;
}

CampWarSystem::CampWarSystem(Client& client) : Actor(client) {
  // The type_identity_t in hear keeps the second argument out of type deduction. Data is deduced
  // from the push alone, and a plain lambda can then convert to the std::function.
  auto& service = get<CampWarService>();
  // Pushes are ignored until the player has opened the hall, because its data is unknown before.
  const auto hear = [&]<class Data>(const Push<Data>& push,
                                    std::type_identity_t<std::function<void(const Data&)>> take) {
    service.onPush(push, bind([this, take = std::move(take)](const Data& data) {
                     if (!getCurrentCampWarGame().isOpen()) return;
                     take(data);
                     dispatch(EVT_CAMPWAR_CHANGED);
                   }));
  };
  // For pushes that need nothing beyond the update. The parameter is generic, so one handler
  // serves several message types.
  const auto takeAll = [this](const auto& data) { sync(writePresent(data)); };
  hear(kHourlyReward, takeAll);
  hear(kGroupInfoUpdate, takeAll);
  hear(kGroupTitle, takeAll);
  hear(kDefendChange, takeAll);
  // Seat changes skip sync(), so they neither report arrivals nor look for a new phase.
  hear(kCellsChangeDiff,
       [this](const HallChanges& changes) { getCurrentCampWarGame().syncChanges(writePresent(changes)); });
  // The game is updated before the tips are shown. Each of the three fields is optional and
  // checked by itself, so one push can bring several tips.
  hear(kBattleDataUpdate, [this](const OwnFight& fight) {
    sync(writePresent(fight));
    if (fight.lost) showSeatTip("CampWar_SeatLost", *fight.lost);
    if (fight.folded) showSeatTip("CampWar_Lost", *fight.folded);
    if (fight.late) showSeatTip("CampWar_SeatTaken", *fight.late);
    // One of the player's armies has moved, so their data is asked for.
    heartbeat();
  });
  hear(kGroupSeasonChange, takeAll);
  hear(kGroupPhaseChange, takeAll);
  hear(kGroupTechLevelUp, [this](const SharedTech& tech) {
    getCurrentCampWarGame().syncTech(tech);
    dispatch(EVT_CAMPWAR_TECH_LEVEL_UP);
  });
  // placeOf() gives a negative number for a seat that is not in the hall; such a battle is
  // ignored.
  hear(kGroupInBattle, [this](const Seat& seat) {
    CampWarGame& game = getCurrentCampWarGame();
    if (const int place = game.getHall().placeOf(seat.xy); place >= 0) game.noteBattle(place);
  });
  hear(kGroupEnemyCome, [this](const EnemyComes& enemy) { showSeatTip("CampWar_Enemy", enemy.xy); });
  hear(kGroupTargetPlot, [this](const NewTarget& target) {
    sync(writePresent(target));
    showSeatTip("CampWar_NewTarget", target.xy);
  });
  // The find is noted whichever camp made it, but only one by the player's own camp leads to a
  // request.
  hear(kGroupFirstBoxReward, [this](const FirstFind& find) {
    CampWarGame& game = getCurrentCampWarGame();
    game.noteFound(find.xy);
    // There may be a share for the player, so his data is asked for.
    if (find.campId == game.getMyCampId())
      ask(
          kHeartbeat, {}, [this](const Record&) { dispatch(EVT_CAMPWAR_FOUND); }, Service::Waiting::Hidden);
  });
}

// Turns the server's seat number into a place in the hall and names it in the tip. For an unknown
// seat nothing is shown.
void CampWarSystem::showSeatTip(const char* key, int xy) {
  const CampWarGame& game = getCurrentCampWarGame();
  const int place = game.getHall().placeOf(xy);
  if (place >= 0) showTip(text(key, Value::map({{"name", game.getSeatName(place)}})));
}

/// The march has ended in one of three ways: the seat is won, the fight is lost, or others of the camp have taken the
/// seat first.
void CampWarSystem::tellArrival(const CampWarArmy& before) {
  const CampWarGame& game = getCurrentCampWarGame();
  const CampWarArmy* now = game.getTeamByIndex(before.number);
  // An army that was not under way has nothing to report, and one that is gone after the update
  // can't be compared.
  if (!before.onTheWay() || !now) return;
  const bool lost = now->state == CampWarTeamState::kRecovers;
  // Short of a defeat, only the step from kMarch to kSeated counts as an arrival; any other change
  // of state stays silent.
  if (!lost && (before.state != CampWarTeamState::kMarch || now->state != CampWarTeamState::kSeated)) return;
  // An army sent to place 7 has won if it now stands at 7. If it is seated elsewhere, the message
  // says that 7 was full.
  showTip(text(lost                   ? "CampWar_Lost"
               : now->at == before.to ? "CampWar_Won"
                                      : "CampWar_SeatFull",
               Value::map({{"name", game.getSeatName(before.to)}})));
}

/// Any answer may be the first to tell of a new week, because it may have begun while the connection was broken.
void CampWarSystem::sync(const Value& data) {
  CampWarGame& game = getCurrentCampWarGame();
  // Copied, not referenced, because game.sync() below may replace the phase that it is compared
  // with.
  const std::string phase = game.getCampSeason().phaseId;
  // A new week has other seats, bells and finds, so it begins only once the whole hall's data is here.
  if (data.has("season") && !data.has("mapInfo") && data["season"]["phaseId"].view() != phase) return requestHall();
  // The armies are copied before the update, since tellArrival() needs their old state and target
  // beside the new ones.
  const std::vector<CampWarArmy> before = game.getTeams();
  game.sync(data);
  for (const CampWarArmy& army : before) tellArrival(army);
  if (game.getCampSeason().phaseId != phase) dispatch(EVT_CAMPWAR_PHASE_CHANGE);
}

// The order matters when changesHall is set: the game is updated first, so done sees the new
// state, and the event follows last. After a failed answer nothing is updated and done is not
// called, so a caller that must hear of failures has to use the service directly.
void CampWarSystem::send(int opcode, Value params, std::function<void(const Value&)> done, Service::Waiting waiting,
                         bool changesHall) {
  const auto answered = [this, done = std::move(done), changesHall](const Value& answer) {
    if (!Service::succeeded(answer)) return;
    if (changesHall) sync(answer["data"]);
    done(answer["data"]);
    if (changesHall) dispatch(EVT_CAMPWAR_CHANGED);
  };
  get<CampWarService>().request(opcode, std::move(params), bind(answered), waiting);
}

// A player without a camp is asked to choose one first. When that popup is done, the method starts
// again if a camp is now set, and otherwise gives up without calling go. With a camp, go runs only
// after the hall's data has been stored.
void CampWarSystem::tryEnter(std::function<void()> go) {
  const auto undecided = [this] { return world().get<Player>().getGroupId().empty(); };
  if (undecided())
    return popup(kCampChooseView, {}, [this, undecided, go = std::move(go)](const None&) {
      if (!undecided()) tryEnter(go);
    });
  get<CampWarService>().request(kQueryMapInfo, Value::map(), bind([this, go = std::move(go)](const Value& answer) {
                                  if (!Service::succeeded(answer)) return;
                                  // This calls the game's own sync, not the one of this class, so
                                  // entering shows no arrival tips and sends no phase event.
                                  getCurrentCampWarGame().sync(answer["data"], true);
                                  go();
                                }));
}

// Works from the player's synced data alone, so it needs no loaded hall. A full time of 0 means
// none is set; a time of 5000 lights the point once the server's clock reaches 5000. An unread
// report lights it too.
bool CampWarSystem::hasRedPoint() const {
  const Value& told = world().get<PlayerSync>().part("campWar");
  const std::int64_t full = told["full"].integer();
  return (full > 0 && full <= world().serverMillis()) || told["newReport"].integer() > 0;
}

void CampWarSystem::heartbeat() {
  // Without a connection nothing is asked: once it is back, the hall asks for everything.
  if (client().gameServer().link().state() != GameLink::State::Open) return;
  ask(kHeartbeat, {}, {}, Service::Waiting::Hidden);
}
// Also called by sync() when partial data names a new phase. The answer must contain mapInfo, or
// sync() would ask again.
void CampWarSystem::requestHall() { ask(kQueryMapInfo, {}, {}, Service::Waiting::Hidden); }

// Callers give the seat's place in the hall, while the server expects its key.
void CampWarSystem::requestTeamGoMarch(int team, int place, Done done) {
  ask(kTeamGoMarch, {.team = team, .to = getCurrentCampWarGame().getHall().seat(place).key}, then(std::move(done)));
}
void CampWarSystem::requestQueryTakeAwayTeam(int team, bool now) {
  ask(kQueryTakeAwayTeam, {.team = team, .now = now});
}
void CampWarSystem::requestHpCure(int team) { ask(kHpCure, {.team = team}); }
// Numbers become text because they serve as map keys in the message: team 2 with hero "a" in
// position 1 is sent as {"2": {"1": "a"}}.
void CampWarSystem::requestSaveGbTeams(int team, const std::map<int, std::string>& heroes) {
  std::map<std::string, std::string> places;
  for (const auto& [position, hero] : heroes) places[std::to_string(position)] = hero;
  ask(kSaveGbTeams, {.teams = {{std::to_string(team), places}}}, {}, Service::Waiting::Hidden);
}
void CampWarSystem::requestAutoGBTeamup() { ask(kAutoGBTeamup); }

// The reports arrive as protocol types and are turned into CampWarReport by writing their fields
// out and reading them back, so the field names of both types have to match.
void CampWarSystem::requestQueryCellInfo(int place, std::function<void(CampWarCellInfo info)> done) {
  askQuietly(kQueryCellInfo, {.xy = getCurrentCampWarGame().getHall().seat(place).key},
             [done = std::move(done)](const CellInfo& info) {
               done({info.ways, readFields<std::vector<CampWarReport>>(writeFields(info.reports))});
             });
}
void CampWarSystem::requestGetGBTeamInfo(const std::string& key,
                                         std::function<void(const std::vector<ArenaReport::Hero>&)> done) {
  // The key is a player's id and an army number: "abc:2" gives rid "abc" and team 2. Searching
  // from the end leaves colons within the id alone. If the colon or the number is missing, nothing
  // is sent and done is never called.
  const std::size_t colon = key.rfind(':');
  const auto team = colon == std::string::npos ? std::nullopt : parseNumber(key.substr(colon + 1));
  if (!team) return;
  askQuietly(kGetGBTeamInfo, {.rid = key.substr(0, colon), .team = static_cast<int>(*team)},
             [done = std::move(done)](const ArmyHeroes& army) {
               done(readFields<std::vector<ArenaReport::Hero>>(writeFields(army.heroes)));
             });
}
void CampWarSystem::requestGetGBRankPlayerInfo(const std::string& rid, std::function<void(const RankedPlayer&)> done) {
  askQuietly(kGetGBRankPlayerInfo, {.rid = rid}, std::move(done));
}

// Asks about every seat of the hall at once and takes the answer in as seat changes.
void CampWarSystem::requestQueryCellSimpleInfo() {
  Seats seats;
  for (const SeatHall::Seat& seat : getCurrentCampWarGame().getHall().seats()) seats.cells.push_back(seat.key);
  ask(
      kQueryCellSimpleInfo, seats, [this](const Cells& now) { getCurrentCampWarGame().syncChanges(writeFields(now)); },
      Service::Waiting::Hidden);
}

void CampWarSystem::requestObtainReward() {
  ask(kObtainReward, {}, [this](const Earned& earned) {
    popup(kGetRewardView, {.rewards = earned.rewards.read(), .desc = text("CampWar_Earned")});
  });
}
// Without finds no request is sent and no popup opens.
void CampWarSystem::takeFoundRewards() {
  if (getCurrentCampWarGame().getFindCount() < 1) return;
  ask(kObtainBattleRewards, {}, [this](const Earned& found) {
    popup(kGetRewardView, {.rewards = found.rewards.read(), .desc = text("CampWar_FoundThere")});
  });
}

// Shared end of all tech upgrades. The caller's callback may be empty; if there is one, it runs
// before the event reaches the other listeners.
void CampWarSystem::finishRaise(const Done& done) {
  if (done) done();
  dispatch(EVT_CAMPWAR_TECH_LEVEL_UP);
}
void CampWarSystem::requestBaseTechUnlock(const std::string& id, Done done) {
  ask(kBaseTechUnlock, {.id = id}, [this, done = std::move(done)](const OwnMember&) { finishRaise(done); });
}
void CampWarSystem::requestPlayerTechLevelUp(const std::string& id, Done done) {
  ask(kPlayerTechLevelUp, {.id = id}, [this, done = std::move(done)](const OwnMember&) { finishRaise(done); });
}
void CampWarSystem::requestCampTechLevelUp(const std::string& id, std::int64_t amount, Done done) {
  // The shared tech is stored before finishRaise(), so that the callback and the listeners read
  // the new level.
  ask(kCampTechLevelUp, {.id = id, .amount = amount}, [this, done = std::move(done)](const SharedTech& tech) {
    getCurrentCampWarGame().syncTech(tech);
    finishRaise(done);
  });
}
void CampWarSystem::requestCampTechInfo() { ask(kCampTechInfo, {}, {}, Service::Waiting::Hidden); }

void CampWarSystem::requestRank(std::function<void(const CampRanking&)> done) {
  // Ranks count from 1, so this range has room for all camps.
  ask(kRequestRank, {.start = 1, .end = SeatHall::kCamps}, std::move(done));
}

void CampWarSystem::requestGroupBattleRank(int first, int last,
                                           std::function<void(const std::optional<HonourRanking>&)> done) {
  // The service is used directly, because done must run after a failure too: it then gets an empty
  // optional.
  const auto answered = [done = std::move(done)](const Value& answer) {
    if (!Service::succeeded(answer)) return done({});
    done(readFields<HonourRanking>(answer["data"]));
  };
  get<CampWarService>().request(kGetGroupBattleRank, writePresent(RankRange{first, last}), bind(answered),
                                Service::Waiting::Hidden);
}

void CampWarSystem::requestRecommend(const std::string& id, Done done) {
  ask(kRecommendTech, {.id = id}, then(std::move(done)));
}
int CampWarSystem::getHaveMailCount() const {
  const CampWarGame& game = getCurrentCampWarGame();
  // Letters a day by title, the highest first.
  const Value& most = world().config().constant("GB_Rules")["Mails"];
  const std::string title = game.getCampTitle().getTitleByRidAndGroupId(world().get<Player>().getRid());
  // Without a title no letters may be written, and title.back() would have no character to read.
  if (title.empty()) return 0;
  const auto& time = world().get<TimeUtil>();
  // The stored count belongs to the day in lettersDay. If 2 were written yesterday, today starts
  // from 0 again.
  const int written = time.isSameDay(game.getMember().lettersDay, time.now()) ? game.getMember().letters : 0;
  // The title's last digit picks the entry, so it has to end in one: '1' reads entry 0, '3' reads
  // entry 2. With 5 letters allowed and 2 written today, 3 are left.
  return most.at(static_cast<std::size_t>(title.back() - '1')).asInt() - written;
}

void CampWarSystem::writeMail() {
  const std::string title = text("GBC_Mail_Title");
  popup(kClubMailTipView,
        {.title = title,
         .left = getHaveMailCount(),
         .send = [this, title](const std::string& words, int shownAt,
                               std::function<void()> sent) { requestSendMail(title, words, shownAt, std::move(sent)); },
         .choosePlace = [this] { onTryEnterMiniMap(); }});
}

// The picked seat is sent on as an event, not returned to the caller. A negative Xy means there is
// no seat to pass on.
void CampWarSystem::onTryEnterMiniMap() {
  popup(kCampMiniMapView, {}, [this](const PickedSeat& seat) {
    if (seat.Xy >= 0) dispatch(EVT_CAMPWAR_REFRESH_MAILCOUNT_SUCCESS, {.pos = seat.pos, .Xy = seat.Xy});
  });
}

void CampWarSystem::requestSendMail(const std::string& title, const std::string& words, int shownAt,
                                    std::function<void()> sent) {
  const CampWarGame& game = getCurrentCampWarGame();
  int xy = -1;
  // A place is packed as 1000 * x + y: 12034 stands for x 12 and y 34. It is converted for the
  // player's camp and the hall's size, then packed the same way again. Without a place, -1 is
  // sent.
  if (shownAt >= 0) {
    const SeatPosition at =
        campWarServerPosition(shownAt / 1000, shownAt % 1000, game.getMyCampId(), game.getHall().dimension());
    xy = 1000 * at.x + at.y;
  }
  ask(kSendGroupBattleMail, {.title = title, .text = words, .xy = xy},
      [this, sent = std::move(sent)](const LettersLeft&) {
        showTip(text("GBC_Mail_Title_Text1"));
        sent();
      });
}

// The first entry of titleRids is the marshal, so the order of that list matters. An unknown camp
// or an empty list gives false.
bool CampWarSystem::isMarshalWithMe() const {
  const CampWarGame& game = getCurrentCampWarGame();
  const auto camp = game.getCamps().find(game.getMyCampId());
  return camp != game.getCamps().end() && !camp->second.titleRids.empty() &&
         camp->second.titleRids.front() == world().get<Player>().getRid();
}

void CampWarSystem::requestReports(bool ofCamp, std::function<void(std::vector<CampWarReport>)> done) {
  ask(ofCamp ? kQueryCampBattleReport : kQuerySelfBattleReport, {}, [done = std::move(done)](const SeatReports& all) {
    done(readFields<std::vector<CampWarReport>>(writeFields(all.reports)));
  });
}

std::string CampWarSystem::outcomeOf(const CampWarReport& report) const {
  const ArenaReport& fight = report.fight;
  // The order of the checks counts: a report marked as taken gets that text whatever fight.won
  // says.
  return text(report.taken ? "CampWar_Seat_Taken"
              : fight.won  ? "CampWar_Seat_Won"
                           : "CampWar_Seat_Held",
              Value::map({{"name", fight.attacker.nickname}, {"other", fight.defender.nickname}}));
}

void CampWarSystem::requestGroupNoticeInfo() { ask(kGetGroupNotice, {}, {}, Service::Waiting::Hidden); }

void CampWarSystem::requestUpdateGroupNotice(const std::string& notice, std::int64_t createTime,
                                             std::function<void(bool written)> done) {
  // Handled here because one kind of failure needs its own step. On kNoticeChanged the current
  // notice is fetched first, and only then does done(false) run, so the caller can show it. After
  // other failures done is not called.
  const auto answered = [this, done = std::move(done)](const Value& answer) {
    if (Service::succeeded(answer)) {
      getCurrentCampWarGame().sync(answer["data"]);
      dispatch(EVT_CAMPWAR_CHANGED);
      return done(true);
    }
    if (answer["resCode"].integer() == kNoticeChanged) ask(kGetGroupNotice, {}, [done](const Notice&) { done(false); });
  };
  get<CampWarService>().request(kUpdateGroupNotice, writePresent(NewNotice{notice, createTime}), bind(answered));
}

void CampWarSystem::watch(const std::string& reportId) {
  ask(kQueryBattleReport, {.id = reportId}, [this](const Replay& replay) {
    const ArenaFight fight = replay.fight.read();
    // A replay may come without its records; the player then gets a tip, and no battle opens.
    if (fight.records.isNull()) return showTip(text("CampWar_Forgotten"));
    BattlePlay play;
    // The configured options are taken first, and the place and title are set on top of them.
    // Leaving the replay leads back to the camp war hall.
    takeBattleConfig(world().config().row<"BattleConfig">("SB_CampWar"), play.options);
    play.options.place = "feixu";
    play.options.title = fight.report.title(client().roleId());
    play.back = Route::to(kCampWarSingleMainView);
    watchBattle(client(), fight.records, std::move(play));
  });
}

}  // namespace qel
