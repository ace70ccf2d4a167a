#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Value.h"

namespace qel {

/// The state of a player to whom the publisher gives personal service. Fields that are absent or false in the data stay
/// as they were.
class ValuedMember {
 public:
  void synchronize(const Value& data);
  int getLockStatus() const { return _lockStatus; }
  int getRegistRewardStatus() const { return _registRewardStatus; }
  int getCycleRewardStatus() const { return _cycleRewardStatus; }
  std::int64_t getRewardEndTime() const { return _rewardEndTime; }
  bool getIsPurchased() const { return _isPurchased; }
  const std::vector<std::string>& getCyclePicUrls() const { return _cyclePicUrls; }
  const std::string& getServicePicUrl() const { return _servicePicUrl; }
  const std::string& getGiftPicUrl() const { return _giftPicUrl; }
  const std::string& getContent() const { return _content; }

 private:
  int _lockStatus = 0, _registRewardStatus = 0, _cycleRewardStatus = 0;
  std::int64_t _rewardEndTime = 0;
  bool _isPurchased = false;
  std::vector<std::string> _cyclePicUrls;
  std::string _servicePicUrl, _giftPicUrl, _content;
};

}  // namespace qel
