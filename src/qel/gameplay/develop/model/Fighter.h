#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class Hero;
class Team;
class World;

/// A hero as a battle takes it: {id, name, model, level, star, quality, rarity, sect, trait, gender, combat, hp, hpMax,
/// atk, def, ..., skills: {cards, unique, regular, debut, passives}, heroShowInfo, tags}.
Value fighterRecord(World& world, const Hero& hero, std::string_view environment);

/// The skills of mask halls that help a side with these heroes of the player: [{id, level}].
Value hallSkills(World& world, const std::vector<std::string>& heroes);

/// The player's side of a battle with this team: {rid, nickname, avatar, level, combat, playerAttrs, waves,
/// substitutes, skills, prof, energyInfo, autoCombo}. Places without an owned hero are left out.
Value battlePlayerData(World& world, const Team& team, std::string_view environment);

}  // namespace qel
