/*
 * Fills a popup with a hero's data, lets the hero perform and waits for one tap. Entering writes
 * the words, builds the figure and starts a timer that unlocks the tap. The accepted tap folds the
 * popup away, then runs the callback and closes. The flag _touchable links the two halves.
 */
#include "qel/gameplay/hero/view/NewHeroMediator.h"

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// Seconds.
constexpr float kEntrance = 1, kExit = 0.5f;
// Rarities are 11 to 14, and have the colours of the qualities 3 to 6.
constexpr int kRarityAboveQuality = 8;

}  // namespace

void NewHeroMediator::enterWithData(const NewHero& data) {
  _data = data;
  const HeroShowData hero = get<HeroSystem>().getHeroShowData(data.heroId);
  // Says when the hero will come, so that nobody thinks that the player has just got the hero.
  child("main.words.comes").setVisible(!data.arrivalText.empty() || !hero.owned);
  setText("main.words.comes", data.arrivalText.empty() ? text("Hero_NotHereYet") : data.arrivalText);
  setText("main.words.name", hero.name);
  setText("main.words.desc", hero.roleDesc);
  setText("main.words.skill_desc", hero.shortDesc);
  setText("main.words.type", text("HeroType_" + hero.type));
  // A quality in the data goes before the hero's own rarity; 0 means that none is given. Both use
  // the scale of the rarities: 13 - 8 gives the text quality 5.
  const int rarity = data.quality ? data.quality : hero.rarity;
  GameStyle::setQualityText(label("main.words.name"), rarity - kRarityAboveQuality);
  setText("main.words.rare", text("Rarity_" + std::to_string(rarity)));
  view().child<Sprite>("main.words.picture").setPicture(Pictures::icon(hero.type, 34));

  Node& stage = child("main.skel");
  Figure& figure = stage.add(fittingFigure(data.heroId, 330, 2.0f));
  // The delay is the length of the action plus 2 seconds, so a performance ends before the next
  // one begins.
  figure.run(
      repeatForever(sequence({call([&figure] { figure.play("unique"); }), delay(figure.duration("unique") + 2)})));
  get<Audio>().play("Se_Alert_Hero_Info");
  after(kEntrance, [this] { _touchable = true; });
}

void NewHeroMediator::onTouchMaskLayer() {
  // The exchange clears the flag with the first accepted tap, so a second tap during the exit
  // can't run the callback twice.
  if (!std::exchange(_touchable, false)) return;
  child("main").run(scaleTo(kExit, Vec2{0, 1}).eased(Ease::inQuad));
  after(kExit, [this] {
    if (_data.callback) _data.callback();
    close();
  });
}

}  // namespace qel
