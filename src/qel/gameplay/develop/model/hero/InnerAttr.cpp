/*
 * Keeps the points of one page at a time, together with the attribute totals that the server
 * sends. Opening a page replaces the list of points with locked ones, so synchronize() changes the
 * page before it applies the states from the same message. The effects are made from the totals
 * alone and do not look at the points.
 */
#include "qel/gameplay/develop/model/hero/InnerAttr.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"

namespace qel {

InnerAttr::InnerAttr(World& world, const Value& pages) : _world(world), _pages(pages) { openPage(1); }

void InnerAttr::openPage(int page) {
  _page = page;
  const auto row = _world.config().row<"HeroInnerAttr">(_pages.at(static_cast<std::size_t>(page - 1)).text());
  _points.assign(static_cast<std::size_t>(row["Amount"].integer()), SkillLockState::kLock);
}

bool InnerAttr::isPointOpen(int index) const {
  return index >= 1 && index <= getSubPointCount() && _points[index - 1] == SkillLockState::kUnLock;
}

std::string InnerAttr::getPointEffect(int index) const {
  const auto row = _world.config().row<"HeroInnerAttr">(_pages.at(static_cast<std::size_t>(_page - 1)).text());
  return index < 1 ? std::string() : row["Effect"].at(static_cast<std::size_t>(index - 1)).text();
}

bool InnerAttr::isPageActive() const {
  return std::ranges::all_of(_points, [](SkillLockState state) { return state == SkillLockState::kUnLock; });
}

std::vector<AttrEffect> InnerAttr::createEffectData() const {
  std::vector<AttrEffect> effects;
  for (const auto& [type, number] : _sums) effects.push_back(AttrEffectFormula::createEffect(type, number));
  return effects;
}

// Keys of "list" count from 0 while the other methods count points from 1, so key "0" is point 1.
// Keys off the page are skipped. An attribute that "sum" does not mention keeps its number.
void InnerAttr::synchronize(const Value& inner) {
  if (const int page = inner["page"].asInt(); page > 0 && page != _page) openPage(page);
  for (const auto& [key, state] : inner["list"].members()) {
    const auto index = parseNumber(key);
    if (index && *index >= 0 && *index < getSubPointCount())
      _points[static_cast<std::size_t>(*index)] = static_cast<SkillLockState>(state.integer());
  }
  for (const auto& [type, number] : inner["sum"].members()) _sums.edit(type) = number.number();
}

}  // namespace qel
