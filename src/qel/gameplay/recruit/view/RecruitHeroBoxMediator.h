#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/RecruitSystem.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"

namespace qel {

/// The reward boxes for many draws in a week. Popups for activities with boxes of their own derive from this class.
class RecruitHeroBoxMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 protected:
  virtual int draws() const { return Recruit(world()).boxTimes(); }
  virtual std::vector<Recruit::Box> boxes() const { return Recruit(world()).boxes(); }
  /// The text that tells when boxes and draws begin anew.
  virtual std::string timeText() const;
  /// The key of the text that tells what a box asks for.
  virtual const char* boxText() const { return "RecruitBox_Desc"; }
  virtual void openBox(const Recruit::Box& box) { get<RecruitSystem>().requestOpenRewardBox(box.times); }

 private:
  void createBoxes();
  void refresh();
  void onClickBox(std::size_t index);
};

}  // namespace qel
