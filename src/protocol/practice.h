#pragma once

#include <string>
#include <string_view>

#include "protocol/develop.h"
#include "protocol/fight.h"

/// The messages of client and server about the practice, and the player's data that belongs to it.
///
///   player.practice.stageMaps {map id: {points {point id:
///     {stars, starIds [met conditions, from 1], passed, firstPassReward,
///      fullStarReward (SPracticeRewardState)}}}}
///
/// A lesson is unlocked once its point has an entry there. The server simulates the lesson's battle again from the
/// inputs that the client reports, and trusts nothing else in the report.
namespace qel::protocol::practice {

inline std::string pointPath(std::string_view map, std::string_view point) {
  return "player.practice.stageMaps." + std::string(map) + ".points." + std::string(point);
}

/// Unlocks the lessons whose conditions the player has met since the last time.
inline constexpr Ask<> kOpenPractice{10460};

/// Names a lesson.
struct OneLesson {
  std::string pointId;
  FIELDS(pointId)
};
/// The reply has no playerData, because lessons have heroes of their own.
inline constexpr Ask<OneLesson, BegunFight> kEnterPractice{10461};
struct FinishedLesson {
  // kBattleSideA if the player has won.
  int result = 0;
  int stars = 0;
  FIELDS(result, stars)
};
inline constexpr Ask<FightReport, FinishedLesson> kFinishPractice{10462};

/// Names a reward of a lesson.
struct LessonReward {
  std::string pointId;
  // "firstPassReward" or "fullStarReward"
  std::string kind;
  FIELDS(pointId, kind)
};
inline constexpr Ask<LessonReward, develop::GivenBack> kGetPracticeReward{10463};

/// The player who has passed a lesson in the shortest time; all fields are empty while nobody has passed it.
struct QuickestPlayer {
  // The time in milliseconds.
  std::optional<double> value;
  std::optional<std::string> avatar, nickname;
  FIELDS(value, avatar, nickname)
};
inline constexpr Ask<OneLesson, QuickestPlayer> kGetPracticeBest{10464};

}  // namespace qel::protocol::practice
