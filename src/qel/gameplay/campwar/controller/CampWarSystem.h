#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "protocol/campwar.h"
#include "qel/base/Service.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"

namespace qel {

/// Something in the hall has changed: seats, armies, what is stored.
inline constexpr Event<> EVT_CAMPWAR_CHANGED{"EVT_CAMPWAR_CHANGED"};
/// A week has begun or ended, so the camp's techs may have opened or gone.
inline constexpr Event<> EVT_CAMPWAR_PHASE_CHANGE{"EVT_CAMPWAR_PHASE_CHANGE"};
/// The camp has found something under a seat.
inline constexpr Event<> EVT_CAMPWAR_FOUND{"EVT_CAMPWAR_FOUND"};
/// A tech of the player or of his camp has risen, or the player's base has.
inline constexpr Event<> EVT_CAMPWAR_TECH_LEVEL_UP{"EVT_CAMPWAR_TECH_LEVEL_UP"};

/// A fight for a seat, with the seat's key.
struct CampWarReport {
  ArenaReport fight;
  int xy = 0;
  // The attacker took the seat by this fight. He may have won without taking it, because other armies still sit there
  // or he was too hurt to stay.
  bool taken = false;
  template <class F>
  void fields(F& f) {
    f("xy", xy), f("taken", taken), fight.fields(f);
  }
};

/// What the server tells of a seat at which the player looks.
struct CampWarCellInfo {
  // How the player's armies would fare there, by their numbers.
  std::map<std::string, protocol::campwar::Way> ways;
  // The latest fights for the seat.
  std::vector<CampWarReport> reports;
};

/// The requests of the Seat War. What an answer changes is in the CampWarGame before `done` runs.
class CampWarSystem : public Actor {
 public:
  explicit CampWarSystem(Client& client);
  using Done = std::function<void()>;

  CampWarGame& getCurrentCampWarGame() const { return world().get<CampWarGame>(); }
  /// Asks for the hall's data and then runs `go`. A player without a camp chooses one first.
  void tryEnter(std::function<void()> go);
  /// The player's store of earnings is full, or there are new reports.
  bool hasRedPoint() const;
  /// Asks for the latest data. The server sends pushes about the hall only while these requests come regularly.
  void heartbeat();
  /// Asks for everything about the hall, for example after the connection was lost, and pushes with it.
  void requestHall();

  void requestTeamGoMarch(int team, int place, Done done = {});
  /// Calls an army back from its march or its seat; `now` ends its recovery instead.
  void requestQueryTakeAwayTeam(int team, bool now);
  void requestHpCure(int team);
  /// Saves the heroes of one army, by position. The army must be at home.
  void requestSaveGbTeams(int team, const std::map<int, std::string>& heroes);
  void requestAutoGBTeamup();
  void requestQueryCellInfo(int place, std::function<void(CampWarCellInfo info)> done);
  /// Asks for the heroes of any army on a seat or on its way. `key` is its team key in the hall's data.
  void requestGetGBTeamInfo(const std::string& key,
                            std::function<void(const std::vector<ArenaReport::Hero>& heroes)> done);
  void requestGetGBRankPlayerInfo(const std::string& rid,
                                  std::function<void(const protocol::campwar::RankedPlayer& person)> done);
  /// Asks for the armies on all seats, because their health grows without a push.
  void requestQueryCellSimpleInfo();
  /// Takes what is in the player's store of earnings.
  void requestObtainReward();
  /// Takes the player's share of what his camp has found under seats, if there is any.
  void takeFoundRewards();
  void requestBaseTechUnlock(const std::string& id, Done done = {});
  void requestPlayerTechLevelUp(const std::string& id, Done done = {});
  void requestCampTechLevelUp(const std::string& id, std::int64_t amount, Done done = {});
  void requestCampTechInfo();
  void requestRank(std::function<void(const protocol::campwar::CampRanking& ranking)> done);
  /// `page` is nullopt when the server has refused the request.
  void requestGroupBattleRank(int first, int last,
                              std::function<void(const std::optional<protocol::campwar::HonourRanking>& page)> done);
  /// Recommends one of the camp's techs to all its players.
  void requestRecommend(const std::string& id, Done done = {});
  /// Whether the player has the highest title of his camp, and so may recommend a tech.
  bool isMarshalWithMe() const;
  // --- letters to the whole camp, for whoever has a title
  /// How many letters the player may still write today.
  int getHaveMailCount() const;
  /// Opens the popup in which the player writes a letter.
  void writeMail();
  /// Asks for the latest fights of the camp or of the player, the newest first. The player's own then count as read.
  void requestReports(bool ofCamp, std::function<void(std::vector<CampWarReport> reports)> done);
  /// A sentence that tells how a fight has ended, such as "Ann took it from Usher 12."
  std::string outcomeOf(const CampWarReport& report) const;
  /// Plays the recorded fight of a report.
  void watch(const std::string& reportId);
  void requestGroupNoticeInfo();
  /// `createTime` is that of the notice that the writer has read, -1 for none, 0 to write over any. `done` gets false
  /// when somebody wrote since; the new notice is in the game by then.
  void requestUpdateGroupNotice(const std::string& notice, std::int64_t createTime,
                                std::function<void(bool written)> done);

 private:
  /// Sends a request. The game takes what the answer tells of the hall before `done` runs.
  template <class Params, class Reply>
  void ask(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
           std::type_identity_t<std::function<void(const Reply&)>> done = {},
           Service::Waiting waiting = Service::Waiting::Shown) {
    send(ask.opcode, writePresent(params), read<Reply>(std::move(done)), waiting, true);
  }
  /// Like ask, for requests that change nothing in the hall. The player doesn't have to wait.
  template <class Params, class Reply>
  void askQuietly(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params,
                  std::type_identity_t<std::function<void(const Reply&)>> done) {
    send(ask.opcode, writePresent(params), read<Reply>(std::move(done)), Service::Waiting::Hidden, false);
  }
  template <class Reply>
  static std::function<void(const Value&)> read(std::function<void(const Reply&)> done) {
    return [done = std::move(done)](const Value& data) {
      if (done) done(readFields<Reply>(data));
    };
  }
  void send(int opcode, Value params, std::function<void(const Value& data)> done, Service::Waiting waiting,
            bool changesHall);
  void onTryEnterMiniMap();
  /// `shownAt` is a seat as the player sees the hall, or -1.
  void requestSendMail(const std::string& title, const std::string& words, int shownAt, std::function<void()> sent);
  /// Runs `done` and tells the screens that a tech has a new level.
  void finishRaise(const Done& done);
  /// Shows a tip about an army that has arrived since `before`.
  void tellArrival(const CampWarArmy& before);
  /// Shows a tip with the name of a seat.
  void showSeatTip(const char* key, int xy);
  /// Takes what an answer or a push tells of the hall.
  void sync(const Value& data);
};

}  // namespace qel
