#include "qel/gameplay/hero/view/SkillShowTipMediator.h"

#include <algorithm>

#include "engine/widgets/Cell.h"
#include "qel/gameplay/hero/view/SkillTexts.h"

namespace qel {

void SkillShowTipMediator::enterWithData(const SkillShowTip& data) {
  _data = data;
  if (_data.slots.empty()) _data.slots = get<SkillSystem>().getSkillShowList();
  onTap("main.btn_prev", [this] { turn(-1); });
  onTap("main.btn_next", [this] { turn(1); });
  turn(0);
}

void SkillShowTipMediator::turn(int step) {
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
  showSkillTexts(*this, child("main.texts"), skill);
}

}  // namespace qel
