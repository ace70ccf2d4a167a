/*
 * Builds one game object for each row of "ClubGame" and then feeds them from the player's data.
 * The constructor fills both maps before it subscribes, so that the callbacks find the games.
 * Changes and deletions reach a game by its id, while the kite fight's tasks come on a path of
 * their own and are handed over by type.
 */
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/minigame/model/ClubJumpGame.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"

namespace qel {
namespace {

std::unique_ptr<BasicClubGame> makeClubGame(World& world, const std::string& id) {
  // The type is read from the row, because it decides which class to make. A type without a case
  // here gets the plain BasicClubGame.
  const Value& type = world.config().row<"ClubGame">(id)["GameType"];
  if (type.view() == MiniGameType::kPlaneWar) return std::make_unique<ClubPlaneGame>(world, id);
  if (type.view() == MiniGameType::kJump) return std::make_unique<ClubJumpGame>(world, id);
  return std::make_unique<BasicClubGame>(world, id);
}

}  // namespace

ClubMiniGameList::ClubMiniGameList(World& world) {
  for (const std::string& id : world.config().getKeysOfTable("ClubGame")) {
    auto game = makeClubGame(world, id);
    // _list owns the game and _byType only points to it. The pointer is taken before the move,
    // which leaves the game itself in place. Of two rows with one type, the later one answers
    // getGameByType, though both stay in _list.
    _byType.insert_or_assign(game->getGameType(), game.get());
    _list.emplace(id, std::move(game));
  }
  auto& player = world.get<PlayerSync>();
  constexpr const char* kPart = "playerClub.playerMGsInfo.playerClubMGs";
  // The callbacks hold `this`, so the list must stay at its address as long as they can be called.
  _connections.push_back(player.onChange(kPart, [this](const Value& games) { synchronize(games); }));
  _connections.push_back(player.onDelete(kPart, [this](const Value& games) { del(games); }));
  // Until a first change arrives, the count stays at kPrizesADay.
  _connections.push_back(player.onChange("playerClub.playerMGsInfo.prizesLeft",
                                         [this](const Value& left) { _prizesLeft = left.asInt(); }));
  _connections.push_back(player.onChange("taskCenter.clubPlayerTaskManager", [this](const Value& tasks) {
    // Without a row of this type the lookup gives null, dynamic_cast passes the null on, and the
    // tasks are dropped.
    if (auto* kites = dynamic_cast<ClubPlaneGame*>(getGameByType(MiniGameType::kPlaneWar)))
      kites->getTaskList().synchronize(tasks["workingTasks"]);
  }));
}

void ClubMiniGameList::synchronize(const Value& games) {
  for (const auto& [id, data] : games.members())
    if (BasicClubGame* game = getGameById(id)) game->synchronize(data);
}

void ClubMiniGameList::del(const Value& games) {
  for (const auto& [id, data] : games.members())
    if (BasicClubGame* game = getGameById(id)) game->del(data);
}

BasicClubGame* ClubMiniGameList::getGameById(std::string_view id) const {
  const auto found = _list.find(id);
  return found == _list.end() ? nullptr : found->second.get();
}

BasicClubGame* ClubMiniGameList::getGameByType(std::string_view type) const {
  const auto found = _byType.find(type);
  return found == _byType.end() ? nullptr : found->second;
}

}  // namespace qel
