#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel {

class Figure;

/// The foyer: the player's panel, a hero of the team on the podium, and the entrances of all features.
class HomeMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void resumeWithData(const Payload&) override { refresh(); }
  void onBack() override {}
  std::string getMusicId() const override { return "Mus_home"; }

 private:
  void addEntrances(HomeEntrance::Place place, std::string_view list, std::string_view pattern);
  void addEntrance(const HomeEntrance& entrance, Node& node);
  void enter(const HomeEntrance& entrance);
  void refresh();
  void showHero();
  void greet();

  Figure* _hero = nullptr;
  std::string _heroId;
  std::vector<std::function<void()>> _refresh;
};

}  // namespace qel
