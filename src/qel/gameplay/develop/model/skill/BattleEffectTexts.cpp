/*
 * Looks for the translated name of each listed effect in the skill's text and adds that effect's
 * explanation, so the lines follow the order of the list and not of the text.
 */
#include "qel/gameplay/develop/model/skill/BattleEffectTexts.h"

#include "config/Strings.h"

namespace qel {

std::string explainBattleEffects(const Strings& strings, std::string_view skillText) {
  constexpr const char* kEffects[] = {"Daze",    "Freeze",         "Numb",     "Silence", "Burn",    "Blood", "Poison",
                                      "Vasmors", "DamageImmunity", "OverLord", "Fizz",    "Hiccups", "School"};
  std::string lines;
  for (const std::string effect : kEffects)
    if (skillText.find(strings.get("Buff_" + effect)) != skillText.npos)
      lines += (lines.empty() ? "" : "\n") + strings.get("Buff_" + effect + "_Does");
  return lines;
}

}  // namespace qel
