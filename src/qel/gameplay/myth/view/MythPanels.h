#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/grid/GridPanels.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

/// The small popups of the map: what somebody asks, what was found, what is in the pockets.
namespace qel {

/// Somebody has a request, and each answer hangs on a thread. Closed without one, it can be asked for again.
class MythInteractiveMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GridPanel& data);

 private:
  void showOption(int number, const Value& option, const Value& cost);
  void choose(int number);
  Value _panel;
  GridActions* _actions = nullptr;
};

/// Two moths bring what there is to be had.
class MythGetRewardPanelMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GridPanel& data);
  void onTouchMaskLayer() override {}

 private:
  void take(const GridPanel& data);
};

/// A fight was lost: this is what stands there still.
class MythBattleAccountMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythAccount& data);
  void onTouchMaskLayer() override {}
};

/// What was found out on the way to the first floor of a run. Each tap shows the next find; the last one lets go.
class MythShowDpAchieveMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythShownFinds& data);
  void onTouchMaskLayer() override { showNext(); }

 private:
  void showNext();
  std::vector<std::string> _finds;
  std::size_t _shown = 0;
};

/// The lead opens his coat: what never leaves the map hangs in it.
class MythBagMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void showItem(const MythItem* item);
};

class MythRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

/// A question with two answers. The map waits until it is gone.
class MythCommonNoticeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  ~MythCommonNoticeMediator() override { _system.checkDisplayList(); }
  void enterWithData(const MythNotice& data);
  void onTouchMaskLayer() override {}
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  MythSystem& _system = get<MythSystem>();
  MythNotice _data;
};

/// How a run has ended: in a quilt, or by post. With bKeep it only asks whether it shall end.
class MythWinGameMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythResult& data);
  void onTouchMaskLayer() override;

 private:
  void showResult(const MythResult& result);
  void goHome();
  MythSystem& _system = get<MythSystem>();
  bool _shown = false;
};

}  // namespace qel
