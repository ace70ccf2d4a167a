#pragma once

#include <memory>

#include "qel/base/QelAreaViewMediator.h"
#include "timesharding/Task.h"

namespace qel {

/// Asks for sound while the figures of the prologue are painted, then begins it. If the player skips the prologue, or
/// it can't be shown, the login comes at once.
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
