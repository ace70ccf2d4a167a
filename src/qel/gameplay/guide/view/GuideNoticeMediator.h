#pragma once

#include <memory>

#include "qel/base/QelAreaViewMediator.h"
#include "timesharding/Task.h"

namespace qel {

/// Asks the player to turn the sound on while the figures of the prologue are painted, and then begins the prologue. If
/// the player skips the prologue, or if it can't be shown, the login opens at once.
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
