#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

/// What lies on a patch and has to be chosen from: heroes, parties, boxes.
namespace qel {

class Figure;
class Hero;

/// Something to choose from lies on a sheet, and comes when that hangs.
class MythSheetMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void didFinishEnterTransition() override { dispatch(EVT_MYTH_POP_ANIM_END); }

 protected:
  void showAfterSheet(std::string path);
};

/// Faces in the holes of a sheet: strangers, or heroes of the player's own who got lost here. During a tutorial the
/// only way out is to invite one. The player's own are many, and a finger that scrolls them must not close the sheet.
class MythChooseHeroMediator : public MythSheetMediator {
 public:
  using MythSheetMediator::MythSheetMediator;
  void enterWithData(const MythChoice& data);
  void didFinishEnterTransition() override;
  void onTouchMaskLayer() override;
  void onBack() override;

 private:
  void fill(Node& cell, int place);
  void invite(int place);
  void chosen();
  MythSystem& _system = get<MythSystem>();
  MythChoice _data;
  std::vector<std::string> _heroes;
  bool _own = false;
  int _index = 0;  // whose closer look was opened last
};

/// A closer look at one hero: what he can do, and how much of the player's own comes along with him.
class MythChooseHeroInfoMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythHeroInfo& data);
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  void showSkills(const Value& row);
  void showTipWhileHeld(Node& icon, const std::string& name, const std::string& words);
  void showInheritance(const Hero* own);
  void showOff();
  Figure* _figure = nullptr;
  int _movement = 0;
  Connection _ended;
  bool _moves = false;
};

/// Several parties stand here, and only one of them has to move. Once one was chosen, it is that one.
class MythChooseEnemyMediator : public MythSheetMediator {
 public:
  using MythSheetMediator::MythSheetMediator;
  void enterWithData(const MythChoice& data);
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  void fill(Node& cell, int index, const GridStageEnemy& party, int selected);
  MythSystem& _system = get<MythSystem>();
  MythChoice _data;
};

/// Boxes that can be opened one by one. When the last one is open, they go.
class MythGetRewardBoxMediator : public MythSheetMediator {
 public:
  using MythSheetMediator::MythSheetMediator;
  void enterWithData(const MythChoice& data);
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  const GridElement* element() const;
  bool isAllBoxOpened() const;
  void refreshRewardView();
  void onTouchItem(int place);
  MythSystem& _system = get<MythSystem>();
  GridPos _pos;
  bool _closing = false;
};

/// Nobody stands any more: home, or up again for Prisms.
class MythChooseReviveMediator : public MythSheetMediator {
 public:
  using MythSheetMediator::MythSheetMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}

 private:
  void refresh();
  void giveUp();
  void choose(int type, const Value& option, std::int64_t price);
  MythSystem& _system = get<MythSystem>();
};

/// Ironing day: who gets up again, and who comes after us.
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
  std::vector<const Hero*> _heroes;
  std::vector<std::string> _chosen;
};

/// Not enough Prisms: a question that leads to where there are more.
void askForDiamonds(QelPopupViewMediator& from);

}  // namespace qel
