/*
 * Draws the chosen piece before its owner's figure, with its light and its stars, and plays the
 * effects for growth. updateEquipInfo keeps the piece's id and star count from the last call, so
 * that the next one can tell a gained star from a change of piece. The two animation methods leave
 * that memory alone.
 */
#include "qel/gameplay/equip/view/EquipBaseShowWidget.h"

#include <algorithm>
#include <array>

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

// The view needs a child for each of these, from star1 to star10.
constexpr int kMostStars = 10;
// The height of the hero in the mirror, in design pixels. The feet are out of sight.
constexpr float kHeroHeight = 420;
constexpr int kMostFlashes = 5;

/// The colour of the light behind an awakened piece. Numbers beyond the list mean its last colour.
Color lightOf(const HeroEquip& equip) {
  // Qualities by colour: white, violet, orange, red, blue, green.
  constexpr std::array kQualities = {1, 4, 5, 6, 3, 2};
  // The number from the config is a place in the list, counted from 0: 2 gives quality 5, and 9 is
  // cut to place 5, which gives quality 2.
  const auto light = static_cast<std::size_t>(equip.getConfig()["EquipStarIcon"].integer());
  return GameStyle::getColor(kQualities[std::min(light, kQualities.size() - 1)]);
}

}  // namespace

EquipBaseShowWidget::EquipBaseShowWidget(Client& client, Node& view) : BaseWidget(client, view) {
  // The two moves cancel out, so the piece ends each round where it began and doesn't drift.
  child("mirror.piece")
      .run(repeatForever(sequence({moveBy(1.4f, {0, 8}).eased(Ease::sine), moveBy(1.4f, {0, -8}).eased(Ease::sine)})));
}

void EquipBaseShowWidget::showHero(const std::string& heroId) {
  // The figure is built anew only for another hero, so a refresh for the same one leaves it
  // standing.
  if (_heroId == heroId) return;
  _heroId = heroId;
  Node& place = child("mirror.reflection");
  place.removeChildren();
  place.add(fittingFigure(heroId, kHeroHeight, 2.4f));
}

void EquipBaseShowWidget::updateEquipInfo(const HeroEquip& equip, bool next) {
  showHero(equip.getOwner().getId());
  // Only a piece that was never awakened has another look to preview. With an evolve of 1 or more,
  // `next` changes nothing.
  const bool turns = next && equip.getEvolve() == 0;
  const std::string picture = turns ? equip.getConfig()["AwakenEquipIcon"].at(1).text() : equip.getIcon(true);
  view().child<Sprite>("mirror.piece").setPicture(Pictures::icon(picture, 150));
  auto& light = view().child<Burst>("mirror.light");
  light.setVisible(turns || equip.getEvolve() > 0);
  light.setPaper(lightOf(equip));
  const bool samePiece = _equipId == equip.getId();
  for (int star = 1; star <= kMostStars; ++star) {
    Sprite& bulb = view().child<Sprite>("star" + std::to_string(star));
    bulb.setPicture(Pictures::icon(star <= equip.getStar() ? "vanityGold" : "vanityDark", 46));
    // Going from 3 to 5 stars on the same piece pops bulbs 4 and 5. A piece that was just chosen
    // pops none.
    if (samePiece && star > _stars && star <= equip.getStar()) Movements::pop(bulb);
  }
  // The flashes were for the piece before.
  if (!samePiece) child("mirror.flashes").removeChildren();
  // Both are stored only now, because the loop above compares with the state before.
  _equipId = equip.getId();
  _stars = equip.getStar();
}

void EquipBaseShowWidget::runUpAnim(std::function<void()> done) {
  Node& piece = child("mirror.piece");
  get<Audio>().play("Se_Effect_Common_Levelup");
  // Narrowing the width to nothing and widening it again looks like a turn. The callback runs
  // after the whole turn and may be empty.
  piece.run(sequence({scaleTo(0.16f, Vec2{0, 1}).eased(Ease::inQuad), scaleTo(0.26f, Vec2{1, 1}).eased(Ease::outBack),
                      call([done = std::move(done)] {
                        if (done) done();
                      })}));
}

void EquipBaseShowWidget::runLevelUpAnimByTimes(int times) {
  get<Audio>().play("Se_Click_Levelup");
  Node& flashes = child("mirror.flashes");
  // Three levels make three flashes and eight make five. Zero makes none, though the sound still
  // plays.
  for (int flash = 0; flash < std::min(times, kMostFlashes); ++flash) {
    Node& burst = flashes.make<Burst>();
    // The scale of 0 hides a flash until its delay is over. The delays grow by 0.13 seconds, so
    // the fifth flash starts after 0.52, and each removes itself at its end.
    burst.setSize({190, 190}).setPosition(child("mirror.piece").position()).setScale(0).setTouchable(false);
    burst.run(sequence({delay(0.13f * static_cast<float>(flash)), scaleTo(0.2f, 1.25f).eased(Ease::outBack),
                        fadeTo(0.18f, 0), removeSelf()}));
  }
}

}  // namespace qel
