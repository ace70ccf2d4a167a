/*
 * Shows the items of the run in eight pockets, with the name and description of one item beside
 * them. showItems() fills the pockets on entry and again after each successful sync, and then
 * hands the first item to showItem(). A tap on a filled pocket hands over that pocket's item
 * instead.
 */
#include "qel/gameplay/myth/view/MythBagMediator.h"

#include <vector>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"

namespace qel {

void MythBagMediator::enterWithData() {
  Figure& lead = child("main.hero").make<Figure>(_player.getFighterBook().getMainHeroId(), 1.42f);
  lead.setTouchable(false).setZ(-1);
  lead.setFace("sly", "smirk");
  // An item that was picked up just now comes with the server's next answer.
  mapEvent(EVT_MYTH_SYNC_ACTIONS_SUCC, [this](const Value&) { showItems(); });
  showItems();
}

void MythBagMediator::showItems() {
  std::vector<const MythItem*> items;
  // Items that aren't meant for the bag are dropped first, so the pockets fill up without gaps.
  for (const auto& [key, item] : _player.getBag().getItems())
    if (item.getBShowInBag()) items.push_back(&item);
  constexpr std::size_t kPockets = 8;
  for (std::size_t i = 0; i < kPockets; ++i) {
    Node& pocket = child("main.list.cell" + std::to_string(i + 1));
    const MythItem* item = i < items.size() ? items[i] : nullptr;
    for (const char* part : {"icon", "count"}) pocket.child(part).setVisible(item);
    pocket.child("coatLint").setVisible(!item);
    // An empty pocket takes no taps, so a handler left from an item that was there before can't
    // fire.
    pocket.setTouchable(item);
    if (!item) continue;
    pocket.child<Sprite>("icon").setPicture(Pictures::icon(item->getConfig()["Icon"].view(), 84));
    pocket.child<Label>("count").setText(std::to_string(item->getAmount()));
    onTap(pocket, [this, id = item->getItemId(), &pocket] {
      pocket.child("icon").run(jumpBy(0.3f, {0, 0}, 20, 1));
      showItem(id);
    });
  }
  showItem(items.empty() ? "" : items.front()->getItemId());
}

void MythBagMediator::showItem(const std::string& itemId) {
  // A null item means that there is nothing to describe; the bag's title and the text for an empty
  // bag take its place.
  const MythItem* item = _player.getBag().getItem(itemId);
  setText("main.item.name", item ? item->getItemName() : text("Myth_Bag_Title"));
  setText("main.item.desc", text(item ? item->getConfig()["Desc"].text() : "Myth_Bag_Empty"));
}

}  // namespace qel
