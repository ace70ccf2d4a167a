/*
 * Builds the list of unlocked pages anew from the table on each call, so a page appears once its
 * condition is reached, while a caller that keeps the list has a snapshot.
 */
#include "qel/gameplay/guide/model/GuideBook.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

bool GuideBook::isOpenByCondition(const Value& condition) const {
  // A row without a condition is open from the start.
  return condition.isNull() || SystemKeeper(_world).isConditionReached(condition);
}

std::vector<GuideBook::Entry> GuideBook::entries() const {
  ConfigReader& config = _world.config();
  std::vector<std::pair<std::int64_t, Entry>> found;
  for (const std::string& id : config.getKeysOfTable("GuideBook")) {
    const auto row = config.row<"GuideBook">(id);
    if (!isOpenByCondition(row["Condition"])) continue;
    const std::int64_t order = row["Order"].integer();
    // Integer division drops the position within the chapter: an order of 4020 gives chapter 4.
    found.push_back({order,
                     {.id = id,
                      .title = row["TitleDesc"].text(),
                      .text = row["MainDesc"].text(),
                      .chapter = static_cast<int>(order / 1000),
                      .section = !row["Catalogue"].view().empty(),
                      .heroes = readFields<std::vector<std::string>>(row["Heroes"])}});
  }
  // Only the order is compared, and pages with an equal order stay in the sequence of the table's
  // keys.
  std::ranges::stable_sort(found, [](const auto& a, const auto& b) { return a.first < b.first; });
  std::vector<Entry> entries;
  for (auto& [order, entry] : found) entries.push_back(std::move(entry));
  return entries;
}

}  // namespace qel
