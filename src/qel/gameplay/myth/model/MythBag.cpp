/*
 * Keeps the carried items under the server's entry keys, which differ from item ids, so a lookup
 * by item id searches all entries.
 */
#include "qel/gameplay/myth/model/MythBag.h"

namespace qel {

void MythBag::sync(const Value& bag) {
  for (const auto& [key, record] : bag["items"].members()) {
    const auto [item, isNew] = _items.try_emplace(std::string(key), _world, record["itemId"].text());
    // An amount of 0 or less removes the entry, even one that was created just above.
    if (record["amount"].number() > 0)
      item->second.sync(record);
    else
      _items.erase(item);
  }
}

void MythBag::syncDel(const Value& bag) {
  for (const auto& [key, gone] : bag["items"].members()) _items.erase(std::string(key));
}

const MythItem* MythBag::getItem(std::string_view itemId) const {
  for (const auto& [key, item] : _items)
    if (item.getItemId() == itemId) return &item;
  return nullptr;
}

}  // namespace qel
