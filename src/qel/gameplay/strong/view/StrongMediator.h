#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/strong/api.h"

namespace qel {

/// What would help most now, on three cards; four ways to more; and how strong the player is.
class StrongMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;

 private:
  void refresh();
  void showTip(Node& card, const BeStrongItem& item, int place);
};

/// All ways of one group.
class StrongDetailMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenStrongDetail& data);

 private:
  void showGroup(int tab);
};

/// Articles by other players, and one of them opened.
class GodStrategyMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void onBack() override;

 private:
  void read(const Value& article);
};

}  // namespace qel
