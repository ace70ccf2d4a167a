#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"
#include "qel/gameplay/minigame/model/MiniGameStall.h"

/// The Fairground, for other features. How a game is made: README.md beside this.
namespace qel {

class BaseActivity;
class RankList;

/// The wheel, with a car for each game. `game` names the one that stands beside the card.
struct OpenFairground {
  std::string game = {};
  FIELDS(game)
};
inline constexpr View<OpenFairground> kMiniGameMainView{"MiniGameMainView"};

/// A game's own screen. From the wheel's card a play begins at once; whoever comes another way first reads its rules.
struct OpenMiniGame {
  // Of games that visit.
  std::string activityId = {};
  // Of a point of the campaign that is a game.
  std::string pointId = {};
  bool begin = false;
  FIELDS(activityId, pointId, begin)
};
inline constexpr View<OpenMiniGame> kJumpView{"JumpView"};
inline constexpr View<OpenMiniGame> kPlaneWarGameView{"PlaneWarGameView"};
inline constexpr View<OpenMiniGame> kDartsView{"DartsView"};

// What the server has agreed to. The events of a visiting game's plays and rewards carry its answer.
inline constexpr Event<> EVT_ACTIVITY_MINIGAME_BEGIN_SCUESS{"EVT_ACTIVITY_MINIGAME_BEGIN_SCUESS"};
inline constexpr Event<> EVT_ACTIVITY_MINIGAME_BUYTIMES_SCUESS{"EVT_ACTIVITY_MINIGAME_BUYTIMES_SCUESS"};
inline constexpr Event<> EVT_ACTIVITY_MINIGAME_BUYTIMESANDBEGIN_SCUESS{"EVT_ACTIVITY_MINIGAME_BUYTIMESANDBEGIN_SCUESS"};
inline constexpr Event<Value> EVT_ACTIVITY_MINIGAME_RESULT_SCUESS{"EVT_ACTIVITY_MINIGAME_RESULT_SCUESS"};
inline constexpr Event<Value> EVT_ACTIVITY_MINIGAME_GETREWARD_SCUESS{"EVT_ACTIVITY_MINIGAME_GETREWARD_SCUESS"};
inline constexpr Event<> EVT_CLUB_MINIGAME_BEGIN_SCUESS{"EVT_CLUB_MINIGAME_BEGIN_SCUESS"};
inline constexpr Event<> EVT_CLUB_MINIGAME_BUYTIMES_SCUESS{"EVT_CLUB_MINIGAME_BUYTIMES_SCUESS"};
inline constexpr Event<> EVT_CLUB_MINIGAME_SWEEEP_SCUESS{"EVT_CLUB_MINIGAME_SWEEEP_SCUESS"};
inline constexpr Event<Value> EVT_CLUB_MINIGAME_RESULT_SCUESS{"EVT_CLUB_MINIGAME_RESULT_SCUESS"};

/// Through which every game is entered, and by which all speak to the server. Each game has told here how it opens:
///
///   client.get<MiniGameSystem>().add(MiniGameType::kJump, {.tryEnterByClub = [&client](const OpenMiniGame& how) { ...
///   }});
class MiniGameSystem : public Actor {
 public:
  explicit MiniGameSystem(Client& client);
  using CallFunc = std::function<void(const Value& response)>;
  using Failed = std::function<void()>;

  struct Doors {
    std::function<void(const std::string& pointId)> tryEnterByStage = {};
    std::function<void(const OpenMiniGame& how)> tryEnterByActivity = {};
    /// Who comes there without asking for a play finds a view of its own, with rules, prizes and dates.
    bool hasStartView = false;
    std::function<void(const OpenMiniGame& how)> tryEnterByClub = {};
    /// For a game without plays and prizes of the usual kind: what its car and card say.
    std::function<MiniGameStall()> stall = {};
    /// Switches of "GameConfigs" that take its red point away.
    std::vector<const char*> closedBy = {};
    /// Something waits there that the player has not looked at today. Left out, it is a day's untouched plays.
    std::function<bool()> hasRedPoint = {};
  };
  void add(std::string_view type, Doors doors) { _doors.insert_or_assign(std::string(type), std::move(doors)); }

  void tryEnterByStage(const std::string& pointId);
  void tryEnterByActivity(const std::string& activityId, bool begin = false);
  void tryEnterByActivityType(std::string_view gameType);
  void tryEnterByClub(std::string_view gameType, bool begin = false);
  /// How it is played, for who asks; a game that visits may tell that in its start view.
  void tellRules(std::string_view gameType, std::function<void()> play);
  void tryEnterClubGameRank(std::string_view gameType);
  void tryEnterActivityRank(const std::string& activityId);

  /// Nothing for a game that is not there now.
  std::optional<MiniGameStall> stallOf(std::string_view gameType) const;
  /// Null when no game of that type visits.
  const BaseActivity* getActivityByGameType(std::string_view gameType) const;
  const BaseActivity* getActivityById(std::string_view id) const;
  ClubMiniGameList& getClubMiniGameList() const { return world().get<ClubMiniGameList>(); }
  BasicClubGame* getGameByType(std::string_view type) const { return getClubMiniGameList().getGameByType(type); }
  BasicClubGame* getGameById(std::string_view id) const { return getClubMiniGameList().getGameById(id); }
  RankList* getRankListOjById(const std::string& activityId) const;
  RankList* getClubRankListOjById(std::string_view gameType) const;
  /// False with the reason.
  std::pair<bool, std::string> isClubGameUnlock(std::string_view gameType) const;

  /// Offers one more play, or says why there is none. Whoever can win no more prizes today is told so first.
  void tryBuyTimes(const std::string& gameId);

  /// The player's chat has a fight waiting, so nobody begins a game; says so.
  bool isForbidden() const;
  /// None of today's plays was used, and nothing keeps the player from there.
  bool isTodayNotPlayed(std::string_view gameType) const;
  /// The same, the player has not been there today, and there is a prize to win.
  bool hasRedPointLevelOne(std::string_view gameType) const;
  /// Something that was reached there waits to be claimed. What clubs ask for is for their members.
  bool hasPrizeToGet(std::string_view gameType) const;
  /// Any car of the wheel has one of both.
  bool hasRedPoint() const;
  /// The player sees the game now: today's red point is gone.
  void markEntered(std::string_view gameKey) const;

  // Requests. Where `callFunc` hears of refusals, it has to look at the answer's code.

  // Of points of the campaign that are games; refusals call back, too.
  void requestEnterMiniGame(const std::string& pointId, CallFunc callFunc, Failed failed = {});
  void requestFinishMiniGame(const std::string& pointId, const Value& params, CallFunc callFunc, Failed failed = {});

  // Of games that visit. These call back on success alone.
  void requestActivityGameBegin(const std::string& activityId, CallFunc callFunc = {}, Failed failed = {});
  void requestActivityGameBuyTimes(const std::string& activityId, CallFunc callFunc = {});
  void requestActivityGameGetReward(const std::string& activityId, const std::string& taskId, CallFunc callFunc = {},
                                    int type = 104);
  void requestActivityGameGetCumulativeReward(const std::string& activityId, const std::string& taskId,
                                              CallFunc callFunc = {});
  void requestActivityRankData(const std::string& activityId, int rankStart, int rankEnd,
                               std::function<void()> callFunc = {});
  // These call back whatever happens.
  void requestActivityGameResult(const std::string& activityId, Value param, CallFunc callFunc = {});
  void requestActivityGameBuyTimesAndBegin(const std::string& activityId, CallFunc callFunc = {});

  // Of those that are always there; refusals call back, too, but for the sweep's.
  /// Also lets the club's part of today's plays count. Without `callFunc` nobody has to wait for it.
  void getClubGameInfo(const std::string& gameId, CallFunc callFunc = {});
  void getClubGameSweep(const std::string& gameId, CallFunc callFunc = {});
  void requestClubGameStart(const std::string& gameId, CallFunc callFunc = {}, Failed failed = {});
  void requestClubGameFinish(const std::string& gameId, const Value& params, CallFunc callFunc = {},
                             Failed failed = {});
  void requestClubGameBuyTimes(const std::string& gameId, CallFunc callFunc = {});
  void requestClubGameCustom(const std::string& gameId, const Value& params, CallFunc callFunc = {});
  void requestClubGameRankData(const std::string& gameId, int rankStart = 1, int rankEnd = 20, CallFunc callFunc = {});

 private:
  void askActivity(const std::string& activityId, int operation, Value param, CallFunc done, Failed failed = {});
  /// For callbacks that hear of failures, too.
  static Failed refusalTo(const CallFunc& callFunc);
  const Doors* doorsOf(std::string_view type) const;
  bool isEnteredToday(std::string_view gameKey) const;

  std::map<std::string, Doors, std::less<>> _doors;
};

}  // namespace qel
