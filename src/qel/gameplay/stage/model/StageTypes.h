#pragma once

#include <string_view>

namespace qel {

/// The kinds of campaign, as tables write them. Players read The Play, Gala, Storm Night and Road Show.
struct StageType {
  static constexpr std::string_view kNormal = "NORMAL";
  static constexpr std::string_view kMain = kNormal;
  static constexpr std::string_view kElite = "ELITE";
  static constexpr std::string_view kHard = "HARD";
  static constexpr std::string_view kAdventure = "ADVENTURE";
};

/// The table that holds the maps of a kind.
constexpr std::string_view mapTableOf(std::string_view stageType) {
  return stageType == StageType::kHard ? "StageHardMap" : "StageMap";
}

/// Which reward box a popup shows.
enum class StageBoxType { kPointBox = 1, kMapBox = 2, kRunBox = 3 };

enum class StageBoxState { kCannotReceive = -1, kCanReceive = 0, kHasReceived = 1 };

/// The kinds of boxes and questions beside a point on the map.
struct StageElementType {
  static constexpr std::string_view kBox = "BOX";
  static constexpr std::string_view kBoxHop = "BOX_HOP";
  static constexpr std::string_view kBoxRun = "BOX_RUN";
  static constexpr std::string_view kBoxTimes = "BOX_TIMES";
  static constexpr std::string_view kBoxTrap = "BOX_TRAP";
  static constexpr std::string_view kQuestion = "QUESTION";
  static constexpr std::string_view kSkel = "SKEL";
};

}  // namespace qel
