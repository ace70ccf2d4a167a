#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

/// One skill after another, with all that it does.
class SkillShowTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SkillShowTip& data);

 private:
  void turn(int step);
  void show();
  /// The hero plays it, again and again.
  void showMovie(const std::string& skillId);
  SkillShowTip _data;
};

}  // namespace qel
