/*
 * Names the potential that was broken through and what it brings, with a sound, until the player
 * confirms.
 */
#include "qel/gameplay/potential/view/HeroPotentialBreakSuccMediator.h"

#include "qel/gameplay/develop/HeroPotentialSystem.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/potential/view/HeroPotentialAttrlWidget.h"
#include "qel/utils/Audio.h"

namespace qel {

void HeroPotentialBreakSuccMediator::enterWithData(const PotentialBroken& data) {
  const HeroPotential* potential = get<HeroPotentialSystem>().getPotential(data.heroId, data.index);
  // Returns before the pointer is used. The close goes through after(), so that it doesn't happen
  // in the middle of enterWithData.
  if (!potential) return after(0, [this] { close(); });
  setText("main.name", text("HeroPotential_Stage_" + std::to_string(data.index)));
  setText("main.what", potentialBreakText(*this, *potential));
  onTap("main.btn_ok", [this] { close(); });
  get<Audio>().play("Se_Effect_Common_Levelup");
}

}  // namespace qel
