#include "qel/gameplay/minigame/model/ClubPlaneGame.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

void ClubPlaneGameTaskList::synchronize(const Value& tasks) {
  for (const auto& [id, data] : tasks.members()) {
    const auto known =
        std::find_if(_taskList.begin(), _taskList.end(), [&](const auto& task) { return task->getId() == id; });
    if (known != _taskList.end()) {
      (*known)->updateModel(data);
    } else if (_world.config().getRecordById("Task", id).contains("Id")) {
      Value entry = data;
      entry.set("taskId", id);
      _taskList.push_back(std::make_unique<ClubPlaneGameTask>(_world, entry));
    }
  }
}

const ClubPlaneGameTask* ClubPlaneGameTaskList::getTaskById(std::string_view id) const {
  const auto found =
      std::find_if(_taskList.begin(), _taskList.end(), [&](const auto& task) { return task->getId() == id; });
  return found == _taskList.end() ? nullptr : found->get();
}

bool ClubPlaneGameTaskList::hasRedPoint() const {
  return std::any_of(_taskList.begin(), _taskList.end(),
                     [](const auto& task) { return task->getStatus() == TaskStatus::kFinishNotGet; });
}

ClubPlaneGameScoreList::ClubPlaneGameScoreList(World& world) {
  for (const auto& [score, reward] : world.config().constant("Club_PlaneWeekLyReward").members())
    _steps.push_back({reward.text(), parseNumber(score).value_or(0)});
  std::sort(_steps.begin(), _steps.end(), [](const auto& one, const auto& other) { return one.amount < other.amount; });
}

const ClubPlaneGameScore* ClubPlaneGameScoreList::getDataByIndex(std::size_t index) const {
  return index >= 1 && index <= _steps.size() ? &_steps[index - 1] : nullptr;
}

const ClubPlaneGameScore* ClubPlaneGameScoreList::getDataByScore(double score) const {
  const auto found = std::find_if(_steps.begin(), _steps.end(), [&](const auto& step) { return step.amount == score; });
  return found == _steps.end() ? nullptr : &*found;
}

ClubPlaneGame::ClubPlaneGame(World& world, std::string id)
    : BasicClubGame(world, std::move(id)), _taskList(world), _scoreList(world) {}

bool ClubPlaneGame::canSweep() const {
  return _everKillBoss &&
         _world.get<Player>().getLevel() >= _world.config().constant("MiniGame_Plane_Sweep_Level").integer();
}

void ClubPlaneGame::synchronize(const Value& data) {
  BasicClubGame::synchronize(data);
  for (const auto& [score, taken] : data["weeklyRewardedScore"].members())
    _weeklyRewardedScore.insert_or_assign(std::string(score), taken.boolean(taken.integer() != 0));
  if (data.has("everKillBoss")) _everKillBoss = true;
  for (const auto& [field, key] : {std::pair(&_dailyTotalScore, "dailyTotalScore"),
                                   {&_dailyHighScore, "dailyHighScore"},
                                   {&_weeklyTotalScore, "weeklyTotalScore"},
                                   {&_weeklyHighScore, "weeklyHighScore"}})
    if (data.contains(key)) *field = static_cast<int>(data[key].integer());
}

void ClubPlaneGame::del(const Value& deleted) {
  BasicClubGame::del(deleted);
  for (const auto& [score, gone] : deleted["weeklyRewardedScore"].members())
    _weeklyRewardedScore.erase(std::string(score));
  for (const auto& [field, key] : {std::pair(&_dailyTotalScore, "dailyTotalScore"),
                                   {&_dailyHighScore, "dailyHighScore"},
                                   {&_weeklyTotalScore, "weeklyTotalScore"},
                                   {&_weeklyHighScore, "weeklyHighScore"}})
    if (deleted.contains(key)) *field = 0;
}

}  // namespace qel
