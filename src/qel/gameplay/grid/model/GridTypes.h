#pragma once

#include <string>

/// The names and numbers for maps of cells that client, server and tables share.
namespace qel {

/// The position of a cell, with x and y from 1 to 9. (1, 1) lies nearest, x leads up and to the right, y up and to the
/// left. Requests have it as one number, the code.
struct GridPos {
  int x = 0, y = 0;
  int code() const { return x * 10 + y; }
  static GridPos of(int code) { return {code / 10, code % 10}; }
  bool operator==(const GridPos&) const = default;
};

namespace GridState {
// The cell is covered, and too far away to see whether it has an element.
inline constexpr int kFog = 0;
// The cell is covered, but out of the fog.
inline constexpr int kShelter = 1;
inline constexpr int kOpen = 2;
// The cell is open, and its element is gone.
inline constexpr int kNone = 50;
}  // namespace GridState

/// What can lie on a cell, with the server's numbers.
enum class ElementType : int {
  kNoElement = 0,
  kElementKey,
  kElementDoor,
  kElementEnemy,
  kElementBoxs,
  kElementOneBox,
  kElementNpcSel,
  kElementReward,
  kElementHPRecovery,
  kElementHPRecovery1,
  kElementBuff,
  kElementText,
  kElementInteractive,
  kElementEnemySel,
  KElementNpcGroupSel,
  KElementNpcCownedSel,
  kElementItem,
  kElementItemSel,
  KElementLetter,
};
/// The type that the table calls "ENEMY" and so on; kNoElement for an unknown word.
ElementType elementTypeOf(std::string_view word);

/// What a player can do on a map, as requests name it.
namespace ActionType {
inline constexpr const char* kActiveType = "active";
inline constexpr const char* kClearElmType = "clearElm";
inline constexpr const char* kFightAutoType = "fightAuto";
inline constexpr const char* kFightBeginType = "fightBegin";
inline constexpr const char* kFightFinishType = "fightFinish";
inline constexpr const char* kFightInfoType = "fightInfo";
inline constexpr const char* kFloorUpType = "floorUp";
inline constexpr const char* kNpcJoinType = "npcJoin";
inline constexpr const char* kOpenType = "open";
inline constexpr const char* kOptionSelectType = "optionSelect";
inline constexpr const char* kPickType = "pick";
inline constexpr const char* kSelectType = "select";
inline constexpr const char* kSweepConfirmType = "sweepConfirm";
inline constexpr const char* kSweepType = "sweep";
inline constexpr const char* kTakeBoxType = "takeBox";
inline constexpr const char* kTakeRewardType = "takeReward";
}  // namespace ActionType

/// Steps of "MythMapEvent" that are not effects for the client: the server handles them itself.
namespace EventStep {
inline constexpr const char* kBuyBuff = "BUYBUFF";
inline constexpr const char* kPanelOption = "PANELOPTION";
inline constexpr const char* kPanelReward = "PANELREWARD";
inline constexpr const char* kRemoveSelf = "REMOVESELF";
}  // namespace EventStep

/// The effects that the server sends, for the client to show one after another.
namespace MythEffectType {
inline constexpr const char* kAddBuff = "ADDBUFF";
inline constexpr const char* kAddHero = "ADDHERO";
inline constexpr const char* kAutoBattle = "AUTOBATTLE";
inline constexpr const char* kBattle = "BATTLE";
inline constexpr const char* kBubble = "BUBBLE";
inline constexpr const char* kChangeAnger = "CHANGEANGER";
inline constexpr const char* kChangeHp = "CHANGEHP";
inline constexpr const char* kConditionFail = "CONDFAIL";
inline constexpr const char* kCostFail = "COSTFAIL";
inline constexpr const char* kFloorClear = "FLOOR_CLEAR";
inline constexpr const char* kGetItem = "ITEM";
inline constexpr const char* kPerfectKill = "PERFECT_KILL";
inline constexpr const char* kPlot = "PLOT";
inline constexpr const char* kPopUp = "POPUPRANEL";
inline constexpr const char* kReward = "REWARD";
inline constexpr const char* kShare = "SHARE";
inline constexpr const char* kStory = "STORY";
inline constexpr const char* kSubHero = "SUBHERO";
inline constexpr const char* kTip = "TIPS";
}  // namespace MythEffectType

}  // namespace qel
