#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

enum class RecruitBoxState { kCannotReceive = 0, kCanReceive = 1, kHasReceived = 2 };

/// Recruiting: pools from which heroes, hero pieces and equipment pieces are drawn.
///
/// Column "Guarantee" ends long waits: after so many draws without a rare hero the next one is rare, and new as long as
/// the player lacks one. Pools with the same "Counter" count their draws together.
class Recruit {
 public:
  explicit Recruit(World& world) : _world(world) {}

  /// A row of "DrawPool"; null for an unknown id.
  RowOf<"DrawPool"> pool(std::string_view poolId) const;
  /// How many draws the pool makes at once.
  int timesOfDraw(std::string_view poolId) const { return pool(poolId)["Times"].asInt(1); }

  /// The price of the next draw: nothing while one is free; else coupons as far as they go, unless `savesCoupons`, and
  /// the pool's currency for the rest.
  GrowthStep price(std::string_view poolId, bool savesCoupons = false) const;
  /// Server ms at which the next free draw comes; 0 when there is one now or never.
  std::int64_t nextFreeTime(std::string_view poolId) const;
  bool isFree(std::string_view poolId) const;
  /// For pools with free draws every day: how many are left today.
  int freeDrawsLeft(std::string_view poolId) const;
  int freeDrawsADay(std::string_view poolId) const;

  /// Within `draws` draws comes a hero of this rarity, or a rarer one. 0 draws for a pool without a guarantee.
  struct NextGuarantee {
    int rarity = 0;
    int draws = 0;
    // The player owns all heroes that could come, so there will only be pieces.
    bool onlyPieces = false;
    // The one hero for whom the pool is made, or "".
    std::string hero;
  };
  /// The hero whom the pool names; in a pool that names none, what is sure to come first.
  NextGuarantee nextGuarantee(std::string_view poolId) const;

  /// Draws of the week that count towards the boxes.
  int boxTimes() const;
  struct Box {
    // How many draws open the box.
    int times = 0;
    RecruitBoxState state = RecruitBoxState::kCannotReceive;
    // The reward entries, as tables write them.
    const Value* rewards = nullptr;
  };
  std::vector<Box> boxes() const;
  bool hasRedPoint() const;
  /// When the week of the boxes ends, in server seconds.
  std::int64_t nextBoxReset() const;

  /// The result of the last draw. Each draw has a higher `serial` than the one before; 0 before the first.
  struct LastDraw {
    std::int64_t serial = 0;
    std::string poolId;
    Rewards rewards;
    FIELDS(serial, poolId, rewards)
  };
  LastDraw lastDraw() const;

  /// What one draw may bring, with its chance from 0 to 1: the likeliest last.
  struct Chance {
    // HERO, PIECE, EQUIP_PIECE or ITEM.
    std::string kind;
    int rarity = 0;
    // The id of an item, or of a hero that the pool names; else "".
    std::string code;
    std::int64_t amount = 1;
    double chance = 0;
  };
  std::vector<Chance> chances(std::string_view poolId) const;

  /// Draws once and returns a reward entry. Give the reward before the next draw, which depends on the heroes that the
  /// player owns. `counts` tells for how many draws each rarity has been waited for ({"13": 4}); each call updates it.
  /// `firstEver`: the player's first draw from the pool, which may be fixed.
  Value draw(std::string_view poolId, Value& counts, bool firstEver) const;

 private:
  /// The player's "drawInfo": see protocol/develop.h.
  const Value& drawInfo() const;
  std::string randomHero(int rarity) const;
  /// The heroes of a rarity, without those that the main stages will still bring: a hero that came twice would be worth
  /// only pieces.
  std::vector<std::string> drawableHeroes(int rarity) const;
  std::vector<std::string> missingHeroes(int rarity) const;
  /// A hero that the player lacks, as long as there is one of this rarity; then one who still lacks stars.
  std::string randomNewHero(int rarity) const;
  /// Whether the player owns all heroes whom a rule of "Guarantee" could bring.
  bool hasAllOf(const Value& rule) const;
  /// The rule of "Guarantee" whose hero has to come with this draw, 1 for the next one, or null. `counts`: for how many
  /// draws each rarity has been waited for until now. A hero that the player owns doesn't end the wait for a new one,
  /// so when both are due with the draw after this one, the owned hero comes one draw early.
  const Value* dueRule(const Value& rules, const Value& counts, int draws) const;
  /// Sets counts of draws back to 0 after a draw has brought a hero: those that wait for his rarity or for a lower one.
  /// If the player owned the hero already, only two kinds are set back: those that wait for this very hero, and those
  /// for rarities of which the player owns all heroes.
  void resetDrawCounts(const Value& rules, const std::string& heroId, Value& counts) const;
  World& _world;
};

}  // namespace qel
