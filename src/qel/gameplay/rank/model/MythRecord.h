#pragma once

#include <string_view>

#include "qel/gameplay/rank/model/BaseRankRecord.h"

namespace qel {

/// Of the moth map.
class MythRecord : public BaseRankRecord {
 public:
  void synchronize(const Value& row) override;
  double getMythScore() const { return _score; }
  int getFloor() const { return _floor; }
  double getDp() const { return _dp; }

 private:
  double _score = 0, _dp = 0;
  int _floor = 0;
};

/// Of one line of the moth map.
class MythSingleLineRecord : public MythRecord {
 public:
  using MythRecord::synchronize;
  void synchronize(const Value& row, std::string_view lineName);
  double getSingleLineScore() const { return _singleLineScore; }
  int getSingleLineFloor() const { return _singleLineFloor; }
  double getSingleLineDp() const { return _singleLineDp; }

 private:
  double _singleLineScore = 0, _singleLineDp = 0;
  int _singleLineFloor = 0;
};

}  // namespace qel
