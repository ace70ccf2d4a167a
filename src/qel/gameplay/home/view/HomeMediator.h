#pragma once

#include <list>
#include <string>
#include <vector>

#include "engine/Device.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel {

class Figure;
class EntranceWidget;

/// The home screen: the player's panel, a hero of the team on the podium, and the entrances of all features.
class HomeMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override;
  void onBack() override { Device::leaveFullScreen(); }
  std::string getMusicId() const override;

 private:
  void showEntrances();
  std::vector<const HomeEntrance*> entrancesAt(HomeEntrance::Place place) const;
  std::pair<int, std::string> unlockOrder(const std::string& function) const;
  std::string firstToUnlock(const std::vector<const HomeEntrance*>& entrances) const;
  void addEntrances(HomeEntrance::Place place, std::string_view list, std::string_view pattern, std::size_t room);
  void addEntrance(const HomeEntrance& entrance, std::string_view list, std::string_view pattern);
  void showNextLocked();
  void tellNews();
  void showBackground();
  void showHero();
  void greetPlayer();
  void answerTap();
  /// Plays an animation of the hero on the podium, and shows a text in the hero's speech bubble.
  void perform(std::string_view animation, std::string_view line);
  void letHeroCrossBackground();

  Figure* _hero = nullptr;
  std::string _heroId;
  // The "More" entrances, which lead to entrances that don't fit on the screen.
  std::list<HomeEntrance> _more;
  // All entrances that are there now, including those behind "More".
  std::vector<const HomeEntrance*> _shown;
  std::vector<EntranceWidget*> _entrances;
  // Ends the hero's present animation and speech bubble.
  Connection _performance;
};

}  // namespace qel
