#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

#include "games/PlayerSkill.h"
#include "qel/gameplay/minigame/model/breakout/BreakoutGame.h"
#include "qel/gameplay/minigame/model/circus/CircusGame.h"
#include "qel/gameplay/minigame/model/plumber/PlumberBoard.h"
#include "qel/gameplay/minigame/model/proposal/ProposalGame.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikGameController.h"

namespace qel {

/// What a simulated player notices in a field full of things. These games show more things at once than hop, so the
/// player reacts more slowly.
class Attention {
 public:
  explicit Attention(const PlayerSkill& skill) : reaction(1.3 * skill.reaction), _overlooked(3.5 * skill.slips) {}
  /// Whether the player overlooks a thing. The answer for each thing stays the same.
  bool overlook(int thing) const {
    const std::uint64_t mixed = (static_cast<std::uint64_t>(thing) + 77) * 0x9E3779B97F4A7C15ull;
    return static_cast<double>(mixed >> 40) / (1 << 24) < _overlooked;
  }
  // Seconds until the player reacts to something new.
  const double reaction;

 private:
  // The share of things that the player overlooks.
  double _overlooked;
};

// Seconds between two looks at the screen.
inline constexpr double kLook = 1.0 / 30;

inline void play(ProposalGame& game, const PlayerSkill& skill, int seed) {
  SkillRandom random(skill, seed);
  const Attention attention(skill);
  double busy = 0;
  for (; !game.isOver(); game.advance(kLook)) {
    if ((busy -= kLook) > 0) continue;
    const ProposalGame::Bubble* best = nullptr;
    const auto worth = [](const ProposalGame::Bubble& b) {
      return b.id == "Bouquet" ? 4 : b.id == "Watch" ? 3 : b.id == "Rose" ? 2 : 1;
    };
    for (const ProposalGame::Bubble& bubble : game.bubbles()) {
      if (bubble.age < attention.reaction || attention.overlook(bubble.number)) continue;
      if (bubble.id == "Cabbage" && !random.chance(skill.slips / 2)) continue;
      if (!best || worth(bubble) > worth(*best)) best = &bubble;
    }
    if (!best) continue;
    game.tap(best->number);
    busy = 0.15 + attention.reaction;
  }
}

/// What a simulated player expects on the street ahead.
class StreetAhead {
 public:
  StreetAhead(const SarvikGameController& game, const Attention& attention) : _game(game) {
    for (const SarvikModelBasic& thing : game.getEnemyList()) {
      const bool seen = thing.x / (SarvikConfig::bgSpeed * game.rate() * 30) > attention.reaction;
      if (thing.isEnemy() && !thing.met && seen && !attention.overlook(thing.number)) _things.push_back(&thing);
    }
  }
  /// Seconds until Sarvik is hurt if he jumps now, or if he doesn't. Adds the enemies that he beats until then to
  /// `beatenCount`.
  double harmAfter(bool jumps, int* beatenCount = nullptr) const {
    constexpr double kStep = 0.05, kHorizon = 1.1;
    SarvikPlayer he = _game.getPlayer();
    if (jumps) he.createJumpAnim();
    std::vector<bool> beaten(_things.size());
    for (double time = 0; time < kHorizon; time += kStep, he.step(kStep)) {
      const bool flies = he.getState() == SarvikModelState::kJump;
      for (std::size_t i = 0; i < _things.size(); ++i) {
        if (beaten[i] || !boxAfter(*_things[i], time).touches(he.getBoundingBox())) continue;
        if (!flies || _things[i]->type == SarvikModelType::kEnemyEave) return time;
        beaten[i] = true;
        if (beatenCount) ++*beatenCount;
      }
    }
    return kHorizon;
  }

 private:
  GameBox boxAfter(const SarvikModelBasic& thing, double time) const {
    GameBox box = thing.getBoundingBox();
    const bool runs = thing.type == SarvikModelType::kEnemyNinja;
    box.x += (runs ? SarvikConfig::ninjaSpeed : SarvikConfig::bgSpeed) * _game.rate() * 30 * time;
    if (thing.type != SarvikModelType::kWolf) return box;
    double y = thing.y + (thing.isLeft ? 1 : -1) * 18 * 0.6 * 30 * time;
    if (y > kFieldHeight) y = 2 * kFieldHeight - y;
    box.y += std::abs(y) - thing.y;
    return box;
  }

  const SarvikGameController& _game;
  std::vector<const SarvikModelBasic*> _things;
};

inline void play(SarvikGameController& game, const PlayerSkill& skill, int seed) {
  SkillRandom random(skill, seed);
  const Attention attention(skill);
  double busy = 0;
  for (; !game.isOver(); game.advance(kLook)) {
    if ((busy -= kLook) > 0 || game.getPlayer().getState() != SarvikModelState::kRun) continue;
    const StreetAhead street(game, attention);
    int beatenCount = 0;
    const double stays = street.harmAfter(false), jumps = street.harmAfter(true, &beatenCount);
    if (stays > 0.3 ? beatenCount == 0 || jumps < 1 : jumps <= stays) continue;
    game.advance(std::abs(random.late()));
    game.tap();
    busy = attention.reaction / 2;
  }
}

inline void play(BreakoutGame& game, const PlayerSkill& skill, int seed) {
  SkillRandom random(skill, seed);
  const Attention attention(skill);
  double busy = 0;
  for (; !game.isOver(); game.advance(kLook)) {
    if ((busy -= kLook) > 0 || !game.role().isInPicture()) continue;
    // How many enemies a card would reach on a road; road 0 means all roads.
    const auto inReach = [&](int road) {
      int found = 0;
      for (const BreakoutGame::Foe& foe : game.foes()) {
        const double ahead = foe.x - game.role().x();
        found += (road == 0 || foe.road == road) && ahead > -10 && ahead < 210 && !attention.overlook(foe.number);
      }
      return found;
    };
    // Seconds until an enemy comes along this road.
    const auto quiet = [&](int road) {
      double least = 9;
      for (const BreakoutGame::Foe& foe : game.foes()) {
        const double ahead = foe.x - game.role().x();
        if (foe.road == road && ahead > -38 && !attention.overlook(foe.number))
          least = std::min(least, std::max(0.0, ahead - 38) / foe.speed);
      }
      return least;
    };
    const int road = game.role().getRoad();
    const auto best = [&](auto worth) {
      int found = road;
      for (int other = 1; other <= 3; ++other)
        if (worth(other) > worth(found)) found = other;
      return found;
    };
    const int full = best(inReach);
    // Hitting two enemies gives the card's energy back. Hitting one is worth it only with much energy.
    const bool rich = game.getEnergy() >= 3;
    busy = attention.reaction * 0.9 + std::abs(random.late());
    if (game.canUse(1) && inReach(0) >= (rich ? 2 : 3)) {
      game.useCard(1);
    } else if (game.canUse(0) && inReach(full) >= (rich ? 1 : 2)) {
      game.changeRoad(full);
      game.useCard(0);
    } else if (quiet(road) < 0.3 + attention.reaction / 3) {
      game.changeRoad(best(quiet));
    } else {
      busy = 0;
    }
  }
}

inline void play(CircusGame& game, const PlayerSkill& skill, int seed) {
  SkillRandom random(skill, seed);
  const Attention attention(skill);
  double error = random.late();
  for (; !game.isOver(); game.advance(1.0 / 60)) {
    if (game.role().getCurRoleState() != "runing") continue;
    for (const FireRingBigEnemy& thing : game.obstacles()) {
      const double time = (thing.meetingX - game.role().getPositionX()) / 255;
      if (time < 0.2 || time > 0.5 + error || attention.overlook(thing.number)) continue;
      game.tap();
      error = random.late();
      break;
    }
  }
}

/// Lays pipes that fit at the end of the water, and all others far away from it.
inline void play(PlumberBoard& game, const PlayerSkill& skill, int seed) {
  SkillRandom random(skill, seed);
  const Attention attention(skill);
  using Square = PlumberBoard::Square;
  while (!game.isOver()) {
    game.advance(1.2 + 2 * attention.reaction);
    if (game.isStuck()) game.finish();
    const std::string& code = game.nextPipe().code;
    const char to = game.headDirection();
    const char opening = to == 'u' ? 'd' : to == 'd' ? 'u' : to == 'l' ? 'r' : 'l';
    const Square head = game.head();
    const Square next{head.column + (to == 'r') - (to == 'l'), head.row + (to == 'u') - (to == 'd')};
    const auto out = [&](const Square& from, char way) {
      return Square{from.column + (way == 'r') - (way == 'l'), from.row + (way == 'u') - (way == 'd')};
    };
    const std::size_t in = code.find(opening);
    const char leaves = code == "fd" ? to : in == std::string::npos ? 0 : code[1 - in];
    const bool fits = leaves && PlumberBoard::isInside(next) && game.at(next).isEmpty();
    const Square after = out(next, leaves);
    const bool leadsOn =
        fits && PlumberBoard::isInside(after) && (game.at(after).isEmpty() || game.at(after).isCross());
    if (leadsOn || (fits && random.chance(3 * skill.slips))) {
      game.layPipe(next);
      continue;
    }
    // The free square farthest from the water.
    Square far;
    double most = -1;
    for (int column = 1; column <= PlumberBoard::kColumns; ++column)
      for (int row = 1; row <= PlumberBoard::kRows; ++row) {
        const double away = std::hypot(column - next.column, row - next.row);
        if (game.at({column, row}).isEmpty() && away > most) far = {column, row}, most = away;
      }
    if (most > 0) game.layPipe(far);
  }
}

}  // namespace qel
