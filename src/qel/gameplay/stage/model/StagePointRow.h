#pragma once

#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of "StagePoint": a fight of the campaign. BaseStagePoint has the player's progress there.
struct StagePointRow {
  static const RowKind kTable;
  std::string id, map, type, pointType, name, stageDesc, pointHead, enemyName;
  int openLevel = 1, combatValue = 0, staminaCost = 0, staminaBack = 0, goldReward = 0, heroExpReward = 0;
  std::vector<std::string> openPoint, nextPoint;
  // Rows of "Reward": what each win may bring, and what the first one brings.
  std::string showItem, firstKillReward, mainShowItem;
  std::string banner, background, pointBubble, stagePrompt, stageGuide, stageBattleConfig, battleMatrix;
  int buttonNextPoint = 0, newBeeTips = 0;
  Value battleStory, storyLink, loadingBorad, stageArmy, aiRules, playerAiRules, victoryConditions, starCondition,
      powPunish, playPowPunish, openEvent, mapPlace;
  // The box or question beside the point on the map.
  Value element;
  // Only for points that are minigames.
  Value pointGameConfig;
  COLUMNS(id, map, type, pointType, name, stageDesc, pointHead, enemyName, openLevel, combatValue, staminaCost,
          staminaBack, goldReward, heroExpReward, openPoint, nextPoint, showItem, firstKillReward, mainShowItem, banner,
          background, pointBubble, stagePrompt, stageGuide, stageBattleConfig, battleMatrix, buttonNextPoint,
          newBeeTips, battleStory, storyLink, loadingBorad, stageArmy, aiRules, playerAiRules, victoryConditions,
          starCondition, powPunish, playPowPunish, openEvent, mapPlace, element, pointGameConfig)
};

}  // namespace qel
