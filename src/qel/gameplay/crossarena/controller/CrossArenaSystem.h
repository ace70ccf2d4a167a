#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/crossarena.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/crossarena/api.h"
#include "qel/gameplay/crossarena/model/CrossArena.h"
#include "qel/gameplay/crossarena/model/CrossArenaNow.h"

namespace qel {

/// The rivals or the season are other ones: whoever shows them looks again.
inline constexpr Event<> EVT_CROSSARENA_REFRESHDATA_SUCC{"EVT_CROSSARENA_REFRESHDATA_SUCC"};
/// Somebody has beaten the player.
struct RankChange {
  // And has taken the place: a victor from far below leaves it.
  bool showTips = false;
};
inline constexpr Event<RankChange> EVT_CROSSARENA_RANKCHANGE{"EVT_CROSSARENA_RANKCHANGE"};

/// The World Stage as its screens see it: who stands where, and the requests. What belongs to the player is
/// CrossArena's to say.
class CrossArenaSystem : public AnyArena {
 public:
  explicit CrossArenaSystem(Client& client);

  /// As the server told it last.
  const CrossArenaNow& getData() const { return _data; }
  const CrossArena& getCrossArena() const { return _arena; }
  /// Nothing was fought today, something waits to be taken, or somebody has beaten the player.
  bool hasRedPoint() const;

  /// Asks for the stage, then shows it; or says why not.
  void tryEnter(ShowCrossArena data = {});
  void requestCrossArenaData(Done done = {});
  void requestRefreshRivals();
  /// A fight with one of the rivals: the server fights it, the screen shows it.
  void requestEnterBattle(const ArenaReport::Side& rival);
  /// All that are ready with a goal of 0.
  void requestScoreReward(int score, Done done);
  void requestRankReward(int stage, Done done);
  void requestServerReward(Done done);
  void requestBoost(const std::string& cheeredId, Done done);

  /// "06:00": when the season's fights begin.
  std::string getStartTimeStr() const;
  std::string getTownName(std::string_view rid) const { return townOf(client(), rid); }

  bool isResting() const override { return _arena.getSeasonStatus() != CrossArenaState::kChallenge; }
  std::int64_t getNextFights(std::int64_t time) const override;
  /// All of them for who has never been there.
  int getChallengeTime() const override {
    return _arena.data().has("season") ? _arena.getChallengeTimes() : getMaxChallengeTime();
  }
  int getMaxChallengeTime() const override { return _arena.getMaxChallengeTimes(); }
  int getBuyChallengeTimes() const override { return _arena.getBuyChallengeTimes(); }
  int getBuyChallengeCost(int times) const override { return _arena.getBuyChallengeCost(times); }
  void requestBuyChallengeTimes(const ArenaTimesChosen& chosen, Done done) override;
  const ArenaReport::Side& ownSide(const ArenaReport::Side& then) const override {
    return _data.own.rid.empty() ? then : _data.own;
  }
  void requestArenaRevenge(const std::string& reportId, ArenaBattleFrom from) override;
  void requestArenaReport(Reports done) override;
  void requestReport(const std::string& reportId) override;
  std::string_view environment() const override { return GameEnvType::kCrossArena; }
  std::string infoType() const override { return "crossArena"; }
  std::string nameOf(const ArenaReport::Side& side) const override;
  std::string standing(const ArenaReport::Side& side, bool before) const override;
  std::string newGrade(const ArenaReport::Side& side) const override;
  std::string aboutOf(const ArenaReport::Side& side) const override;
  std::string moveOf(const ArenaReport::Side& side) const override;
  bool hasRisen(const ArenaReport::Side& side) const override;
  Rewards waiting() const override;
  std::string usualWords() const override;
  std::string getHeadImg() const override;
  void requestChangePlayerImage(const std::string& headImg) override;
  std::string getDeclareText() const override { return _data.own.declareText; }
  void requestChangeDeclare(const std::string& words, Done done) override;

 protected:
  const Value& scene() const override;
  Route home(bool toReports) const override;

 private:
  /// `taken` runs for a success. What has changed meanwhile is asked for anew.
  template <class Params, class Reply>
  void request(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params,
               std::type_identity_t<std::function<void(const Reply&)>> taken = {});
  void take(const CrossArenaNow& now);
  void onRankChange(int stage, int rankInStage);
  void fight(const protocol::crossarena::MetRival& rival, ArenaBattleFrom from);
  std::function<void(const protocol::crossarena::Given&)> showsRewards(Done done);
  bool isPreparing();

  CrossArena _arena;
  CrossArenaNow _data;
};

}  // namespace qel
