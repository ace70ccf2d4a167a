#pragma once

#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of the table "StagePoint": a fight of the campaign. BaseStagePoint has the player's progress at this point.
struct StagePointRow {
  static const RowKind kTable;
  std::string id, map, type, pointType, name, stageDesc, pointHead, enemyName;
  int openLevel = 1, combatValue = 0, staminaCost = 0, staminaBack = 0, goldReward = 0, heroExpReward = 0;
  std::vector<std::string> openPoint, nextPoint;
  // `showItem` and `firstKillReward` are rows of "Reward": what each victory may give, and what the first one gives.
  // `mainShowItem` is the item for which players sweep the point.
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
