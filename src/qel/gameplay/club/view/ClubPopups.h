#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The card of a player: heroes, words, camp.
class ClubMemberInfoTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubMemberRecord& data);

 private:
  void showBlack();
  ClubMemberRecord _record;
  bool _black = false;
};

/// The notice of the club, and who pinned it up.
class ClubAnnouncementMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

/// Only the owner has the pins; others can read what stands there.
class ClubModifiAnnouncementMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

/// With which words the club greets whoever comes in: one of ours, or the leader's own.
class ClubWelcomeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void choose(Value params);
};

/// All emblems; a tap takes one.
class ClubIconSelectTipMediator : public AnsweringPopup<ChosenClubIcon> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData();
};

/// The rules of the Seat War on a sheet of paper.
class ClubCampRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override { leave(); }

 private:
  void leave();
};

/// What has happened in the club, the newest first.
class ClubLogMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  Value _lines = Value::list();
};

/// Another name, for Prisms.
class ClubNameMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
