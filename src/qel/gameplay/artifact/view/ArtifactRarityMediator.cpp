/*
 * Shows a hero's rise in rarity, with the old rarity and strength from the event and the new ones
 * from HeroSystem.
 */
#include "qel/gameplay/artifact/view/ArtifactRarityMediator.h"

#include "engine/Figure.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/utils/Movements.h"

namespace qel {

void ArtifactRarityMediator::enterWithData(const ArtifactPointRaised& data) {
  // The hero is read once, on entry, so HeroSystem must hold the new values by then.
  const HeroShowData hero = get<HeroSystem>().getHeroShowData(data.heroId);
  Node& place = child("main.head");
  place.add(makePortrait(data.heroId, 130)).setPosition(place.size().width / 2, place.size().height / 2);
  setText("main.title", text("Artifact_RarityUp", Value::map({{"name", hero.name}})));
  setText("main.row.from", text("Rarity_" + std::to_string(data.rare)));
  setText("main.row.to", text("Rarity_" + std::to_string(hero.rarity)));
  // Both numbers lose their fractions before the count starts.
  countUp(label("main.strength.combat"), static_cast<std::int64_t>(data.combat), static_cast<std::int64_t>(hero.combat),
          1.2f);
  Movements::pop(child("main.row.to"));
  onTap("main.okbtn", [this] { close(); });
}

}  // namespace qel
