#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdlib>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>

#include "common/Fields.h"

namespace qel {

/// The two sides. A battle's result is the side that has won, or kBattleDraw.
inline constexpr int kBattleSideA = 1;
inline constexpr int kBattleSideB = -1;
inline constexpr int kBattleDraw = 0;
constexpr int opposeBattleSide(int side) { return -side; }

// How many cells each side of the field has: 6 in two rows or 9 in three.
inline constexpr int kBFCapacity6 = 6;
inline constexpr int kBFCapacity9 = 9;

/// The ways in which a fighter acts. The first six have attributes of their own (FightAttributes).
enum class SkillKind : std::uint8_t { Regular, Unique, Debut, Card1, Card2, Card3, Passive };
inline constexpr int kActiveSkillKinds = 6;
inline constexpr std::array<const char*, 7> kSkillKindNames{"regular", "unique", "debut",  "card1",
                                                            "card2",   "card3",  "passive"};
constexpr const char* skillKindName(SkillKind kind) { return kSkillKindNames[static_cast<std::size_t>(kind)]; }
std::optional<SkillKind> skillKindOf(std::string_view name);
constexpr bool isCardSkill(SkillKind kind) { return kind >= SkillKind::Card1 && kind <= SkillKind::Card3; }
constexpr SkillKind cardKind(int place) {
  return static_cast<SkillKind>(static_cast<int>(SkillKind::Card1) + place - 1);
}

/// States that buffs put on a fighter. A state ends when the last buff that gives it has gone.
enum class Status : std::uint8_t {
  // Protectors keep harmful buffs off.
  Protege,
  // Keeps harmful buffs off teammates with Protege.
  Protector,
  // The fighter's buffs reach enemies in spite of protectors.
  IgnoreProtect,
  // The fighter revives after its death.
  Revivable,
  // One of the fighter's cards can't be played.
  CardSealed,
  // Can use neither cards, unique skill nor regular attack.
  Dazed,
  // Can't act, like Dazed.
  Frozen,
  // Can't use the unique skill.
  Silent,
  // Cards cost a point more.
  Numbed,
  Burning,
  Bleeding,
  Poisoned,
  // Takes no damage.
  DamageImmunity,
  Count,
};
/// "kBEDazed": the name in records.
const char* statusName(Status status);
std::optional<Status> statusOf(std::string_view name);

/// A card is InUse once it is paid, and Used when its skill starts.
enum class CardStatus : std::uint8_t { Normal, InUse, Used };

/// How well a card was timed within a combo.
enum class ComboGrade : std::uint8_t { None, Bad, Good, Perfect };
const char* comboGradeName(ComboGrade grade);
ComboGrade comboGradeOf(std::string_view name);

/// A place on the field. Rank 1 is the row at the centre line; each of the lanes 1 to 3 runs from there to the back.
/// Skills shift positions by parts of a rank or a lane.
struct BattlePosition {
  int side = 0;
  double rank = 0;
  double lane = 0;

  static BattlePosition ofCell(int side, int cell) {
    return {side, static_cast<double>((cell - 1) / 3 + 1), static_cast<double>((cell - 1) % 3 + 1)};
  }
  BattlePosition shifted(double ranks, double lanes) const { return {side, rank + ranks, lane + lanes}; }
  FIELDS(side, rank, lane)
};

/// The number of one run of a skill within a battle, which counts from 1. Records carry it in all events that the run
/// causes; 0 is none.
using RunId = int;

/// Why the battle refuses an operation: one of these words, which live fights send as they are. No other compiles.
struct BattleRefusal {
  static constexpr std::string_view kAll[] = {
      "ActorIsBusy",       "ActorIsDazed",    "ActorIsDying",     "ActorIsFrozen",
      "ActorIsSilent",     "AlreadyBroken",   "AlreadyFinished",  "CanNotBeInterrupted",
      "CardNotAvailable",  "CardSealed",      "CellNotAvailable", "ComputerPlayer",
      "CoolingDown",       "EnergyNotEnough", "GuideHolds",       "LevelTooLow",
      "Limited",           "NoChances",       "NoEnoughCells",    "NoMatchedActor",
      "NoMatchedCard",     "NoMoreCards",     "NoPrimaryTarget",  "NoResponder",
      "NoUniqueSkill",     "NotStarted",      "NotYourTurn",      "OpDisabled",
      "PlayerIsOperating", "RageNotEnough",   "RivalFirst",       "SpawnFailed",
      "TooEarly",          "TooLate",         "UnknownPlayer"};
  consteval BattleRefusal(const char* word) : reason(word) {
    if (std::ranges::find(kAll, word) == std::end(kAll)) throw "There is no such reason";
  }
  const char* reason;
};

/// Answer of an operation: done, or the reason why not.
struct Outcome {
  const char* reason = nullptr;
  constexpr explicit operator bool() const { return !reason; }
};
inline constexpr Outcome kDone{};
constexpr Outcome refused(BattleRefusal why) { return {why.reason}; }

}  // namespace qel
