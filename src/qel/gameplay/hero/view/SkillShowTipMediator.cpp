/*
 * Pages through the skills of a hero. The stored slots and the index, which counts from 1, hold
 * the position: turn moves the index, and show redraws the icon, the texts and the performing hero
 * from it.
 */
#include "qel/gameplay/hero/view/SkillShowTipMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/hero/view/SkillTexts.h"

namespace qel {

void SkillShowTipMediator::enterWithData(const SkillShowTip& data) {
  _data = data;
  // If the caller names no slots, the arrows go through the system's whole list.
  if (_data.slots.empty()) _data.slots = get<SkillSystem>().getSkillShowList();
  onTap("main.btn_prev", [this] { turn(-1); });
  onTap("main.btn_next", [this] { turn(1); });
  onTap("main.btn_share", [this] { child("main.share").setVisible(!child("main.share").visible()); });
  for (const char* path : {"main.share.btn_world", "main.share.btn_club"})
    onTap(path, [this] { showTip(text("Item_PleaseWait")); });
  // A step of 0 brings the given index into range and draws the first page.
  turn(0);
}

void SkillShowTipMediator::turn(int step) {
  // The ends don't wrap: with 4 slots, a step forward from 4 stays at 4. There must be at least
  // one slot, because std::clamp needs a lower bound that isn't above the upper one.
  _data.index = std::clamp(_data.index + step, 1, static_cast<int>(_data.slots.size()));
  show();
}

void SkillShowTipMediator::show() {
  const auto place = static_cast<std::size_t>(_data.index);
  const SkillShowData skill = get<SkillSystem>().getSkillShowData(_data.heroId, _data.slots[place - 1]);
  child("main.btn_prev").setVisible(place > 1);
  child("main.btn_next").setVisible(place < _data.slots.size());
  showSkillIcon(view().child<Cell>("main.head.item"), skill);
  setText("main.head.name", skill.name);
  setText("main.head.type", skill.skillTypeStr);
  showHero(skill.skillId);
  showSkillTexts(*this, child("main.texts"), skill);
}

void SkillShowTipMediator::showHero(const std::string& skillId) {
  Node& movie = child("main.movie");
  const SkillRow& skill = world().config().row<SkillRow>(skillId);
  const bool played = skill.type == "SKILL";
  movie.setVisible(played);
  Node& stand = movie.child("stand");
  // The figure of the previous skill has to go first, or the figures would pile up on the stand.
  stand.removeChildren();
  if (played) stand.make<Figure>(_data.heroId, 0.8f).play(skill.anima, true);
}

}  // namespace qel
