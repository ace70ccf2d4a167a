#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/common/TaskListWidget.h"

namespace qel {

/// Base of the pages that show one activity: its title, its words, how long it still runs. A page closes with its
/// activity.
///
///   class MyActivityMediator : public ActivityPage {
///    public:
///     using ActivityPage::ActivityPage;
///     void enterWithData(const OpenActivity& data) { if (begin(data)) refresh(); }
class ActivityPage : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

 protected:
  /// False, and closed, when it is over already.
  bool begin(const OpenActivity& data);
  virtual void refresh() {}
  /// Server ms until when something can be done; 0 for as long as it runs.
  virtual std::int64_t closes() const { return 0; }
  void showRewardView(const Value& answer);
  /// Ask anew after every change: it may be gone by then.
  const BaseActivity* activity() const { return _system.getActivityById(_id); }

  void act(Value param, std::function<void(const Value& answer)> done);

  ActivitySystem& _system = get<ActivitySystem>();
  std::string _id;

 private:
  void showTime();
};

/// An activity in words. A row with a link has a button for it.
class GameBoardActivityMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);
};

class TaskActivityMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  TaskListWidget* _list = nullptr;
};

class ExchangeActivityMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
};

}  // namespace qel
