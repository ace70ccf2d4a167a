#pragma once

#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of "StagePoint": a fight of the campaign. Where the player stands in it, BaseStagePoint knows.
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
  // What stands beside it on the map.
  Value element;
  // Of a point that is a game.
  Value pointGameConfig;
  COLUMNS(id, map, type, pointType, name, stageDesc, pointHead, enemyName, openLevel, combatValue, staminaCost,
          staminaBack, goldReward, heroExpReward, openPoint, nextPoint, showItem, firstKillReward, mainShowItem, banner,
          background, pointBubble, stagePrompt, stageGuide, stageBattleConfig, battleMatrix, buttonNextPoint,
          newBeeTips, battleStory, storyLink, loadingBorad, stageArmy, aiRules, playerAiRules, victoryConditions,
          starCondition, powPunish, playPowPunish, openEvent, mapPlace, element, pointGameConfig)
};

}  // namespace qel
