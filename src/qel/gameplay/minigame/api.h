#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"

/// The Fairground, for other features. How a game is made: README.md beside this.
namespace qel {

class BaseActivity;
class MiniGameHost;
class RankList;

/// The Fairground's main screen: a wheel with a car for each game, and a card about the chosen game.
struct OpenFairground {
  // The game that is chosen first: a MiniGameType, or a row of "ClubGame" or "Activity"; "" for the first car.
  std::string game = {};
  FIELDS(game)
};
inline constexpr View<OpenFairground> kMiniGameMainView{"MiniGameMainView"};

/// A game's own screen.
struct OpenMiniGame {
  // The activity as which the game is there for some days; "" for games that are always there.
  std::string activityId = {};
  // The point of the campaign where the game is played; "" for none.
  std::string pointId = {};
  // True: a play begins at once, unless the game's rules are still new to the player. False: rules or start view
  // come first.
  bool begin = false;
  FIELDS(activityId, pointId, begin)
};
inline constexpr View<OpenMiniGame> kJumpView{"JumpView"};
inline constexpr View<OpenMiniGame> kPlaneWarGameView{"PlaneWarGameView"};
inline constexpr View<OpenMiniGame> kDartsView{"DartsView"};

// Sent when the server has accepted a request. RESULT events carry its answer, GETREWARD the rewards in it.
inline constexpr Event<> EVT_ACTIVITY_MINIGAME_BEGIN_SCUESS{"EVT_ACTIVITY_MINIGAME_BEGIN_SCUESS"};
inline constexpr Event<> EVT_ACTIVITY_MINIGAME_BUYTIMES_SCUESS{"EVT_ACTIVITY_MINIGAME_BUYTIMES_SCUESS"};
inline constexpr Event<> EVT_ACTIVITY_MINIGAME_BUYTIMESANDBEGIN_SCUESS{"EVT_ACTIVITY_MINIGAME_BUYTIMESANDBEGIN_SCUESS"};
inline constexpr Event<Value> EVT_ACTIVITY_MINIGAME_RESULT_SCUESS{"EVT_ACTIVITY_MINIGAME_RESULT_SCUESS"};
inline constexpr Event<Value> EVT_ACTIVITY_MINIGAME_GETREWARD_SCUESS{"EVT_ACTIVITY_MINIGAME_GETREWARD_SCUESS"};
inline constexpr Event<> EVT_CLUB_MINIGAME_BEGIN_SCUESS{"EVT_CLUB_MINIGAME_BEGIN_SCUESS"};
inline constexpr Event<> EVT_CLUB_MINIGAME_BUYTIMES_SCUESS{"EVT_CLUB_MINIGAME_BUYTIMES_SCUESS"};
inline constexpr Event<> EVT_CLUB_MINIGAME_SWEEEP_SCUESS{"EVT_CLUB_MINIGAME_SWEEEP_SCUESS"};
inline constexpr Event<Value> EVT_CLUB_MINIGAME_RESULT_SCUESS{"EVT_CLUB_MINIGAME_RESULT_SCUESS"};

/// Opens the games of the Fairground and sends the requests of all of them. Each game registers how it is opened:
///
///   client.get<MiniGameSystem>().add(MiniGameType::kJump,
///                                    {.tryEnterByClub = [&client](const OpenMiniGame& how) { ... }});
class MiniGameSystem : public Actor {
 public:
  explicit MiniGameSystem(Client& client);
  using CallFunc = std::function<void(const Value& response)>;
  using Failed = std::function<void()>;

  /// The ways to open a game. A game can't be opened in ways that are left out.
  struct Entry {
    /// Opens the game at a point of the campaign.
    std::function<void(const std::string& pointId)> tryEnterByStage = {};
    /// Opens the game while it runs as an activity.
    std::function<void(const OpenMiniGame& how)> tryEnterByActivity = {};
    /// The game has a start view with rules, prizes and dates. It opens when `OpenMiniGame::begin` is false.
    bool hasStartView = false;
    /// Opens a game that is always there.
    std::function<void(const OpenMiniGame& how)> tryEnterByClub = {};
    /// What the Fairground's main screen shows of the game. Only for games that are neither a row of "ClubGame" nor an
    /// activity.
    std::function<MiniGameState()> state = {};
    /// Keys of "GameConfigs". While one of them is set, the game has no red point for unused plays.
    std::vector<const char*> closedBy = {};
    /// Whether the game has something new to show. By default that is so while none of today's plays is used.
    std::function<bool()> hasRedPoint = {};
  };
  void add(std::string_view type, Entry entry) { _entries.insert_or_assign(std::string(type), std::move(entry)); }

  void tryEnterByStage(const std::string& pointId);
  void tryEnterByActivity(const std::string& activityId, bool begin = false);
  void tryEnterByActivityType(std::string_view gameType);
  void tryEnterByClub(std::string_view gameType, bool begin = false);
  /// Shows the rules of a game, or its start view if it has one. `play` runs when the player taps "play" under the
  /// rules.
  void showRules(std::string_view gameType, std::function<void()> play);
  void tryEnterClubGameRank(std::string_view gameType);
  void tryEnterActivityRank(const std::string& activityId);

  /// Empty for a game that is only there as an activity, while that doesn't run.
  std::optional<MiniGameState> stateOf(std::string_view gameType) const;
  /// Null when no game of that type runs as an activity.
  const BaseActivity* getActivityByGameType(std::string_view gameType) const;
  const BaseActivity* getActivityById(std::string_view id) const;
  ClubMiniGameList& getClubMiniGameList() const { return world().get<ClubMiniGameList>(); }
  BasicClubGame* getGameByType(std::string_view type) const { return getClubMiniGameList().getGameByType(type); }
  BasicClubGame* getGameById(std::string_view id) const { return getClubMiniGameList().getGameById(id); }
  RankList* getRankListOjById(const std::string& activityId) const;
  RankList* getClubRankListOjById(std::string_view gameType) const;
  /// Whether the player can enter the game, and the text to show when not.
  std::pair<bool, std::string> isClubGameUnlock(std::string_view gameType) const;

  /// Opens the popup that sells one more play, or tells why none can be bought. When that play could win no prize
  /// today, the player is asked first.
  void tryBuyTimes(const std::string& gameId);

  /// Whether a play is under way, which would be lost if something led the player away from it.
  bool isPlaying() const;
  /// Called by the host of each game's screen, which keeps the connection for as long as it can have a play.
  [[nodiscard]] Connection follow(const MiniGameHost& host);
  /// True while an invitation to a duel waits in the player's chat. Then this also shows a tip that says so.
  bool isForbidden() const;
  /// None of today's plays is used, and the player could begin one now.
  bool isTodayNotPlayed(std::string_view gameType) const;
  /// The game has something new, a prize can still be won today, and the player has not opened the game today.
  bool hasSomethingNew(std::string_view gameType) const;
  /// A reward for a task or for a sum of scores waits to be claimed. Those of the kite fight are for club members only.
  bool hasPrizeToGet(std::string_view gameType) const;
  /// `hasSomethingNew` or `hasPrizeToGet` is true for any game.
  bool hasRedPoint() const;
  /// Notes that the player has opened the game today, which takes its red point away. `gameKey` is the id of the
  /// activity for a game that runs as one, and the type of any other game.
  void markEntered(std::string_view gameKey) const;

  // Requests. Where refusals call `callFunc` too, it has to check the answer's code.

  // For points of the campaign that are games. Refusals call `callFunc` too.
  void requestEnterMiniGame(const std::string& pointId, CallFunc callFunc, Failed failed = {});
  void requestFinishMiniGame(const std::string& pointId, const Value& params, CallFunc callFunc, Failed failed = {});

  // For games that run as an activity. Only success calls `callFunc`.
  void requestActivityGameBegin(const std::string& activityId, CallFunc callFunc = {}, Failed failed = {});
  void requestActivityGameBuyTimes(const std::string& activityId, CallFunc callFunc = {});
  void requestActivityGameGetReward(const std::string& activityId, const std::string& taskId, CallFunc callFunc = {},
                                    int type = 104);
  void requestActivityGameGetCumulativeReward(const std::string& activityId, const std::string& taskId,
                                              CallFunc callFunc = {});
  void requestActivityRankData(const std::string& activityId, int rankStart, int rankEnd,
                               std::function<void()> callFunc = {});
  // For games that run as an activity. `callFunc` is called whatever happens.
  void requestActivityGameResult(const std::string& activityId, Value param, CallFunc callFunc = {});
  void requestActivityGameBuyTimesAndBegin(const std::string& activityId, CallFunc callFunc = {});

  // For games that are always there. Refusals call `callFunc` too, except those of `getClubGameSweep`.
  /// Loads the player's data of the game anew, with the plays that the club adds. Without `callFunc` the request runs
  /// in the background.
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
  /// Returns a function that calls `callFunc` with a code of refusal, for requests that call back whatever happens.
  static Failed refusalTo(const CallFunc& callFunc);
  const Entry* entryOf(std::string_view type) const;
  bool isEnteredToday(std::string_view gameKey) const;

  std::map<std::string, Entry, std::less<>> _entries;
  // The hosts of all open screens of games. One may lie above another, because prizes lead to the games that pay them.
  std::set<const MiniGameHost*> _hosts;
};

}  // namespace qel
