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
  /// When it all begins anew.
  virtual std::string timeText() const;
  /// A text key: what a box asks for.
  virtual const char* boxText() const { return "RecruitBox_Desc"; }
  virtual void openBox(const Recruit::Box& box) { get<RecruitSystem>().requestOpenRewardBox(box.times); }

 private:
  void createBoxes();
  void refresh();
  void onClickBox(std::size_t index);
};

}  // namespace qel
