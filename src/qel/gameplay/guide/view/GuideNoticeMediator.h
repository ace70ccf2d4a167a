#pragma once

#include <memory>

#include "qel/base/QelAreaViewMediator.h"
#include "timesharding/Task.h"

namespace qel {

/// Asks for sound while the puppets of the prologue are painted, then begins it. Whoever skips it, or can't be shown
/// it, comes to the login all the same.
class GuideNoticeMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;

 private:
  static void enterLogin(Client& client);
  void skip();
  void begin();
  std::unique_ptr<Task> _painting;
  bool _skipped = false;
};

}  // namespace qel
