/*
 * Finds the player's data of Hop in the club's list of games, and adds the rules of Hop to what
 * MiniGameSystem does for it: a day on which a club was left shows no red point, and a ranking
 * request needs the game's id.
 */
#include "qel/gameplay/minigame/controller/JumpSystem.h"

#include "legs/TimeUtil.h"
#include "qel/base/Service.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/minigame/model/ClubJumpGame.h"

namespace qel {

ClubJumpGame* JumpSystem::getClubGameJumpData() const {
  return dynamic_cast<ClubJumpGame*>(getClubMiniGameList().getGameByType(MiniGameType::kJump));
}

bool JumpSystem::hasRedPoint() const {
  const auto& time = world().get<TimeUtil>();
  return get<MiniGameSystem>().isTodayNotPlayed(MiniGameType::kJump) &&
         !time.isSameDay(get<ClubSystem>().getClubInfoOj().lastQuitTime, time.now());
}

void JumpSystem::requestClubGameRankData(int first, int last, MiniGameSystem::CallFunc callFunc) const {
  const ClubJumpGame* game = getClubGameJumpData();
  if (!game) return;
  get<MiniGameSystem>().requestClubGameRankData(game->getId(), first, last,
                                                [callFunc = std::move(callFunc)](const Value& answer) {
                                                  // A refused answer ends here, while MiniGameSystem
                                                  // hands it on to its caller.
                                                  if (Service::succeeded(answer) && callFunc) callFunc(answer);
                                                });
}

}  // namespace qel
