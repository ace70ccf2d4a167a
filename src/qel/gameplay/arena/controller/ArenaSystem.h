#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "protocol/arena.h"
#include "qel/base/Service.h"
#include "qel/gameplay/arena/controller/AnyArena.h"
#include "qel/gameplay/arena/model/Arena.h"
#include "qel/gameplay/arena/model/ArenaNow.h"

namespace qel {

/// The rivals or the season are other ones: whoever shows them looks again.
inline constexpr Event<ArenaSystemType> EVT_ARENA_REFRESHENERY{"EVT_ARENA_REFRESHENERY"};

/// The Arena as its screens see it: who stands where, and the requests. What belongs to the player is Arena's to say.
class ArenaSystem : public AnyArena {
 public:
  explicit ArenaSystem(Client& client) : ArenaSystem(client, ArenaSystemType::kArena) {}

  /// As the server told it last.
  const ArenaNow& getData() const { return _data; }
  const Arena& getArena() const { return _arena; }
  /// Something waits to be taken, or somebody has beaten the player.
  virtual bool hasRedPoint() const;
  bool isOpen() const;

  /// Asks for the arena, then shows it; or says what opens it.
  void tryEnter(ShowArena data = {});
  void requestArenaData(Done done = {});
  /// Only the place and whether there are fights, for the door.
  void requestGetMyRank(Done done);
  void requestRefreshPlayer();
  /// A fight with one of the rivals: the server fights it, the screen shows it.
  void requestChallenge(const ArenaReport::Side& rival);
  /// The same, won without being watched.
  void requestArenaWipe(const ArenaReport::Side& rival);
  /// With all tries that are left, as far up as that leads.
  void requestGetAllOnekeyStronger();
  bool canWipe(const ArenaReport::Side& rival) const {
    return rival.paper && _arena.canWipe(_data.own.combat, rival.combat);
  }
  /// One of those who stand above: nobody else is worth all tries.
  bool canWipeUpwards() const;
  void requestGetReward(const ArenaRewardEntry& entry, Done done);
  void requestGetAllRewards(ArenaRewardType type, Done done);
  void requestGetSeasonReward(Done done);
  void requestArenaReport(Reports done) override;
  void requestReport(const std::string& reportId) override;
  std::string_view environment() const override { return _arena.kind().team; }
  void requestGiveThumbsUp(const std::string& reportId, std::function<void(int hearts)> done);
  /// A bow before one of the first three, or before all.
  void requestArenaWorship(const ArenaReport::Side& member, Done done);
  /// Today.
  bool checkHeroIsWorshiped(const std::string& rid) const { return _arena.data()["worships"].has(rid); }
  void requestOnekeyWorship(Done done);
  std::string getDeclareText() const override { return _data.own.declareText; }
  void requestChangeDeclare(const std::string& words, Done done) override;
  void requestAutoEmbattleTeam(Done done);

  /// What a layout of the season means for the line-up, in words; "" for one plain team.
  std::string seasonRule() const;
  /// The season has such a rule, and the player has not read it yet: tutorials wait for that.
  bool hasArenaTips() const;
  void requestOffTip();

  /// In the first week players are told what a climb brings.
  bool isFirstWeek() const;
  /// The season's teams have places for more heroes than there are.
  bool lacksHeroes() const;
  void arenaToRecruit();

  bool isResting() const override { return _data.resting; }
  std::int64_t getNextFights(std::int64_t time) const override {
    return time < _data.season.rests ? time : std::max(time, _data.season.ends);
  }
  /// All of them for who has not been there this season.
  int getChallengeTime() const override {
    return _arena.data().has("season") ? _arena.getChallengeTime() : getMaxChallengeTime();
  }
  int getMaxChallengeTime() const override { return _arena.getMaxChallengeTime(); }
  int getBuyChallengeTimes() const override { return _arena.getBuyChallengeTimes(); }
  int getBuyChallengeCost(int times) const override { return _arena.getBuyChallengeCost(times); }
  std::string getTicketId() const override { return "IM_ArenaTimes"; }
  void requestBuyChallengeTimes(const ArenaTimesChosen& chosen, Done done) override;
  const ArenaReport::Side& ownSide(const ArenaReport::Side& then) const override {
    return _data.own.rid.empty() ? then : _data.own;
  }
  void requestArenaRevenge(const std::string& reportId, ArenaBattleFrom from) override;
  Rewards waiting() const override;
  std::string usualWords() const override;
  std::string getHeadImg() const override;
  void requestChangePlayerImage(const std::string& headImg) override;

 protected:
  ArenaSystem(Client& client, ArenaSystemType type);
  const Value& scene() const override { return _arena.getSeasonConfig(); }
  Route home(bool toReports) const override;

 private:
  /// `taken` runs for a success, `failed` for all else. What has changed meanwhile is asked for anew.
  template <class Params, class Reply>
  void request(const Ask<Params, Reply>& ask, std::type_identity_t<Params> params,
               std::type_identity_t<std::function<void(const Reply&)>> taken = {},
               Service::Waiting waiting = Service::Waiting::Shown, Service::Failed failed = {});
  void take(const ArenaNow& now);
  void fought(const ArenaFought& now, ArenaBattleFrom from);
  std::function<void(const protocol::arena::Given&)> showsRewards(Done done);
  void showRewards(const Rewards& rewards, const Done& done);
  void takeNextStep(Rewards before, Done done);

  Arena _arena;
  ArenaNow _data;
};

/// One of these two; the World Stage has screens of its own.
ArenaSystem& placesArena(Client& client, ArenaSystemType type);

}  // namespace qel
