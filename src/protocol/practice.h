#pragma once

#include <string>
#include <string_view>

/// What client and server say to each other about rehearsals.
///
///   player.practice.stageMaps {map id: {points {point id:
///     {stars, starIds [met conditions, from 1], passed, firstPassReward,
///      fullStarReward (SPracticeRewardState)}}}}
///
/// A point is open once it has an entry. The server fights a lesson again from the reported inputs and believes nothing
/// else.
namespace qel::protocol::practice {

inline std::string pointPath(std::string_view map, std::string_view point) {
  return "player.practice.stageMaps." + std::string(map) + ".points." + std::string(point);
}

enum Opcode : int {
  kOpenPractice = 10460,       // {}: opens what the player has got to by now
  kEnterPractice = 10461,      // {pointId} -> {logicSeed, dataSeed}
  kFinishPractice = 10462,     // {battle: its logicSeed, resultData} -> {result, stars}
  kGetPracticeReward = 10463,  // {pointId, kind: "firstPassReward" or "fullStarReward"} -> {reward}
  kGetPracticeBest = 10464,    // {pointId} -> {avatar, nickname, value}, or {} while nobody has passed
};

}  // namespace qel::protocol::practice
