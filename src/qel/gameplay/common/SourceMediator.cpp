/*
 * Shows an item, how many of it the player has and needs, and the places that give more. The head
 * and the list of places are built once on entering; after that a timer rewrites only the amount
 * and the remaining wait. A tap on an open place closes the popup and follows the link with the
 * wanted amount attached, while a locked place only tells why it is locked.
 */
#include "qel/gameplay/common/SourceMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Cell.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TimeAgo.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/reward/model/ItemSources.h"

namespace qel {

void SourceMediator::enterWithData(const Source& data) {
  const Reward reward{.code = data.id};
  get<IconFactory>().show(view().child<Cell>("main.head.icon"), reward, {.showAmount = false, .tips = false});
  setText("main.head.name", world().get<RewardSystem>().getName(reward));
  showSources(data);
  // The player recovers stamina while the popup is open.
  every(1, [this, data] { showHeld(data); });
  showHeld(data);
}

void SourceMediator::showHeld(const Source& data) {
  const std::int64_t held = world().get<Bag>().count(data.id);
  // Equipment that heroes wear doesn't count, and the text says so.
  const bool worn = world().config().row<"Item">(data.id)["SubType"].view() == ItemType::kEquip;
  // Having enough comes before the note about worn equipment. With 3 needed, 5 held gives
  // "Item_Held" for any item, while 2 held gives "Item_HeldSpare" for equipment and "Item_HeldOf"
  // for the rest.
  const char* words = held >= data.needNum ? "Item_Held" : worn ? "Item_HeldSpare" : "Item_HeldOf";
  setText(
      "main.head.held",
      text(words, Value::map({{"num", GameStyle::amountText(held)}, {"need", GameStyle::amountText(data.needNum)}})));
  const std::string wait = timeUntilHeld(world(), data.id, data.needNum);
  child("main.back").setVisible(!wait.empty());
  setText("main.back", text("Item_Back", Value::map({{"time", wait}})));
}

void SourceMediator::showSources(const Source& data) {
  // A sweep that begins here ends when the player has enough.
  const Value target = Value::map({{"wipeTarget", Value::map({{"id", data.id}, {"needCount", data.needNum}})}});
  Node& list = child("main.sources");
  for (ItemSource& source : itemSources(world(), data.id)) {
    const auto route = Route::fromLink(source.link);
    const ViewInfo* place = route ? client().views().find(route->view) : nullptr;
    // A source whose link can't be read, or leads to a view that isn't registered, gets no entry.
    if (!place) continue;
    // A reason that the source itself brings along wins over the reason of the view.
    if (source.locked.empty()) source.locked = client().views().whyLocked(*place);
    Node& entry = list.add(child("source").clone());
    entry.setVisible(true);
    entry.child<Label>("place").setText(source.name);
    entry.child("go").setVisible(source.locked.empty());
    entry.child("lock").setVisible(!source.locked.empty());
    // The handler copies `source` and `target`, since both are gone by the time of a tap.
    onTap(entry, [this, source, target] {
      if (!source.locked.empty()) return showTip(source.locked);
      close();
      openLink(source.link, target);
    });
  }
  list.setVisible(!list.children().empty());
  setText("main.desc", text(list.children().empty() ? "Item_NoSource" : "Item_Source"));
}

}  // namespace qel
