#pragma once

#include "qel/battle/view/BattleModel.h"

/// What a player may do now, as far as the record tells. Cards, portraits and texts follow these answers; the battle
/// itself may still refuse an operation.
namespace qel {

enum class WhyNot : std::uint8_t {
  // Nothing keeps the player from playing.
  Nothing,
  // The teams are still entering, or a new wave is.
  NotYet,
  Over,
  // The fighter has fallen.
  Fallen,
  // The fighter is dazed.
  Dazed,
  Frozen,
  // The fighter is silenced: it can play cards, but no unique skill.
  Silenced,
  // The card is sealed by a buff.
  Sealed,
  // The card has been played.
  Played,
  // Too little energy for the card, or for an interruption.
  Energy,
  // Too little rage for the unique skill.
  Rage,
  // The fighter has no unique skill in this battle.
  NoUnique,
  // The rival's combo runs.
  RivalsCombo,
  // For a moment after the player's combo only the rival may begin the next one.
  RivalFirst,
  // The time to continue the own combo is over; only skills that run already go on.
  BarOver,
  // The combo has a unique skill, after which no card can follow.
  OnlyUniques,
  // The fighter is busy with a skill until the combo's time is over. Other fighters may go on.
  Busy,
  // Not possible yet, but a tap counts and is carried out by itself in a moment.
  TooSoon,
  // The stage holds no more, so no hero can come until an own fighter has fallen.
  NoRoom,
  // No enemy is left to aim at: the last one is falling.
  NoFoes,
};

/// Only what keeps everybody from playing: the teams or a new wave are still entering, or the battle is over.
WhyNot whyNotNow(const BattleModel& battle);
/// What keeps the player from playing any card and calling any hero now.
WhyNot whyNotOpen(const BattleModel& battle, const BattlePlayerModel& player);
/// Whether it is the player's turn. After the own combo it stays so until the rival begins, or nothing is left to play.
/// In turn-based battles it lasts as long as BattleModel::turn says.
bool hasTurn(const BattleModel& battle, const BattlePlayerModel& player);
/// Nothing: a fighter can play now. TooSoon: a fighter can, as soon as its running skill is over. Played: nobody has
/// anything left to play.
WhyNot whyNoMore(const BattleModel& battle, const BattlePlayerModel& player);
/// Whether a card can be played now or in a moment.
bool hasCardToPlay(const BattleModel& battle, const BattlePlayerModel& player);
/// The player's energy, 1000 a point, less what all tapped cards will cost that are still to be played.
double energyLeft(const BattleModel& battle, const BattlePlayerModel& player);
/// Why the player's last combo had no further card: Dazed if those who have cards left can't play them, Nothing if a
/// card could have been played.
WhyNot whyNoCardFollowed(const BattleModel& battle, const BattlePlayerModel& player);
/// What the card costs now, in points of energy. Some buffs make cards more expensive.
int costNow(const BattleRoleModel& role, const BattleRoleModel::Card& card);
WhyNot whyNotCard(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role,
                  const BattleRoleModel::Card& card);
WhyNot whyNotUnique(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role);
/// Why a tap on a card can't be carried out, or with an empty `input.id` a tap on the portrait that plays the unique
/// skill.
WhyNot whyNotPlay(const BattleModel& battle, const BattlePlayerModel& player, const BattleInput& input);
WhyNot whyNotHero(const BattleModel& battle, const BattlePlayerModel& player);
/// The most fighters of a player who have a place for their cards. A mode with a bench and nine cells lets no more onto
/// the stage, by its FightersCapacity.
constexpr int kMostPanels = 6;
/// Whether another fighter of the player has a free cell, and a place for its cards.
bool hasRoom(const BattleModel& battle, const BattlePlayerModel& player);

/// True for Nothing and TooSoon: a tap is carried out now, or by itself in a moment.
bool isPlayable(WhyNot why);
/// True for the reasons that are over when the player's turn comes: NotYet, RivalsCombo and RivalFirst.
bool isOverInOwnTurn(WhyNot why);

/// Translates the reason for which the battle has refused an operation.
WhyNot whyRefused(std::string_view reason);
/// The text's key: "Battle_Why_Energy".
std::string textOf(WhyNot why, std::string_view about = "Battle_Why_");

/// The recipe that a card of this cost would complete now, or 0.
int recipeWith(const BattlePlayerModel::Combo& combo, int cost);
/// The recipes whose cards get a star: the longest ones that a card can complete now. None if every playable card would
/// get one, because that helps nobody to choose.
std::vector<int> recipesToMark(const BattleModel& battle, const BattlePlayerModel& player);

/// Milliseconds that the combo bar has run at that time, and the grade that a tap would get. While
/// BattleModel::barWaits, the bar stops in its perfect zone.
double placeOnBar(const BattleModel& battle, const BattlePlayerModel& player, double time);
ComboGrade gradeAt(const BattleModel& battle, const BattlePlayerModel& player, double time);

}  // namespace qel
