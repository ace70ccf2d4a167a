#pragma once

#include <string>

/// The names and numbers for maps of cells that client, server and tables share.
namespace qel {

/// The position of a cell on the floor. x and y go from 1 to 9. Cell (1, 1) is the lowest on the screen; x grows to the
/// upper right, y to the upper left. Requests have the position as one number, the code.
struct GridPos {
  int x = 0, y = 0;
  int code() const { return x * 10 + y; }
  static GridPos of(int code) { return {code / 10, code % 10}; }
  bool operator==(const GridPos&) const = default;
};

namespace GridState {
// The cell is covered, and more than two steps away from any open cell.
inline constexpr int kFog = 0;
// The cell is covered, but near an open cell, or its element shows from afar.
inline constexpr int kShelter = 1;
inline constexpr int kOpen = 2;
// The cell is open, and its element is gone.
inline constexpr int kNone = 50;
}  // namespace GridState

/// The types of elements that lie on cells. Records have them as numbers.
enum class ElementType : int {
  kNoElement = 0,
  kElementKey,
  kElementDoor,
  kElementEnemy,
  // One or more boxes. Opening one may have a price.
  kElementBoxs,
  // A box whose reward the player gets at once.
  kElementOneBox,
  // Heroes of whom one joins the run.
  kElementNpcSel,
  kElementReward,
  // Heals heroes.
  kElementHPRecovery,
  // Heals heroes, too. Only the Moth Map has this type.
  kElementHPRecovery1,
  kElementBuff,
  // Somebody or something with a speech bubble.
  kElementText,
  // Somebody who opens a panel with a question.
  kElementInteractive,
  // Several parties of enemies, of which the player chooses one.
  kElementEnemySel,
  // Heroes who join the run together.
  KElementNpcGroupSel,
  // Heroes of the player, of whom one joins the run.
  KElementNpcCownedSel,
  kElementItem,
  // Several items, of which the player chooses one.
  kElementItemSel,
  KElementLetter,
};
/// The type that the table calls "ENEMY" and so on; kNoElement for an unknown word.
ElementType elementTypeOf(std::string_view word);

/// What a player can do on a map, as requests name it.
namespace ActionType {
// Shows the text or the panel of an element.
inline constexpr const char* kActiveType = "active";
// Removes an element that has nothing more to give: a text that was read, or empty boxes.
inline constexpr const char* kClearElmType = "clearElm";
// Fights enemies automatically: those who attack when their cell is opened, or those of an unfinished fight.
inline constexpr const char* kFightAutoType = "fightAuto";
inline constexpr const char* kFightBeginType = "fightBegin";
inline constexpr const char* kFightFinishType = "fightFinish";
// Asks for what the popup before a fight shows.
inline constexpr const char* kFightInfoType = "fightInfo";
// Goes through the exit.
inline constexpr const char* kFloorUpType = "floorUp";
inline constexpr const char* kNpcJoinType = "npcJoin";
// Opens a covered cell.
inline constexpr const char* kOpenType = "open";
// Chooses an option of a panel.
inline constexpr const char* kOptionSelectType = "optionSelect";
// Takes an element that needs no choice.
inline constexpr const char* kPickType = "pick";
// Chooses one of several items.
inline constexpr const char* kSelectType = "select";
// Accepts or refuses the result of a sweep.
inline constexpr const char* kSweepConfirmType = "sweepConfirm";
inline constexpr const char* kSweepType = "sweep";
inline constexpr const char* kTakeBoxType = "takeBox";
inline constexpr const char* kTakeRewardType = "takeReward";
}  // namespace ActionType

/// Steps of "MythMapEvent" that the server handles itself. All other steps are effects for the client.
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
