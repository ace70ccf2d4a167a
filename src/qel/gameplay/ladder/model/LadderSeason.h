#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/ladder/model/LadderGrade.h"

namespace qel {

enum class LadderPlayerStatus : int { kIdle, kMatching, kMatched, kPicking, kTeamUp, kFighting };

struct LadderRival {
  std::string rid, nickname, headImg, headFrame;
  int level = 1, grade = 1;
  FIELDS(rid, nickname, headImg, headFrame, level, grade)
};

/// The season as the server last told of it, and the match that the player is in.
struct LadderSeason {
  LadderPlayerStatus state = LadderPlayerStatus::kIdle;
  // `order` is the number of the season. `rank` is the place among the best players, 0 for all others.
  int order = 1, rank = 0;
  std::int64_t begins = 0, ends = 0;
  // A row of "RTPKRule"
  std::string rule;
  std::string ticket, map;
  // The ticket of a match whose result the player has not seen; "" for none.
  std::string unseen;
  // The rival has no rid until one is found.
  LadderRival rival;
  FIELDS(state, order, rank, begins, ends, rule, ticket, map, unseen, rival)
};

/// How far choosing heroes has come, as far as this player may know.
struct LadderChoice {
  // `pick` heroes are chosen in this step, and `left` of them are still missing. `most` is the number for the whole
  // match. `seconds` is the length of the step.
  int step = 0, pick = 0, left = 0, most = 0, seconds = 0;
  // In this step heroes are banned, not chosen.
  bool ban = false;
  // `out` are the banned heroes, `done` the role ids of players who have finished the step.
  std::vector<std::string> heroes, out, done;
  // Each player's heroes by his role id.
  std::map<std::string, std::vector<std::string>> picks;
  FIELDS(step, pick, left, most, seconds, ban, heroes, out, done, picks)
};

}  // namespace qel
