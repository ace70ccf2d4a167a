#pragma once

#include "qel/base/LoadingView.h"
#include "qel/base/QelAreaViewMediator.h"

namespace qel {

class LoadingMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const Loading& data);
  void didFinishLaunching() override { next(); }
  void onBack() override {}  // there is no way back

 private:
  void showCompany();
  void next();
  void showProgress(double ofPart);
  void finish();

  Loading _data;
  std::size_t _place = 0;  // of the part under way
  double _done = 0;        // weight
  double _total = 0;
  double _startedAt = 0;
  std::unique_ptr<Task> _task;
};

}  // namespace qel
