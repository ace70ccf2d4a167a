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

/// The rivals or the season have changed.
inline constexpr Event<ArenaSystemType> EVT_ARENA_REFRESHENERY{"EVT_ARENA_REFRESHENERY"};

/// The Arena for its screens: places, rivals and requests. The class Arena has the player's own data.
class ArenaSystem : public AnyArena {
 public:
  explicit ArenaSystem(Client& client) : ArenaSystem(client, ArenaSystemType::kArena) {}

  /// The arena's state as the server told it last.
  const ArenaNow& getData() const { return _data; }
  const Arena& getArena() const { return _arena; }
  /// The player can claim a reward, or somebody has beaten him.
  virtual bool hasRedPoint() const;
  bool isOpen() const;

  /// Asks the server for the arena's data, then shows its main screen. A player who can't enter reads why.
  void tryEnter(ShowArena data = {});
  void requestArenaData(Done done = {});
  /// Asks the server only for what the arena's door shows: the player's place, and whether the arena rests between two
  /// seasons.
  void requestGetMyRank(Done done);
  void askIfFair(std::function<void(bool fair)> tell) override;
  /// The rival above the player whom the arena's screen selects first: the one with the best place among those whom he
  /// beats nearly always, or else the next one above him. Null when there is none above.
  static const ArenaReport::Side* firstRival(const ArenaNow& now);
  void requestRefreshPlayer();
  /// A fight with one of the rivals: the server fights it, the screen shows it.
  void requestChallenge(const ArenaReport::Side& rival);
  /// Wins against a rival without a battle.
  void requestArenaWipe(const ArenaReport::Side& rival);
  /// Uses all tries that are left to win without battles against rivals above the player.
  void requestGetAllOnekeyStronger();
  bool canWipe(const ArenaReport::Side& rival) const {
    return rival.isNeighbour && _arena.canWipe(_data.own.combat, rival.combat);
  }
  /// Whether the player can win without a battle against a rival above him. Only then he is offered to use all tries at
  /// once.
  bool canWipeUpwards() const;
  void requestGetReward(const ArenaRewardEntry& entry, Done done);
  void requestGetAllRewards(ArenaRewardType type, Done done);
  void requestGetSeasonReward(Done done);
  void requestArenaReport(Reports done) override;
  void requestReport(const std::string& reportId) override;
  std::string_view environment() const override { return _arena.kind().team; }
  void requestGiveThumbsUp(const std::string& reportId, std::function<void(int hearts)> done);
  /// Bows to one of the first three players, for a reward.
  void requestArenaWorship(const ArenaReport::Side& member, Done done);
  /// Whether the player has bowed to this player today.
  bool checkHeroIsWorshiped(const std::string& rid) const { return _arena.data()["worships"].has(rid); }
  void requestOnekeyWorship(Done done);
  std::string getDeclareText() const override { return _data.own.declareText; }
  void requestChangeDeclare(const std::string& words, Done done) override;
  void requestAutoEmbattleTeam(Done done);

  /// A text about how the season's teams differ from one plain team; "" when they don't.
  std::string seasonRule() const;
  /// Whether the season has a special rule that the player has not read yet. Tutorials wait until he has.
  bool hasArenaTips() const;
  /// Notes that the player has read the season's rule.
  void requestOffTip();

  /// Whether the player is in his first week, when he is told what a better place brings.
  bool isFirstWeek() const;
  /// Whether the season's teams have places for more heroes than the player has.
  bool lacksHeroes() const;
  void arenaToRecruit();

  bool isResting() const override { return _data.resting; }
  std::int64_t getNextFights(std::int64_t time) const override {
    return time < _data.season.rests ? time : std::max(time, _data.season.ends);
  }
  /// A player who has not entered the arena this season has all tries.
  int getChallengeTime() const override {
    return _arena.data().has("season") ? _arena.getChallengeTime() : getMaxChallengeTime();
  }
  int getMaxChallengeTime() const override { return _arena.getMaxChallengeTime(); }
  int getBuyChallengeTimes() const override { return _arena.getBuyChallengeTimes(); }
  int getBuyChallengeCost(int times) const override { return _arena.getBuyChallengeCost(times); }
  std::string getTicketId() const override { return "IM_ArenaTimes"; }
  void requestBuyChallengeTimes(const ArenaTimesChosen& chosen, Done done) override;
  void requestArenaRevenge(const std::string& reportId, ArenaBattleFrom from) override;
  Rewards claimableRewards() const override;
  std::string defaultMotto() const override;
  std::string getHeadImg() const override;
  void requestChangePlayerImage(const std::string& headImg) override;

 protected:
  ArenaSystem(Client& client, ArenaSystemType type);
  const Value& battleSetup() const override { return _arena.getSeasonConfig(); }
  Route wayBack(bool toReports) const override;

 private:
  /// `taken` runs after a success, `failed` after anything else. When a request is refused because the rivals or the
  /// season have changed, the arena's data is loaded anew.
  template <class Params, class Reply>
  void request(const Ask<Params, Reply>& ask, std::type_identity_t<Params> params,
               std::type_identity_t<std::function<void(const Reply&)>> taken = {},
               Service::Waiting waiting = Service::Waiting::Shown, Service::Failed failed = {});
  void setData(const ArenaNow& now);
  void showFight(const ArenaAfterFight& now, ArenaBattleFrom from);
  std::function<void(const protocol::arena::Given&)> rewardHandler(Done done);
  void showRewards(const Rewards& rewards, const Done& done);
  void claimRankRewards(Rewards before, Done done);

  Arena _arena;
  ArenaNow _data;
};

/// The system of the Arena or of the Camp Arena. Other arenas have screens of their own.
ArenaSystem& arenaSystemOf(Client& client, ArenaSystemType type);

}  // namespace qel
