#pragma once

#include <string>

#include "protocol/practice.h"

namespace qel {

/// The player who has passed a lesson in the shortest time, as far as the client knows.
class StagePracticePlayerInfo {
 public:
  void sync(const protocol::practice::QuickestPlayer& best);
  bool hasInfo() const { return !_headImg.empty(); }
  const std::string& getHeadImg() const { return _headImg; }
  const std::string& getName() const { return _name; }
  /// The shortest time, in milliseconds.
  double getTime() const { return _time; }
  bool isFirstPass() const { return _isFirstPass; }

 private:
  std::string _headImg, _name;
  double _time = 0;
  bool _isFirstPass = false;
};

}  // namespace qel
