#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"
#include "qel/gameplay/develop/model/skill/Skill.h"

namespace qel {

/// Pages of small attribute points that a hero opens one by one. The server adds up what the open ones give.
class InnerAttr {
 public:
  /// `pages` lists rows of "HeroInnerAttr".
  InnerAttr(World& world, const Value& pages);

  /// The page whose points the hero opens now, from 1.
  int getPage() const { return _page; }
  int getPageCount() const { return static_cast<int>(_pages.size()); }
  int getSubPointCount() const { return static_cast<int>(_points.size()); }
  /// `index`: the point's place on the page, from 1.
  bool isPointOpen(int index) const;
  /// What a point of the page gives: a row of "SkillAttrEffect", or "". `index` from 1.
  std::string getPointEffect(int index) const;
  /// Whether all points of the page are open.
  bool isPageActive() const;
  const AttrNumbers& getSums() const { return _sums; }

  std::vector<AttrEffect> createEffectData() const;
  /// {page, list: {index from 0: SkillLockState}, sum: {attribute: number}}
  void synchronize(const Value& inner);

 private:
  void openPage(int page);

  World& _world;
  const Value& _pages;
  int _page = 0;
  std::vector<SkillLockState> _points;
  AttrNumbers _sums;
};

}  // namespace qel
