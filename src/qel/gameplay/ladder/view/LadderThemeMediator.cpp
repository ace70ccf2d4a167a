#include "qel/gameplay/ladder/view/LadderThemeMediator.h"

namespace qel {

void LadderThemeMediator::showSeason(const LadderMatchSystem& system) {
  setText("main.title", system.getRuleName());
  const std::string rule = system.getRuleDesc();
  // A rule that brings its own markup is shown as it is.
  if (rule.find("<font") != std::string::npos)
    setRichText("main.desc", rule);
  else
    setRichText("main.desc", "RTPKRule_DescForm", Value::map({{"Desc", rule}}));
}

}  // namespace qel
