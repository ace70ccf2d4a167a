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
/// A week has begun or ended, and with it inventions have opened or gone.
inline constexpr Event<> EVT_CAMPWAR_PHASE_CHANGE{"EVT_CAMPWAR_PHASE_CHANGE"};
/// The camp has found something under a seat.
inline constexpr Event<> EVT_CAMPWAR_FOUND{"EVT_CAMPWAR_FOUND"};
/// An invention, of the player or the camp, stands higher.
inline constexpr Event<> EVT_CAMPWAR_TECH_LEVEL_UP{"EVT_CAMPWAR_TECH_LEVEL_UP"};

/// A fight on a seat, and which.
struct CampWarReport {
  ArenaReport fight;
  int xy = 0;
  // By this fight: others may sit there yet, or the victor was too tired to stay.
  bool taken = false;
  template <class F>
  void fields(F& f) {
    f("xy", xy), f("taken", taken), fight.fields(f);
  }
};

/// What one learns by a look at a seat.
struct CampWarCellInfo {
  // Of the own armies.
  std::map<std::string, protocol::campwar::Way> ways;
  // The latest fights there.
  std::vector<CampWarReport> reports;
};

/// The Seat War for its screens: every request goes through here, and what it changes is in the game before `done`
/// runs.
class CampWarSystem : public Actor {
 public:
  explicit CampWarSystem(Client& client);
  using Done = std::function<void()>;

  CampWarGame& getCurrentCampWarGame() const { return world().get<CampWarGame>(); }
  /// Asks for the hall, unless the player has yet to choose a camp: then that comes first.
  void tryEnter(std::function<void()> go);
  /// The can is full, or there was a fight.
  bool hasRedPoint() const;
  void heartbeat();
  /// The whole hall: whatever was told while the line was broken is lost.
  void lookAgain();

  void requestTeamGoMarch(int team, int place, Done done = {});
  void requestQueryTakeAwayTeam(int team, bool now);
  void requestHpCure(int team);
  /// Lines up one army that is at home.
  void requestSaveGbTeams(int team, const std::map<int, std::string>& heroes);
  void requestAutoGBTeamup();
  void requestQueryCellInfo(int place, std::function<void(CampWarCellInfo info)> done);
  /// Who marches in an army that sits or is on its way; its key is that of the hall's record.
  void requestGetGBTeamInfo(const std::string& key,
                            std::function<void(const std::vector<ArenaReport::Hero>& heroes)> done);
  void requestGetGBRankPlayerInfo(const std::string& rid,
                                  std::function<void(const protocol::campwar::Person& person)> done);
  /// Who sits where, and how they are by now: health grows without anybody telling.
  void requestQueryCellSimpleInfo();
  void requestObtainReward();
  /// What lay under seats, if there is a part of it for the player.
  void takeFinds();
  void requestBaseTechUnlock(const std::string& id, Done done = {});
  void requestPlayerTechLevelUp(const std::string& id, Done done = {});
  void requestCampTechLevelUp(const std::string& id, std::int64_t amount, Done done = {});
  void requestCampTechInfo();
  void requestRank(std::function<void(const protocol::campwar::CampRanking& ranking)> done);
  /// Nothing when the page could not be had.
  void requestGroupBattleRank(int first, int last,
                              std::function<void(const std::optional<protocol::campwar::HonourRanking>& page)> done);
  /// For the marshal: all should help with this one.
  void requestRecommend(const std::string& id, Done done = {});
  /// The player may recommend one.
  bool isMarshalWithMe() const;
  // --- letters to the whole camp, for whoever has a title
  int getHaveMailCount() const;
  /// The card to write one on.
  void writeMail();
  /// The latest fights, the newest first. The player's own count as read.
  void requestReports(bool ofCamp, std::function<void(std::vector<CampWarReport> reports)> done);
  /// "Ann took it from Usher 12."
  std::string outcomeOf(const CampWarReport& report) const;
  /// Shows one of them.
  void watch(const std::string& reportId);
  void requestGroupNoticeInfo();
  /// `createTime` is that of the notice that the writer has read, -1 for none, 0 to write over any. `done` gets false
  /// when somebody wrote since; the new notice is in the game by then.
  void requestUpdateGroupNotice(const std::string& notice, std::int64_t createTime,
                                std::function<void(bool written)> done);

 private:
  /// Asks for something. Whatever the answer tells of the hall is in the game before `done` runs.
  template <class Params, class Reply>
  void ask(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
           std::type_identity_t<std::function<void(const Reply&)>> done = {},
           Service::Waiting waiting = Service::Waiting::Shown) {
    send(ask.opcode, writePresent(params), read<Reply>(std::move(done)), waiting, true);
  }
  /// The same for what leaves the hall as it is.
  template <class Params, class Reply>
  void look(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params,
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
  void raised(const Done& done);
  void tellArrival(const CampWarArmy& before);
  /// With the seat's name.
  void say(const char* key, int xy);
  /// Whatever an answer or a push tells of the hall.
  void sync(const Value& data);
};

}  // namespace qel
