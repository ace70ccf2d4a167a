/*
 * Fills the named nodes of a hero card and lets its parts pop in. updateRoleInfo settles quality,
 * stars and rarity first, writes the texts and the paper, and ends in setAnim, which puts the
 * figure either straight on the card or inside an animated frame. The free functions wrap a card
 * node in a widget for a single call, so whatever lasts between calls is held by the nodes.
 */
#include "qel/gameplay/hero/view/HeroNewCardShowWidget.h"

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroCardFrameConfig.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/view/RarityFrame.h"

namespace qel {

namespace {

/// The font size for a name of so many letters: smaller for long names, before they would have to be squeezed.
float nameSize(std::size_t letters) { return letters > 7 ? 17 : letters == 7 ? 19 : letters == 6 ? 20 : 22; }

}  // namespace

void HeroNewCardShowWidget::updateRoleInfo(const Info& info, const Style& show) {
  if (info.id.empty()) return;
  const HeroBaseRow& config = world().config().row<HeroBaseRow>(info.id);
  // A zero falls back to the hero's row: quality 0 with baseQuality 3 shows 3, while quality 5
  // shows 5. Stars work the same way.
  const int quality = info.quality ? info.quality : config.baseQuality;
  const int stars = info.star ? info.star : config.baseStar;
  // An owned hero may have become rarer than its row says.
  const Hero* owned = get<HeroSystem>().getHeroById(info.id);
  const int rarity = owned ? owned->getRareity() : config.rarity;
  const HeroName name = get<HeroSystem>().getHeroName(info.id, quality);

  child("name").setVisible(!show.hideName);
  setText("name", name.name);
  GameStyle::setQualityText(label("name"), name.colorIndex);
  TextStyle style = label("name").style();
  // Counts letters, not bytes: seven Chinese characters take 21 bytes in UTF-8 but still get size
  // 19, not 17.
  style.size = nameSize(utf8Length(name.name));
  label("name").setStyle(style);
  child("stars").setVisible(!show.hideStars);
  showStars(child("stars"), stars, stars, 18);
  view().child<Sprite>("type").setPicture(Pictures::icon(config.type, 30));
  setText("rare", text("Rarity_" + std::to_string(rarity)));
  // The empty text also wipes the level of the hero that the card showed before.
  setText("level", info.level > 0 ? std::to_string(info.level) : "");

  auto& paper = view().child<Cell>("paper");
  paper.setQuality(name.colorIndex);
  Node& trim = child("trim");
  // Without this, each further call would lay one more RarityFrame over the last.
  trim.removeChildren();
  trim.make<RarityFrame>(rarity).setSize(trim.size());
  setAnim(info, show);
}

/// Shows the hero's figure, in its animated frame if it has one. Lists use a card again for another hero, so the last
/// hero's frame is removed first.
void HeroNewCardShowWidget::setAnim(const Info& info, const Style& show) {
  Node& anim = child("anim");
  anim.removeChildren();
  // The animated frame needs both a cardFrame and a place found under the hero's id. If either is
  // missing, the plain figure is shown.
  const HeroCardFramePlace* place = info.cardFrame.empty() ? nullptr : HeroCardFrameConfig::getPosByKind(info.id);
  auto* figure = &view().child<Sprite>("figure");
  figure->setVisible(!place);
  if (place) {
    Clip& frame = anim.make<Clip>(world().config().row<"HeroCardFrame">(info.cardFrame)["Id"].text());
    frame.setPosition(place->x, place->y);
    GameStyle::setUnowned(frame, show.notHasHero);
    // From here on `figure` is the sprite inside the clip, so the picture set below lands in the
    // frame and not on the hidden plain figure.
    figure = &frame.child<Sprite>("hero");
    figure->setScale(place->scale);
    // The offset is added to the clip's own position: (50, 80) with offset (5, -10) gives (55,
    // 70). It can't add up over calls, because the clip is new each time.
    figure->setPosition(figure->position() + Vec2{place->offsetX, place->offsetY});
  }
  figure->setPicture("Model_" + info.id);
  // An animated frame already colours the hero inside it.
  GameStyle::setUnowned(*figure, show.notHasHero && !place);
}

std::string HeroNewCardShowWidget::cardFrameOf(World& world, std::string_view heroId) {
  return world.config().row<HeroBaseRow>(heroId).cardFrame;
}

void showHeroCard(Client& client, Node& card, const HeroCardFace& hero) {
  HeroNewCardShowWidget(client, card)
      .updateRoleInfo(
          {hero.id, hero.quality, hero.star, hero.level, HeroNewCardShowWidget::cardFrameOf(client.world(), hero.id)},
          {});
}

void animateHeroCard(Client& client, Node& card) { HeroNewCardShowWidget(client, card).runAnim(); }

// Each part starts 0.05 seconds after the one before: the figure at 0.2, the name at 0.45, so that
// all is done at 0.65. Every part ends at scale 1, whatever its scale was before.
void HeroNewCardShowWidget::runAnim() {
  float wait = 0.2f;
  for (const char* part : {"figure", "anim", "stars", "type", "rare", "name"}) {
    Node& node = child(part);
    node.setScale(0);
    node.run(sequence({delay(wait), scaleTo(0.2f, 1).eased(Ease::outBack)}));
    wait += 0.05f;
  }
}

}  // namespace qel
