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

/// The rivals or the season have changed, so screens have to show them anew.
inline constexpr Event<> EVT_CROSSARENA_REFRESHDATA_SUCC{"EVT_CROSSARENA_REFRESHDATA_SUCC"};
/// Another player has beaten this one.
struct RankChange {
  // Whether the player has lost his place to the winner, which a tip then tells him. A winner from far below doesn't
  // take the place.
  bool showTips = false;
};
inline constexpr Event<RankChange> EVT_CROSSARENA_RANKCHANGE{"EVT_CROSSARENA_RANKCHANGE"};

/// The World Stage for its screens: rivals, ranking and requests. The class CrossArena has the rules for the player's
/// own season, grade, fights and rewards.
class CrossArenaSystem : public AnyArena {
 public:
  explicit CrossArenaSystem(Client& client);

  /// What the server has last told about the ranking.
  const CrossArenaNow& getData() const { return _data; }
  const CrossArena& getCrossArena() const { return _arena; }
  /// Whether the player has not fought yet today, can take a reward, or was beaten.
  bool hasRedPoint() const;

  /// Loads the data and opens the main screen, or tells why the player can't enter.
  void tryEnter(ShowCrossArena data = {});
  void requestCrossArenaData(Done done = {});
  void requestRefreshRivals();
  /// The server decides a fight with one of the rivals, then the client shows it.
  void requestEnterBattle(const ArenaReport::Side& rival);
  /// Takes the reward for `score`, or with 0 all that are ready.
  void requestScoreReward(int score, Done done);
  /// Takes the reward for the grade `stage`, or with 0 all that are ready.
  void requestRankReward(int stage, Done done);
  void requestServerReward(Done done);
  void requestBoost(const std::string& cheeredId, Done done);

  /// When the season's fights begin: "06:00", for example.
  std::string getStartTimeStr() const;
  std::string getTownName(std::string_view rid) const { return townOf(client(), rid); }

  bool isResting() const override { return _arena.getSeasonStatus() != CrossArenaState::kChallenge; }
  std::int64_t getNextFights(std::int64_t time) const override;
  /// Fights left today. Before the first visit the server has told nothing yet, so the answer is all of them.
  int getChallengeTime() const override {
    return _arena.data().has("season") ? _arena.getChallengeTimes() : getMaxChallengeTime();
  }
  int getMaxChallengeTime() const override { return _arena.getMaxChallengeTimes(); }
  int getBuyChallengeTimes() const override { return _arena.getBuyChallengeTimes(); }
  int getBuyChallengeCost(int times) const override { return _arena.getBuyChallengeCost(times); }
  void requestBuyChallengeTimes(const ArenaTimesChosen& chosen, Done done) override;
  void requestArenaRevenge(const std::string& reportId, ArenaBattleFrom from) override;
  void requestArenaReport(Reports done) override;
  void requestReport(const std::string& reportId) override;
  std::string_view environment() const override { return GameEnvType::kCrossArena; }
  std::string infoType() const override { return "crossArena"; }
  std::string nameOf(const ArenaReport::Side& side) const override;
  std::string standingText(const ArenaReport::Side& side, bool before) const override;
  std::string newGrade(const ArenaReport::Side& side) const override;
  std::string gradeText(const ArenaReport::Side& side) const override;
  std::string rankChangeText(const ArenaReport::Side& side) const override;
  bool hasRisen(const ArenaReport::Side& side) const override;
  Rewards claimableRewards() const override;
  std::string defaultMotto() const override;
  std::string getHeadImg() const override;
  void requestChangePlayerImage(const std::string& headImg) override;
  std::string getDeclareText() const override { return _data.own.declareText; }
  void requestChangeDeclare(const std::string& words, Done done) override;

 protected:
  const Value& battleSetup() const override;
  Route wayBack(bool toReports) const override;

 private:
  /// `taken` is called for a success. If the rivals or the season have changed meanwhile, the data is loaded anew.
  template <class Params, class Reply>
  void request(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params,
               std::type_identity_t<std::function<void(const Reply&)>> taken = {});
  void setData(const CrossArenaNow& now);
  void onRankChange(int stage, int rankInStage);
  void fight(const protocol::crossarena::ChallengedRival& rival, ArenaBattleFrom from);
  std::function<void(const protocol::crossarena::Given&)> rewardHandler(Done done);
  bool isPreparing();

  CrossArena _arena;
  CrossArenaNow _data;
};

}  // namespace qel
