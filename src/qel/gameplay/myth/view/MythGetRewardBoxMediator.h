#pragma once

#include "qel/gameplay/myth/view/MythCellMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// Boxes that can be opened one by one. When the last one is open, they go.
class MythGetRewardBoxMediator : public MythCellMediator {
 public:
  using MythCellMediator::MythCellMediator;
  void enterWithData(const MythChoice& data);
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  const GridElement* element() const { return elementAt(_pos); }
  bool isAllBoxOpened() const;
  void refreshRewardView();
  void onTouchItem(int place);
  MythSystem& _system = get<MythSystem>();
  GridPos _pos;
  bool _closing = false;
};

}  // namespace qel
