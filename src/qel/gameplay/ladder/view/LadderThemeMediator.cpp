#include "qel/gameplay/ladder/view/LadderThemeMediator.h"

namespace qel {

void LadderThemeMediator::showSeason(const LadderMatchSystem& system) {
  setText("main.title", system.getRuleName());
  setRichText("main.desc", "RTPKRule_DescForm", Value::map({{"Desc", system.getRuleDesc()}}));
}

}  // namespace qel
