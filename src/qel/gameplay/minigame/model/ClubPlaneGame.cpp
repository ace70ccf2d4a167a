/*
 * Adds to the basic game the kite fight's daily and weekly scores, the claimed steps of the week
 * and the flag for the boss. Both overrides run the base version first and then handle their own
 * keys. getReadySteps sets the weekly total against the step table and the claimed steps; the
 * tasks are not part of this data and come through getTaskList.
 */
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

ClubPlaneGame::ClubPlaneGame(World& world, std::string id)
    : BasicClubGame(world, std::move(id)), _taskList(world), _scoreList(world) {}

bool ClubPlaneGame::canSweep() const {
  // Both conditions must hold, and the level in the table is itself enough.
  return _everKillBoss &&
         _world.get<Player>().getLevel() >= _world.config().constant("MiniGame_Plane_Sweep_Level").integer();
}

std::vector<ClubPlaneGameScore> ClubPlaneGame::getReadySteps() const {
  std::vector<ClubPlaneGameScore> ready;
  // Steps count from 1, and the null behind the last one ends the loop. As the list is sorted by
  // score, the result is too.
  for (std::size_t i = 1; const ClubPlaneGameScore* step = _scoreList.getDataByIndex(i); ++i)
    if (step->amount <= _weeklyTotalScore && !_weeklyRewardedScore.contains(numberText(step->amount)))
      ready.push_back(*step);
  return ready;
}

void ClubPlaneGame::synchronize(const Value& data) {
  BasicClubGame::synchronize(data);
  for (const auto& [score, taken] : data["weeklyRewardedScore"].members())
    _weeklyRewardedScore.insert_or_assign(std::string(score), taken.boolean(taken.integer() != 0));
  // Once set, the flag stays: neither this function nor del puts it back to false.
  if (data.has("everKillBoss")) _everKillBoss = true;
  for (const auto& [field, key] : {std::pair(&_dailyTotalScore, "dailyTotalScore"),
                                   {&_dailyHighScore, "dailyHighScore"},
                                   {&_weeklyTotalScore, "weeklyTotalScore"},
                                   {&_weeklyHighScore, "weeklyHighScore"}})
    if (data.contains(key)) *field = data[key].asInt();
}

void ClubPlaneGame::del(const Value& deleted) {
  BasicClubGame::del(deleted);
  const Value& steps = deleted["weeklyRewardedScore"];
  // The whole map is gone: a new week has begun.
  if (deleted.contains("weeklyRewardedScore") && !steps.isMap()) _weeklyRewardedScore.clear();
  // With a map, just the named steps become claimable again; the rest of the week stays.
  for (const auto& [score, gone] : steps.members()) _weeklyRewardedScore.erase(std::string(score));
  for (const auto& [field, key] : {std::pair(&_dailyTotalScore, "dailyTotalScore"),
                                   {&_dailyHighScore, "dailyHighScore"},
                                   {&_weeklyTotalScore, "weeklyTotalScore"},
                                   {&_weeklyHighScore, "weeklyHighScore"}})
    if (deleted.contains(key)) *field = 0;
}

}  // namespace qel
