#pragma once

#include "qel/battle/view/BattleModel.h"

/// What a player may do now, from what the record has told. The battle has the last word; this is how the controls look
/// and what they say when they are tapped in vain.
namespace qel {

enum class WhyNot : std::uint8_t {
  // Go on
  Nothing,
  // The teams are still entering, or a new wave is.
  NotYet,
  Over,
  Folded,
  Dizzy,
  Frozen,
  Hushed,
  Sealed,
  Played,
  Energy,
  Flair,
  // The rival's combo runs.
  TheirScene,
  // The rival has the next word for a moment.
  TheirAnswer,
  // The bar of the own scene has run out; what was played only comes to its end.
  BarOver,
  // After a unique skill.
  OnlyUniques,
  // The fighter has something else to do until this scene is over; others may go on.
  Busy,
  // A tap of now counts, and comes by itself in a moment.
  TooSoon,
  // For a hero, until one of the others has folded.
  NoRoom,
  // The last one is falling.
  NoFoes,
};

/// Of the moment itself: nobody plays before the teams stand, or after the end.
WhyNot whyNotNow(const BattleModel& battle);
/// What the moment says to a card, or to a hero who wants to come.
WhyNot whyNotOpen(const BattleModel& battle, const BattlePlayerModel& player);
/// The player's until the rival begins, which may answer a scene first but often can't. In rounds the own fighters
/// still strike after the preparation.
bool hasTurn(const BattleModel& battle, const BattlePlayerModel& player);
/// Nothing, while somebody with free hands can play; TooSoon, while whoever could is still on the way back.
/// Otherwise all that goes is played.
WhyNot whyNoMore(const BattleModel& battle, const BattlePlayerModel& player);
/// One that goes now or in a moment.
bool hasCardToPlay(const BattleModel& battle, const BattlePlayerModel& player);
/// Once all is paid that was tapped ahead.
double lightLeft(const BattleModel& battle, const BattlePlayerModel& player);
/// Why no further card followed in the scene that has just ended: Dizzy, when whoever has cards left can't play them;
/// Nothing, when one could have.
WhyNot whyNoCardFollowed(const BattleModel& battle, const BattlePlayerModel& player);
int costNow(const BattleRoleModel& role, const BattleRoleModel::Card& card);
WhyNot whyNotCard(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role,
                  const BattleRoleModel::Card& card);
WhyNot whyNotUnique(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role);
/// Of a tap on a card, or on the face that plays the Showpiece, which has no id.
WhyNot whyNotPlay(const BattleModel& battle, const BattlePlayerModel& player, const BattleInput& input);
WhyNot whyNotHero(const BattleModel& battle, const BattlePlayerModel& player);
/// A cell of the player's side is free.
bool hasRoom(const BattleModel& battle, const BattlePlayerModel& player);

/// It goes now, or by itself a moment later: what looks as if it could be played, and is.
bool comes(WhyNot why);
/// Nobody has the word yet, or the rival has it.
bool isTheirs(WhyNot why);

/// Of an operation that the battle refused.
WhyNot whyRefused(std::string_view reason);
/// The text's key: "Battle_Why_Energy".
std::string textOf(WhyNot why, std::string_view about = "Battle_Why_");

/// The recipe that a card of this cost would complete now, or 0.
int recipeWith(const BattlePlayerModel::Combo& combo, int cost);
/// Those that are worth a star on their cards. Two prices in a row nearly always make a recipe, so a star helps to
/// choose only where it isn't on every card: it marks the longest that can be completed now.
std::vector<int> recipesToMark(const BattleModel& battle, const BattlePlayerModel& player);

/// How far the bar has come at that moment, and how a tap would be graded.
double placeOnBar(const BattleModel& battle, const BattlePlayerModel& player, double time);
ComboGrade gradeAt(const BattleModel& battle, const BattlePlayerModel& player, double time);

}  // namespace qel
