/*
 * Merges news of the quickest player into the stored one; absent fields keep their old values.
 */
#include "qel/gameplay/practice/model/StagePracticePlayerInfo.h"

namespace qel {

void StagePracticePlayerInfo::sync(const protocol::practice::QuickestPlayer& best) {
  _headImg = best.avatar.value_or(_headImg);
  _name = best.nickname.value_or(_name);
  _time = best.value.value_or(_time);
  _isFirstPass = true;
}

}  // namespace qel
