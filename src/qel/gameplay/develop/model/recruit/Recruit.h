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

/// Recruiting: pools that heroes, Snippets and equipment are drawn from.
///
/// Nobody waits for ever: after so many draws without a rare hero the next one is rare ("Guarantee"), and new as long
/// as the player lacks one. Draws of all pools with one "Counter" count together.
class Recruit {
 public:
  explicit Recruit(World& world) : _world(world) {}

  /// A row of "DrawPool"; null for an unknown one.
  RowOf<"DrawPool"> pool(std::string_view poolId) const;
  int timesOfDraw(std::string_view poolId) const { return pool(poolId)["Times"].asInt(1); }

  /// What the next draw costs: nothing while one is free; else Invitations as far as they go, unless the player saves
  /// them, then the pool's currency.
  GrowthStep price(std::string_view poolId, bool savesCoupons = false) const;
  /// Server ms at which the next free draw comes; 0 when there is one now or never.
  std::int64_t nextFreeTime(std::string_view poolId) const;
  bool isFree(std::string_view poolId) const;
  /// Of pools that are free a few times every day: how often they still are.
  int freeDrawsLeft(std::string_view poolId) const;
  int freeDrawsADay(std::string_view poolId) const;

  /// Within so many draws comes a hero of this rarity, or a rarer one; 0 draws where a pool promises nothing.
  struct Promise {
    int rarity = 0;
    int draws = 0;
    // The player has everybody who could come, so it will be Snippets.
    bool onlySnippets = false;
  };
  Promise nextPromise(std::string_view poolId) const;
  /// In how many draws a rule of "Guarantee" holds at the latest. `counts` are those of its pool's counter.
  static int drawsUntil(const Value& rule, const Value& counts);

  /// Draws of the week that count towards the boxes.
  int boxTimes() const;
  struct Box {
    int times = 0;
    RecruitBoxState state = RecruitBoxState::kCannotReceive;
    // Entries as tables write them.
    const Value* rewards = nullptr;
  };
  std::vector<Box> boxes() const;
  bool hasRedPoint() const;
  /// When the week of the boxes ends, in seconds.
  std::int64_t nextBoxReset() const;

  /// Whatever was drawn last. Each draw has a higher number than the one before; 0 before the first.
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
    // Of an item
    std::string code;
    std::int64_t amount = 1;
    double chance = 0;
  };
  std::vector<Chance> chances(std::string_view poolId) const;

  /// Draws once. `counts` tell for how many draws each rarity has been waited for ("13": 4), and go on from call to
  /// call. The very first draw of a pool may be fixed. The answer is a reward entry. Give it before the next draw,
  /// which goes by whom the player has.
  Value draw(std::string_view poolId, Value& counts, bool firstEver) const;

 private:
  const Value& known() const;
  std::string randomHero(int rarity) const;
  /// Without those whom the play will bring anyway: they would be worth no more than Snippets then.
  std::vector<std::string> heroesToCall(int rarity) const;
  std::vector<std::string> missingHeroes(int rarity) const;
  /// One whom the player lacks, while there is one.
  std::string promisedHero(int rarity) const;
  /// Who has to come now by the rules of "Guarantee", or "". Somebody known doesn't end the wait for somebody new:
  /// where both would end with the next draw, the known one comes a draw early.
  std::string owedHero(const Value& rules, const Value& counts) const;
  /// Whoever comes ends the wait for the own rarity and for all lower ones. Somebody known leaves Snippets, and ends no
  /// wait for somebody new: only one for that very hero, or for a rarity of which the player lacks nobody.
  void endWaits(const Value& rules, const std::string& heroId, Value& counts) const;
  World& _world;
};

}  // namespace qel
