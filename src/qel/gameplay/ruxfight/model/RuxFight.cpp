/*
 * Keeps the client's copy of a tournament, filled by the sync methods and read through getters.
 * Rounds are keyed by their number as text, and a lookup gives null when there is no entry. The
 * pointers lead into the stored state, so they must not be kept across a later sync.
 */
#include "qel/gameplay/ruxfight/model/RuxFight.h"

#include <algorithm>

#include "common/Fields.h"

namespace qel {

namespace {

template <class T>
const T* at(const std::map<std::string, T>& all, int number) {
  const auto found = all.find(std::to_string(number));
  return found == all.end() ? nullptr : &found->second;
}

}  // namespace

void RuxFight::synchronize(const Value& data) {
  if (data.isMap()) fields::read(data, _state);
}

// Both maps are emptied first, so a team that playerInfo lacks is dropped; anything but a map
// changes nothing.
void RuxFight::syncTeam(const Value& playerInfo) {
  if (!playerInfo.isMap()) return;
  const auto player = readFields<RuxFightPlayer>(playerInfo);
  _state.firstTeam.clear();
  _state.finalTeam.clear();
  for (const auto& [round, team] : player.getFirstTeam()) _state.firstTeam[std::to_string(round)] = team;
  for (const auto& [number, team] : player.getFinalTeam()) _state.finalTeam[std::to_string(number)] = team;
}

// An unknown round is skipped, not added, because getMyAllRound() counts the entries.
void RuxFight::syncRoundBoxState(int round, int state) {
  const auto found = _state.rivals.find(std::to_string(round));
  if (found != _state.rivals.end()) found->second.rewardState = state;
}

void RuxFight::syncWonderfulReport(const Value& data) {
  _wonderful = readFields<std::vector<RuxHighlight>>(data["wonderful"]);
}
void RuxFight::syncWatchTour(const Value& data) { _watched = readFields<std::vector<int>>(data["watched"]); }
void RuxFight::syncFirstSimplifyReport(const Value& data) {
  _reports = readFields<std::vector<RuxFightReport>>(data["reports"]);
}

// Final teams are numbered from 1 again: round 11 is looked up as "1" and round 13 as "3".
const RuxTeam* RuxFight::getTeam(int round) const {
  constexpr int kFirst = RuxFightPlan::kFristMatchMaxRound;
  return round <= kFirst ? at(_state.firstTeam, round) : at(_state.finalTeam, round - kFirst);
}

int RuxFight::getMyAllRound() const { return static_cast<int>(_state.rivals.size()); }

const RuxRival* RuxFight::getRivalInfoByRound(int round) const { return at(_state.rivals, round); }

const RuxFightPlayer* RuxFight::getPlayerFromTopEight(std::string_view rid) const {
  const auto found =
      std::ranges::find_if(_state.topEight, [&](const RuxFightPlayer& player) { return player.rid == rid; });
  return found == _state.topEight.end() ? nullptr : &*found;
}

// Counts boxes for defeats and victories, but neither 0 nor -1: the states 2, 0, -1, 1 give 2.
int RuxFight::getBoxes() const {
  return static_cast<int>(
      std::ranges::count_if(_state.rivals, [](const auto& rival) { return rival.second.rewardState > 0; }));
}

}  // namespace qel
