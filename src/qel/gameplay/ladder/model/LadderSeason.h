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
  // rank: among the best; 0 for everybody else.
  int order = 1, rank = 0;
  std::int64_t begins = 0, ends = 0;
  // A row of "RTPKRule"
  std::string rule;
  std::string ticket, map;
  // A match whose result the player has not been told.
  std::string unseen;
  // Without an rid until one is found.
  LadderRival rival;
  FIELDS(state, order, rank, begins, ends, rule, ticket, map, unseen, rival)
};

/// How choosing stands, as far as this player may know.
struct LadderChoice {
  int step = 0, pick = 0, left = 0, most = 0, seconds = 0;
  bool ban = false;
  std::vector<std::string> heroes, out, done;
  // By role id
  std::map<std::string, std::vector<std::string>> picks;
  FIELDS(step, pick, left, most, seconds, ban, heroes, out, done, picks)
};

}  // namespace qel
