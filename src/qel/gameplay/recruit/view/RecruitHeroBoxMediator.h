#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/RecruitSystem.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"

namespace qel {

/// The boxes for many draws in a week. Occasions with boxes of their own derive from it.
class RecruitHeroBoxMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 protected:
  virtual int draws() const { return Recruit(world()).boxTimes(); }
  virtual std::vector<Recruit::Box> boxes() const { return Recruit(world()).boxes(); }
  /// When it all begins anew, in seconds.
  virtual std::int64_t endTime() const { return Recruit(world()).nextBoxReset(); }
  virtual void openBox(const Recruit::Box& box) { get<RecruitSystem>().requestOpenRewardBox(box.times); }

 private:
  void createBoxes();
  void refresh();
  void refreshTime();
  void onClickBox(std::size_t index);
};

}  // namespace qel
