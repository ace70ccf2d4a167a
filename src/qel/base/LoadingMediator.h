#pragma once

#include "qel/base/LoadingView.h"
#include "qel/base/QelAreaViewMediator.h"

namespace qel {

/// Does long work, part after part, while a hero shows tips.
class LoadingMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const Loading& data);
  void didFinishLaunching() override { startNextPart(); }
  // The view before this one is gone already, so the Back key does nothing.
  void onBack() override {}

 private:
  void showHero();
  void startNextPart();
  void showProgress(double ofPart);
  void finish();

  Loading _data;
  // Index of the part that comes next.
  std::size_t _place = 0;
  // The weights of the parts that are done, and of all parts.
  double _done = 0;
  double _total = 0;
  double _startedAt = 0;
  std::unique_ptr<Task> _task;
};

}  // namespace qel
