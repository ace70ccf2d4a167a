/*
 * Checks a skill's text for each mark's name, as `strings` gives it, and joins the explanations of
 * those found in the order of the list; a text that names none gives "".
 */
#include "qel/gameplay/develop/model/skill/SkillMarks.h"

#include "config/Strings.h"

namespace qel {

std::string explainMarks(const Strings& strings, std::string_view skillText) {
  constexpr const char* kMarks[] = {"Daze",    "Freeze",         "Numb",     "Silence", "Burn",    "Blood", "Poison",
                                    "Vasmors", "DamageImmunity", "OverLord", "Fizz",    "Hiccups", "School"};
  std::string lines;
  for (const std::string mark : kMarks)
    if (skillText.find(strings.get("Buff_" + mark)) != skillText.npos)
      lines += (lines.empty() ? "" : "\n") + strings.get("Buff_" + mark + "_Does");
  return lines;
}

}  // namespace qel
