/*
 * Lists the souls that can go into one slot of a hero and leads from each card to the popup that
 * suits the state of its soul. `refresh` runs on entry and after each player sync; it sorts the
 * ids and builds the cards again if their data has changed. A card's tap keeps only the id, so
 * `onClickSoul` judges the state at the moment of the tap. The list closes itself when one of the
 * two events for a changed slot arrives.
 */
#include "qel/gameplay/soul/view/HeroSoulBagMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Skin.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibConfig.h"
#include "qel/gameplay/soul/controller/SoulOffer.h"

namespace qel {

void HeroSoulBagMediator::enterWithData(const ChooseSoul& data) {
  // Must be stored before `refresh`, which passes the hero and slot on to `SoulOffer::of`.
  _data = data;
  // One shop sells the pieces of all these souls, so the link of any piece will do.
  onTap("main.how.btn_shop", [this] {
    const std::string pieceId = HeroSoulItem::getPieceId(HeroSoulLibConfig(world()).getSoulListInCompareBag().front());
    openLink(world().config().row<"Item">(pieceId)["Link"].view());
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroSoulBagMediator::refresh);
  mapEvent<SoulChanged>(EVT_LINKHEROSOUL_SUCC, [this](const SoulChanged&) { close(); });
  mapEvent<SoulChanged>(EVT_DOWNPUTHEROSOUL_SUCC, [this](const SoulChanged&) { close(); });
  refresh();
}

// A soul of the temple gives false however many pieces are held, because it is made by a recipe
// there. For the others the bag must reach the full number: if 30 are needed, 29 give false and 30
// give true.
bool HeroSoulBagMediator::canMake(const std::string& id) const {
  const std::vector<std::string> ofTemple = HeroSoulLibConfig(world()).getSoulListInTemple();
  const std::string pieceId = HeroSoulItem::getPieceId(id);
  return std::ranges::find(ofTemple, id) == ofTemple.end() &&
         world().get<Bag>().count(pieceId) >= Item(world(), pieceId).getPieces();
}

/// For a soul that the player doesn't own: where it is made, or how many of its pieces are there.
std::string HeroSoulBagMediator::howToGet(const std::string& id) const {
  const std::vector<std::string> ofTemple = HeroSoulLibConfig(world()).getSoulListInTemple();
  // The temple has to be asked first: `canMake` is false for its souls, so they would end up with
  // a count of pieces.
  if (std::ranges::find(ofTemple, id) != ofTemple.end()) return text("Soul_Temple");
  if (canMake(id)) return text("Soul_Make");
  const std::string pieceId = HeroSoulItem::getPieceId(id);
  return text("Soul_Bits",
              Value::map({{"num", world().get<Bag>().count(pieceId)}, {"need", Item(world(), pieceId).getPieces()}}));
}

void HeroSoulBagMediator::refresh() {
  std::vector<std::string> souls = HeroSoulLibConfig(world()).getSoulListInBag();
  const auto owned = [this](const std::string& id) { return get<HeroSoulSystem>().getSoulById(id) != nullptr; };
  // Both partitions keep the config's order within a group. From A, B, C, D with C owned and D
  // ready to be made, the first gives C, A, B, D and the second C, D, A, B.
  const auto others = std::stable_partition(souls.begin(), souls.end(), owned);
  std::stable_partition(others, souls.end(), [this](const std::string& id) { return canMake(id); });
  // The cards are made anew only when their data has changed, because a touch on an old card ends then.
  const Value known = world().get<PlayerSync>().part("develop");
  // A sync that changes other parts of the player's data leaves the cards as they are.
  const Value now = Value::map(
      {{"souls", known["souls"]}, {"heroes", known["heroes"]}, {"bag", world().get<PlayerSync>().part("bag")}});
  // `exchange` stores the new data and returns the old, so the comparison is still with what the
  // cards show.
  if (std::exchange(_shown, now) == now) return;
  Node& grid = view().child<ScrollView>("main.souls").content();
  grid.removeChildren();
  for (const std::string& id : souls) {
    Node& card = grid.add(child("soul").clone()).setVisible(true);
    const HeroSoulItem* soul = get<HeroSoulSystem>().getSoulById(id);
    const SoulOffer offer =
        SoulOffer::of(world(), {.soulId = id, .heroId = _data.heroId, .slotId = _data.slotId, .isStudy = true});
    card.child<Cutout>("shade").setCutout(soulShade(world(), id));
    card.child<Label>("title").setText(HeroSoulItem::getName(world(), id));
    card.child<Label>("level").setText(soul ? text("Hero_LevelNum", Value::map({{"level", soul->getLevel()}}))
                                            : howToGet(id));
    if (!soul && canMake(id))
      card.child<Label>("level").setStyle(Skin::text("small gold center", view().child<Panel>("main").surface()));
    card.child("worn").setVisible(soul && soul->getUseCount() > 0);
    // An owned soul that doesn't fit this hero is drawn like one not owned, but its card still
    // shows the level.
    const bool ready = soul && offer.fits;
    card.child<Panel>("paper").setLook(ready ? "lit flat" : "slot");
    GameStyle::setUnowned(card.child("shade"), !ready);
    // The id is copied into the tap, since `souls` is gone when this method returns.
    onTap(card, [this, id] { onClickSoul(id); });
  }
}

void HeroSoulBagMediator::onClickSoul(const std::string& id) {
  const std::vector<std::string> ofTemple = HeroSoulLibConfig(world()).getSoulListInTemple();
  // Being owned comes first, so an owned temple soul opens with the hero's slot and not as
  // something to be made.
  if (get<HeroSoulSystem>().getSoulById(id))
    popup(kHeroSoulUpTipView, {.soulId = id, .heroId = _data.heroId, .slotId = _data.slotId, .isStudy = true});
  else if (std::ranges::find(ofTemple, id) != ofTemple.end())
    // Some of these souls have pieces, but players can't get any.
    popup(kHeroSoulUpTipView, {.soulId = id, .heroId = _data.heroId, .isTemple = true});
  else
    popup(kHeroSoulDebrisCompareTipView, {HeroSoulItem::getPieceId(id)});
}

}  // namespace qel
