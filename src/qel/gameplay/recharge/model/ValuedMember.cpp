/*
 * Merges an update from the server into the stored state, one field at a time.
 */
#include "qel/gameplay/recharge/model/ValuedMember.h"

#include <type_traits>

namespace qel {

void ValuedMember::synchronize(const Value& data) {
  // Casts to the type of the field it is given, so the int states and the 64-bit end time share
  // one rule.
  const auto number = [&data](auto& field, const char* key) {
    if (data.has(key)) field = static_cast<std::remove_reference_t<decltype(field)>>(data[key].integer());
  };
  number(_lockStatus, "lockStatus");
  number(_registRewardStatus, "registRewardStatus");
  number(_cycleRewardStatus, "cycleRewardStatus");
  number(_rewardEndTime, "endTime");
  // Nothing here sets this back, so a purchase once seen stays.
  if (data.has("isPurchased")) _isPurchased = true;
  const Value& info = data["vVipInfo"];
  if (info.has("cyclePic")) {
    // New pictures replace the old ones instead of being added to them.
    _cyclePicUrls.clear();
    for (const Value& url : info["cyclePic"].items()) _cyclePicUrls.push_back(url.text());
  }
  if (info.has("servicePic")) _servicePicUrl = info["servicePic"].text();
  if (info.has("giftPic")) _giftPicUrl = info["giftPic"].text();
  if (info.has("content")) _content = info["content"].text();
}

}  // namespace qel
