/*
 * Leads the player into the small games and carries their requests to the server. A game registers
 * an entry under its type; the ways in, from a stage, a visit or the club, check what is closed or
 * locked, find that entry and call its function. Club games talk to MiniGameService and visits go
 * through ActivitySystem, and the answers come back as events and callbacks. Club answers that
 * carry new data are synchronized into the game before the event goes out, so that listeners read
 * the new numbers. The red points are worked out from the same entries and from the plays left.
 */
#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"
#include "qel/gameplay/minigame/service/MiniGameService.h"
#include "qel/gameplay/minigame/view/MiniGameHost.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"
#include "qel/gameplay/minigame/view/MiniGameRankView.h"
#include "qel/gameplay/rank/api.h"
#include "qel/gameplay/stage/model/StagePointRow.h"
#include "qel/utils/Audio.h"

namespace qel {

using namespace protocol::minigame;

MiniGameSystem::MiniGameSystem(Client& client) : Actor(client) {
  // Creates the list, so that it takes over new data before the event below comes.
  getClubMiniGameList();
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value& changes) {
    const Value& player = changes["player"];
    // Either change can alter what the club's red point shows: the data of the club's games or the
    // club's tasks.
    if (player["playerClub"]["playerMGsInfo"].has("playerClubMGs") || player["taskCenter"].has("clubPlayerTaskManager"))
      dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
  });
}

// Null for a type that has not been registered. The pointer leads into `_entries`, so it holds
// only as long as the entry stays there.
const MiniGameSystem::Entry* MiniGameSystem::entryOf(std::string_view type) const {
  const auto found = _entries.find(type);
  return found == _entries.end() ? nullptr : &found->second;
}

// A host counts as playing in every state but idle, so one followed host that is not idle is
// enough.
bool MiniGameSystem::isPlaying() const {
  return std::ranges::any_of(_hosts,
                             [](const MiniGameHost* host) { return host->state() != MiniGameHost::State::kIdle; });
}

// Only the host's address is stored, and the returned connection carries the function that takes
// it out again. The host must be taken out before it dies, because isPlaying() calls state() on
// what is in the set.
Connection MiniGameSystem::follow(const MiniGameHost& host) {
  _hosts.insert(&host);
  return makeConnection([this, &host] { _hosts.erase(&host); });
}

// The mere presence of the key closes the games; its value is not read. The tip is shown as a side
// effect, so this suits a real try to enter. isTodayNotPlayed() reads the key itself and stays
// silent.
bool MiniGameSystem::isForbidden() const {
  const auto& configs = world().get<GameConfigs>();
  if (!configs.has("forbiddenMiniGame")) return false;
  showTip(configs["forbiddenMiniGameTips"].text());
  return true;
}

void MiniGameSystem::tryEnterByStage(const std::string& pointId) {
  if (isForbidden()) return;
  const Value& game = world().config().row<StagePointRow>(pointId).pointGameConfig;
  // The type in the point's settings chooses the entry. A type without an entry, or an entry that
  // has no way in from a stage, ends here without a tip.
  const Entry* entry = entryOf(game["MiniGameConfig"]["type"].view());
  if (entry && entry->tryEnterByStage) entry->tryEnterByStage(pointId);
}

void MiniGameSystem::tryEnterByActivity(const std::string& activityId, bool begin) {
  if (isForbidden()) return;
  const Value& settings = miniGameSettings(world(), activityId);
  const Entry* entry = entryOf(settings["MiniGameConfig"]["type"].view());
  if (entry && entry->tryEnterByActivity) entry->tryEnterByActivity({.activityId = activityId, .begin = begin});
}

void MiniGameSystem::tryEnterByActivityType(std::string_view gameType) {
  if (isForbidden()) return;
  // The first visit with this game type is opened, and nothing happens when there is none.
  if (const BaseActivity* activity = getActivityByGameType(gameType)) tryEnterByActivity(activity->getId());
}

void MiniGameSystem::tryEnterByClub(std::string_view gameType, bool begin) {
  constexpr float kShortly = 0.2f;
  // The lock is checked before anything is sent, and its tip tells the player why he can't enter.
  if (const auto [unlocked, tip] = isClubGameUnlock(gameType); !unlocked) return showTip(tip, kShortly);
  const Entry* entry = entryOf(gameType);
  if (!entry || !entry->tryEnterByClub) return;
  const BasicClubGame* game = getGameByType(gameType);
  // A game that is not in the club's list has no data to load, so it opens at once.
  if (!game) return entry->tryEnterByClub({.begin = begin});
  // The view opens only when the answer is there, so that it starts with fresh data. A refused
  // answer opens it too, with the data the client already holds. `entry` is kept until then, so it
  // must not be removed from `_entries` in the meantime.
  getClubGameInfo(game->getId(), [this, entry, begin](const Value&) {
    entry->tryEnterByClub({.begin = begin});
    get<Audio>().play("Se_Click_Open_2");
  });
}

void MiniGameSystem::showRules(std::string_view gameType, std::function<void()> play) {
  const auto state = stateOf(gameType);
  if (!state) return;
  // A game with a start view, such as darts, is opened through its visit instead of the popup
  // below.
  if (entryOf(gameType)->hasStartView) return tryEnterByActivity(state->id);
  // Notes that the player has seen the rules, so that they don't open by themselves later.
  MiniGameHost::markRulesSeen(client(), state->id);
  // `play` runs only if the player chose to begin; closing the rules in another way does nothing
  // more.
  popup(kMiniGameRuleView, {state->id}, [play = std::move(play)](const MiniGameRulesRead& answer) {
    if (answer.begins) play();
  });
}

void MiniGameSystem::tryEnterClubGameRank(std::string_view gameType) {
  const BasicClubGame* game = getGameByType(gameType);
  if (!game) return;
  // Asking from place 1 empties the old list when the new places arrive, so the popup starts with
  // the first page. The type is copied into a string, because the view passed in may be gone by
  // the time of the answer.
  requestClubGameRankData(game->getId(), 1, RankList::kPage, [this, type = std::string(gameType)](const Value&) {
    popup(kMiniGameRankView, {.evn = MiniGameEvn::kClub, .type = type});
  });
}

void MiniGameSystem::tryEnterActivityRank(const std::string& activityId) {
  const Value& settings = miniGameSettings(world(), activityId);
  // The same number limits the request and is handed to the popup, so both agree on how many
  // places there are to show.
  const int most = settings["maximumShow"].asInt();
  requestActivityRankData(activityId, 1, most,
                          [this, activityId, most, type = settings["MiniGameConfig"]["type"].text()] {
                            popup(kMiniGameRankView, {MiniGameEvn::kActivity, type, activityId, most});
                          });
}

// The sources are tried in a fixed order: the entry's own function, then the club's game, then a
// visit. A type that is both a club game and a visit thus gives the state of the club game. Empty
// means that none of the three knows the type.
std::optional<MiniGameState> MiniGameSystem::stateOf(std::string_view gameType) const {
  if (const Entry* entry = entryOf(gameType); entry && entry->state) return entry->state();
  if (const BasicClubGame* game = getGameByType(gameType)) return presentMiniGame(world(), game->getId());
  const BaseActivity* visit = getActivityByGameType(gameType);
  return visit ? presentMiniGame(world(), visit->getId()) : std::nullopt;
}

const BaseActivity* MiniGameSystem::getActivityByGameType(std::string_view gameType) const {
  // Visits are compared by the type in their settings, not by their id, and the first match wins.
  for (const BaseActivity* activity : get<ActivitySystem>().getActivitysByType("MINIGAME"))
    if (activity->getActivityConfig()["MiniGameConfig"]["type"].view() == gameType) return activity;
  return nullptr;
}

const BaseActivity* MiniGameSystem::getActivityById(std::string_view id) const {
  return get<ActivitySystem>().getActivityById(id);
}

RankList* MiniGameSystem::getRankListOjById(const std::string& activityId) const {
  return get<RankSystem>().getRankModel().getRankListByTypeAndSubId(protocol::rank::kMiniGame, activityId);
}

RankList* MiniGameSystem::getClubRankListOjById(std::string_view gameType) const {
  const BasicClubGame* game = getGameByType(gameType);
  return game ? game->getRankList() : nullptr;
}

// The second value is the tip for a locked game. It can be filled for an open one as well, so read
// it only when the first is false. A game outside the club's list has no unlock rule here and
// counts as open as long as it has a state.
std::pair<bool, std::string> MiniGameSystem::isClubGameUnlock(std::string_view gameType) const {
  const BasicClubGame* game = getGameByType(gameType);
  if (!game) return {stateOf(gameType).has_value(), text("MiniGame_Closed")};
  const SystemKeeper::Unlock unlock = SystemKeeper(world()).isUnlock(game->getUnlockId());
  return {unlock.unlocked, unlock.tip};
}

// --- red points

bool MiniGameSystem::isEnteredToday(std::string_view gameKey) const {
  // The key is the game's key with a fixed ending, so "Act_Darts" gives "Act_DartsenterTime".
  // markEntered() must build the same key, or the mark would never be found.
  return hasSeenToday(client(), std::string(gameKey) + "enterTime");
}

void MiniGameSystem::markEntered(std::string_view gameKey) const {
  markSeenToday(client(), std::string(gameKey) + "enterTime");
  // Comes after the mark, so that red points which are worked out again already see it.
  dispatch(EVT_REDPOINT_REFRESH);
}

// True while the plays left equal the plays allowed: 3 of 3 is true, 2 of 3 is false. A closed,
// locked or unregistered game gives false.
bool MiniGameSystem::isTodayNotPlayed(std::string_view gameType) const {
  const auto& configs = world().get<GameConfigs>();
  const Entry* entry = entryOf(gameType);
  const auto closed = [&](const char* name) { return configs.has(name); };
  if (!entry || configs.has("forbiddenMiniGame")) return false;
  // One present key out of `closedBy` is enough to close the game, whatever its value.
  if (std::ranges::any_of(entry->closedBy, closed)) return false;
  if (getGameByType(gameType) && !isClubGameUnlock(gameType).first) return false;
  const auto state = stateOf(gameType);
  return state && state->left == state->allowed;
}

bool MiniGameSystem::hasSomethingNew(std::string_view gameType) const {
  const BaseActivity* visit = getActivityByGameType(gameType);
  // A visit is remembered by its own id and a club game by its type. A later visit of the same
  // game with another id therefore counts as new, even on the same day.
  if (isEnteredToday(visit ? std::string_view(visit->getId()) : gameType)) return false;
  const Entry* entry = entryOf(gameType);
  // A game that gives its own state is taken as paying. The others need prizes left in the club's
  // list; without them no red point calls the player.
  const bool pays = (entry && entry->state) || getClubMiniGameList().getPrizesLeft() > 0;
  if (!pays) return false;
  // The entry's own check replaces the common one instead of adding to it, so it has to call
  // isTodayNotPlayed() itself if it wants that rule, as Hop does.
  return entry && entry->hasRedPoint ? entry->hasRedPoint() : isTodayNotPlayed(gameType);
}

bool MiniGameSystem::hasPrizeToGet(std::string_view gameType) const {
  // The cast gives null for other games and for a missing one. For the kites the answer is final
  // here, so a visit of the same type is not looked at, and a player without a club gets false.
  if (const auto* kites = dynamic_cast<const ClubPlaneGame*>(getGameByType(gameType)))
    return get<ClubSystem>().getHasJoinClub() &&
           (kites->getTaskList().hasRedPoint() || !kites->getReadySteps().empty());
  const BaseActivity* visit = getActivityByGameType(gameType);
  return visit && visit->isOpen() && visit->hasRewardToGet();
}

// Walks over the registered entries, so a game that was never added can't light the point. Prizes
// to get count even when the game was already entered today.
bool MiniGameSystem::hasRedPoint() const {
  return std::ranges::any_of(
      _entries, [this](const auto& one) { return hasSomethingNew(one.first) || hasPrizeToGet(one.first); });
}

void MiniGameSystem::tryBuyTimes(const std::string& gameId) {
  const auto state = presentMiniGame(world(), gameId);
  // Nothing can be bought without a state or when `mayBuy` is used up. The tips are tried in
  // order: plays that are still left come first, then the last day, and the last text covers the
  // rest, a missing state included.
  if (!state || state->mayBuy <= 0) {
    get<Audio>().play("Se_Ty_Error");
    return showTip(text(state && state->canPlay() ? "MiniGame_StillPlays"
                        : state && state->lastDay ? "MiniGame_LastPlay"
                                                  : "MiniPlane_Ticket_Unenough"));
  }
  // The extra question comes only when the limit is reached and a bought play has no prize. In the
  // other cases the purchase opens at once.
  if (!state->limitReached || boughtPlayHasPrize(world())) return popup(kClubGameBuyTimesView, {gameId});
  popup(kMiniGameRewardLimitConfirmView, {}, [this, gameId](const MiniGameLimitAnswer& answer) {
    if (answer.goesOn) popup(kClubGameBuyTimesView, {gameId});
  });
}

// --- requests

void MiniGameSystem::askActivity(const std::string& activityId, int operation, Value param, CallFunc done,
                                 Failed failed) {
  // The operation travels inside the parameters, so callers must leave the key "doActivityType"
  // free.
  param.set("doActivityType", operation);
  get<ActivitySystem>().requestDoActivity(activityId, std::move(param), std::move(done), std::move(failed));
}

// Turns a failure into an answer with the code GS_BAD_REQUEST, so that a caller with a single
// callback hears of both outcomes and need not wait forever. An empty callback is allowed.
MiniGameSystem::Failed MiniGameSystem::refusalTo(const CallFunc& callFunc) {
  return [callFunc] {
    if (callFunc) callFunc(Value::map({{"resCode", GS_BAD_REQUEST}}));
  };
}

void MiniGameSystem::requestEnterMiniGame(const std::string& pointId, CallFunc callFunc, Failed failed) {
  get<MiniGameService>().send(kEnterMiniGame, {pointId}, std::move(callFunc), std::move(failed));
}

void MiniGameSystem::requestFinishMiniGame(const std::string& pointId, const Value& params, CallFunc callFunc,
                                           Failed failed) {
  get<MiniGameService>().send(kFinishMiniGame, {pointId, params}, std::move(callFunc), std::move(failed));
}

void MiniGameSystem::requestActivityGameBegin(const std::string& activityId, CallFunc callFunc, Failed failed) {
  askActivity(
      activityId, kBegin, Value::map(),
      [this, callFunc = std::move(callFunc)](const Value& answer) {
        // The callback comes before the event here, so listeners find its work done.
        // requestActivityGameResult() does it the other way round.
        if (callFunc) callFunc(answer);
        dispatch(EVT_ACTIVITY_MINIGAME_BEGIN_SCUESS);
      },
      std::move(failed));
}

void MiniGameSystem::requestActivityGameBuyTimes(const std::string& activityId, CallFunc callFunc) {
  askActivity(activityId, kBuy, Value::map(), [this, callFunc = std::move(callFunc)](const Value& answer) {
    if (callFunc) callFunc(answer);
    dispatch(EVT_ACTIVITY_MINIGAME_BUYTIMES_SCUESS);
  });
}

// The callback is copied and not moved, because both the success function and refusalTo() need it.
// It must therefore check the answer's code: a failure arrives there as well, but without the
// event.
void MiniGameSystem::requestActivityGameResult(const std::string& activityId, Value param, CallFunc callFunc) {
  askActivity(
      activityId, kResult, std::move(param),
      [this, callFunc](const Value& answer) {
        dispatch(EVT_ACTIVITY_MINIGAME_RESULT_SCUESS, answer);
        if (callFunc) callFunc(answer);
      },
      refusalTo(callFunc));
}

// `type` is the operation that is sent, which lets the cumulative rewards share this request. The
// event carries only the reward part of the answer, while the callback gets all of it.
void MiniGameSystem::requestActivityGameGetReward(const std::string& activityId, const std::string& taskId,
                                                  CallFunc callFunc, int type) {
  askActivity(activityId, type, Value::map({{"taskId", taskId}}),
              [this, callFunc = std::move(callFunc)](const Value& answer) {
                if (callFunc) callFunc(answer);
                dispatch(EVT_ACTIVITY_MINIGAME_GETREWARD_SCUESS, answer["data"]["reward"]);
              });
}

void MiniGameSystem::requestActivityGameGetCumulativeReward(const std::string& activityId, const std::string& taskId,
                                                            CallFunc callFunc) {
  requestActivityGameGetReward(activityId, taskId, std::move(callFunc), kGetCumulative);
}

// One request does both steps, so the client never stands between a paid play and its start. A
// failure reaches the callback through refusalTo().
void MiniGameSystem::requestActivityGameBuyTimesAndBegin(const std::string& activityId, CallFunc callFunc) {
  askActivity(
      activityId, kBuyAndBegin, Value::map(),
      [this, callFunc](const Value& answer) {
        dispatch(EVT_ACTIVITY_MINIGAME_BUYTIMESANDBEGIN_SCUESS);
        if (callFunc) callFunc(answer);
      },
      refusalTo(callFunc));
}

// A request from place 1 empties the held list before it is sent, so the list stays empty if the
// request fails. Later pages keep what is there. The callback runs only on success.
void MiniGameSystem::requestActivityRankData(const std::string& activityId, int rankStart, int rankEnd,
                                             std::function<void()> callFunc) {
  // The places that the client holds may be of an earlier visit.
  if (rankStart == 1)
    get<RankSystem>().getRankModel().cleanUpRankDataList(
        {protocol::rank::listKey(protocol::rank::kMiniGame, activityId)});
  get<RankSystem>().requestSubRankData(protocol::rank::kMiniGame, activityId, rankStart, rankEnd,
                                       [callFunc = std::move(callFunc)](bool ok) {
                                         if (ok && callFunc) callFunc();
                                       });
}

void MiniGameSystem::getClubGameInfo(const std::string& gameId, CallFunc callFunc) {
  // With a callback somebody waits for the answer, so the waiting sign is shown. Without one this
  // is a quiet refresh.
  const auto waiting = callFunc ? Service::Waiting::Shown : Service::Waiting::Hidden;
  get<MiniGameService>().send(
      kInfo, {gameId},
      [this, gameId, callFunc = std::move(callFunc)](const Value& answer) {
        // The game is looked up again by its id when the answer comes, because a pointer taken at
        // the time of sending might no longer hold. A game that is gone skips the update, but the
        // callback still runs.
        if (BasicClubGame* game = getGameById(gameId); game && Service::succeeded(answer)) {
          game->synchronize(answer["data"]);
          dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
        }
        if (callFunc) callFunc(answer);
      },
      {}, waiting);
}

void MiniGameSystem::getClubGameSweep(const std::string& gameId, CallFunc callFunc) {
  get<MiniGameService>().send(kSweep, {gameId}, [this, gameId, callFunc = std::move(callFunc)](const Value& answer) {
    // A refused sweep ends here: neither the event nor the callback tells the caller, unlike in
    // getClubGameInfo().
    if (!Service::succeeded(answer)) return;
    if (BasicClubGame* game = getGameById(gameId)) {
      game->synchronize(answer["data"]);
      dispatch(EVT_CLUB_MINIGAME_SWEEEP_SCUESS);
    }
    if (callFunc) callFunc(answer);
  });
}

void MiniGameSystem::requestClubGameStart(const std::string& gameId, CallFunc callFunc, Failed failed) {
  get<MiniGameService>().send(
      kStart, {gameId},
      [this, callFunc = std::move(callFunc)](const Value& answer) {
        // The event goes out only on success, but the callback gets a refused answer too and has
        // to check it.
        if (Service::succeeded(answer)) dispatch(EVT_CLUB_MINIGAME_BEGIN_SCUESS);
        if (callFunc) callFunc(answer);
      },
      std::move(failed));
}

void MiniGameSystem::requestClubGameFinish(const std::string& gameId, const Value& params, CallFunc callFunc,
                                           Failed failed) {
  get<MiniGameService>().send(
      kFinish, {gameId, params},
      [this, gameId, callFunc = std::move(callFunc)](const Value& answer) {
        if (Service::succeeded(answer)) {
          const BasicClubGame* game = getGameById(gameId);
          // A finished play of Hop is noted for good in the player's custom data. This comes
          // before the event, so that listeners can already count on it.
          if (game && game->getGameType() == MiniGameType::kJump)
            get<CustomDataSystem>().setValue(PrefixType::kGlobal, "played_jump", true);
          dispatch(EVT_CLUB_MINIGAME_RESULT_SCUESS, answer);
        }
        if (callFunc) callFunc(answer);
      },
      std::move(failed));
}

void MiniGameSystem::requestClubGameBuyTimes(const std::string& gameId, CallFunc callFunc) {
  get<MiniGameService>().send(kBuyTimes, {gameId}, [this, callFunc = std::move(callFunc)](const Value& answer) {
    if (Service::succeeded(answer)) dispatch(EVT_CLUB_MINIGAME_BUYTIMES_SCUESS);
    if (callFunc) callFunc(answer);
  });
}

// No event follows, so the callback is the one place where the caller learns of the answer.
void MiniGameSystem::requestClubGameCustom(const std::string& gameId, const Value& params, CallFunc callFunc) {
  get<MiniGameService>().send(kCustom, {gameId, params}, std::move(callFunc));
}

void MiniGameSystem::requestClubGameRankData(const std::string& gameId, int rankStart, int rankEnd, CallFunc callFunc) {
  get<MiniGameService>().send(kRanks, {gameId, rankStart, rankEnd},
                              [this, gameId, rankStart, callFunc = std::move(callFunc)](const Value& answer) {
                                if (const BasicClubGame* game = getGameById(gameId);
                                    game && Service::succeeded(answer)) {
                                  // The list is emptied only once good data is there, so a failed
                                  // request leaves the old places on show. For example, a request
                                  // for 1 to 20 starts the list afresh, while 21 to 40 leaves the
                                  // first places in it.
                                  if (rankStart == 1)
                                    // The places that the client holds may be of another week or another club.
                                    game->getRankList()->cleanUp();
                                  game->getRankList()->synchronize(answer["data"]);
                                }
                                if (callFunc) callFunc(answer);
                              });
}

}  // namespace qel
