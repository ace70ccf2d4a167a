#pragma once

namespace qel {

class Run;
class Unit;

/// Selza's ginger fizz: one of five random short buffs for its drinker. 2 draws. Her own is stronger with her effect
/// strength.
void drinkFizz(Run& run);
void serveFizz(Run& run, Unit& drinker);

}  // namespace qel
