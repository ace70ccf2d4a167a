#pragma once

#include <string>
#include <string_view>

#include "protocol/develop.h"
#include "protocol/fight.h"

/// What client and server say to each other about rehearsals.
///
///   player.practice.stageMaps {map id: {points {point id:
///     {stars, starIds [met conditions, from 1], passed, firstPassReward,
///      fullStarReward (SPracticeRewardState)}}}}
///
/// A point is open once it has an entry. The server plays a lesson again from the inputs that the client reports, and
/// trusts nothing else in the report.
namespace qel::protocol::practice {

inline std::string pointPath(std::string_view map, std::string_view point) {
  return "player.practice.stageMaps." + std::string(map) + ".points." + std::string(point);
}

/// Opens the points that the player has reached since the last time.
inline constexpr Ask<> kOpenPractice{10460};

struct OneLesson {
  std::string pointId;
  FIELDS(pointId)
};
/// The reply has no playerData, because lessons have heroes of their own.
inline constexpr Ask<OneLesson, BegunFight> kEnterPractice{10461};
struct FinishedLesson {
  // kBattleSideA when it was won.
  int result = 0;
  int stars = 0;
  FIELDS(result, stars)
};
inline constexpr Ask<FightReport, FinishedLesson> kFinishPractice{10462};

struct LessonReward {
  std::string pointId;
  // "firstPassReward" or "fullStarReward"
  std::string kind;
  FIELDS(pointId, kind)
};
inline constexpr Ask<LessonReward, develop::GivenBack> kGetPracticeReward{10463};

/// The player who has passed the lesson in the shortest time; empty while nobody has.
struct QuickestPlayer {
  // The time in ms.
  std::optional<double> value;
  std::optional<std::string> avatar, nickname;
  FIELDS(value, avatar, nickname)
};
inline constexpr Ask<OneLesson, QuickestPlayer> kGetPracticeBest{10464};

}  // namespace qel::protocol::practice
