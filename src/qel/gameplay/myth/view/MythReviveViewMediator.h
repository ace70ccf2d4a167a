/*
 * Declares the hero choice popup, which derives its locks and its limit from the current run each
 * time instead of storing them. Only the request, the sorted heroes and the chosen ids are kept.
 */
#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

class Hero;

/// The player chooses which heroes to revive, or to bring into the run.
class MythReviveViewMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythRevive& data);
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  const MythFighter* fighterOf(const Hero& hero) const;
  bool isLocked(const Hero& hero) const;
  int limit() const;
  bool isChosen(const std::string& id) const;
  void fill(Node& cell, const Hero& hero);
  void refresh();
  void onTouchHero(const Hero& hero, Node& cell);
  void onClickSure();
  MythSystem& _system = get<MythSystem>();
  MythRevive _data;
  // Not owned: the heroes belong to HeroList and must outlive this popup.
  std::vector<const Hero*> _heroes;
  // Ids in the order of the taps, each at most once.
  std::vector<std::string> _chosen;
};

}  // namespace qel
