#include "qel/gameplay/campwar/controller/CampWarSystem.h"

#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/campwar/api.h"
#include "qel/gameplay/campwar/service/CampWarService.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

using namespace protocol::campwar;

CampWarSystem::CampWarSystem(Client& client) : Actor(client) {
  auto& service = get<CampWarService>();
  const auto listen = [&](protocol::campwar::Push op, std::function<void(const Value& data)> handler) {
    service.listen(op, bind([this, handler = std::move(handler)](const Value& push) {
                     if (!getCurrentCampWarGame().isOpen()) return;
                     handler(push.has("data") ? push["data"] : push);
                     dispatch(EVT_CAMPWAR_CHANGED);
                   }));
  };
  const auto sync = [this](const Value& data) { this->sync(data); };
  listen(kCellsChangeDiff, [this](const Value& data) { getCurrentCampWarGame().syncChanges(data); });
  for (const protocol::campwar::Push op :
       {kBattleDataUpdate, kHourlyReward, kGroupInfoUpdate, kGroupTitle, kDefendChange})
    listen(op, sync);
  for (const protocol::campwar::Push op : {kGroupSeasonChange, kGroupPhaseChange})
    listen(op, [this, sync](const Value& data) {
      sync(data);
      lookAgain();  // seats, bells and what lies under them are others now
    });
  listen(kGroupTechLevelUp, [this](const Value& data) {
    getCurrentCampWarGame().syncTech(data);
    dispatch(EVT_CAMPWAR_TECH_LEVEL_UP);
  });
  listen(kGroupInBattle, [this](const Value& data) {
    CampWarGame& game = getCurrentCampWarGame();
    if (const int place = game.getHall().placeOf(data["xy"].integer(-1)); place >= 0) game.noteBattle(place);
  });
  const auto says = [this](const char* key) {
    return [this, key](const Value& data) {
      const CampWarGame& game = getCurrentCampWarGame();
      const int place = game.getHall().placeOf(data["xy"].integer(-1));
      if (place >= 0) showTip(text(key, Value::map({{"name", game.getSeatName(place)}})));
    };
  };
  listen(kGroupEnemyCome, says("CampWar_Enemy"));
  listen(kGroupTargetPlot, [sync, tell = says("CampWar_NewTarget")](const Value& data) { sync(data), tell(data); });
  listen(kGroupFirstBoxReward, [this](const Value& data) {
    CampWarGame& game = getCurrentCampWarGame();
    game.noteFound(static_cast<int>(data["xy"].integer()));
    if (data["campId"].view() == game.getMyCampId())
      request(
          kHeartbeat, Value::map(), [this](const Value&) { dispatch(EVT_CAMPWAR_FOUND); },  // is there a part in it?
          Service::Waiting::Hidden);
  });
}

/// A week may have turned while the line was broken, so any answer may be the first to say so.
void CampWarSystem::sync(const Value& data) {
  CampWarGame& game = getCurrentCampWarGame();
  const std::string phase = game.getCampSeason().phaseId;
  game.sync(data);
  if (game.getCampSeason().phaseId != phase) dispatch(EVT_CAMPWAR_PHASE_CHANGE);
}

void CampWarSystem::request(Opcode opcode, Value params, Done done, Service::Waiting waiting) {
  get<CampWarService>().request(opcode, std::move(params), bind([this, done = std::move(done)](const Value& answer) {
                                  if (!Service::succeeded(answer)) return;
                                  sync(answer["data"]);
                                  if (done) done(answer["data"]);
                                  dispatch(EVT_CAMPWAR_CHANGED);
                                }),
                                waiting);
}

void CampWarSystem::tryEnter(std::function<void()> go) {
  const auto undecided = [this] { return world().get<Player>().getGroupId().empty(); };
  if (undecided())
    return popup(Route{.view = "CampChooseView"}, [this, undecided, go = std::move(go)](const Payload&) {
      if (!undecided()) tryEnter(go);
    });
  get<CampWarService>().request(kQueryMapInfo, Value::map(), bind([this, go = std::move(go)](const Value& answer) {
                                  if (!Service::succeeded(answer)) return;
                                  getCurrentCampWarGame().sync(answer["data"], true);
                                  go();
                                }));
}

bool CampWarSystem::hasRedPoint() const {
  const CampWarGame& game = getCurrentCampWarGame();
  return game.isOpen() && (game.getStored() >= 1 || game.getNewReport() > 0);
}

void CampWarSystem::heartbeat() { request(kHeartbeat, Value::map(), {}, Service::Waiting::Hidden); }
void CampWarSystem::lookAgain() { request(kQueryMapInfo, Value::map(), {}, Service::Waiting::Hidden); }

void CampWarSystem::requestTeamGoMarch(int team, int place, Done done) {
  const int to = getCurrentCampWarGame().getHall().seat(place).key;
  request(kTeamGoMarch, Value::map({{"team", team}, {"to", to}}), std::move(done));
}
void CampWarSystem::requestQueryTakeAwayTeam(int team, bool now) {
  request(kQueryTakeAwayTeam, Value::map({{"team", team}, {"now", now}}));
}
void CampWarSystem::requestHpCure(int team) { request(kHpCure, Value::map({{"team", team}})); }
void CampWarSystem::requestSaveGbTeams(int team, const std::map<int, std::string>& heroes) {
  Value places = Value::map();
  for (const auto& [position, hero] : heroes) places.set(std::to_string(position), hero);
  request(kSaveGbTeams, Value::map({{"teams", Value::map({{std::to_string(team), places}})}}), {},
          Service::Waiting::Hidden);
}
void CampWarSystem::requestAutoGBTeamup() { request(kAutoGBTeamup, Value::map()); }

void CampWarSystem::look(Opcode opcode, Value params, Done done) {
  const auto answered = [done = std::move(done)](const Value& answer) {
    if (Service::succeeded(answer)) done(answer["data"]);
  };
  get<CampWarService>().request(opcode, std::move(params), bind(answered), Service::Waiting::Hidden);
}

void CampWarSystem::requestQueryCellInfo(int place, std::function<void(CampWarCellInfo info)> done) {
  const int xy = getCurrentCampWarGame().getHall().seat(place).key;
  look(kQueryCellInfo, Value::map({{"xy", xy}}),
       [done = std::move(done)](const Value& data) { done(readFields<CampWarCellInfo>(data)); });
}
void CampWarSystem::requestGetGBTeamInfo(const std::string& key,
                                         std::function<void(const std::vector<ArenaReport::Hero>&)> done) {
  const std::size_t colon = key.rfind(':');
  const auto team = colon == std::string::npos ? std::nullopt : parseNumber(key.substr(colon + 1));
  if (!team) return;
  look(kGetGBTeamInfo, Value::map({{"rid", key.substr(0, colon)}, {"team", static_cast<int>(*team)}}),
       [done = std::move(done)](const Value& data) {
         done(readFields<std::vector<ArenaReport::Hero>>(data["heroes"]));
       });
}
void CampWarSystem::requestGetGBRankPlayerInfo(const std::string& rid, std::function<void(const CampWarPerson&)> done) {
  look(kGetGBRankPlayerInfo, Value::map({{"rid", rid}}),
       [done = std::move(done)](const Value& data) { done(readFields<CampWarPerson>(data)); });
}

void CampWarSystem::requestQueryCellSimpleInfo() {
  Value cells = Value::list();
  for (const SeatHall::Seat& seat : getCurrentCampWarGame().getHall().seats()) cells.push(seat.key);
  request(
      kQueryCellSimpleInfo, Value::map({{"cells", cells}}),
      [this](const Value& data) { getCurrentCampWarGame().syncChanges(data); }, Service::Waiting::Hidden);
}

void CampWarSystem::requestObtainReward() {
  request(kObtainReward, Value::map(),
          [this](const Value& data) { popup(kGetRewardView, {.rewards = readFields<Rewards>(data["rewards"])}); });
}
void CampWarSystem::takeFinds() {
  if (getCurrentCampWarGame().getWaiting() < 1) return;
  request(kObtainBattleRewards, Value::map(),
          [this](const Value& data) { popup(kGetRewardView, {.rewards = readFields<Rewards>(data["rewards"])}); });
}
void CampWarSystem::requestBaseTechUnlock(const std::string& id, Done done) {
  request(kBaseTechUnlock, Value::map({{"id", id}}), raised(std::move(done)));
}

void CampWarSystem::requestPlayerTechLevelUp(const std::string& id, Done done) {
  request(kPlayerTechLevelUp, Value::map({{"id", id}}), raised(std::move(done)));
}
void CampWarSystem::requestCampTechLevelUp(const std::string& id, std::int64_t amount, Done done) {
  request(kCampTechLevelUp, Value::map({{"id", id}, {"amount", amount}}),
          raised([this, done = std::move(done)](const Value& data) {
            getCurrentCampWarGame().syncTech(data);
            if (done) done(data);
          }));
}

/// Screens hear of it once the game knows the new level.
CampWarSystem::Done CampWarSystem::raised(Done done) {
  return [this, done = std::move(done)](const Value& data) {
    if (done) done(data);
    dispatch(EVT_CAMPWAR_TECH_LEVEL_UP);
  };
}
void CampWarSystem::requestCampTechInfo() { request(kCampTechInfo, Value::map(), {}, Service::Waiting::Hidden); }

void CampWarSystem::requestRank(std::function<void(const std::vector<CampWarRankedCamp>&)> done) {
  request(
      kRequestRank, Value::map({{"start", 1}, {"end", SeatHall::kCamps}}),
      [done = std::move(done)](const Value& data) { done(readFields<std::vector<CampWarRankedCamp>>(data["camps"])); });
}

void CampWarSystem::requestGroupBattleRank(int first, int last,
                                           std::function<void(std::optional<CampWarHonourPage>)> done) {
  get<CampWarService>().request(kGetGroupBattleRank, Value::map({{"start", first}, {"end", last}}),
                                bind([done = std::move(done)](const Value& answer) {
                                  if (!Service::succeeded(answer)) return done({});
                                  done(readFields<CampWarHonourPage>(answer["data"]));
                                }),
                                Service::Waiting::Hidden);
}

void CampWarSystem::requestRecommend(const std::string& id, Done done) {
  request(kRecommendTech, Value::map({{"id", id}}), std::move(done));
}
int CampWarSystem::getHaveMailCount() const {
  const CampWarGame& game = getCurrentCampWarGame();
  const Value& most = world().config().constant("GB_Rules")["Mails"];  // by title, the highest first
  const std::string title = game.getCampTitle().getTitleByRidAndGroupId(world().get<Player>().getRid());
  if (title.empty()) return 0;
  const auto& time = world().get<TimeUtil>();
  const int written = time.isSameDay(game.getMember().lettersDay, time.now()) ? game.getMember().letters : 0;
  return static_cast<int>(most.at(static_cast<std::size_t>(title.back() - '1')).integer()) - written;
}

void CampWarSystem::writeMail() {
  const std::string title = text("GBC_Mail_Title");
  popup(kClubMailTipView,
        {.title = title,
         .left = getHaveMailCount(),
         .send = [this, title](const std::string& words, int Xy,
                               std::function<void()> sent) { requestSendMail(title, words, Xy, std::move(sent)); },
         .choosePlace = [this] { onTryEnterMiniMap(); }});
}

void CampWarSystem::onTryEnterMiniMap() {
  popup(kCampMiniMapView, {}, [this](const PickedSeat& seat) {
    if (seat.Xy >= 0) dispatch(EVT_CAMPWAR_REFRESH_MAILCOUNT_SUCCESS, {.pos = seat.pos, .Xy = seat.Xy});
  });
}

void CampWarSystem::requestSendMail(const std::string& title, const std::string& words, int Xy,
                                    std::function<void()> sent) {
  const CampWarGame& game = getCurrentCampWarGame();
  int xy = -1;
  if (Xy >= 0) {
    const SeatPosition at = campWarServerPosition(Xy / 1000, Xy % 1000, game.getMyCampId(), game.getHall().dimension());
    xy = 1000 * at.x + at.y;
  }
  request(kSendGroupBattleMail, Value::map({{"title", title}, {"text", words}, {"xy", xy}}),
          [this, sent = std::move(sent)](const Value&) {
            showTip(text("GBC_Mail_Title_Text1"));
            sent();
          });
}

bool CampWarSystem::isMarshalWithMe() const {
  const CampWarGame& game = getCurrentCampWarGame();
  const auto camp = game.getCamps().find(game.getMyCampId());
  return camp != game.getCamps().end() && !camp->second.titleRids.empty() &&
         camp->second.titleRids.front() == world().get<Player>().getRid();
}

void CampWarSystem::requestReports(bool ofCamp, std::function<void(std::vector<CampWarReport>)> done) {
  request(
      ofCamp ? kQueryCampBattleReport : kQuerySelfBattleReport, Value::map(),
      [done = std::move(done)](const Value& data) { done(readFields<std::vector<CampWarReport>>(data["reports"])); });
}

void CampWarSystem::requestGroupNoticeInfo() { request(kGetGroupNotice, Value::map(), {}, Service::Waiting::Hidden); }

void CampWarSystem::requestUpdateGroupNotice(const std::string& notice, std::int64_t createTime,
                                             std::function<void(bool written)> done) {
  get<CampWarService>().request(kUpdateGroupNotice, Value::map({{"notice", notice}, {"createTime", createTime}}),
                                bind([this, done = std::move(done)](const Value& answer) {
                                  if (Service::succeeded(answer)) {
                                    getCurrentCampWarGame().sync(answer["data"]);
                                    dispatch(EVT_CAMPWAR_CHANGED);
                                    return done(true);
                                  }
                                  if (answer["resCode"].integer() == kNoticeChanged)
                                    request(kGetGroupNotice, Value::map(), [done](const Value&) { done(false); });
                                }));
}

void CampWarSystem::watch(const std::string& reportId) {
  request(kQueryBattleReport, Value::map({{"id", reportId}}), [this](const Value& data) {
    const auto fight = readFields<ArenaFight>(data["fight"]);
    if (fight.records.isNull()) return showTip(text("CampWar_Forgotten"));
    BattlePlay play;
    takeBattleConfig(world().config().getRecordById("BattleConfig", "SB_CampWar"), play.options);
    play.options.place = "feixu";
    play.options.title = fight.report.attacker.nickname + " – " + fight.report.defender.nickname;
    play.back = Route::to(kCampWarSingleMainView);
    watchBattle(client(), fight.records, std::move(play));
  });
}

}  // namespace qel
