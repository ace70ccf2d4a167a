#include "qel/gameplay/practice/model/StagePracticePlayerInfo.h"

namespace qel {

void StagePracticePlayerInfo::sync(const Value& data) {
  if (data.has("avatar")) _headImg = data["avatar"].text();
  if (data.has("nickname")) _name = data["nickname"].text();
  if (data.has("value")) _time = data["value"].number();
  _isFirstPass = true;
}

}  // namespace qel
